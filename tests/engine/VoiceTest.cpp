/*
 * Plays a sound through a Voice and checks its position, pausing, muting, pitch, looping and
 * completion. Play returns a Task that runs until the sound ends, and the voice can be changed
 * meanwhile. Most tests have no AudioDevice, so sounds advance with the player's simulated time.
 * The last two create one, first with a driver that runs in real time, then with one that can't be
 * opened.
 */
#include "engine/audio/Voice.h"
#include "EngineTest.h"
#include "audio/Mixer.h"
#include "engine/assets/Assets.h"
#include "engine/audio/AudioDevice.h"
#include "engine/host/Device.h"
#include "engine/host/Files.h"
#include "engine/tasks/Finally.h"
#include "kit/TemporaryFolder.h"
#include <algorithm>
#include <chrono>
#include <cmath>
#include <thread>

namespace engine
{

struct VoiceTest : EngineTest
{
    const std::string sound = "Assets/QNGame/Bundles/Audio/Sound/stage_clear.ogg"; // 2.6 s
    TemporaryFolder folder;
    Voice voice;

    VoiceTest()
    {
        Assets::AddFolder("../../assets");
        Assets::AddFolder(folder.path);
    }
};

TEST_F(VoiceTest, PausingStopsTheTimeOfASound)
{
    EXPECT_NEAR(Assets::LengthOf(sound), 2.6f, 0.01f);
    Task playing = voice.Play(sound);
    player.Wait(0.5f);
    EXPECT_NEAR(voice.position, 0.5f, 0.04f);
    voice.paused = true;
    // Longer than the whole sound, so it would have ended if its time went on.
    player.Wait(5);
    EXPECT_NEAR(voice.position, 0.5f, 0.04f);
    voice.paused = false;
    voice.muted = true;
    player.Wait(1);
    EXPECT_NEAR(voice.position, 1.5f, 0.06f);
    ThisDevice().paused.Set(true);
    player.Wait(5);
    EXPECT_TRUE(playing.Running());
    ThisDevice().paused.Set(false);
    // Played so far are 0.5 + 1 s, the second one muted; 1.2 s more make 2.7, past the end at 2.6.
    player.Wait(1.2f);
    EXPECT_TRUE(playing.Done());
}

TEST_F(VoiceTest, PositionAndPitchCanBeSet)
{
    Task playing = voice.Play(sound);
    player.Wait(0.1f);
    voice.position = 2;
    player.Wait(0.1f);
    EXPECT_NEAR(voice.position, 2.1f, 0.04f);
    voice.position = 0;
    voice.pitch = 2;
    // At double pitch one second covers two seconds of the sound, and the next half second passes
    // its end.
    player.Wait(1);
    EXPECT_NEAR(voice.position, 2, 0.08f);
    player.Wait(0.5f);
    EXPECT_TRUE(playing.Done());
}

TEST_F(VoiceTest, AMutedSoundIsSilent)
{
    // Lets the mixer believe that a device is open, so the test can call Mix itself.
    TheMixer().setDeviceOpen = [](bool) { return true; };
    // The mixer is shared, so the function has to be taken out again however the test ends.
    Finally end([] { TheMixer().setDeviceOpen = nullptr; });
    // Passes one frame so that the voice's state reaches the mixer, then returns the peak of 8192
    // stereo samples.
    auto loudest = [&] {
        player.Wait(1 / 60.f);
        float stereo[2 * 8192], most = 0;
        TheMixer().Mix(stereo, 8192);
        for (float sample : stereo)
            most = std::max(most, std::abs(sample));
        return most;
    };
    voice.muted = true;
    Task playing = voice.Play(sound);
    player.Wait(0.1f);
    EXPECT_EQ(loudest(), 0);
    voice.muted = false;
    EXPECT_GT(loudest(), 0.01f);
}

TEST_F(VoiceTest, LoopsPlayUntilStopped)
{
    voice.loops = true;
    Task first = voice.Play(sound);
    player.Wait(10);
    // Ten seconds hold three full rounds of 2.6 s, which leaves a position of 2.2.
    EXPECT_NEAR(voice.position, 10 - 3 * 2.6f, 0.05f);
    // A voice plays one sound at a time, so the new one ends the first task.
    Task second = voice.Play(sound);
    EXPECT_FALSE(first.Running());
    second.Stop();
    player.Wait(0.1f);
    EXPECT_FALSE(second.Done());
}

TEST_F(VoiceTest, InvalidSoundsAreLoggedOnceAndComplete)
{
    std::string damaged = Assets::Bytes(sound);
    Files::Write(folder.path + "/noise.ogg", std::string(5000, 'x'));
    Files::Write(folder.path + "/empty.ogg", "");
    // The beginning of a real sound, cut off after 100 bytes.
    Files::Write(folder.path + "/half.ogg", damaged.substr(0, 100));
    for (const char* name : {"nowhere.ogg", "noise.ogg", "empty.ogg", "half.ogg"})
    {
        Task playing = voice.Play(name);
        player.Wait(0.1f);
        EXPECT_TRUE(playing.Done());
        EXPECT_TRUE(voice.Play(name).Running()) << "a playlist of such sounds would never end the frame";
        player.Wait(0.1f);
        std::vector<std::string> errors = player.Errors();
        // Each name was played twice, but the error must be logged once.
        ASSERT_EQ(errors.size(), 1) << name;
        EXPECT_NE(errors[0].find(name), std::string::npos);
    }
}

// Uses real time and SDL's dummy audio thread.
TEST_F(VoiceTest, AudioDevicePlaysInRealTime)
{
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    AudioDevice speaker;
    Task playing = voice.Play(sound);
    player.Wait(2); // passes at once
    // The simulated 2 s took hardly any real time, and with a device the position follows the real
    // playback.
    EXPECT_LT(voice.position, 1);
    // Leaves 0.2 s of the sound, which is why at least 150 ms must really pass below.
    voice.position = 2.4f;
    auto start = std::chrono::steady_clock::now();
    while (playing.Running())
    {
        // A frame of zero length adds no simulated time, so the end can come only from the device.
        Scene::Frame(0);
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
        ASSERT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(20));
    }
    EXPECT_GT(std::chrono::steady_clock::now() - start, std::chrono::milliseconds(150));
}

TEST_F(VoiceTest, SoundsCompleteWithoutASoundDevice)
{
    setenv("SDL_AUDIODRIVER", "no such driver", 1);
    AudioDevice speaker;
    Task playing = voice.Play(sound);
    // Without a device the sound goes by the frames again, and 2.7 s is just past its length.
    player.Wait(2.7f);
    EXPECT_TRUE(playing.Done());
}

} // namespace engine
