/*
 * Feeds the native agent and turns some of its errors into analytics events. Initialize passes the
 * settings and, if the deployment asks for it, connects OnSDKCallback to the agent's failed
 * signal; the Transmit functions forward what is meant for the Kivo destination. An error runs
 * from OnSDKCallback to Report, which decides by its code whether ReportDevAudit logs a
 * "dev_audit" event. That event goes out through KivoAnalytics and can reach this agent again, so
 * counts and times are updated before it is logged.
 */
#include "sdk/core/analytics/AnalyticsKivo.h"

#include "engine/tasks/Clock.h"
#include "engine/values/Format.h"
#include "engine/values/Texts.h"
#include "sdk/core/analytics/KivoAnalytics.h"
#include "sdk/core/device/NetworkUtils.h"
#include "sdk/core/device/PlatformUtils.h"
#include "sdk/core/log/Logger.h"
#include "sdk/core/start/KivoSdk.h"
#include "sdk/core/storage/KivoSettings.h"

namespace sdk
{

using engine::Format;

static constexpr auto Tag = "[KA]";

engine::Task AnalyticsKivo::Initialize()
{
    Logger::D("[KA] --- Kivo Analytics [1.0.0] initialing...", Tag);
    const AppDetails& app = KivoSdk::Details();
    const AppSpec& spec = KivoSdk::Spec();
    const KivoSettings& settings = KivoSettings::Instance();
    const KivoDeviceInfo device = PlatformUtils::GetDeviceInfo();
    // The device info is nested as JSON text, not as a map.
    _agent->Init({{"appId", app.SaasAppId},
                  {"packageName", app.PackageName},
                  {"deviceInfo", engine::ToJson(KivoMap{{"brand", device.Brand},
                                                        {"model", device.Model},
                                                        {"type", device.DeviceType},
                                                        {"os", device.OSVersion},
                                                        {"locale", device.Local},
                                                        {"timezone", device.TimeZone}})},
                  {"countryCode", device.CountryCode},
                  {"uploadBaseUrl", spec.AnalyticsUploadUrl},
                  {"uploadIpAddress",
                   KivoList(spec.AnalyticsUploadAddresses.begin(), spec.AnalyticsUploadAddresses.end())},
                  {"kivoSDKVersion", KivoSdk::Version},
                  {"isDebug", settings.DebugMode.Get()},
                  {"existsFirstOpenTime", settings.FirstInstallTime},
                  {"enableSerialUpload", KivoAnalytics::Instance().Config().enable_serial_upload}});
    // The handler is connected before errors are switched on, so that none is missed in between.
    // Audits depend on this setting, too, because ReportAudit is called only from Report.
    if (spec.Deployment.EnableErrorLog)
    {
        _agent->failed.Connect(this, &AnalyticsKivo::OnSDKCallback);
        _agent->EnableErrorLog(true);
    }
    Logger::D("[KA] --- Kivo Analytics [1.0.0] initialized.", Tag);
    return {};
}

AnalyticsCapabilities AnalyticsKivo::Transmit(const std::string& name, const KivoMap& parameters,
                                              AnalyticsCapabilities capabilities,
                                              const AppEventOptions& options)
{
    constexpr int Priority = 10;
    if (!capabilities.HasCapability(AnalyticsCapabilities::Kivo))
        return {};
    const KivoMap converted = options.ParametersFor(AnalyticsCapabilities::Kivo, parameters);
    // Without parameters the agent gets an empty text instead of "{}".
    _agent->LogEvent(name, converted.Count() ? engine::ToJson(converted) : "", Priority);
    return {AnalyticsCapabilities::Kivo};
}

void AnalyticsKivo::TransmitProperty(const std::string& key, const std::string& value,
                                     AnalyticsCapabilities capabilities)
{
    // An empty value is dropped, so a property can't be cleared this way.
    if (capabilities.HasCapability(AnalyticsCapabilities::Kivo) && !key.empty() && !value.empty())
        _agent->SetUserProperty(key, value);
}

void AnalyticsKivo::TransmitScreen(const std::string& name, AnalyticsCapabilities capabilities)
{
    if (capabilities.HasCapability(AnalyticsCapabilities::Kivo))
        _agent->SetScreen(name);
}

// ---------------------------------------------------------------- agent errors

namespace
{
// The agent's error codes that Report treats specially. ENGINE_INTERNAL_ERROR also stands for
// messages that OnSDKCallback can't parse.
enum AnalyticsCode {
    ENGINE_INTERNAL_ERROR = -1,
    UPLOAD_FAIL = 14,
    ERROR_LOAD_MARK = 105,
    EVENT_LOOKUP = 1003,
    EVENT_SESSION_ACTIVE = 1004
};

// The fields are optional so that a missing code can be told from 0 and a missing text from an
// empty one.
struct AgentError
{
    std::optional<int> code;
    std::optional<std::string> msg;

    void Fields(auto& field) { field("code", code), field("msg", msg); }
};

struct AgentMessage
{
    AgentError data;

    void Fields(auto& field) { field("data", data); }
};
} // namespace

// Codes without a name are returned as digits; the audit, which passes 0, is therefore logged with
// the item_name "0".
static std::string NameOf(int code)
{
    switch (code)
    {
    case ENGINE_INTERNAL_ERROR:
        return "ENGINE_INTERNAL_ERROR";
    case UPLOAD_FAIL:
        return "UPLOAD_FAIL";
    case ERROR_LOAD_MARK:
        return "ERROR_LOAD_MARK";
    case EVENT_LOOKUP:
        return "EVENT_LOOKUP";
    case EVENT_SESSION_ACTIVE:
        return "EVENT_SESSION_ACTIVE";
    default:
        return engine::ToText(code);
    }
}

void AnalyticsKivo::OnSDKCallback(const std::string& json)
{
    // A plain text search, so that other messages are dropped without parsing them.
    if (json.find("\"logger_error\"") == json.npos)
        return;
    AgentMessage message;
    if (!engine::FromJson(json, message))
    {
        // Saves what it can from broken JSON: everything after the mark, including the closing
        // characters. A text with an unescaped quote, "msg":"a"b"}}, is reported as JsonEX:a"b"}}.
        // Without the mark, the whole JSON is reported.
        const std::string mark = "\"msg\":\"";
        const size_t begin = json.find(mark);
        return Report(ENGINE_INTERNAL_ERROR,
                      "JsonEX:" + (begin == json.npos ? json : json.substr(begin + mark.size())));
    }
    if (message.data.code && message.data.msg)
        Report(*message.data.code, *message.data.msg);
}

void AnalyticsKivo::Report(int code, const std::string& info)
{
    constexpr int MaxReports = 5; // per error code and run
    // Errors while offline are neither logged nor counted, so they don't use up MaxReports.
    if (!NetworkUtils::Instance().IsNetworkConnected())
        return;
    // There is no timer for audits: an incoming error is what triggers them, whatever its code.
    ReportAudit();
    Logger::D(
        Format("{0} ------ Get Code And Info: code:{1}[{2}]  \tinfo:{3}", Tag, code, NameOf(code), info));
    // UPLOAD_FAIL and ERROR_LOAD_MARK are limited by number, the next three codes by time. A code
    // not listed here is only written to the log.
    if (code == UPLOAD_FAIL)
    {
        const int total = _agent->GetEventCountTotal(), uploaded = _agent->GetEventCountUploaded();
        // Reports only if at least 50 events exist and no more than 60% of them were uploaded: 30
        // of 50 is reported, 40 of 50 is not. The first condition also keeps the division from
        // having a zero divisor.
        if (total >= 50 && float(uploaded) / float(total) <= 0.6f && _reports[code] < MaxReports)
            ReportDevAudit(code, info, "");
    }
    else if (code == ERROR_LOAD_MARK && _reports[code] < MaxReports)
        ReportDevAudit(code, info, "");
    else if (code == EVENT_LOOKUP)
        ReportOncePerMinute(code, info, "ka_dns");
    else if (code == EVENT_SESSION_ACTIVE)
        ReportOncePerMinute(code, info, "session_active");
    else if (code == ENGINE_INTERNAL_ERROR)
        ReportOncePerMinute(code, info, "engine");
}

// Limits the rate: if the agent fails for each event, it fails for this report, too, which would be reported.
void AnalyticsKivo::ReportOncePerMinute(int code, const std::string& info, const std::string& category)
{
    const double now = engine::Clock::Real();
    // Each code has its own minute. Dropped errors don't prolong it, since the time is stored only
    // for reports that go out.
    if (auto last = _reportedAt.find(code); last != _reportedAt.end() && now - last->second < 60)
        return;
    _reportedAt[code] = now; // before the report, which may fail at once
    ReportDevAudit(code, info, category);
}

void AnalyticsKivo::ReportAudit()
{
    constexpr long long Interval = 300'000; // ms
    const long long now = engine::Clock::UnixMs();
    KivoMap snapshot;
    // The interval is tested first, so the agent isn't asked for a snapshot in vain. If the
    // snapshot can't be parsed, _lastAuditTime stays as it is and the next error tries again. As
    // it starts at 0, the first error of a run already triggers an audit.
    if (now - _lastAuditTime < Interval || !engine::FromJson(_agent->GetAuditSnapshot(), snapshot))
        return;
    _lastAuditTime = now;
    ReportDevAudit(0, "", "analytics_audit", snapshot);
}

static const char* Reachability()
{
    const NetworkUtils& networks = NetworkUtils::Instance();
    // Every other kind of connection, such as Ethernet, counts as a local area network.
    const bool isMobile = networks.CurrentConnectivityStatus() == NetworkConnection::Mobile;
    return !networks.IsNetworkConnected() ? "NotReachable"
           : isMobile                     ? "ReachableViaCarrierDataNetwork"
                                          : "ReachableViaLocalAreaNetwork";
}

void AnalyticsKivo::ReportDevAudit(int code, std::string info, const std::string& category,
                                   const KivoMap& more)
{
    // Counted before LogEvent, so that an error caused by this very event already finds the higher
    // number in Report.
    ++_reports[code];
    // Only a text that is too long is trimmed, before it is cut, so that surrounding blanks don't
    // take space from the message.
    if (TruncatedParameter(info) != info)
        info = TruncatedParameter(engine::Trim(info));
    KivoMap parameters{{"item_name", NameOf(code)},
                       {"country", PlatformUtils::GetDeviceInfo().CountryCode},
                       {"network", Reachability()},
                       {"exp", "not_set"}};
    if (!category.empty())
        parameters.Set("item_category", category);
    parameters.Set("err", info.empty() ? "Empty" : info);
    // The entries of an audit snapshot become parameters of the event itself, next to an "err" of
    // "Empty".
    for (const auto& [name, value] : more)
        parameters.Set(name, value);
    KivoAnalytics::Instance().LogEvent("dev_audit", std::move(parameters));
}

} // namespace sdk
