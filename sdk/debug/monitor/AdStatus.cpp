#include "sdk/debug/monitor/AdStatus.h"

#include "engine/values/Format.h"
#include "sdk/core/ads/AdsManager.h"

namespace sdk
{

using engine::Format;

static constexpr auto Green = "88FF00", Red = "FF0000", Gray = "747474", Yellow = "FFE700";

static std::string ColoredText(const std::string& content, const char* color)
{
    return std::string("<color=#") + color + ">" + content + "</color>";
}

static std::string ToRichText(const std::optional<AdStatusInfo>& info, bool isBanner)
{
    if (!info)
        return ColoredText("not ready", Red);
    switch (info->status)
    {
    case AdStatusType::NotReady:
        return ColoredText("not ready", Gray) + "\n\t" + ColoredText("---", Gray);
    case AdStatusType::Loading:
        return ColoredText("loading...", Yellow) + "\n\tadId: " + info->adUnitId;
    case AdStatusType::Loaded:
        return ColoredText("loaded", Green) + (isBanner ? "\n\tadId: " : "\n\tadUnitId: ") + info->adUnitId;
    case AdStatusType::LoadFailed:
        return ColoredText("failed", Red) + Format("\n\terrorCode: {0}", info->errorCode);
    case AdStatusType::Paid:
        return isBanner ? ColoredText("display", Green) + "\n\tadId: " + info->adUnitId
                        : ColoredText("paid", Green) + Format("\n\trevenue: {0}", info->revenue);
    default:
        return ColoredText("waiting", Gray) +
               "\n\tstatus: " + ColoredText(engine::ToText(info->status), Yellow);
    }
}

std::string AdStatus::CreateMonitorInfo() const
{
    if (!AdsManager::Instance().IsInitialized())
        return ColoredText("AdService not initialized...", Red);
    return "BADS: " + ToRichText(_latest[0], true) + "\nIADS: " + ToRichText(_latest[1], false) +
           "\nRADS: " + ToRichText(_latest[2], false) + "\n";
}

void AdStatus::Report(AdStatusInfo info)
{
    _latest[int(info.adsType)] = std::move(info);
    MonitorInfo.Set(CreateMonitorInfo());
}

// ---------------------------------------------------------------- ad events

static std::string AdUnitIdOf(AdType type)
{
    const std::string& id = AdsManager::Instance().UsualUnitId(type);
    return id.empty() ? "unknown" : id;
}

AdStatus::AdStatus()
{
    AdsManager::Instance().ObservableInitialized().Connect(this, [this](bool isReady) {
        if (!isReady)
            return;
        MonitorInfo.Set(CreateMonitorInfo());
        for (AdType type : {AdType::Banner, AdType::Interstitial, AdType::Rewarded})
            Observe(type);
    });
}

engine::Task AdStatus::Observe(AdType type)
{
    const std::shared_ptr<Ads> ads = co_await AdsManager::Instance().GetAds(type);
    if (!ads)
        co_return;
    auto report = [this, type](AdStatusType status, const KivoMap& details = {}) {
        Report({type, status, details["ad_unit_name"].ToText(AdUnitIdOf(type)),
                int(details["ad_error_code"].ToInt())});
    };
    using enum AdStatusType;
    if (ads->IsLoaded())
        report(Loaded);
    ads->state.Connect(this, [=](AdState state) {
        if (state == AdState::Loading)
            report(Loading);
    });
    ads->loadRequested.Connect(this, [=](AdCause cause) {
        if (!IsSuccess(cause)) // raises no loadFailed
            report(LoadFailed);
    });
    ads->disposed.Connect(this, [=, this] {
        report(NotReady);
        Observe(type); // the next one
    });
    ads->loaded.Connect(this, [=](const KivoMap& details) { report(Loaded, details); });
    ads->loadFailed.Connect(this, [=](const KivoMap& details) { report(LoadFailed, details); });
    if (type == AdType::Banner)
        ads->clicked.Connect(this, [=] { report(Clicked); });
    else
    {
        // The monitor shows an ad that failed to display like one that failed to load.
        ads->displayFailed.Connect(this, [=](const KivoMap& details) { report(LoadFailed, details); });
        ads->hidden.Connect(this, [=] { report(Closed); });
    }
}

} // namespace sdk
