#include "game/services/VibrationManager.h"
#include "GamePlayer.h"
#include "engine/core/Log.h"

namespace game
{
namespace
{

TEST(VibrationManagerTest, WhoSwitchesItOffFeelsNothingAnyMore)
{
    GamePlayer player;
    int felt = 0;
    auto listening = Log::Listen([&](Log::Kind, std::string_view text) {
        felt += text.starts_with("VibrationManager PlayVibration");
    });
    VibrationManager::PlayClickTileVibration();
    EXPECT_EQ(felt, 1);
    VibrationManager::SetVibration(false);
    player.Restart();
    EXPECT_FALSE(VibrationManager::IsVibrationOn());
    VibrationManager::PlayClickTileVibration();
    EXPECT_EQ(felt, 1);
}

} // namespace
} // namespace game
