/*
 * Checks how AudioManager stops sounds by name and mutes groups of them. The fixture sets up its
 * own storage, resource and audio kits and hands them to App, where AudioManager finds them; the
 * tests then look at the AudioKit directly.
 */
#include "game/services/AudioManager.h"
#include "engine/assets/Assets.h"
#include "framework/App.h"
#include "framework/audio/AudioKit.h"
#include "framework/resources/ResKit.h"
#include "framework/storage/LocalStorageKit.h"
#include "kit/Player.h"
#include <gtest/gtest.h>

namespace game
{
namespace
{

// No game runs, so that all sounds come from the test.
struct AudioManagerTest : testing::Test
{
    Player player;
    LocalStorageKit storage;
    ResKit res;
    AudioKit audio;

    AudioManagerTest()
    {
        App::LocalStorage = &storage;
        App::Res = &res;
        App::Audio = &audio;
        Assets::AddFolder("../../assets");
        // The package has to be set up before the kit plays anything, as the sounds are loaded
        // from it.
        res.InitOfflinePackage("GamePackage");
        res.SetDefaultPackage(res.TryGetPackage("GamePackage"));
        audio.Init();
    }

    // Returns how many sounds were playing, as a new sound gets the first free channel.
    int PlayAnother()
    {
        audio.Update();
        return audio.PlaySound("Assets/QNGame/Bundles/Audio/Sound/btn_click.ogg", SoundType::UI);
    }
};

TEST_F(AudioManagerTest, StoppingAnEndedSoundKeepsTheNextOneOnItsChannel)
{
    AudioManager::PlaySoundByName("btn_click");
    player.Wait(1);
    audio.Update();
    AudioManager::PlaySoundByName("stage_clear");
    // The click ended within the second and its channel 0 went to stage_clear. Stopping the click
    // by name must leave that channel alone, so the next sound gets channel 1.
    AudioManager::StopSoundByChannel("btn_click");
    EXPECT_EQ(PlayAnother(), 1);
    AudioManager::StopSoundByChannel("stage_clear");
    EXPECT_EQ(PlayAnother(), 0);
}

TEST_F(AudioManagerTest, MusicAndSoundsAreMutedSeparately)
{
    AudioManager::SetSoundMute(true);
    EXPECT_TRUE(audio.UIMute.Get() && audio.SceneMute.Get() && audio.VoiceMute.Get());
    EXPECT_FALSE(audio.BGMMute.Get());
    AudioManager::SetBgmMute(true);
    // Sounds are switched back on while the music stays muted, which checks both directions.
    AudioManager::SetSoundMute(false);
    EXPECT_FALSE(audio.UIMute.Get() || audio.SceneMute.Get() || audio.VoiceMute.Get());
    EXPECT_TRUE(audio.BGMMute.Get());
}

} // namespace
} // namespace game
