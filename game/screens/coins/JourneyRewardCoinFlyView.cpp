#include "game/screens/coins/JourneyRewardCoinFlyView.h"

#include "engine/tasks/Finally.h"
#include "engine/tasks/Future.h"
#include "engine/tree/Scene.h"
#include "engine/values/Random.h"
#include "framework/App.h"
#include "framework/core/LogKit.h"
#include "framework/ui/UIKit.h"
#include "game/player/EventDefines.h"
#include "game/player/LocalizationUtil.h"
#include <algorithm>
#include <cmath>

namespace game
{

// Catches exceptions of listeners: they would end the animation early and leave its mask over the game.
static void SendFlyingCoins(int stillFlying)
{
    LogKit::Guard([=] { App::Event->DispatchEvent(EventDefines::OnCoinFlyChange, stillFlying); });
}

// Opened again during an animation: restarts it. A refresh without new arguments is ignored.
void JourneyRewardCoinFlyView::OnRefresh()
{
    if (args.coins <= 0 && !args.callback)
        return;
    StopTasks();
    Play();
}

Task JourneyRewardCoinFlyView::Play()
{
    Args flight = std::exchange(args, {});
    _callbacks.push_back(flight.callback);
    _mask->blocksPointer = !flight.canInterrupt;
    std::vector<Task> ends{FlyAll(flight)};
    if (flight.canInterrupt)
        ends.push_back(Scene::PointerPressed());
    co_await Any(ends);
    App::UI->Close<JourneyRewardCoinFlyView>([callbacks = _callbacks] {
        for (const std::function<void()>& callback : callbacks)
            if (callback)
                LogKit::Guard(callback);
    });
}

// At most four coin images stand for the amount. However the task ends, it sends OnCoinFlyChange(0).
Task JourneyRewardCoinFlyView::FlyAll(Args flight)
{
    constexpr int MaxCoins = 4;
    constexpr float Spread = 40;
    Finally land([] { SendFlyingCoins(0); });
    SendFlyingCoins(flight.coins);
    if (flight.coins <= 0)
        co_return;
    ShowAmount(flight.coins, flight.from);

    const int count = std::min(flight.coins, MaxCoins);
    const Vec2 offset = flight.to - flight.from;
    const Vec2 bend = flight.from + offset * 0.4f + Vec2{-offset.y, offset.x} * 0.25f;
    std::vector<Task> flights;
    for (int left = count - 1; left >= 0; --left)
    {
        Vec2 start = flight.from + Vec2{Random::Float(-Spread, Spread), Random::Float(-Spread, Spread)};
        int stillFlying = int(std::ceil(float(left) * float(flight.coins) / float(count)));
        flights.push_back(Fly({start, bend, flight.to}, stillFlying));
        co_await Seconds(Random::Float(0.1f, 0.2f));
    }
    co_await All(flights);
    co_await Seconds(0.2f); // the coin bar still animates its number
}

// If the amount of an earlier flight is still rising, that one stays.
void JourneyRewardCoinFlyView::ShowAmount(int coins, Vec2 from)
{
    if (_amountAnimation.Running())
        return;
    _amount->Child("txt_text")->text = "+" + LocalizationUtil::GroupDigits(coins);
    _amount->SetWorldPosition(from);
    _amount->Show();
    _amountAnimation = _amount->Play("rise");
}

Task JourneyRewardCoinFlyView::Fly(std::vector<Vec2> path, int stillFlying)
{
    Ref<Node> coin = _coin->Copy();
    Finally land([coin] {
        if (coin)
            coin->Destroy();
    });
    coin->Show();
    coin->Play("fly");
    co_await coin->MoveAlong(path, coin->LengthOf("fly"), InOutSine);
    SendFlyingCoins(stillFlying);
}

} // namespace game
