/*
 * Keeps the balance and the initial grant flag in memory and writes both to local storage
 * together. AddCoin and TrySpendCoin check the amount and then go through SetCoin, which clamps,
 * saves and only then dispatches OnCoinChange.
 */
#include "game/player/CoinData.h"

#include "engine/values/Format.h"
#include "framework/App.h"
#include "framework/storage/LocalStorageKit.h"
#include "game/player/EventDefines.h"
#include "game/player/PrefsDefines.h"
#include <limits>

namespace game
{

CoinData::CoinData()
{
    // Without the flag, any saved balance, even 0, means that the initial coins were granted.
    const bool hadCoins = App::LocalStorage->HasKey(PrefsDefines::Coin);
    _hasGrantedInitialCoin = App::LocalStorage->GetData(PrefsDefines::InitialCoinGranted, int(hadCoins)) != 0;
    _coin = App::LocalStorage->GetData(PrefsDefines::Coin, hadCoins ? -1 : 0); // -1: not a number
    if (_coin >= 0)
        return;
    // A negative or unreadable balance restarts at 0. Save also writes the flag, which hadCoins
    // has made true if none was stored, so the initial coins aren't granted again.
    _coin = 0;
    Save();
}

bool CoinData::AddCoin(int amount)
{
    if (amount <= 0)
    {
        LogKit::W(Format("[CoinData] AddCoin failed, invalid amount:{0}", amount));
        return false;
    }
    // Caps the amount before adding: 10 below the int maximum, an amount of 25 adds just 10.
    SetCoin(_coin + std::min(amount, std::numeric_limits<int>::max() - _coin));
    return true;
}

bool CoinData::TrySpendCoin(int amount)
{
    if (amount <= 0)
        LogKit::W(Format("[CoinData] TrySpendCoin failed, invalid amount:{0}", amount));
    // HasEnoughCoin also refuses amounts of 0 or less, so the warning above needs no return.
    if (!HasEnoughCoin(amount))
        return false;
    SetCoin(_coin - amount);
    return true;
}

void CoinData::SetCoin(int coin)
{
    _coin = std::max(coin, 0);
    Save();
    App::Event->DispatchEvent(EventDefines::OnCoinChange, _coin);
}

void CoinData::SetInitialCoinGranted(bool isGranted)
{
    _hasGrantedInitialCoin = isGranted;
    Save();
}

void CoinData::Save() const
{
    App::LocalStorage->SetData(PrefsDefines::Coin, _coin);
    App::LocalStorage->SetData(PrefsDefines::InitialCoinGranted, _hasGrantedInitialCoin);
    App::LocalStorage->Save();
}

} // namespace game
