#pragma once

#include "framework/core/UsingEngine.h"
#include "game/flow/JourneyModel.h"

namespace game
{

// Progress bar towards the next gift of the Journey. A tap on the gift shows in a bubble what is in it.
class JourneyRewardProgressView : public Component
{
public:
    JourneyRewardProgressView();

    // Shows the progress that was already animated. Hides the bar if there is no further gift.
    void Init();

    // Animates the bar up to the player's level and grants the gifts on the way. Of several gifts in a row
    // only the last is opened on the screen. If this is interrupted, the rest follows the next time.
    Task Refresh();

    Vec2 propTarget; // world position to which the props of a gift fly

private:
    struct Stop
    {
        int level = 0;
        bool isGift = false;
    };
    static Stop GetNextRefreshLevel(int fromLevel, int level);
    Task PlayStep(Stop stop, bool isAnimated, bool isOpened);
    void ShowProgress(int level, JourneyModel::RewardRange range);
    Task OpenGift(const JourneyLevelRewardData* reward, bool isOpened);

    void ToggleBubble();
    void FillBubble();
    Task ShowBubble();
    Task HideBubble();

    const Ref<Node> _bar = Child("obj_progress_bar");
    const float _fullWidth = _bar->size.x;
    const Ref<Node> _gift = Child("btn_gift_pack");
    const Ref<Node> _bubble = Child("obj_popBubble");
    const Ref<Node> _item = Child("bubble/item"), _plus = Child("bubble/plus");
    int _bubbleRewardLevel = -1; // the level of the next gift
    bool _isBubbleShown = false;
    Task _bubbleAnimation;
};

} // namespace game
