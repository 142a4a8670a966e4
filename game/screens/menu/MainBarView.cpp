/*
 * Switches between the pages of the main menu and keeps the tab bar in step with them. A tap on a
 * tab doesn't show its page directly: it asks MainBarLogic to change the mode, and ShowTab reacts
 * to the event OnChangeMainBarMode. The same path selects the first tab in OnEnter, so the
 * listener must be registered before that request. ShowLocks follows the remote config
 * independently of the tabs.
 */
#include "game/screens/menu/MainBarView.h"

#include "framework/App.h"
#include "framework/ui/UIButton.h"
#include "framework/ui/UIKit.h"
#include "game/flow/JourneyLogic.h"
#include "game/flow/MainBarLogic.h"
#include "game/player/EventDefines.h"
#include "game/player/reports/StatisticsManager.h"
#include "game/screens/menu/SettingsView.h"
#include "game/screens/menu/StatisticsView.h"
#include <algorithm>

namespace game
{

using Utility::UIButton::AddButtonListener;

void MainBarView::OnEnter()
{
    App::Event->AddEvent(EventDefines::OnChangeMainBarMode, this, &MainBarView::ShowTab);
    for (const Tab& tab : _tabs)
        AddButtonListener(tab.button, this,
                          [mode = tab.mode] { MainBarLogic::Instance().ChangeMainMode(mode); });
    AddButtonListener(Child("btn_setting"), this, &MainBarView::OpenSettings);
    AddButtonListener(Child("btn_statistics"), this, [] {
        StatisticsManager::LogUserActionStatisticsClk();
        App::UI->OpenAsync<StatisticsView>();
    });
    App::Event->AddEvent(EventDefines::OnRemoteConfigFetched, this, &MainBarView::ShowLocks);
    ShowLocks();
    // Comes last, so that the listeners and locks are ready when the first page appears.
    MainBarLogic::Instance().ChangeMainMode(
        args.mode == EMainBarMode::None ? MainBarLogic::Instance().MainMode : args.mode, true);
}

void MainBarView::ShowTab(EMainBarMode mode)
{
    // An unknown mode is logged but doesn't end the method: no tab matches it, so both pages are
    // hidden and both tabs look unselected.
    if (std::ranges::find(_tabs, mode, &Tab::mode) == std::end(_tabs))
        LogKit::E("Unknown main bar mode: " + ToText(mode));
    for (const Tab& tab : _tabs)
    {
        tab.page->Show(tab.mode == mode);
        // Starts from transparent at every change, so the page that becomes visible fades in
        // within 0.2 seconds.
        tab.page->alpha = 0;
        tab.page->FadeTo(1, 0.2f);
        tab.button->Child("select")->Show(tab.mode == mode);
        tab.button->Child("unSelect")->Show(tab.mode != mode);
    }
    Child("btn_statistics")->Show(mode == EMainBarMode::Classic);
    App::Event->DispatchEvent(EventDefines::OnBackgroundImageChange, 2);
}

void MainBarView::ShowLocks()
{
    for (const Ref<Node>& lock : Child("obj_bottom")->FindAll("icon_lock_02"))
        lock->Show(!JourneyLogic::IsJourneyAvailable());
}

void MainBarView::OpenSettings()
{
    bool isJourney = MainBarLogic::Instance().MainMode == EMainBarMode::Journey;
    StatisticsManager::LogUserActionSettingClk(isJourney ? "journey" : "main");
    App::UI->OpenAsync<SettingsView>(
        {.startStyle = isJourney ? ENumGameStyle::Journey : ENumGameStyle::Classic});
}

} // namespace game
