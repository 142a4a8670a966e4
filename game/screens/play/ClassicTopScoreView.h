#pragma once

#include "framework/ui/UIView.h"
#include "game/flow/GameTypes.h"

namespace game
{

// At the start of a new game: the score to beat. The board can be played below it.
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
