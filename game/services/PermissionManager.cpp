/*
 * Decides when to ask for notification permission and records the answers in local storage.
 * CheckNotificationPermission either starts the system request or opens NotificationRequestView,
 * depending on which requests have been made. RequestNotificationPermission serves both rounds and
 * tells them apart by the same stored flags, so these must be set only once an answer is there.
 */
#include "game/services/PermissionManager.h"

#include "framework/App.h"
#include "framework/core/LogKit.h"
#include "framework/storage/LocalStorageKit.h"
#include "framework/ui/UIKit.h"
#include "game/flow/player/PrefsDefines.h"
#include "game/screens/menu/NotificationRequestView.h"
#include "game/services/StatisticsManager.h"
#include "sdk/core/consent/NotificationManager.h"

namespace game
{

using namespace PrefsDefines;

static bool Holds(const char* key)
{
    return App::LocalStorage->GetData(key, false);
}

bool PermissionManager::CheckNotificationPermission()
{
    constexpr int FirstRequestPlayCount = 4, SecondRequestPlayCount = 4, SecondRequestDaysInterval = 7;
    if (sdk::NotificationManager::Instance().IsNotificationPermissionGranted() ||
        Holds(NotificationPermissionDenied))
        return false;
    // The first round needs 4 cleared stages. The request isn't awaited: the caller gets true
    // while the answer is still to come.
    if (!Holds(NotificationFirstPermissionRequested))
    {
        if (StatisticsManager::BPlay() < FirstRequestPlayCount)
            return false;
        LogKit::I("First time requesting notification permission...");
        RequestNotificationPermission();
        return true;
    }
    // Counted from the first request or the latest reset: if that was at 5 cleared stages, the
    // view can open from 9 on, provided that 7 days have passed as well.
    const int cleared =
        StatisticsManager::BPlay() - App::LocalStorage->GetCount(NotificationFirstRequestPlayCount);
    if (!Holds(NotificationSecondPermissionRequested) && cleared >= SecondRequestPlayCount &&
        App::LocalStorage->DaysSince(NotificationPermissionRequestTimestamp) >= SecondRequestDaysInterval)
        App::UI->OpenAsync<NotificationRequestView>();
    // Also false when the view has just opened, since that is the game's own popup and not the
    // system's request.
    return false;
}

Task PermissionManager::RequestNotificationPermission()
{
    LogKit::I("Requesting notification permission...");
    const std::string status = co_await sdk::NotificationManager::Instance().RequestNotificationPermission();
    LogKit::I("Notification permission status: " + status);
    // The first answer only starts the wait for the second round, whatever it was; a granted
    // permission is noticed by the next check itself.
    if (!Holds(NotificationFirstPermissionRequested))
    {
        App::LocalStorage->SetData(NotificationFirstPermissionRequested, true);
        // Its Save also stores the flag set just above.
        ResetSecondRequestData();
    }
    else if (!Holds(NotificationSecondPermissionRequested))
        ProcessSecondNotificationPermission(status == "granted");
}

void PermissionManager::ProcessSecondNotificationPermission(bool isGranted)
{
    App::UI->Close<NotificationRequestView>();
    App::LocalStorage->SetData(NotificationSecondPermissionRequested, true);
    // Setting this after a refusal ends all later checks early.
    App::LocalStorage->SetData(NotificationPermissionDenied, !isGranted);
    App::LocalStorage->Save();
}

// Restarts both waits, the stage count and the days, so postponing costs the full interval again.
void PermissionManager::ResetSecondRequestData()
{
    App::LocalStorage->SetData(NotificationFirstRequestPlayCount, StatisticsManager::BPlay());
    App::LocalStorage->SetTimestamp(NotificationPermissionRequestTimestamp);
    App::LocalStorage->Save();
}

} // namespace game
