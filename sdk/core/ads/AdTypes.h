#pragma once

#include <functional>
#include <string>

// The words in which the SDK, what shows advertisements, and the game talk about them. The numbers are fixed.
namespace sdk
{

enum class AdType { Banner, Interstitial, Rewarded, Mrec, Native, Unknown };

enum class AdState { Created, Loading, Failed, Loaded, Unknown = -100 };

// How it went.
enum class AdCause {
    Success,
    DelayedSuccess, // after a wait for it to load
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
    RewardedFailed, // closed before the reward
    UnknownError,
    LifecycleError,
    ShowTimeout,
    Conflict, // another one is still on the screen
    Ignore = 19,
    SdkNotReady,
    NoResponse,
    NotImpl,
    InvalidInstance,
    AdsIncomplete,
    FakeAds, // there is none of that type
    NotReady,
    ImpCap // the game's own rules said no
};
inline bool IsSuccess(AdCause cause)
{
    return cause == AdCause::Success || cause == AdCause::DelayedSuccess;
}
std::string ToOpportunityResult(AdCause cause); // in reports: "preload_success", "unknown_loadfailed"

struct AdsResult
{
    AdType Type = AdType::Unknown;
    AdCause Cause = AdCause::UnknownError;

    bool IsSuccess() const { return sdk::IsSuccess(Cause); }
};

// The game's own rule, asked just before one is shown. It is `AdsValidator`, too.
using AdsChecker = std::function<bool()>;

// Of a banner on any phone, in units of which 160 make an inch.
inline constexpr float BannerWidth = 320, BannerHeight = 50;

} // namespace sdk
