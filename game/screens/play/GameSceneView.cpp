/*
 * Connects the running game to the labels of its screen. OnEnter first has the entry accepted,
 * then subscribes to the events that carry stage, score, top score and board background; the
 * handlers read the game from args.entry, so they are registered for an accepted entry only.
 * OnFrame and OnHide control the banner ad, and Pause opens the pause menu when the board is at
 * rest.
 */
#include "game/screens/play/GameSceneView.h"

#include "engine/assets/Assets.h"
#include "framework/App.h"
#include "framework/core/LogKit.h"
#include "framework/ui/UIButton.h"
#include "framework/ui/UIKit.h"
#include "game/board/GameManager.h"
#include "game/board/TileDragController.h"
#include "game/flow/DEZIroReduvav.h"
#include "game/flow/GameLogic.h"
#include "game/player/EventDefines.h"
#include "game/player/LocalizationUtil.h"
#include "game/screens/menu/ModeSelectView.h"
#include "game/screens/menu/SettingsView.h"
#include "game/screens/play/JourneySettingView.h"
#include "game/services/AudioManager.h"

namespace game
{

using namespace EventDefines;

// Called before the board starts (GameManager::OnStart).
void GameSceneView::OnEnter()
{
    // Must come before the subscriptions: a rejected screen may have no entry, which the handlers
    // would dereference.
    if (!GameLogic::Instance().TryAcceptGameSceneEntry(args.entry))
        return RejectEntry();
    App::Event->DispatchEvent(OnBackgroundImageChange, 1);
    App::Event->AddEvent(OnStageChange, this, &GameSceneView::ShowStage);
    App::Event->AddEvent(OnScoreChange, this, &GameSceneView::ShowScore);
    App::Event->AddEvent(OnTopScoreChange, this, &GameSceneView::ShowTopScore);
    App::Event->AddEvent(OnLoadGridBackground, this, &GameSceneView::LoadGridBackground);
    Utility::UIButton::AddButtonListener(Child("btn_setting"), this, &GameSceneView::Pause);
    // The score is known from the entry and is shown at once. The stage label waits for
    // OnStageChange.
    ShowScore(args.entry->Score);
    _mode->text = GameLogic::Instance().GetModeDesc(args.entry->Mode);
}

// Checked in every frame, so that no banner remains, however another screen was opened or closed.
void GameSceneView::OnFrame(float)
{
    // The entry is tested for null because a frame can still run on a screen that was rejected.
    const bool isTutorial = args.entry && args.entry->GameStyle == ENumGameStyle::Guide;
    const bool isCovered = App::UI->GetUI<SettingsView>() || App::UI->GetUI<ModeSelectView>();
    DEZIroReduvav::Instance().ShowBannerAd(!isTutorial && !isCovered);
}

void GameSceneView::OnHide()
{
    // Withdraws the last request of OnFrame, which would otherwise leave the banner on after the
    // screen is gone.
    DEZIroReduvav::Instance().ShowBannerAd(false);
}

void GameSceneView::RejectEntry()
{
    LogKit::E("GameSceneView entry rejected: entry context is missing or expired.");
    _tilesContainer->Hide(); // a hidden node's components don't start
    App::UI->Close<GameSceneView>();
}

// Ignored during a move, which might end the stage behind the pause menu.
void GameSceneView::Pause()
{
    const GameManager& manager = *GameManager::Instance;
    if (GameLogic::Instance().IsGameActive && !manager.isTileAction && !manager.Drag().IsDragging())
        App::UI->OpenAsync<JourneySettingView>();
}

void GameSceneView::ShowStage(int stage)
{
    const InGameData& game = *args.entry;
    const char* key = game.GameStyle == ENumGameStyle::Journey ? "k_journey_level_desc" : "k_stage_num";
    _stage->text = LocalizationUtil::Translate(key, stage);
    _mode->text = GameLogic::Instance().GetModeDesc(game.Mode);
}

void GameSceneView::ShowScore(int score)
{
    _score->text = LocalizationUtil::GroupDigits(score);
    // Keeps the icon 44 units to the left of the score. The offset depends on the text width, so
    // it is computed again for each new text: a score 200 wide gives -100 - 44 = -144.
    _record->position.x = -_score->TextSize().x / 2 - 44;
}

void GameSceneView::ShowTopScore(EModeScoreType type, int score)
{
    Child("obj_top_score")->Show();
    Child("txt_score_type")->text = GameLogic::Instance().GetModeScoreTypeDesc(type);
    Child("txt_top_score")->text = LocalizationUtil::GroupDigits(score);
    // The icon follows the record state at each call, while the sound and glow below also need the
    // entry's check for this score type to pass.
    _record->Show(args.entry->GetBreakRecordType() != EModeScoreType::None);
    if (!args.entry->CheckBreakRecordEffectRecorded(type))
        return;
    AudioManager::PlaySoundByName("break_record");
    _glow->Play("record");
    _glow->Emit("Assets/QNGame/Bundles/Effects/sparks");
}

// The size of the board's background image determines the area of the tiles and the position of the labels
// above it. In the tutorial, the lower part is left free for text.
void GameSceneView::LoadGridBackground()
{
    std::string picture = "Assets/QNGame/Bundles/Textures/Backgrounds/" +
                          GameManager::Instance->gridConfig.gridBackgroundImg + ".png";
    // Without the picture there is no size to lay out by, so the previous background and positions
    // stay as they are.
    if (!Assets::Has(picture))
        return LogKit::E("no background " + picture);
    _boardBackground->sprite = picture;
    Vec2 size = Assets::SizeOf(picture);
    _boardBackground->size = size;
    float textHeight = args.entry->GameStyle == ENumGameStyle::Guide ? 504 : 0;
    for (const Ref<Node>& area : {_tilesContainer, Child("tilesTop")})
    {
        // Shortening the area and moving it up by half of the same amount keeps its upper edge in
        // place. With a picture 1400 high in the tutorial, the area is 896 high and centred at
        // 252, so its top is at 252 + 448 = 700, the top of the picture.
        area->size = size - Vec2{0, textHeight};
        area->position.y = textHeight / 2;
    }
    // Puts the labels 50 above the upper edge of the picture, at 750 for a height of 1400.
    for (const Ref<Node>& label : {_stage, _glow, _mode})
        label->position.y = size.y / 2 + 50;
}

} // namespace game
