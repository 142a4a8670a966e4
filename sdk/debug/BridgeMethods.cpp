#include "sdk/debug/BridgeMethods.h"

#include "engine/core/Format.h"
#include "engine/core/Texts.h"
#include "sdk/core/account/AccountDataStore.h"
#include "sdk/core/ads/AdsManager.h"
#include "sdk/core/config/RemoteConfigManager.h"
#include "sdk/core/log/Log.h"
#include "sdk/core/log/Secrets.h"
#include "sdk/core/storage/AppProperty.h"

namespace sdk
{

using engine::Future;

static constexpr auto Tag = "ServerWebsocketManager";

template <class Pairs> static KivoMap ToMap(const Pairs& pairs)
{
    KivoMap map;
    for (const auto& [name, value] : pairs)
        map.Set(name, value);
    return map;
}

static Future<KivoValue> RemoteConfig(bool isForced)
{
    if (isForced)
        co_await RemoteConfigManager::Instance().ForceFetch();
    co_return ToMap(RemoteConfigManager::Instance().AllData());
}

// Desktop tools depend on the exact texts of these responses.
static Future<KivoValue> MockAds(KivoMap parameters)
{
    KivoMap wanted;
    std::string told;
    for (const char* name :
         {"force_load_failed", "reward_revenue", "interstitial_revenue", "banner_revenue", "mrec_revenue"})
        if (const KivoValue* value = parameters.Find(name); value && !value->IsNull())
        {
            wanted.Set(name, *value);
            told += (told.empty() ? "" : ", ") + std::string(name) + "=" + value->ToText();
        }
    if (told.empty())
        co_return KivoMap{{"result", "ignore"}, {"message", "Have not mock ads config fields to apply."}};
    Log::D(engine::Format("Mock ads config message count: {0}, parsed values: {1}", parameters.Count(), told),
           Tag);
    try
    {
        co_await AdsManager::Instance().Invoke("setMockAdsConfig", wanted);
        co_return KivoMap{{"result", "success"}, {"message", "Mock ads config applied."}};
    }
    catch (const AdsNotInstalledException&)
    {
    }
    co_return KivoMap{{"result", "failed"}, {"error", "AdsManager is not ready"}};
}

// Accepts a bool or the text "true" or "false" in any case; throws std::invalid_argument for other texts.
static bool ToFlag(const KivoValue& value)
{
    const auto* text = value.If<std::string>();
    if (!text)
        return value.ToBool();
    const std::string word = engine::ToLowerAscii(*text);
    if (word != "true" && word != "false")
        throw std::invalid_argument("'" + *text + "' is neither true nor false");
    return word == "true";
}

void RegisterBridgeMethods(MethodRegistry& methods)
{
    methods.RegisterCallback("client.app.property", [](const KivoMap& parameters) {
        Log::D("App property received: " + RedactSecrets(engine::ToJson(parameters)), Tag);
        KivoList all;
        for (const auto& [key, value] : AppProperty::LoadAllProperties())
            all.push_back(KivoMap{{key, value}});
        return all;
    });
    methods.RegisterCallback("client.remote.config", [](const KivoMap& parameters) {
        Log::D("Remote config received", Tag);
        return RemoteConfig(ToFlag(parameters["force"]));
    });
    methods.RegisterCallback("client.account.info", [](const KivoMap&) {
        Log::D("Account info received", Tag);
        return ToMap(AccountDataStore::Instance().ToKvData());
    });
    methods.RegisterCallback("client.logcat", [](const KivoMap&) {
        Log::D("Logcat received", Tag);
        return KivoList();
    });
    methods.RegisterCallback("client.download.file", [](const KivoMap&) {
        Log::D("Download file received", Tag);
        return KivoMap{{"fileName", "empty"}, {"data", ""}, {"size", 0}};
    });
    methods.RegisterCallback("client.event.emitter", [](const KivoMap& parameters) {
        Log::D("Send event emitter received", Tag);
        Log::D("EventEmitter: " + parameters["eventName"].ToText(), Tag);
        return KivoValue();
    });
    methods.RegisterCallback("client.config.mock.ads", [](const KivoMap& parameters) {
        Log::D("Mock ads config received", Tag);
        return MockAds(parameters);
    });
}

} // namespace sdk
