#include "game/services/VibrationManager.h"

#include "GamePlayer.h"
#include "sdk/core/device/VibrationService.h"
#include "sdk/core/start/PlatformServices.h"

namespace game
{
namespace
{

struct Motor : sdk::IVibrationLib
{
    std::string felt;

    bool HasVibrator() override { return true; }
    void Vibrate(const std::string& command, const std::string& json) override { felt += command + json; }
};

TEST(VibrationManagerTest, CanBeSwitchedOff)
{
    GamePlayer player;
    auto motor = std::make_shared<Motor>();
    sdk::PlatformServices::Register<sdk::IVibrationLib>(motor);
    VibrationManager::PlayClickTileVibration();
    EXPECT_EQ(
        std::exchange(motor->felt, ""),
        R"(Vibrate{"style":"Heavy","duration":50,"pattern":[],"repeat":-1,"intensities":[],"amplitude":-1,"effect":5})");
    VibrationManager::PlayVibration(Utility::BtnVibrationType::Success);
    const std::string first = motor->felt;
    player.Wait(0.1f);
    EXPECT_EQ(std::exchange(motor->felt, ""), first + first); // vibrates twice

    VibrationManager::SetVibration(false);
    player.Restart();
    sdk::PlatformServices::Register<sdk::IVibrationLib>(motor);
    EXPECT_FALSE(VibrationManager::IsVibrationOn());
    VibrationManager::PlayClickTileVibration();
    EXPECT_EQ(motor->felt, "");
}

} // namespace
} // namespace game
