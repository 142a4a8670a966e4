#include "sdk/debug/BridgeMethods.h"

#include "engine/values/Format.h"
#include "engine/values/Texts.h"
#include "sdk/core/account/AccountDataStore.h"
#include "sdk/core/ads/AdsManager.h"
#include "sdk/core/config/RemoteConfigManager.h"
#include "sdk/core/log/Log.h"
#include "sdk/core/log/Secrets.h"
#include "sdk/core/storage/AppProperty.h"
#include <cmath>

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

// Accepts a bool, a number, null or the text "true" or "false" in any case; otherwise throws
// std::invalid_argument.
static bool ToFlag(const KivoValue& value)
{
    if (!value.If<std::string>() && !value.If<KivoList>() && !value.If<KivoMap>())
        return value.ToBool();
    const std::string word = engine::ToLowerAscii(value.ToText());
    if (word != "true" && word != "false")
        throw std::invalid_argument("'" + value.ToText() + "' is neither true nor false");
    return word == "true";
}

static double ToNumber(const KivoValue& value)
{
    const double number = value.ToDouble(NAN);
    if (std::isnan(number))
        throw std::invalid_argument("'" + value.ToText() + "' is no number");
    return number;
}

// Returns the settings among the parameters. Throws std::invalid_argument if one has an invalid value.
static KivoMap ReadMockAds(const KivoMap& parameters)
{
    KivoMap settings;
    if (const KivoValue& flag = parameters["force_load_failed"]; !flag.IsNull())
        settings.Set("force_load_failed", ToFlag(flag));
    for (const char* name : {"reward_revenue", "interstitial_revenue", "banner_revenue", "mrec_revenue"})
        if (const KivoValue& revenue = parameters[name]; !revenue.IsNull())
            settings.Set(name, ToNumber(revenue));
    return settings;
}

// Desktop tools depend on the exact texts of these responses.
static Future<KivoValue> MockAds(KivoMap parameters)
{
    KivoMap settings;
    try
    {
        settings = ReadMockAds(parameters);
    }
    catch (const std::invalid_argument& error)
    {
        Log::W("Mock ads config refused:", Tag, &error);
    }
    if (settings.Count() == 0)
        co_return KivoMap{{"result", "ignore"}, {"message", "Have not mock ads config fields to apply."}};
    std::string values;
    for (const auto& [name, value] : settings)
        values += (values.empty() ? "" : ", ") + name + "=" + value.ToText();
    Log::D(
        engine::Format("Mock ads config message count: {0}, parsed values: {1}", parameters.Count(), values),
        Tag);
    try
    {
        co_await AdsManager::Instance().Invoke("setMockAdsConfig", settings);
    }
    catch (const AdsNotInstalledException&)
    {
        co_return KivoMap{{"result", "failed"}, {"error", "AdsManager is not ready"}};
    }
    co_return KivoMap{{"result", "success"}, {"message", "Mock ads config applied."}};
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
