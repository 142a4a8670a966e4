#include "sdk/core/config/RemoteConfigManager.h"

#include "engine/core/Format.h"
#include "engine/host/Device.h"
#include "engine/host/Files.h"
#include "engine/host/Writer.h"
#include "sdk/core/start/KivoSdk.h"

namespace sdk
{

static constexpr auto Tag = "RemoteConfig";
static constexpr auto FetchedFile = "fetched_config.json";

static std::string PathOf(const std::string& file)
{
    return engine::ThisDevice().dataFolder + "/" + file;
}

static std::optional<std::string> Read(const std::string& file)
{
    return engine::ThisDevice().dataFolder.empty() ? std::nullopt : engine::Files::Read(PathOf(file));
}

// None when the text is damaged, which is reported.
static std::optional<std::map<std::string, engine::JsonText>> ValuesIn(const std::string& text,
                                                                       const std::string& failure)
{
    std::map<std::string, engine::JsonText> values;
    engine::JsonResult result = engine::FromJson(text, values);
    if (result)
        return values;
    KivoSdk::CrashCaptured({Tag, failure + " " + result.error});
    return {};
}

void RemoteConfigManager::Prepare()
{
    RemoteConfigSnapshot first{.IsActive = true};
    _kept = Read(FetchedFile).value_or("{}");
    if (auto values = ValuesIn(_kept, "Cached remote config is damaged. Default values will be used!"))
        first.Values = std::move(*values);
    _snapshot.Set(std::move(first));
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
    if (auto text = Read("remote_config.json"))
        if (auto values =
                ValuesIn(*text, "Unable to fetch remote config. Cached or default values will be used!"))
        {
            next = {true, RemoteConfigLastFetchStatus::Success, std::move(*values)};
            Keep(*text);
        }
    Log::I("FetchAndActiveTask result:" + engine::ToText(next.LastFetchStatus), Tag);
    _snapshot.Set(std::move(next));
}

void RemoteConfigManager::Keep(const std::string& fetched)
{
    if (std::exchange(_kept, fetched) != fetched)
        engine::Writer::Instance().Write(PathOf(FetchedFile), fetched);
}

std::string RemoteConfigManager::GetString(const std::string& key, const std::string& otherwise) const
{
    for (const auto* values : {&_snapshot.Get().Values, &KivoSdk::RemoteConfigDefaults()})
        if (auto found = values->find(key); found != values->end())
            return found->second.text;
    return otherwise;
}

} // namespace sdk
