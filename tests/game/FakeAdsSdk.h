#pragma once

#include "phone/Desktop.h"
#include "sdk/core/ads/AdsManager.h"
#include "sdk/core/device/NetworkUtils.h"
#include "sdk/core/start/PlatformServices.h"

namespace game
{

// Fake ads that are always loaded, and that a test closes by hand. Give() installs them, with a network.
class FakeAdsSdk : public sdk::KivoAdsSdk
{
public:
    static std::shared_ptr<FakeAdsSdk> Give()
    {
        sdk::PlatformServices::Register<sdk::INetworkConnectivityMonitor>(
            std::make_shared<phone::DesktopConnectivityMonitor>(true));
        sdk::NetworkUtils::Instance().RefreshConnectivityStatus();
        auto films = std::make_shared<FakeAdsSdk>();
        sdk::AdsManager::Instance().Prepare(films);
        sdk::AdsManager::Instance().Initialize(); // takes a few frames
        return films;
    }

    std::vector<std::string> scenes; // scene names of the ads shown so far
    bool isBannerShown = false;

    void Reward() { Shown().DispatchEvent(sdk::AdEvent::AdRewarded, {}); } // for the ad that is open
    void End(bool isEarned)
    {
        if (isEarned)
            Reward();
        Shown().DispatchEvent(sdk::AdEvent::AdHidden, {});
    }

    engine::Future<bool> InitSdk(sdk::KivoUser) override { co_return true; }
    engine::Future<std::shared_ptr<sdk::Ads>> GetAds(sdk::AdType type) override
    {
        std::shared_ptr<Film>& film = _films[type];
        if (!film)
            film = std::make_shared<Film>(type, *this);
        co_return film;
    }
    engine::Future<sdk::KivoValue> Invoke(std::string, sdk::KivoValue) override
    {
        co_return sdk::KivoValue();
    }

private:
    sdk::Ads& Shown() const
    {
        if (!_shown)
            throw std::logic_error("no film was shown");
        return *_shown;
    }

    struct Film : sdk::Ads
    {
        Film(sdk::AdType type, FakeAdsSdk& films) : Ads(type), all(films) { state.Set(sdk::AdState::Loaded); }

        engine::Future<sdk::AdCause> RequestLoad() override
        {
            state.Set(sdk::AdState::Loaded);
            co_return sdk::AdCause::Success;
        }
        engine::Future<sdk::AdCause> RequestShow(std::string scene) override
        {
            if (Type == sdk::AdType::Banner)
                all.isBannerShown = true;
            else
            {
                all.scenes.push_back(scene);
                all._shown = this;
            }
            co_return sdk::AdCause::Success;
        }
        engine::Future<bool> RequestHide() override
        {
            all.isBannerShown = false;
            co_return true;
        }
        engine::Future<sdk::AdState> GetState() override { co_return state.Get(); }

        FakeAdsSdk& all;
    };

    std::map<sdk::AdType, std::shared_ptr<Film>> _films;
    sdk::Ads* _shown = nullptr;
};

} // namespace game
