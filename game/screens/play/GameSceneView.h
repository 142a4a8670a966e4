#pragma once

#include "framework/ui/UIView.h"
#include "game/player/InGameData.h"

namespace game
{

// The game screen of all game styles. It shows score and stage; PropBar, BoardMasks, BoardEffects and
// GuideTips show the rest.
class GameSceneView : public UIView
{
public:
    static constexpr UIViewAttribute Attribute{UILayer::BaseLayer,
                                               "Assets/QNGame/Bundles/Prefab/GameSceneView.prefab"};

    struct Args
    {
        std::shared_ptr<InGameData> entry; // the game that was started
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
    const Ref<Node> _record = Child("img_record"); // icon beside the score after a new record
    const Ref<Node> _mode = Child("txt_mode");
    const Ref<Node> _stage = Child("txt_stage");
    const Ref<Node> _boardBackground = Child("img_board_bg");
    const Ref<Node> _tilesContainer = Child("obj_tiles_container");
};

} // namespace game
