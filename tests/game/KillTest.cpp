/*
 * Checks that the game saves each change at once instead of waiting for a pause. The test performs
 * one kind of change after another in a single game and calls ExpectAllIsSaved after each.
 */
#include "BoardPlayer.h"

#include "engine/host/Device.h"
#include "engine/host/Files.h"
#include "framework/App.h"
#include "framework/storage/LocalStorageKit.h"
#include "game/flow/GameLogic.h"
#include "game/player/CoinLogic.h"
#include "game/player/PlayerData.h"
#include "game/services/AudioManager.h"
#include "game/services/VibrationManager.h"

namespace game
{
namespace
{

// Checks that everything is on the disk after the next frame, so that a kill loses nothing.
void ExpectAllIsSaved(const char* once)
{
    auto onDisk = [] { return Files::Read(ThisDevice().dataFolder + "/preferences.json").value_or(""); };
    Scene::Frame(0); // the frame of the change
    // Read before the pause below forces a save. If the file differs afterwards, something was
    // still only in memory and a kill would have lost it. The comparison covers the whole file, so
    // the test needn't know which values a change touches.
    std::string saved = onDisk();
    App::LocalStorage->OnApplicationPause(true);
    EXPECT_EQ(saved, onDisk()) << once;
}

TEST(KillTest, EachChangeIsSavedInItsFrame)
{
    BoardPlayer player;
    player.WaitForBoard();
    ExpectAllIsSaved("a board was dealt");
    player.Play(player.GoodMove());
    ExpectAllIsSaved("a pair was removed");
    player.ClearStage();
    ExpectAllIsSaved("a stage was cleared");

    PlayerData& owned = PlayerData::Instance();
    player.FollowGuide();
    player.Wait(1);
    GameLogic::Instance().UseHint();
    ExpectAllIsSaved("a hint was used");
    // Both the prop and the coins change before the check, so they must reach the disk in the same
    // frame.
    owned.HammerProp.GameBuyAdd("GameSceneView");
    CoinLogic::TrySpendCoin(100, "GameSceneView", "hammer");
    ExpectAllIsSaved("a hammer was bought");
    AudioManager::SetSoundMute(true);
    VibrationManager::SetVibration(false);
    ExpectAllIsSaved("settings were changed");
    GameLogic::Instance().ProcessCareerOver();
    ExpectAllIsSaved("the game was lost");
}

} // namespace
} // namespace game
