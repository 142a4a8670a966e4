/*
 * Turns the cause of an ad result into the text that analytics receives, and asks the game's
 * optional checker whether an ad may be shown.
 */
#include "sdk/core/ads/AdTypes.h"

#include "engine/values/Format.h"
#include "engine/values/Texts.h"
#include "sdk/core/log/Log.h"

namespace sdk
{

std::string ToOpportunityResult(AdCause cause)
{
    switch (cause)
    {
    case AdCause::Success:
        return "preload_success";
    case AdCause::DelayedSuccess:
        return "delayed_success";
    case AdCause::RequestFailed:
        return "request_failed";
    case AdCause::DisabledScene:
        return "disabled_scene";
    case AdCause::InvalidRequest:
        return "invalid_request";
    case AdCause::TooFrequent:
        return "too_frequent";
    case AdCause::Canceled:
        return "user_cancel";
    case AdCause::LoadTimeout:
        return "load_timeout";
    case AdCause::Conflict:
        return "conflict";
    case AdCause::SdkNotReady:
        return "sdk_not_ready";
    case AdCause::InvalidInstance:
        return "invalid_instance";
    case AdCause::ImpCap:
        return "imp_cap";
    // Causes without a text of their own can still be told apart: DisplayFailed becomes
    // "unknown_displayfailed".
    default:
        return "unknown_" + engine::ToLowerAscii(engine::ToText(cause));
    }
}

bool Allows(const AdsChecker& checker)
{
    try
    {
        // The test for an empty checker comes first: calling one would throw
        // std::bad_function_call, which would be logged below as an error of the checker.
        return !checker || checker();
    }
    catch (const std::exception& error)
    {
        Log::W("checker Invoke exception:", "Ads", &error);
    }
    return true;
}

} // namespace sdk
