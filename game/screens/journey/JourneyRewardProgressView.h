#pragma once

#include "framework/core/Names.h"
#include "game/flow/JourneyModel.h"

namespace game
{

// The way to the next gift: how many levels of it are done, and, at a touch of the gift, what will be in it.
class JourneyRewardProgressView : public Component
{
public:
    JourneyRewardProgressView();

    // As far as the player has seen it. Without a next gift it hides.
    void Init();

    // Goes on to the player's level, and gives the gifts on the way: the last of several in a row is opened, the
    // others are only counted. Whoever ends it early sees the rest the next time.
    Task Refresh();

    Vec2 propTarget; // where the props of a gift fly to, in the world

private:
    struct Stop
    {
        int level = 0;
        bool isGift = false;
    };
    static Stop GetNextRefreshLevel(int fromLevel, int level);
    Task PlayStep(int fromLevel, Stop stop, bool isAnimated, bool isOpened);
    void ShowProgress(float level, JourneyModel::Stretch stretch);
    Task OpenGift(const JourneyLevelRewardData* reward, bool isOpened);

    void ToggleBubble();
    void FillBubble();
    Task PopBubble();
    Task HideBubble();

    const Ref<Node> _bar = Child("obj_progress_bar");
    const float _fullWidth = _bar->size.x;
    const Ref<Node> _gift = Child("btn_gift_pack");
    const Ref<Node> _bubble = Child("obj_popBubble");
    int _bubbleRewardLevel = -1; // the level of the next gift
    bool _isBubbleShown = false;
    Task _popping;
};

} // namespace game
