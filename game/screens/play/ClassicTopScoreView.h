#pragma once

#include "framework/ui/UIView.h"
#include "game/flow/GameTypes.h"

namespace game
{

// A word to who begins a new game: the score that he may beat. It keeps nobody from playing.
class ClassicTopScoreView : public UIView
{
public:
    static constexpr UIViewAttribute Attribute{UILayer::PopupLayer,
                                               "Assets/QNGame/Bundles/Prefab/ClassicTopScoreView.prefab"};

    struct Args
    {
        EModeScoreType type = EModeScoreType::AllTime;
        int score = 0;
    } args;

private:
    void OnEnter() override;
    Task ShowBriefly();
};

} // namespace game
