/*
 * Shows the top scores of one Classic mode at a time, with a tab for each mode. OnEnter connects
 * the tabs and starts with Easy; from then on, a tap leads to ShowMode, which marks the tab and
 * replaces all the values.
 */
#include "game/screens/menu/StatisticsView.h"

#include "game/player/LocalizationUtil.h"
#include "game/player/PlayerData.h"
#include "game/player/reports/StatisticsManager.h"
#include "game/screens/common/Popup.h"
#include "game/services/AudioManager.h"

namespace game
{

using Utility::UIButton::AddButtonListener;

void StatisticsView::OnEnter()
{
    StatisticsManager::LogUserActionStatisticsImp();
    for (const Tab& tab : _tabs)
        AddButtonListener(tab.button, this, [this, mode = tab.mode] {
            // Logged here and not in ShowMode, so that the initial display of Easy doesn't count
            // as a tap.
            StatisticsManager::LogUserActionStatisticsTabClk(mode);
            ShowMode(mode);
        });
    CloseOnTap(this);
    ShowMode(ENumGameMode::Easy);
    AudioManager::PlaySoundByName("popup_open");
}

void StatisticsView::OnExit()
{
    AudioManager::PlaySoundByName("popup_close");
}

void StatisticsView::ShowMode(ENumGameMode mode)
{
    for (const Tab& tab : _tabs)
        tab.button->Child("SelectBtn")->Show(tab.mode == mode);
    // The result is dereferenced without a test, so PlayerData must have an entry for each mode in
    // _tabs, even before its first game.
    const ModeTopData& top = *PlayerData::Instance().GetModeTopData(mode);
    for (auto [name, value] : {std::pair{"txt_daily", top.daily.topScore},
                               {"txt_weekly", top.weekly.topScore},
                               {"txt_monthly", top.monthly.topScore},
                               {"txt_yearly", top.yearly.topScore},
                               {"txt_career", top.allTimeTopScore},
                               {"txt_career_stage", top.onceCareerTopStage}})
        Child(name)->text = LocalizationUtil::GroupDigits(value);
}

} // namespace game
