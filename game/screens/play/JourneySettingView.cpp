/*
 * Builds the pause menu and carries out its choices. Each button closes the menu first and then
 * runs its action: nothing more for resuming, or a restart, the settings, or leaving the game.
 * Replay is offered in Journey games only.
 */
#include "game/screens/play/JourneySettingView.h"

#include "game/board/GameManager.h"
#include "game/flow/GameLogic.h"
#include "game/flow/LaunchState.h"
#include "game/player/reports/StatisticsManager.h"
#include "game/screens/common/Popup.h"
#include "game/screens/menu/SettingsView.h"
#include "game/screens/play/GameSceneView.h"

namespace game
{
namespace
{

void StartOver()
{
    // Logged before the retry, so that the tile count is that of the board being given up.
    StatisticsManager::LogUserActionJourneyRefreshClk(GameLogic::Instance().InGameData->StageName,
                                                      GameManager::Instance->board.GetTileCount());
    GameLogic::Instance().RetryStage(true);
}

void OpenSettings()
{
    StatisticsManager::LogUserActionSettingClk("game");
    const auto& game = GameLogic::Instance().InGameData;
    App::UI->OpenAsync<SettingsView>({.startStyle = game ? game->GameStyle : ENumGameStyle::Journey});
}

// The game screen fades out together with the pause menu.
Task LeaveGame()
{
    // The fade is awaited before the game ends, so the screen is already invisible when the
    // procedure changes.
    if (Ref<GameSceneView> screen = App::UI->GetUI<GameSceneView>())
        co_await screen->node.FadeTo(0, 0.2f);
    // EndGame returns the style of the game it ended, which decides the menu page to open.
    bool isJourney = GameLogic::Instance().EndGame(EEndPath::Exit) == ENumGameStyle::Journey;
    App::ChangeProcedure<LaunchState>({.mode = isJourney ? EMainBarMode::Journey : EMainBarMode::Classic});
}

} // namespace

void JourneySettingView::OnEnter()
{
    const auto& game = GameLogic::Instance().InGameData;
    Child("btn_replay")->Show(game && game->GameStyle == ENumGameStyle::Journey);
    CloseOnTap(this);
    const std::pair<const char*, std::function<void()>> actions[]{
        {"btn_top", [] {}}, {"btn_replay", StartOver}, {"btn_setting", OpenSettings}, {"btn_out", LeaveGame}};
    // The action is captured by copy because the array is gone once OnEnter returns.
    for (const auto& [button, action] : actions)
        Utility::UIButton::AddButtonListener(Child(button), this, [action] {
            App::UI->Close<JourneySettingView>();
            action();
        });
}

} // namespace game
