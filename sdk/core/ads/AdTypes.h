#pragma once

#include <functional>
#include <string>

// Ad types shared by the SDK core, the ads SDK and the game. Enum values are fixed: don't renumber them.
namespace sdk
{

enum class AdType { Banner, Interstitial, Rewarded, Mrec, Native, Unknown };

enum class AdState { Created, Loading, Failed, Loaded, Unknown = -100 };

// Result of loading or showing an ad.
enum class AdCause {
    Success,
    DelayedSuccess, // shown after waiting for it to load
    DisplayFailed,
    AlreadyLoaded,
    LoadFailed,
    RequestFailed,
    DisabledScene,
    AdsDisabled,
    InvalidRequest,
    TooFrequent,
    Canceled,
    InternalError,
    LoadTimeout,
    RewardedFailed, // closed before the reward was earned
    UnknownError,
    LifecycleError,
    ShowTimeout,
    Conflict, // another full-screen ad is being shown
    Ignore = 19,
    SdkNotReady,
    NoResponse,
    NotImpl,
    InvalidInstance,
    AdsIncomplete,
    FakeAds, // this ad type is not available
    NotReady,
    ImpCap // rejected by the game's AdsChecker
};
inline bool IsSuccess(AdCause cause)
{
    return cause == AdCause::Success || cause == AdCause::DelayedSuccess;
}
std::string ToOpportunityResult(AdCause cause); // for analytics: "preload_success", "unknown_loadfailed"

struct AdsResult
{
    AdType Type = AdType::Unknown;
    AdCause Cause = AdCause::UnknownError;

    bool IsSuccess() const { return sdk::IsSuccess(Cause); }
};

// Callback of the game that returns whether an ad may be shown now.
using AdsChecker = std::function<bool()>;
bool Allows(const AdsChecker& checker); // true also without a checker, and if it throws

// Banner size in density-independent pixels (160 per inch).
inline constexpr float BannerWidth = 320, BannerHeight = 50;

} // namespace sdk
