#include "sdk/core/analytics/KivoAnalytics.h"

#include "engine/assets/Data.h"
#include "engine/core/Clock.h"
#include "sdk/core/config/RemoteConfigManager.h"
#include "sdk/core/log/OfflineLog.h"
#include "sdk/core/start/KivoSdk.h"
#include <algorithm>

namespace sdk
{

static constexpr auto OfflineLogName = "analytics";

// "20240531T183000 [PROPS] music=on"
static void WriteLine(std::string text)
{
    std::ranges::replace(text, '\n', ' ');
    std::tm now = engine::Clock::Local(engine::Clock::UnixMs());
    char time[32];
    std::strftime(time, sizeof time, "%Y%m%dT%H%M%S ", &now);
    OfflineLog::LogMessage(OfflineLogName, time + text);
}

KivoAnalytics::KivoAnalytics()
{
    OfflineLog::CreateLogger(OfflineLogName, 2'097'152, OfflineLog::DefaultFileCount,
                             OfflineLog::FormatterMode::RAW);
    KivoSdk::Crashes().Calls(this, [this](const CrashRecord& record) {
        if (record.ReportToCrashReporter && record.Cause)
            LogException(*record.Cause);
    });
}

namespace
{
struct AnalyticsConfig
{
    std::vector<std::string> cap{"firebase", "facebook", "kivo"}; // the services that get the events

    void Fields(auto& field) { field("cap", cap); }
};

// A JSON record with the members in the order in which they were given.
struct ParametersAsJson
{
    const KivoAnalytics::Parameters& parameters;

    void Fields(auto& field)
    {
        for (const auto& [key, value] : parameters)
            std::visit([&](const auto& it) { field(key.c_str(), it); }, value);
    }
};
} // namespace

// "FMK--Y": a letter for each service that the event is for.
static std::string FlagsOf(const std::string& eventName)
{
    AnalyticsConfig config;
    engine::FromJson(RemoteConfigManager::Instance().GetString("analytics_config", ""), config);
    auto flag = [&](char letter, const char* service) {
        return std::ranges::count(config.cap, service) ? letter : '-';
    };
    IAnalyticsDelegate* app = KivoSdk::Protocol().AnalyticsDelegate();
    bool isAttributed = app && std::ranges::count(app->AttributionEvents(), eventName);
    return {flag('F', "firebase"),   flag('M', "facebook"), flag('K', "kivo"), '-', '-',
            isAttributed ? 'Y' : '-'};
}

void KivoAnalytics::LogEvent(const std::string& eventName, const Parameters& parameters)
{
    WriteLine("[EVENT] <" + FlagsOf(eventName) + "> " + eventName + " " +
              engine::ToJson(ParametersAsJson{parameters}));
}

void KivoAnalytics::SetUserProperty(const std::string& key, const std::string& value)
{
    WriteLine("[PROPS] " + key + "=" + value);
}

void KivoAnalytics::LogException(const std::exception& exception)
{
    WriteLine(std::string("[EXCEPTION] ") + exception.what());
}

} // namespace sdk
