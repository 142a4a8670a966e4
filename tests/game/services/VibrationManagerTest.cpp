/*
 * Checks the commands that reach the vibrator, and that switching vibration off outlasts a
 * restart. A fake vibrator appends each command and its JSON to one text, which the test reads and
 * empties between steps.
 */
#include "game/services/VibrationManager.h"

#include "GamePlayer.h"
#include "sdk/core/device/VibrationService.h"
#include "sdk/core/start/PlatformServices.h"

namespace game
{
namespace
{

struct FakeVibrator : sdk::IVibrationLib
{
    std::string commands;

    bool HasVibrator() override { return true; }
    void Vibrate(const std::string& command, const std::string& json) override { commands += command + json; }
};

TEST(VibrationManagerTest, CanBeSwitchedOff)
{
    GamePlayer player;
    auto vibrator = std::make_shared<FakeVibrator>();
    sdk::PlatformServices::Register<sdk::IVibrationLib>(vibrator);
    VibrationManager::PlayClickTileVibration();
    EXPECT_EQ(
        std::exchange(vibrator->commands, ""),
        R"(Vibrate{"style":"Heavy","duration":50,"pattern":[],"repeat":-1,"intensities":[],"amplitude":-1,"effect":5})");
    VibrationManager::PlayVibration(Utility::BtnVibrationType::Success);
    const std::string first = vibrator->commands;
    // The second pulse comes with a delay; it repeats the same command.
    player.Wait(0.1f);
    EXPECT_EQ(std::exchange(vibrator->commands, ""), first + first); // vibrates twice

    VibrationManager::SetVibration(false);
    player.Restart();
    // The restarted game gets the same vibrator, as an empty text would prove nothing if commands
    // could not arrive.
    sdk::PlatformServices::Register<sdk::IVibrationLib>(vibrator);
    EXPECT_FALSE(VibrationManager::IsVibrationOn());
    VibrationManager::PlayClickTileVibration();
    EXPECT_EQ(vibrator->commands, "");
}

} // namespace
} // namespace game
