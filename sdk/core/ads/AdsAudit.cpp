#include "sdk/core/ads/AdsAudit.h"

#include "engine/tasks/Clock.h"
#include "sdk/core/ads/AdReports.h"
#include "sdk/core/ads/AdsManager.h"
#include "sdk/core/analytics/KivoAnalytics.h"
#include "sdk/core/start/KivoSdk.h"
#include "sdk/core/storage/AppProperty.h"

namespace sdk
{

// Figures are in ms, and stored for the next run. Those of interstitials have an i in their name, "ar_ci", those
// of rewarded ads an r and those of native ones an n.
static PropertyKey KeyOf(const std::string& figure)
{
    return PropertyKey::General(figure == "ai_ad" ? "ads_init_to_available" : "ads_" + figure, "ads_audit");
}

void AdsAudit::ReportLastRun()
{
    KivoMap parameters{{"item_category", "ads_audit"}};
    for (const char* figure : {"ar_ci", "ar_cr", "ar_cn", "si_il", "ap_il", "ai_il", "si_rl", "ap_rl",
                               "ai_rl", "si_nl", "ap_nl", "ai_nl", "ai_ad"})
        parameters.Set(figure, AppProperty::Get(KeyOf(figure), 0LL));
    AppProperty::RemoveAllWithTag("ads_audit");
    KivoAnalytics::Instance().LogEvent("kivosdk_ads", parameters);
}

void AdsAudit::SetInitToAvailable(long long milliseconds)
{
    AppProperty::Set(KeyOf("ai_ad"), milliseconds);
}

void AdsAudit::Observe(Ads& ads)
{
    static const std::map<AdType, std::string> letters{
        {AdType::Interstitial, "i"}, {AdType::Rewarded, "r"}, {AdType::Native, "n"}};
    const auto letter = letters.find(ads.Type);
    if (letter == letters.end())
        return;
    const std::string type = letter->second;
    auto loadedAt = std::make_shared<double>(engine::Clock::Real());
    ads.loaded.Connect(&ads, [=] {
        *loadedAt = engine::Clock::Real();
        // Only the first one of this run is stored.
        const AdsManager& manager = AdsManager::Instance();
        AppProperty::GetOrCreate(KeyOf("si_" + type + "l"), KivoSdk::ElapsedSinceSdkInitInMillis());
        AppProperty::GetOrCreate(KeyOf("ap_" + type + "l"), manager.ElapsedSincePrepareInMillis());
        AppProperty::GetOrCreate(KeyOf("ai_" + type + "l"), manager.ElapsedSinceInitInMillis());
    });
    ads.displayed.Connect(&ads, [=] {
        const PropertyKey total = KeyOf("ar_c" + type);
        AppProperty::Set(total, AppProperty::Get(total, 0LL) + AdReports::MillisecondsSince(*loadedAt));
    });
}

} // namespace sdk
