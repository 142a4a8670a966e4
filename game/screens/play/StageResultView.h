#pragma once

#include "framework/ui/UIView.h"

namespace game
{

// Transition between two stages: shows which one was cleared, and starts the next one.
class StageResultView : public UIView
{
public:
    static constexpr UIViewAttribute Attribute{UILayer::MiddleLayer,
                                               "Assets/QNGame/Bundles/Prefab/StageResultView.prefab"};

    struct Args
    {
        int score = 0;   // points for the cleared stage
        Ref<Node> label; // the game screen's stage label, to which the new number flies

        void Fields(auto& field) { field("score", score); }
    } args;

private:
    void OnEnter() override;
    Task PlayResult();

    const Ref<Node> _complete = Child("obj_complete");
    const Ref<Node> _start = Child("txt_stage_start");
};

} // namespace game
