/*
 * Sets up the ads SDK in a test with a simulated phone behind it. Requests run from the SDK
 * through the host's ads.invoke handler to HandleRequest and on to ads; events run back from ads
 * through SendEvent and the host's ads.event.relay. A derived fixture can step in by overriding
 * these two functions or by passing its own host and screen. A test calls Start, advances the
 * player's time and reads LatestAd, the screen or CauseOf.
 */
#pragma once

#include "engine/host/Device.h"
#include "engine/values/Format.h"
#include "phone/SqliteHandler.h"
#include "phone/TestAds.h"
#include "sdk/ads/runtime/KivoStrataAds.h"
#include "sdk/core/ads/AdsController.h"
#include "sdk/core/start/LaunchArgsService.h"
#include "sdk/core/start/PlatformServices.h"
#include "tests/sdk/core/SdkPlayer.h"
#include <gtest/gtest.h>

namespace sdk
{

// Fixture with a network and test ads. Full-screen ads run for 5 s and are watched to the end.
struct AdsPlayer : testing::Test
{
    struct FakeAdScreen : phone::TestAds::Screen, engine::Service
    {
        // A full-screen ad pauses the game.
        struct Cover
        {
            // Holds the pause for as long as the object lives, so it also ends when a coroutine
            // that owns it returns early or is destroyed.
            Cover() { engine::ThisDevice().paused.Set(true); }
            ~Cover() { engine::ThisDevice().paused.Set(false); }
        };

        float seconds = 5;
        bool watchesToTheEnd = true;
        std::string banner = "none"; // as shown on the screen

        engine::Task Play(phone::TestAds::Ad ad, std::function<void()> reward, std::function<void()>) override
        {
            Cover cover;
            co_await engine::RealSeconds(seconds);
            // The reward comes after the full running time and before the pause is lifted.
            if (watchesToTheEnd && ad.format == "Rewarded")
                reward();
        }
        void ShowBanner(bool isShown, std::function<void()>) override
        {
            banner = isShown ? "shown" : "hidden";
        }
    };

    SdkPlayer player;
    std::shared_ptr<phone::NativeHost> host;
    std::shared_ptr<FakeConnectivityMonitor> network = std::make_shared<FakeConnectivityMonitor>();
    std::shared_ptr<FakeAdScreen> screen = std::make_shared<FakeAdScreen>();
    std::shared_ptr<phone::TestAds> ads;

    explicit AdsPlayer(std::shared_ptr<phone::NativeHost> aHost = std::make_shared<phone::NativeHost>(),
                       std::shared_ptr<FakeAdScreen> aScreen = nullptr)
        : host(std::move(aHost))
    {
        if (aScreen)
            screen = aScreen;
        ads = std::make_shared<phone::TestAds>([this](KivoValue event) { SendEvent(std::move(event)); },
                                               screen);
        host->AddHandler("sqlite.invoke", phone::MakeSqliteHandler());
        // Calls the virtual function at the time of the request, so overrides in derived fixtures
        // apply.
        host->AddMainThreadHandler("ads.invoke",
                                   [this](const KivoValue& payload) { return HandleRequest(payload); });
        RegisterServices();
    }
    // Ends the scene while the host, the screen and ads still exist, since running tasks may use
    // them.
    ~AdsPlayer() override { engine::Scene::End(); }

    void RegisterServices()
    {
        PlatformServices::Register<INativeBridge>(host);
        PlatformServices::Register<INetworkConnectivityMonitor>(network);
        // With an empty bundle no ads SDK starts, and requests end with SdkNotReady.
        LaunchArgsService::Bundle() = {{"kivo_debug", "true"}, {"kivo_enable_mock", "true"}};
    }
    void Restart() // ends the program and starts it again with its saved data
    {
        // The host and ads objects stay the same, so the phone's side survives the restart.
        player.Restart();
        RegisterServices();
    }

    virtual void SendEvent(KivoValue event) { host->Notify("ads.event.relay", std::move(event)); }
    virtual KivoValue HandleRequest(const KivoValue& payload) { return ads->HandleRequest(payload); }

    void Start(std::shared_ptr<KivoAdsSdk> sdk = std::make_shared<KivoStrataAds>())
    {
        NetworkUtils::Instance().RefreshConnectivityStatus();
        AccountDataStore::Instance().User.Set(KivoUser{.Uid = "player", .Token = "token"});
        // Initialize needs the SDK that Prepare hands over; the network state and the user are set
        // before both.
        AdsManager::Instance().Prepare(std::move(sdk));
        AdsManager::Instance().Initialize();
    }

    static AdsController& Controller()
    {
        struct GameAds : AdsController
        {
            // Fixes the constructor argument, so that engine::The can provide the controller
            // without being given one.
            GameAds() : AdsController("GameViewScene") {}
        };
        return engine::The<GameAds>();
    }

    void SetNetworks(NetworkConnections now)
    {
        network = std::make_shared<FakeConnectivityMonitor>(); // a worker thread may still read the old one
        network->networks = std::move(now);
        PlatformServices::Register<INetworkConnectivityMonitor>(network);
        // Must follow the registration, or the old monitor would be read.
        NetworkUtils::Instance().RefreshConnectivityStatus();
    }

    // The latest ad of a format on the phone's side. Its state is "loaded", "showing", ..; empty if there
    // was none.
    phone::TestAds::Ad LatestAd(const std::string& format) const
    {
        // The empty state marks that no ad of the format was found; otherwise the last match in
        // All() wins.
        phone::TestAds::Ad latest{.state = ""};
        for (const auto& [id, ad] : ads->All())
            if (ad.format == format)
                latest = ad;
        return latest;
    }

    static std::string CauseOf(const engine::Future<AdsResult>& result)
    {
        return result.Result() ? engine::ToText(result.Result()->Cause) : "still open";
    }
};

} // namespace sdk
