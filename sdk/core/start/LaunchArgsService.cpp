/*
 * Looks up launch arguments in one shared map and reads them as text or as a flag. A missing
 * argument stays distinct from a false one, so callers choose the default.
 */
#include "sdk/core/start/LaunchArgsService.h"

#include "engine/tree/Service.h"
#include "engine/values/Texts.h"
#include <algorithm>

namespace sdk
{

LaunchArgsService::LaunchArgsBundle& LaunchArgsService::Bundle()
{
    return engine::The<LaunchArgsBundle>();
}

std::optional<std::string> LaunchArgsService::GetString(const std::string& key)
{
    auto found = Bundle().find(key);
    return found == Bundle().end() ? std::nullopt : std::optional(found->second);
}

std::optional<bool> LaunchArgsService::GetBool(const std::string& key)
{
    // A missing key becomes "", which matches neither list below and so gives nullopt, like "yes"
    // does.
    const std::string text = engine::ToLowerAscii(GetString(key).value_or(""));
    if (text == "true" || text == "1")
        return true;
    if (text == "false" || text == "0")
        return false;
    return {};
}

bool LaunchArgsService::AreMockAdsEnabled()
{
    return GetBool("kivo_debug").value_or(false) && GetBool("kivo_enable_mock").value_or(false);
}

} // namespace sdk
