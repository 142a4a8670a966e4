/*
 * Connects typed ad calls to the native side over KivoChannel. Requests of an engine or the
 * service run through SendRequest, which turns failures into logged StrataAdsExceptions or an
 * AdsNotInstalledException. Initialize has to succeed before CreateAd, which registers each usable
 * engine in `_engines`. Events come in through OnRelayNotify, which parses them, finds the engine,
 * lets it drop duplicates and then tells the listeners. An engine judges duplicates by its count
 * of shows and the order of its loads, which ShowAd and Remember keep up to date.
 */
#include "sdk/ads/bridge/StrataAdsService.h"

#include "engine/values/Format.h"
#include "sdk/ads/bridge/StrataAdsException.h"
#include "sdk/core/ads/Ads.h"
#include "sdk/core/channel/KivoChannel.h"
#include "sdk/core/log/Log.h"
#include "sdk/core/log/Secrets.h"

namespace sdk::StrataAds
{

using engine::Future;

static constexpr auto ChannelTag = "StrataAdsChannelApi";

// Returns the error, so that callers can log and throw in one expression; OnRelayNotify logs
// without throwing.
static StrataAdsException Logged(StrataAdsException error)
{
    Log::E(error.what(), "StrataAdsException");
    return error;
}

// The name of a request in logs and errors: "GetRewardedAdStatus" for "getRewardedAdState".
static std::string OperationOf(std::string method)
{
    method[0] = char(std::toupper(method[0]));
    return method.ends_with("State") ? method.substr(0, method.size() - 5) + "Status" : method;
}

// Sends a request to the native side: "loadBannerAd".
static Future<KivoValue> SendRequest(std::string method, KivoMap arguments, std::string failure,
                                     StrataAdsException::Context context = {},
                                     float timeout = KivoChannel::DefaultTimeout)
{
    // The parameters are taken by value because this coroutine can outlive the caller's
    // temporaries while it waits.
    const std::string operation = OperationOf(method);
    context.emplace_back("method", operation);
    std::string problem;
    try
    {
        const KivoValue response = co_await KivoChannel::Shared().InvokeAsync(
            "ads.invoke", KivoMap{{"method", method}, {"args", arguments}}, timeout);
        Log::D(operation + ": " + response.ToText(), ChannelTag);
        co_return response;
    }
    catch (const RemoteCallException& error)
    {
        if (error.Error.Code == "not_implemented") // the device has no handler for ads
            throw AdsNotInstalledException(error.what());
        context.emplace_back("nativeErrorCode", error.Error.Code);
        problem = error.what();
    }
    catch (const ChannelUnavailableException& error)
    {
        // Without a bridge there is no native side to ask, which counts as ads not being
        // installed. With one, this is an ordinary failed request.
        if (!KivoChannel::Shared().HasBridge())
            throw AdsNotInstalledException(error.what());
        problem = error.what();
    }
    catch (const std::exception& error)
    {
        problem = error.what();
    }
    // Reached only after a failure. The handlers just gather `problem`, so that the id is added
    // and the error logged in one place.
    if (const KivoValue* engineId = arguments.Find("engineId"))
        context.emplace_back("engineId", engineId->ToText());
    throw Logged({StrataAdsErrorCode::AdOperationFailed, failure, context, problem});
}

// ---------------------------------------------------------------- requests of one ad

static std::string ChineseNameOf(AdType type)
{
    static constexpr const char* names[] = {"横幅广告", "插屏广告", "原生插屏广告", "激励广告", "MRec"};
    return names[int(type)];
}

// Builds the method, "loadBannerAd", and the error message, "加载横幅广告时发生错误".
static Future<KivoValue> SendAdRequest(const StrataAdsEngine* engine, const char* verb,
                                       const char* chineseVerb, KivoMap arguments = {},
                                       const char* ending = "")
{
    StrataAdsException::Context context;
    if (const KivoValue* placement = arguments.Find("placement"))
        context = {{"placement", placement->ToText()}};
    arguments.Set("engineId", engine->EngineId);
    // For the status of a rewarded ad, this gives "getRewardedAdState" and "获取激励广告状态时发生错误".
    return SendRequest(engine::Format("{0}{1}Ad{2}", verb, engine->Type, ending), std::move(arguments),
                       engine::Format("{0}{1}{2}时发生错误", chineseVerb, ChineseNameOf(engine->Type),
                                      *ending ? "状态" : ""),
                       context);
}

static bool IsTrue(const KivoValue& value)
{
    // Null, numbers and text count as false; nothing is converted.
    const bool* boolean = value.If<bool>();
    return boolean && *boolean;
}

Future<bool> StrataAdsEngine::LoadAd()
{
    // With the mock, true means just that the request was accepted; an event tells later whether
    // the ad has loaded.
    co_return IsTrue(co_await SendAdRequest(this, "load", "加载"));
}
Future<bool> StrataAdsEngine::ShowAd(std::string placement)
{
    // Until the new ad reports its display, events of the last displayed load count as earlier:
    // after load 3, `_firstLoad` is 4. This is set before the wait, since late events may arrive
    // during it.
    _firstLoad = _displayedLoad + 1;
    const bool isShown = IsTrue(co_await SendAdRequest(this, "show", "展示", {{"placement", placement}}));
    // A refused show adds 0, so it doesn't move the window in IsDuplicate. The engine must stay
    // alive until the response, as this field is used after the wait.
    _showCount += isShown;
    co_return isShown;
}
Future<bool> StrataAdsEngine::HideAd()
{
    co_return IsTrue(co_await SendAdRequest(this, "hide", "隐藏"));
}
Future<bool> StrataAdsEngine::DestroyAd()
{
    co_return IsTrue(co_await SendAdRequest(this, "destroy", "销毁"));
}
Future<std::string> StrataAdsEngine::GetStatus()
{
    const KivoValue status = co_await SendAdRequest(this, "get", "获取", {}, "State");
    co_return status.ToText();
}

// ---------------------------------------------------------------- requests of the service

Future<bool> StrataAdsService::Initialize(StrataAdsProfile profile)
{
    KivoChannel& channel = KivoChannel::Shared();
    // Subscribed before the request is sent, so that events raised during initialization aren't
    // missed.
    _handlers = {
        channel.OnNotify("ads.event.relay", [this](const KivoValue& payload) { OnRelayNotify(payload); }),
        channel.OnNotify("ads.event.analytics", [this](const KivoValue& payload) {
            const std::string name = payload["name"].ToText();
            const KivoMap* parameters = payload["params"].If<KivoMap>();
            Log::D("Analytics Event " + name, ChannelTag);
            analyticsEventReceived(name, parameters ? *parameters : KivoMap());
        })};
    Log::D("Initialize strataAds with adsProfileJson: " + profile.ToText(), ChannelTag);
    // The request gets the full profile, while the log and the error context get the redacted
    // text. 300 replaces the default timeout.
    const KivoValue response =
        co_await SendRequest("initialize", {{"profileJson", profile.ToJson()}}, "初始化StrataAds时发生错误",
                             {{"adsProfileJson", profile.ToText()}}, 300);
    _isInitialized = IsTrue(response);
    co_return _isInitialized;
}

Future<std::shared_ptr<StrataAdsEngine>> StrataAdsService::CreateAd(AdType type, std::string configJson)
{
    const std::string method = engine::Format("create{0}Ad", type);
    if (!_isInitialized)
        throw Logged({StrataAdsErrorCode::PluginNotReady,
                      "StrataAds Plugin is not initialized",
                      {{"class", "StrataAdsAndroidChannelApi"}, {"method", OperationOf(method)}}});
    const std::string failure = engine::Format("创建{0}时发生错误", ChineseNameOf(type));
    StrataAdsException::Context context{{"adsConfigJson", RedactSecrets(configJson)}};
    const KivoValue id = co_await SendRequest(method, {{"configJson", configJson}}, failure, context);
    // The request itself has succeeded here, but -1 or anything other than an integer is no usable
    // id.
    if (!id.If<std::int64_t>() || id.ToInt() == -1)
    {
        context.emplace_back("method", OperationOf(method));
        throw Logged({StrataAdsErrorCode::AdOperationFailed, failure, context,
                      "原生 SDK 创建广告引擎失败：返回无效的引擎"});
    }

    auto engine = std::make_shared<StrataAdsEngine>(type, id.ToInt());
    std::exception_ptr problem;
    try
    {
        co_await SendAdRequest(engine.get(), "initialize", "初始化");
    }
    catch (const std::exception&)
    {
        // co_await isn't allowed in a catch block, so the exception is kept and rethrown after the
        // cleanup.
        problem = std::current_exception();
    }
    if (problem)
    {
        co_await engine->DestroyAd(); // unusable, so release it on the native side
        std::rethrow_exception(problem);
    }
    // Registered only once initialized; until then, events of this ad reach just the listeners of
    // the service.
    _engines[{type, engine->EngineId}] = engine;
    co_return engine;
}

Future<KivoValue> StrataAdsService::Invoke(std::string method, KivoMap arguments)
{
    static const std::map<std::string, const char*> failures{
        {"openDebugger", "打开调试器时发生错误"},
        {"afterAcceptPrivacy", "处理隐私协议接受时发生错误"},
        {"isTablet", "判断设备类型时发生错误"},
        {"updateUid2Token", "更新Uid2Token时发生错误"},
        {"updateOrientation", "更新屏幕方向时发生错误"},
        {"clearEngineCaches", "清理引擎缓存时发生错误"},
        {"setMockAdsConfig", "设置Mock广告配置时发生错误"},
        {"axonTrackEvent", "上报Axon事件时发生错误"}};
    const auto failure = failures.find(method);
    // The table is also the list of permitted methods: any other returns null without being sent.
    if (failure == failures.end())
        co_return KivoValue();
    co_return co_await SendRequest(method, std::move(arguments), failure->second);
}

// ---------------------------------------------------------------- notifications from the native side

// Each event occurs once for each loaded ad, except that banners are paid for repeatedly, and any ad can be
// clicked again.
bool StrataAdsEngine::Accept(const RelayEvent& event)
{
    const bool hasTraceId = event.Ad.AdTraceId.value_or(0) != 0; // not all ad networks number their ads
    if (!hasTraceId || Type == AdType::Banner || event.Type == RelayEvent::Kind::AdClicked)
        return true;
    // From here on the trace id is present and not 0, on which IsDuplicate and Remember rely. A
    // duplicate isn't remembered, so it doesn't renew its own entry.
    if (IsDuplicate(event))
        return false;
    Remember(event);
    return true;
}

// Some ad networks use the same ID for the next show, or a few IDs in turn: then an event counts again two
// shows later. Otherwise, a reward that is repeated so late would be paid twice.
bool StrataAdsEngine::IsDuplicate(const RelayEvent& event)
{
    using enum RelayEvent::Kind;
    const long long traceId = *event.Ad.AdTraceId;
    // With one id for all loads, an AdLoaded seen at show count 0 comes again at count 1.
    // `firstShow` is then 1, so it counts as new, while a second reward within that show is a
    // duplicate.
    const bool isLatest = _loads[traceId] == _lastLoad;
    // With the ids 5, 6 and 5 again, the third load comes at show count 2: `firstShow` is 1, and
    // the entry from count 0 is too old to match. A late reward of an older load is compared with
    // all remembered shows until `_idsRecur` is set.
    const bool isStart = event.Type == AdLoaded || event.Type == AdDisplayed;
    // The same event since this show is a duplicate.
    const int firstShow = isLatest ? _showCount : isStart || _idsRecur ? _showCount - 1 : 0;
    for (const SeenEvent& seen : _recentEvents)
        if (seen.traceId == traceId && seen.type == event.Type)
        {
            if (seen.showCount >= firstShow)
                return true;
            // A new start under an older id shows that ids come round again, which narrows the
            // window for the other events as well.
            _idsRecur |= isStart && !isLatest;
        }
    return false;
}

// Numbers the loads, and notes which of them is on screen.
void StrataAdsEngine::Remember(const RelayEvent& event)
{
    using enum RelayEvent::Kind;
    int& load = _loads[*event.Ad.AdTraceId];
    // An id gets a new number with each accepted AdLoaded, or with its first event if that is of
    // another kind.
    if (load == 0 || event.Type == AdLoaded)
        load = ++_lastLoad;
    if (event.Type == AdDisplayed || event.Type == AdDisplayFailed)
        _firstLoad = _displayedLoad = load;
    _recentEvents.push_back({*event.Ad.AdTraceId, event.Type, _showCount});
    // A repeat can't be recognized once its first occurrence has dropped out of these 50.
    if (_recentEvents.size() > 50)
        _recentEvents.pop_front();
}

bool StrataAdsEngine::IsOfEarlierLoad(const StrataAd& ad) const
{
    // 0 is never a key here, since Accept keeps such events from Remember. Ads without an id,
    // banners and unknown loads thus give false.
    const auto load = _loads.find(ad.AdTraceId.value_or(0));
    return load != _loads.end() && load->second < _firstLoad;
}

// The native side doesn't distinguish interstitials from native interstitials.
std::shared_ptr<StrataAdsEngine> StrataAdsService::EngineOf(const StrataAd& ad) const
{
    using enum AdType;
    const AdType other = ad.AdType == Interstitial         ? NativeInterstitial
                         : ad.AdType == NativeInterstitial ? Interstitial
                                                           : ad.AdType;
    // The reported type goes first, so its sibling is used only when no engine has that exact type
    // and id.
    for (AdType known : {ad.AdType, other})
        if (auto engine = _engines.find({known, ad.EngineId}); engine != _engines.end())
            return engine->second;
    return nullptr;
}

void StrataAdsService::OnRelayNotify(const KivoValue& payload)
{
    const std::string type = payload["type"].ToText();
    std::optional<RelayEvent> event;
    try
    {
        event = RelayEvent::FromPayload(payload);
    }
    catch (const std::exception& error)
    {
        Logged({StrataAdsErrorCode::AdHandleResultFailed,
                "处理广告事件时发生错误",
                {{"method", type.empty() ? "unknown" : type}},
                error.what()});
    }
    const std::shared_ptr<StrataAdsEngine> engine = event ? EngineOf(event->Ad) : nullptr;
    // Accept updates the engine's records, so it must be called just once for an event.
    if (!event || (engine && !engine->Accept(*event)))
        return Log::D("Relay Event ignored: " + type, ChannelTag);
    Log::D(engine::Format("Relay Event {0}: {1}", type, payload), ChannelTag);
    if (engine)
        event->Ad.AdType = engine->Type; // see EngineOf
    // Events without a known engine are still passed on, but to the listeners of the service
    // alone.
    adEventReceived(*event);
    if (engine)
        engine->eventReceived(*event);
}

} // namespace sdk::StrataAds
