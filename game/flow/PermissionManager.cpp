/*
 * Decides when to ask for the notification permission and records the answers.
 * CheckNotificationPermission is the entry point: it starts the first request itself and opens
 * NotificationRequestView for the second. RequestNotificationPermission handles the answer to both
 * and tells them apart by the stored flags, so these must change only after an answer has arrived.
 */
#include "game/flow/PermissionManager.h"

#include "framework/App.h"
#include "framework/core/LogKit.h"
#include "framework/storage/LocalStorageKit.h"
#include "framework/ui/UIKit.h"
#include "game/player/PrefsDefines.h"
#include "game/player/reports/StatisticsManager.h"
#include "game/screens/menu/NotificationRequestView.h"
#include "sdk/core/consent/NotificationManager.h"

namespace game
{

static bool IsSet(const char* key)
{
    return App::LocalStorage->GetData(key, false);
}

bool PermissionManager::CheckNotificationPermission()
{
    constexpr int FirstRequestPlayCount = 4, SecondRequestPlayCount = 4, SecondRequestDaysInterval = 7;
    if (sdk::NotificationManager::Instance().IsNotificationPermissionGranted() ||
        IsSet(PrefsDefines::NotificationPermissionDenied))
        return false;
    if (!IsSet(PrefsDefines::NotificationFirstPermissionRequested))
    {
        if (StatisticsManager::BPlay() < FirstRequestPlayCount)
            return false;
        LogKit::I("First time requesting notification permission...");
        RequestNotificationPermission();
        return true;
    }
    // Counts from the last reset, not from the start. If the first request came at 4 stages, the
    // second needs 8 stages and 7 days.
    const int cleared = StatisticsManager::BPlay() -
                        App::LocalStorage->GetCount(PrefsDefines::NotificationFirstRequestPlayCount);
    if (!IsSet(PrefsDefines::NotificationSecondPermissionRequested) && cleared >= SecondRequestPlayCount &&
        App::LocalStorage->DaysSince(PrefsDefines::NotificationPermissionRequestTimestamp) >=
            SecondRequestDaysInterval)
        App::UI->OpenAsync<NotificationRequestView>();
    // Also returned when the popup was just opened, since true is reserved for the system dialog.
    return false;
}

Task PermissionManager::RequestNotificationPermission()
{
    LogKit::I("Requesting notification permission...");
    const std::string status = co_await sdk::NotificationManager::Instance().RequestNotificationPermission();
    LogKit::I("Notification permission status: " + status);
    if (status.empty()) // the request failed: ask another time, as if the player had closed the popup
    {
        App::UI->Close<NotificationRequestView>();
        co_return ResetSecondRequestData();
    }
    // The first answer is recorded only as given, even if it was a refusal. It also starts the
    // waiting time for the second request.
    if (!IsSet(PrefsDefines::NotificationFirstPermissionRequested))
    {
        App::LocalStorage->SetData(PrefsDefines::NotificationFirstPermissionRequested, true);
        ResetSecondRequestData();
    }
    else if (!IsSet(PrefsDefines::NotificationSecondPermissionRequested))
        ProcessSecondNotificationPermission(status == "granted");
}

void PermissionManager::ProcessSecondNotificationPermission(bool isGranted)
{
    App::UI->Close<NotificationRequestView>();
    App::LocalStorage->SetData(PrefsDefines::NotificationSecondPermissionRequested, true);
    // A refusal here ends all requests, because CheckNotificationPermission tests this flag before
    // anything else.
    App::LocalStorage->SetData(PrefsDefines::NotificationPermissionDenied, !isGranted);
    App::LocalStorage->Save();
}

// Moves both starting points, stages and time, to now. Resetting only one would let the other
// condition count from the earlier request.
void PermissionManager::ResetSecondRequestData()
{
    App::LocalStorage->SetData(PrefsDefines::NotificationFirstRequestPlayCount, StatisticsManager::BPlay());
    App::LocalStorage->SetTimestamp(PrefsDefines::NotificationPermissionRequestTimestamp);
    App::LocalStorage->Save();
}

} // namespace game
