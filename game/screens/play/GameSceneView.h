#pragma once

#include "framework/ui/UIView.h"
#include "game/flow/InGameData.h"

namespace game
{

// The screen on which a game is played, in every style. It shows score and stage; props, modes and effects
// are shown by components of its parts.
class GameSceneView : public UIView
{
public:
    static constexpr UIViewAttribute Attribute{UILayer::BaseLayer,
                                               "Assets/QNGame/Bundles/Prefab/GameSceneView.prefab"};

    struct Args
    {
        std::shared_ptr<InGameData> entry; // the game that has begun
    } args;

    Ref<Node> StageLabel() const { return _stage; }

private:
    void OnEnter() override;
    void OnFrame(float) override;
    void OnHide() override;
    void RejectEntry();
    void Pause();
    void ShowStage(int stage);
    void ShowScore(int score);
    void ShowTopScore(EModeScoreType type, int score);
    void LoadGridBackground();

    const Ref<Node> _score = Child("txt_score");
    const Ref<Node> _glow = Child("obj_glow");
    const Ref<Node> _record = Child("img_record"); // beside the score once it has broken one
    const Ref<Node> _mode = Child("txt_mode");
    const Ref<Node> _stage = Child("txt_stage");
    const Ref<Node> _boardBackground = Child("img_board_bg");
    const Ref<Node> _tilesContainer = Child("obj_tiles_container");
};

} // namespace game
