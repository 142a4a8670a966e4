/*
 * Lets a test play the part of the ad network, deciding when an ad gives its reward and closes.
 * Install sets up a connected network and hands the fake to AdsManager, which gets its ads through
 * GetAds, one object for each type. Showing an ad that isn't a banner stores it in `_shown`, and
 * Reward and CloseAd send their events to that ad, so they need an earlier show.
 */
#pragma once

#include "phone/Desktop.h"
#include "sdk/core/ads/AdsManager.h"
#include "sdk/core/device/NetworkUtils.h"
#include "sdk/core/start/PlatformServices.h"

namespace game
{

// Fake ads that are always loaded, and that a test closes by hand. Install() also simulates a network.
class FakeAdsSdk : public sdk::KivoAdsSdk
{
public:
    static std::shared_ptr<FakeAdsSdk> Install()
    {
        // The simulated monitor has to be registered before the refresh, which would otherwise
        // work with the previous one.
        sdk::PlatformServices::Register<sdk::INetworkConnectivityMonitor>(
            std::make_shared<phone::DesktopConnectivityMonitor>(true));
        sdk::NetworkUtils::Instance().RefreshConnectivityStatus();
        auto ads = std::make_shared<FakeAdsSdk>();
        sdk::AdsManager::Instance().Prepare(ads);
        sdk::AdsManager::Instance().Initialize(); // takes a few frames
        return ads;
    }

    std::vector<std::string> scenes; // scene names of the ads shown so far
    bool isBannerShown = false;
    sdk::AdCause loadResult = sdk::AdCause::Success; // response to the next load requests

    bool HasCreated(sdk::AdType type) const { return _ads.contains(type); }

    // For the ad that is open.
    void Reward() { Shown().DispatchEvent(sdk::AdEvent::AdRewarded, {}); }
    void CloseAd(bool isEarned)
    {
        // The reward is sent before the ad is hidden, so listeners know the result when the ad
        // closes.
        if (isEarned)
            Reward();
        Shown().DispatchEvent(sdk::AdEvent::AdHidden, {});
    }

    engine::Future<bool> InitSdk(sdk::KivoUser) override { co_return true; }
    engine::Future<std::shared_ptr<sdk::Ads>> GetAds(sdk::AdType type, std::string) override
    {
        std::shared_ptr<FakeAd>& ad = _ads[type];
        if (!ad)
        {
            ad = std::make_shared<FakeAd>(type, *this);
            // A disposed ad leaves the map, so HasCreated becomes false and the next GetAds makes
            // a new one.
            ad->disposed.Connect(this, [this, type] { _ads.erase(type); });
        }
        co_return ad;
    }
    engine::Future<sdk::KivoValue> Invoke(std::string, sdk::KivoValue) override
    {
        co_return sdk::KivoValue();
    }

private:
    sdk::Ads& Shown() const
    {
        if (!_shown)
            throw std::logic_error("no ad was shown");
        return *_shown;
    }

    struct FakeAd : sdk::Ads
    {
        FakeAd(sdk::AdType type, FakeAdsSdk& owner) : Ads(type), _owner(owner)
        {
            state.Set(sdk::AdState::Loaded);
        }

        engine::Future<sdk::AdCause> RequestLoad() override
        {
            if (sdk::IsSuccess(_owner.loadResult))
                DispatchEvent(sdk::AdEvent::AdLoaded, {}); // the event can arrive before the response
            co_return _owner.loadResult;
        }
        engine::Future<sdk::AdCause> RequestShow(std::string scene) override
        {
            // Banners are only flagged. They stay out of `scenes` and don't replace the ad that
            // CloseAd would close.
            if (Type == sdk::AdType::Banner)
                _owner.isBannerShown = true;
            else
            {
                _owner.scenes.push_back(scene);
                _owner._shown = this;
            }
            co_return sdk::AdCause::Success;
        }
        engine::Future<bool> RequestHide() override
        {
            _owner.isBannerShown = false;
            co_return true;
        }
        engine::Future<sdk::AdState> GetState() override { co_return state.Get(); }

        FakeAdsSdk& _owner;
    };

    std::map<sdk::AdType, std::shared_ptr<FakeAd>> _ads;
    // The last ad shown that wasn't a banner, or null before the first. It doesn't own the ad.
    sdk::Ads* _shown = nullptr;
};

} // namespace game
