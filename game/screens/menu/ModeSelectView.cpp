/*
 * Lets the player pick the mode of a new Classic game and warns if a saved game would end through
 * it. OnEnter labels the mode buttons with their grid sizes and connects those that GameLogic
 * allows. A tap goes through StartGame, which lets a single start through and hands over to
 * GameLogic.
 */
#include "game/screens/menu/ModeSelectView.h"

#include "game/board/ConfigManager.h"
#include "game/flow/GameLogic.h"
#include "game/player/LocalizationUtil.h"
#include "game/player/reports/StatisticsManager.h"
#include "game/screens/common/Popup.h"
#include "game/services/AudioManager.h"

namespace game
{

using enum ENumGameMode;
using Utility::UIButton::AddButtonListener;

void ModeSelectView::OnEnter()
{
    const ConfigManager& configs = ConfigManager::Instance();
    // Hard has two buttons: the red one for when it is unlocked and the grey one for when it is
    // locked. Both get the grid size here, and one of them is hidden below.
    for (auto [name, mode] : {std::pair{"btn_green_bg", Easy},
                              {"btn_Purple_bg", Normal},
                              {"btn_red_bg", Hard},
                              {"btn_grey_bg", Hard}})
    {
        const GridConfig& grid = configs.GetModeConfig(mode)->gridConfig;
        Child(name)->Child("note")->text = Format("{0}x{1}", grid.gridWidth, grid.gridHeight);
        // A mode that can't be selected gets no listener, so a tap on the grey button starts
        // nothing while Hard is locked.
        if (GameLogic::Instance().CheckModeCanSelect(mode))
            AddButtonListener(Child(name), this, [this, mode] { StartGame(mode); });
    }
    bool isHardOpen = GameLogic::Instance().CheckModeCanSelect(Hard);
    Child("btn_red_bg")->Show(isHardOpen);
    Child("btn_grey_bg")->Show(!isHardOpen);
    Child("text_unlock")->Show(!isHardOpen);
    Child("text_unlock")->text =
        LocalizationUtil::Translate("k_mode_hard_unlock_condition", configs.hardModeConfig.unlockStage);
    ShowReplacedGame();
    CloseOnTap(this);
    AudioManager::PlaySoundByName("popup_open");
}

void ModeSelectView::OnExit()
{
    AudioManager::PlaySoundByName("popup_close");
}

void ModeSelectView::ShowReplacedGame()
{
    const GameLogic& logic = GameLogic::Instance();
    auto saved = logic.TryGetSavedGameData(ENumGameStyle::Classic);
    // Without a saved game there is nothing to lose, so the warning stays hidden and its text is
    // left alone.
    Child("text_ends_game")->Show(saved.has_value());
    if (saved)
        Child("text_ends_game")->text =
            LocalizationUtil::Translate("k_mode_ends_game", logic.GetModeDesc(saved->Mode), saved->Stage);
}

// GameLogic or GameState closes this popup. Until then, further taps are ignored.
void ModeSelectView::StartGame(ENumGameMode mode)
{
    // The flag is never reset, so this popup can start one game at most.
    if (std::exchange(_isStartingGame, true))
        return;
    StatisticsManager::LogUserActionPlayMode(ENumGameStyle::Classic, mode);
    GameLogic::Instance().StartClassic(mode);
}

} // namespace game
