#pragma once

#include "framework/ui/UIView.h"
#include "game/player/GameTypes.h"

namespace game
{

// Banner that shows the top score to beat at the start of a new game. It doesn't block the board.
class ClassicTopScoreView : public UIView
{
public:
    static constexpr UIViewAttribute Attribute{UILayer::PopupLayer,
                                               "Assets/QNGame/Bundles/Prefab/ClassicTopScoreView.prefab"};

    struct Args
    {
        EModeScoreType type = EModeScoreType::AllTime;
        int score = 0;

        void Fields(auto& field) { field("type", type), field("score", score); }
    } args;

private:
    void OnEnter() override;
    Task ShowBriefly();
};

} // namespace game
