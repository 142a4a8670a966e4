#pragma once

namespace game
{

// The player's balance. It never overflows, and never falls below nothing.
class CoinData
{
public:
    CoinData(); // as the player left it

    int Coin() const { return _coin; }
    bool HasGrantedInitialCoin() const { return _hasGrantedInitialCoin; }

    bool AddCoin(int amount);
    bool TrySpendCoin(int amount); // false: there aren't enough
    bool HasEnoughCoin(int amount) const { return amount > 0 && _coin >= amount; }
    void SetCoin(int coin);
    void SetInitialCoinGranted(bool isGranted);

private:
    void Save() const;

    int _coin = 0;
    bool _hasGrantedInitialCoin = false;
};

} // namespace game
