/*
 * Keeps one ad loaded with a single endless task, KeepLoaded, which loads the ad, waits for the
 * outcome, backs off after a failure and starts over once a loaded ad is used up. The ad's `state`
 * drives it, and the waits for the ads SDK have a time limit, so a lost event can't stall it.
 */
#include "sdk/core/ads/AdsKeeper.h"

#include "engine/values/Format.h"
#include "sdk/core/device/NetworkUtils.h"
#include "sdk/core/log/Log.h"
#include <algorithm>
#include <cmath>

namespace sdk
{

using engine::RealSeconds;
using engine::Task;

static constexpr auto Tag = "Ads";

AdsKeeper::AdsKeeper(std::shared_ptr<Ads> ads) : _ads(std::move(ads))
{
    // Only for an ad that nobody has preloaded: a running KeepLoaded retries by itself.
    _ads->showRequested.Connect(this, [this](AdCause cause) {
        if (!IsSuccess(cause) && !_task.Running())
            Preload();
    });
    auto retryWhenBackOnline = [this](const ConnectivityTrack& track) {
        if (!NetworkUtils::IsValidNetwork(track.LastPrimaryNetwork()))
            _retryNow();
    };
    NetworkUtils::Instance().ObservableConnectivityTrack().Connect(this, retryWhenBackOnline);
}

void AdsKeeper::Preload()
{
    Log::D(engine::Format("[{0}] Preloading ads.", _ads->Type), Tag);
    if (!_task.Running())
        _task = KeepLoaded();
    // Ends a retry delay in progress, so the next attempt comes at once and the delays start again
    // at 2 seconds.
    _retryNow();
}

Task AdsKeeper::KeepLoaded()
{
    NetworkUtils& network = NetworkUtils::Instance();
    Task load;
    for (int failures = 0;;)
    {
        while (!network.IsNetworkConnected())
        {
            Log::W(engine::Format("[{0}] network connection is disabled.", _ads->Type), Tag);
            co_await network.ObservableConnectivityTrack();
            failures = 0;
        }
        co_await ResponseOrEvent(_ads->RefreshState());
        if (_ads->state.Get() != AdState::Loading && !_ads->IsLoaded())
        {
            load = _ads->Load(); // stops the previous one: its late failure would count for this one
            co_await ResponseOrEvent(load);
        }
        co_await WaitWhile(AdState::Loading, 15);
        if (_ads->state.Get() == AdState::Failed)
        {
            // 2, 4, 8, 16 and 32 seconds, then 60: the sixth failure in a row would give 64.
            const float delay = std::min(60.f, std::exp2(float(++failures)));
            Log::W(engine::Format("[{0}] Schedule Retry:{1}", _ads->Type, delay), Tag);
            if (co_await engine::Any(_retryNow, RealSeconds(delay)) == 0)
                failures = 0;
        }
        else if (_ads->IsLoaded())
        {
            failures = 0;
            co_await WaitWhile(AdState::Loaded, 60);
        }
    }
}

Task AdsKeeper::WaitWhile(AdState state, float seconds)
{
    // Any returns 1 if the time ran out without an event; the state is then requested, in case the
    // event was lost.
    while (_ads->state.Get() == state)
        if (co_await engine::Any(_ads->state, RealSeconds(seconds)) == 1)
            co_await ResponseOrEvent(_ads->RefreshState());
}

// Waits for a response of the ads SDK. It may never come, so an event or a minute also ends the wait.
Task AdsKeeper::ResponseOrEvent(Task response)
{
    co_await engine::Any(response, _ads->state, RealSeconds(60));
}

} // namespace sdk
