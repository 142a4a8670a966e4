#include "sdk/ads/bridge/StrataAdsService.h"

#include "engine/core/Format.h"
#include "sdk/ads/bridge/StrataAdsException.h"
#include "sdk/core/ads/Ads.h"
#include "sdk/core/channel/KivoChannel.h"
#include "sdk/core/log/Log.h"
#include <algorithm>

namespace sdk::StrataAds
{

using engine::Future;

static StrataAdsException Logged(StrataAdsException error)
{
    Log::E(error.what(), "StrataAdsException");
    return error;
}

static bool IsNotInstalled(const std::string& code)
{
    return code == "not_installed" || code == "not_implemented"; // the latter: no handler for ads
}

// Sends a request to the native side. `method` is "loadBannerAd"; errors show it as "LoadBannerAd".
static Future<KivoValue> Ask(std::string method, KivoMap arguments, std::string failure,
                             StrataAdsException::Context context = {},
                             float timeout = KivoChannel::DefaultTimeout)
{
    context.emplace_back("method", char(std::toupper(method[0])) + method.substr(1));
    std::string problem;
    try
    {
        co_return co_await KivoChannel::Shared().InvokeAsync(
            "ads.invoke", KivoMap{{"method", method}, {"args", arguments}}, timeout);
    }
    catch (const RemoteCallException& error)
    {
        if (IsNotInstalled(error.Error.Code))
            throw AdsNotInstalledException(error.what());
        context.emplace_back("nativeErrorCode", error.Error.Code);
        problem = error.what();
    }
    catch (const ChannelUnavailableException& error)
    {
        throw AdsNotInstalledException(error.what());
    }
    catch (const std::exception& error)
    {
        problem = error.what();
    }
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
static Future<KivoValue> Ask(const StrataAdsEngine* engine, const char* verb, const char* chineseVerb,
                             KivoMap arguments = {}, const char* ending = "")
{
    arguments.Set("engineId", engine->EngineId);
    return Ask(engine::Format("{0}{1}Ad{2}", verb, engine->Type, ending), std::move(arguments),
               engine::Format("{0}{1}{2}时发生错误", chineseVerb, ChineseNameOf(engine->Type),
                              *ending ? "状态" : ""));
}

static bool IsTrue(const KivoValue& answer)
{
    const bool* yes = answer.If<bool>();
    return yes && *yes;
}

Future<bool> StrataAdsEngine::LoadAd()
{
    co_return IsTrue(co_await Ask(this, "load", "加载"));
}
Future<bool> StrataAdsEngine::ShowAd(std::string placement)
{
    co_return IsTrue(co_await Ask(this, "show", "展示", {{"placement", placement}}));
}
Future<bool> StrataAdsEngine::HideAd()
{
    co_return IsTrue(co_await Ask(this, "hide", "隐藏"));
}
Future<bool> StrataAdsEngine::DestroyAd()
{
    co_return IsTrue(co_await Ask(this, "destroy", "销毁"));
}
Future<std::string> StrataAdsEngine::GetStatus()
{
    const KivoValue status = co_await Ask(this, "get", "获取", {}, "State");
    co_return status.ToText();
}

// ---------------------------------------------------------------- requests of the service

Future<bool> StrataAdsService::Initialize(StrataAdsProfile profile)
{
    KivoChannel& channel = KivoChannel::Shared();
    _handlers = {
        channel.OnNotify("ads.event.relay", [this](const KivoValue& payload) { OnRelayNotify(payload); }),
        channel.OnNotify("ads.event.analytics", [this](const KivoValue& payload) {
            const KivoMap* parameters = payload["params"].If<KivoMap>();
            reported(payload["name"].ToText(), parameters ? *parameters : KivoMap());
        })};
    Log::D("Initialize strataAds with adsProfileJson: " + profile.ToText(), "StrataAdsChannelApi");
    const KivoValue answer =
        co_await Ask("initialize", {{"profileJson", profile.ToJson()}}, "初始化StrataAds时发生错误",
                     {{"adsProfileJson", profile.ToText()}}, 300);
    _isInitialized = IsTrue(answer);
    co_return _isInitialized;
}

Future<std::shared_ptr<StrataAdsEngine>> StrataAdsService::CreateAd(AdType type, std::string configJson)
{
    if (!_isInitialized)
        throw Logged({StrataAdsErrorCode::PluginNotReady, "StrataAds Plugin is not initialized"});
    const std::string failure = engine::Format("创建{0}时发生错误", ChineseNameOf(type));
    const KivoValue id =
        co_await Ask(engine::Format("create{0}Ad", type), {{"configJson", configJson}}, failure);
    if (!id.If<std::int64_t>() || id.ToInt() == -1)
        throw Logged({StrataAdsErrorCode::AdOperationFailed,
                      failure,
                      {},
                      "原生 SDK 创建广告引擎失败：返回无效的引擎"});

    auto engine = std::make_shared<StrataAdsEngine>(type, id.ToInt());
    std::exception_ptr problem;
    try
    {
        co_await Ask(engine.get(), "initialize", "初始化");
    }
    catch (const std::exception&)
    {
        problem = std::current_exception();
    }
    if (problem)
    {
        co_await engine->DestroyAd(); // unusable, so release it on the native side
        std::rethrow_exception(problem);
    }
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
    return Ask(method, std::move(arguments), failures.at(method));
}

// ---------------------------------------------------------------- notifications from the native side

// Whether this notification is a duplicate. Each event occurs once for each loaded ad, except that banners
// are paid for repeatedly, and any ad can be clicked again.
bool StrataAdsService::IsDuplicate(const RelayEvent& event)
{
    if (event.Ad.AdTraceId.value_or(0) == 0 || event.Ad.AdType == AdType::Banner ||
        event.What == RelayEvent::Kind::AdClicked)
        return false;
    const std::tuple told(event.Ad.EngineId, *event.Ad.AdTraceId, event.What);
    if (std::ranges::count(_recentEvents, told))
        return true;
    _recentEvents.push_back(told);
    if (_recentEvents.size() > 50)
        _recentEvents.pop_front();
    return false;
}

void StrataAdsService::OnRelayNotify(const KivoValue& payload)
{
    std::optional<RelayEvent> event;
    try
    {
        event = RelayEvent::FromPayload(payload);
    }
    catch (const std::exception& error)
    {
        Logged({StrataAdsErrorCode::AdHandleResultFailed,
                "处理广告事件时发生错误",
                {{"method", payload["type"].ToText("unknown")}},
                error.what()});
    }
    if (!event || IsDuplicate(*event))
        return Log::D("Relay Event ignored: " + payload["type"].ToText(), "StrataAdsChannelApi");
    Log::D(engine::Format("Relay Event {0}: {1}", event->What, payload), "StrataAdsChannelApi");
    relayed(*event);
    // The native side doesn't distinguish interstitials from native interstitials.
    const AdType type = event->Ad.AdType;
    const AdType other = type == AdType::Interstitial         ? AdType::NativeInterstitial
                         : type == AdType::NativeInterstitial ? AdType::Interstitial
                                                              : type;
    for (AdType known : {type, other})
        if (auto engine = _engines.find({known, event->Ad.EngineId}); engine != _engines.end())
            return engine->second->happened(*event);
}

} // namespace sdk::StrataAds
