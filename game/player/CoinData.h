#pragma once

namespace game
{

// The player's coin balance, saved on every change. Never negative, and never overflows.
class CoinData
{
public:
    CoinData(); // loads the saved balance

    int Coin() const { return _coin; }
    bool HasGrantedInitialCoin() const { return _hasGrantedInitialCoin; }

    bool AddCoin(int amount);
    bool TrySpendCoin(int amount); // false: not enough coins
    bool HasEnoughCoin(int amount) const { return amount > 0 && _coin >= amount; }
    void SetCoin(int coin);
    void SetInitialCoinGranted(bool isGranted);

private:
    void Save() const;

    int _coin = 0;
    bool _hasGrantedInitialCoin = false;
};

} // namespace game
