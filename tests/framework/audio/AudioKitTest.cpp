#include "framework/audio/AudioKit.h"
#include "engine/assets/Assets.h"
#include "engine/tasks/Clock.h"
#include "framework/App.h"
#include "framework/resources/ResKit.h"
#include "framework/storage/LocalStorageKit.h"
#include "kit/Player.h"
#include <gtest/gtest.h>

namespace game
{

struct AudioKitTest : testing::Test
{
    Player player;
    LocalStorageKit storage;
    ResKit res;
    AudioKit audio;

    const std::string song = "Assets/QNGame/Bundles/Audio/Music/main_bgm.ogg";
    const std::string click = "Assets/QNGame/Bundles/Audio/Sound/btn_click.ogg";
    int ended = 0;

    AudioKitTest()
    {
        App::LocalStorage = &storage;
        App::Res = &res;
        Assets::AddFolder("../../assets");
        res.InitOfflinePackage("GamePackage");
        res.SetDefaultPackage(res.TryGetPackage("GamePackage"));
        audio.Init();
    }

    int Play(const std::string& path, bool isLoop = false)
    {
        return audio.PlaySound(path, SoundType::UI, isLoop, [this](Voice&) { ++ended; });
    }

    void Wait(float seconds)
    {
        for (double end = Clock::Game() + seconds; Clock::Game() < end; audio.Update())
            player.Wait(1 / 60.f);
    }
};

TEST_F(AudioKitTest, EndedSoundFreesItsChannel)
{
    EXPECT_EQ(Play(click), 0);
    EXPECT_EQ(Play(song, true), 1);
    EXPECT_EQ(audio.PlaySound(click, SoundType::Scene), 0);
    Wait(Assets::LengthOf(click) + 0.1f);
    EXPECT_EQ(ended, 1);
    EXPECT_EQ(Play(click), 0);
    audio.StopSound(0, SoundType::UI);
    Wait(Assets::LengthOf(song) + 0.1f);
    EXPECT_EQ(ended, 1);
    EXPECT_EQ(Play(click), 0);
}

TEST_F(AudioKitTest, ReusesTheChannelThatPlayedLongest)
{
    for (int channel = 0; channel < 5; ++channel)
    {
        EXPECT_EQ(Play(song), channel);
        Wait(0.1f);
    }
    EXPECT_EQ(Play(song), 0);
    EXPECT_EQ(Play(song), 1);
    Wait(Assets::LengthOf(song) + 0.1f);
    EXPECT_EQ(ended, 5);
}

TEST_F(AudioKitTest, OnCompleteCanReuseItsChannel)
{
    for (int i = 0; i < 4; ++i)
        audio.PauseSound(audio.PlaySound(song, SoundType::Scene), SoundType::Scene);
    audio.PlaySound(click, SoundType::Scene, false, [this](Voice&) {
        audio.PlaySound(click, SoundType::Scene, false, [this](Voice&) { ++ended; });
    });
    Wait(Assets::LengthOf(click) * 2 + 0.1f);
    EXPECT_EQ(ended, 1);
}

TEST_F(AudioKitTest, PausesAndResumes)
{
    const int channel = Play(click);
    audio.PauseSound(channel, SoundType::UI);
    Wait(Assets::LengthOf(click) + 0.1f);
    EXPECT_EQ(ended, 0);
    audio.ResumeSound(channel, SoundType::UI);
    Wait(Assets::LengthOf(click) + 0.1f);
    EXPECT_EQ(ended, 1);
    audio.ResumeSound(channel, SoundType::UI);
    audio.PauseSound(-1, SoundType::UI);
    audio.StopSound(5, SoundType::UI);
    Wait(0.1f);
    EXPECT_EQ(ended, 1);
}

TEST_F(AudioKitTest, MissingSoundIsLogged)
{
    EXPECT_EQ(Play("Audio/missing.ogg"), 0);
    EXPECT_EQ(player.Errors(), std::vector<std::string>{"加载音效失败：Audio/missing.ogg"});
    Wait(0.1f);
    EXPECT_EQ(Play(click), 0);
    EXPECT_EQ(ended, 0);
}

TEST_F(AudioKitTest, AppliesAndStoresVolumesAndMutes)
{
    for (const char* kind : {"BGM", "VOICE", "UI", "SCENE"})
    {
        EXPECT_EQ(storage.GetData(std::string(kind) + "_VOLUME", 0.f), 1);
        EXPECT_EQ(storage.GetData(std::string(kind) + "_MUTE", 7), 0);
    }
    float heard = 0;
    audio.PlaySound(click, SoundType::UI, false,
                    [&](Voice& voice) { heard = voice.muted ? 0 : voice.volume; });
    audio.UIVolume.Set(0.5f);
    audio.VoiceMute.Set(true);
    Wait(Assets::LengthOf(click) + 0.1f);
    EXPECT_EQ(heard, 0.5f);

    storage.SetData("SCENE_MUTE", 2);
    AudioKit next;
    next.Init();
    EXPECT_EQ(next.UIVolume.Get(), 0.5f);
    EXPECT_TRUE(next.VoiceMute.Get());
    EXPECT_FALSE(next.SceneMute.Get());
}

} // namespace game
