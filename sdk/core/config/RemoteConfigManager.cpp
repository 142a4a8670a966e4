#include "sdk/core/config/RemoteConfigManager.h"

#include "engine/core/Format.h"
#include "engine/host/Device.h"
#include "engine/host/Files.h"
#include "sdk/core/start/KivoSdk.h"

namespace sdk
{

static constexpr auto Tag = "RemoteConfig";

void RemoteConfigManager::Prepare()
{
    _snapshot.Set({.IsActive = true});
}

void RemoteConfigManager::Initialize()
{
    FetchAndActivate();
}

engine::Task RemoteConfigManager::ForceFetch()
{
    FetchAndActivate();
    return {};
}

void RemoteConfigManager::FetchAndActivate()
{
    RemoteConfigSnapshot next = _snapshot.Get();
    next.LastFetchStatus = RemoteConfigLastFetchStatus::Failure;
    const std::string& folder = engine::ThisDevice().dataFolder;
    if (auto text = folder.empty() ? std::nullopt : engine::Files::Read(folder + "/remote_config.json"))
    {
        std::map<std::string, engine::JsonText> values;
        engine::JsonResult result = engine::FromJson(*text, values);
        if (result)
            next = {true, RemoteConfigLastFetchStatus::Success, std::move(values)};
        else
            KivoSdk::CrashCaptured(
                {Tag,
                 "Unable to fetch remote config. Cached or default values will be used! " + result.error});
    }
    Log::I("FetchAndActiveTask result:" + engine::ToText(next.LastFetchStatus), Tag);
    _snapshot.Set(std::move(next));
}

std::string RemoteConfigManager::GetString(const std::string& key, const std::string& otherwise) const
{
    for (const auto* values : {&_snapshot.Get().Values, &KivoSdk::RemoteConfigDefaults()})
        if (auto found = values->find(key); found != values->end())
            return found->second.text;
    return otherwise;
}

} // namespace sdk
