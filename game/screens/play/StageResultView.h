#pragma once

#include "framework/ui/UIView.h"

namespace game
{

// Between two stages: says what was cleared, and begins the next one.
class StageResultView : public UIView
{
public:
    static constexpr UIViewAttribute Attribute{UILayer::MiddleLayer,
                                               "Assets/QNGame/Bundles/Prefab/StageResultView.prefab"};

    struct Args
    {
        int score = 0;   // for the stage
        Ref<Node> label; // of the stage: the next one flies there and takes its place
    } args;

private:
    void OnEnter() override;
    Task PlayResult();

    const Ref<Node> _complete = Child("obj_complete");
    const Ref<Node> _start = Child("txt_stage_start");
};

} // namespace game
