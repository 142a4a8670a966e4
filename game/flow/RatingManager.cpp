/*
 * Decides when to show the rating popup and handles the answer. ShowRating follows the rules of
 * the remote config, while ForceRating skips them; both stop once the store's rating request has
 * succeeded. ProcessResult then sends the player either to a mail or, at the full number of stars,
 * to the store rating.
 */
#include "game/flow/RatingManager.h"

#include "framework/App.h"
#include "framework/core/LogKit.h"
#include "framework/storage/LocalStorageKit.h"
#include "framework/ui/UIKit.h"
#include "game/player/LocalizationUtil.h"
#include "game/player/PlayerData.h"
#include "game/player/PrefsDefines.h"
#include "game/player/RemoteConfigManager.h"
#include "game/player/reports/StatisticsManager.h"
#include "game/screens/menu/RatingView.h"
#include "sdk/core/device/StoreReview.h"
#include "sdk/core/start/PlatformServices.h"

namespace game
{

using LocalizationUtil::Translate;

static constexpr int MaxStars = 5;

RatingManager::RatingManager()
{
    const LocalStorageKit& storage = *App::LocalStorage;
    LogKit::I(Format("RatingManager Init... InAppFinish: {0}, ShowBPlay: {1}, StarNum: {2}, ShowTimes: {3}",
                     storage.GetData(PrefsDefines::RatingInAppFinish, false),
                     storage.GetCount(PrefsDefines::RatingShowBPlay),
                     storage.GetCount(PrefsDefines::RatingStarNum),
                     storage.GetCount(PrefsDefines::RatingShowTimes)));
}

bool RatingManager::IsFinished() const
{
    const bool isFinished = App::LocalStorage->GetData(PrefsDefines::RatingInAppFinish, false);
    if (isFinished)
        LogKit::I("[Rating] In-App Rating already finished, no Rating shown.");
    return isFinished;
}

bool RatingManager::CheckCanShowRating() const
{
    const auto& config = RemoteConfigManager::Instance().rateUs;
    const LocalStorageKit& storage = *App::LocalStorage;
    // Without a config there is no popup, and five stars end the regular popups for good.
    if (!config || storage.GetCount(PrefsDefines::RatingStarNum) == MaxStars)
        return false;
    // The first popup is measured from the installation and the total of cleared stages. Later
    // ones are measured from the last popup, and each time both days and stages must be reached.
    if (storage.GetCount(PrefsDefines::RatingShowTimes) == 0)
        return PlayerData::Instance().GetDaysSinceFirstInstall() >= config->first_gap_days &&
               StatisticsManager::BPlay() >= config->first_levels;
    return storage.DaysSince(PrefsDefines::RatingLastShowTimestamp) >= config->follow_gap_days &&
           StatisticsManager::BPlay() - storage.GetCount(PrefsDefines::RatingShowBPlay) >=
               config->follow_levels;
}

bool RatingManager::ShowRating()
{
    if (!CheckCanShowRating())
    {
        LogKit::W("[Rating] CheckCanShowRating return false, no Rating shown.");
        return false;
    }
    if (IsFinished())
        return false;
    // Counted here and not in Open, so forced popups leave the count alone. Open also saves this
    // change.
    App::LocalStorage->SetData(PrefsDefines::RatingShowTimes,
                               App::LocalStorage->GetCount(PrefsDefines::RatingShowTimes) + 1);
    Open();
    return true;
}

// Still renews the time and stage count in Open, so a forced popup delays the next regular
// follow-up.
bool RatingManager::ForceRating()
{
    if (IsFinished())
        return false;
    Open();
    return true;
}

void RatingManager::Open()
{
    App::UI->OpenAsync<RatingView>();
    App::LocalStorage->SetData(PrefsDefines::RatingShowBPlay, StatisticsManager::BPlay());
    App::LocalStorage->SetTimestamp(PrefsDefines::RatingLastShowTimestamp);
    App::LocalStorage->Save();
}

void RatingManager::ProcessResult(int stars, const std::string& message)
{
    LogKit::I(Format("[Rating] OnKivoRatingResult star:{0}, message: {1}", stars, message));
    // Has to run before the new stars are stored, because it also reports the previous number.
    StatisticsManager::LogUserActionRateTabClk(stars,
                                               App::LocalStorage->GetCount(PrefsDefines::RatingStarNum));
    App::LocalStorage->SetData(PrefsDefines::RatingStarNum, stars);
    App::LocalStorage->Save();
    // Fewer than five stars open a mail to support, with a default text if the player wrote
    // nothing. Five stars lead to the store after the configured delay.
    if (stars < MaxStars)
        PlayerData::Instance().ContactUs(Translate("k_mail_content_title"),
                                         message.empty() ? Translate("k_mail_content_tip") : message);
    else if (const auto& config = RemoteConfigManager::Instance().rateUs)
        _inAppRating = ShowInAppRating(float(config->interval_in_app));
}

Task RatingManager::ShowInAppRating(float delay)
{
    co_await Seconds(delay);
    auto store = sdk::PlatformServices::Find<sdk::IStoreReview>();
    // A platform without a store takes the same path as a failed request.
    const std::string error = store ? co_await store->RequestReview() : "there is no store";
    LogKit::I("[Rating] In App Rating success: " + ToText(error.empty()));
    if (!error.empty())
        co_return LogKit::W("[Rating] Google Rating API error: " + error);
    // Set only after success. After a failure the stored five stars still block ShowRating, but
    // ForceRating can open the popup again.
    App::LocalStorage->SetData(PrefsDefines::RatingInAppFinish, true);
    App::LocalStorage->Save();
}

} // namespace game
