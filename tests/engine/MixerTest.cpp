/*
 * Runs the mixer without an audio device: tests start sounds, pull the output with Render and
 * judge the samples collected in heard. Constant tones make a missing fade visible as a step,
 * sines and rising ramps show which position is being played. Two clocks move a sound: Mix while
 * the device is open, and Update while it is closed. Properties of a sound may change at any time,
 * but are heard only in the next Render.
 */
#include "audio/Mixer.h"
#include <algorithm>
#include <cmath>
#include <gtest/gtest.h>
#include <numbers>
#include <numeric>

namespace engine
{

struct MixerTest : testing::Test
{
    Mixer mixer;
    std::vector<float> heard; // samples of the left channel

    // A mono clip with `length` samples of equal value, so that any jump in the output is an audible click.
    static ClipRef Tone(float loud, long length = PlayingSound::Rate)
    {
        // Half volume gives 16383, which plays as 0.49997; the tests allow for this rounding.
        std::vector<int16_t> samples(size_t(length), int16_t(loud * 32767));
        return std::make_shared<const Clip>(Clip{PlayingSound::Rate, 1, length, samples, {}});
    }

    std::shared_ptr<PlayingSound> Start(ClipRef clip)
    {
        auto sound = std::make_shared<PlayingSound>(std::move(clip));
        mixer.Start(sound);
        return sound;
    }

    void Render(double seconds)
    {
        // Mixes in blocks of at most 512 frames, as the buffer holds 1024 interleaved values. The
        // last block may be shorter.
        for (int left = int(seconds * PlayingSound::Rate); left > 0; left -= 512)
        {
            float stereo[1024];
            int frames = std::min(left, 512);
            mixer.Mix(stereo, frames);
            for (int i = 0; i < frames; ++i)
                heard.push_back(stereo[2 * i]);
        }
    }

    float LargestStep() const
    {
        // Counts the first sample as a step from silence, so a sound that starts without a fade is
        // caught too. heard must not be empty.
        float largest = std::abs(heard.front());
        for (size_t i = 1; i < heard.size(); ++i)
            largest = std::max(largest, std::abs(heard[i] - heard[i - 1]));
        return largest;
    }
};

TEST_F(MixerTest, SoundsNeverClick)
{
    auto sound = Start(Tone(0.5f));
    Render(0.1);
    EXPECT_NEAR(heard.back(), 0.5f, 0.001f);
    for (float volume : {0.f, 1.f, 0.3f, 1.f})
    {
        sound->volume = volume;
        Render(0.05);
        EXPECT_NEAR(heard.back(), volume / 2, 0.001f);
    }
    sound->isPaused = true;
    Render(0.05);
    EXPECT_EQ(heard.back(), 0);
    double position = sound->Position();
    Render(0.05);
    EXPECT_EQ(sound->Position(), position);
    sound->isPaused = false;
    Render(0.05);
    sound->SeekTo(0.8);
    EXPECT_EQ(sound->Position(), 0.8);
    Render(0.05);
    EXPECT_NEAR(sound->Position(), 0.85, 0.01);
    mixer.Update(1, true);
    Render(0.05);
    EXPECT_EQ(heard.back(), 0);
    mixer.Update(1, false);
    Render(0.2); // a muted sound still ends in time
    EXPECT_TRUE(sound->IsOver());
    auto stopped = Start(Tone(0.5f));
    Render(0.05);
    stopped->isStopping = true;
    Render(0.05);
    EXPECT_TRUE(stopped->IsOver());
    // Going from 0 to 0.5 in steps below 0.006 takes at least 84 samples, so each change above has
    // to be a ramp.
    EXPECT_LT(LargestStep(), 0.006f);
}

TEST_F(MixerTest, LoopsAreSeamlessAtAnyPitch)
{
    constexpr double Turn = 2 * std::numbers::pi;
    std::vector<int16_t> samples;
    // One turn takes 100 samples, so the clip holds ten whole turns and its end fits its
    // beginning. At pitch 0.7 the mixer reads between samples, also across that seam.
    for (int i = 0; i < 1000; ++i)
        samples.push_back(int16_t(std::lround(16000 * std::sin(Turn * i / 100))));
    auto sound = std::make_shared<PlayingSound>(
        std::make_shared<const Clip>(Clip{PlayingSound::Rate, 1, 1000, samples, {}}));
    sound->loops = true;
    sound->pitch = 0.7f;
    mixer.Start(sound);
    Render(0.5);
    // Leaves out the first 1000 samples, where the sound fades in. The pitch is a float, so the
    // expected phase uses 0.7f too; plain 0.7 would drift away from it.
    for (size_t i = 1000; i < heard.size(); ++i)
        ASSERT_NEAR(heard[i], 16000 / 32768. * std::sin(Turn * double(i) * double(0.7f) / 100), 0.001) << i;
}

TEST_F(MixerTest, SoundsAdvanceWhileTheDeviceIsClosed)
{
    bool isPluggedIn = true;
    mixer.setDeviceOpen = [&](bool isNeeded) { return isNeeded && isPluggedIn; };
    // Each sample holds its own index, so the loudness tells the position. Expected are 0.1
    // seconds rendered, 0.4 passed with the device closed and 0.05 rendered, 0.55 in all. The
    // Update calls with an open device must add nothing.
    std::vector<int16_t> rising(30000);
    std::iota(rising.begin(), rising.end(), int16_t(0));
    auto sound = Start(std::make_shared<const Clip>(Clip{PlayingSound::Rate, 1, 30000, rising, {}}));
    mixer.Update(0.1, false);
    Render(0.1);
    isPluggedIn = false;
    mixer.Update(0.4, false);
    isPluggedIn = true;
    mixer.Update(0.1, false);
    Render(0.05);
    EXPECT_NEAR(heard.back(), 0.55 * PlayingSound::Rate / 32768, 0.02);
    isPluggedIn = false;
    mixer.Update(1, false);
    EXPECT_TRUE(sound->IsOver());
}

TEST_F(MixerTest, DeviceIsOpenOnlyForAudibleSounds)
{
    bool isOpen = false;
    mixer.setDeviceOpen = [&](bool isNeeded) { return isOpen = isNeeded; };
    auto music = Start(Tone(0.1f));
    music->loops = true;
    mixer.Update(100, false);
    EXPECT_TRUE(isOpen);
    mixer.Update(0, true);
    EXPECT_TRUE(isOpen); // fades out
    // Muting keeps the device open until the fade has been rendered; only the next Update may
    // close it.
    Render(0.1);
    mixer.Update(0, true);
    EXPECT_FALSE(isOpen);
    mixer.Update(0, false);
    EXPECT_TRUE(isOpen);
    // Silence by volume is treated more patiently than muting: after 50 seconds the device is
    // still open, after 100 it is closed.
    music->volume = 0;
    mixer.Update(50, false);
    EXPECT_TRUE(isOpen);
    mixer.Update(50, false);
    EXPECT_FALSE(isOpen);
    music->volume = 1;
    mixer.Update(0, false);
    EXPECT_TRUE(isOpen);
}

static ClipRef GamesMusic()
{
    return std::make_shared<const Clip>(
        Clip::Load("../../assets/Assets/QNGame/Bundles/Audio/Music/main_bgm.ogg"));
}

TEST_F(MixerTest, GameMusicLoopsWithoutAClick)
{
    ClipRef clip = GamesMusic();
    EXPECT_GT(clip->Seconds(), 120);
    auto music = Start(clip);
    music->loops = true;
    // Half a second before the end, so that one second of output crosses the seam.
    music->SeekTo(clip->Seconds() - 0.5);
    Render(1);
    // Silence would pass the check for steps, so make sure that there is music.
    EXPECT_GT(*std::max_element(heard.begin(), heard.end()), 0.01f);
    EXPECT_LT(LargestStep(), 0.012f);
}

TEST_F(MixerTest, StreamedMusicLosesNoFrames)
{
    ClipRef clip = GamesMusic();
    // No decoded samples are kept for this clip, so the reader has to stream them.
    EXPECT_TRUE(clip->samples.empty());
    auto read = [&](long from, long to) {
        ClipReader reader(clip);
        reader.SeekTo(from);
        std::vector<SampleFrame> frames;
        for (long frame = from; frame < to; ++frame)
            frames.push_back(reader.Next());
        return frames;
    };
    std::vector<SampleFrame> beginning = read(0, 50000);
    std::vector<SampleFrame> later = read(12345, 50000);
    // Reads the last 3000 frames and 50000 beyond the end, which must be the beginning again.
    std::vector<SampleFrame> again = read(clip->length - 3000, clip->length + 50000);
    EXPECT_TRUE(std::ranges::equal(later, std::span(beginning).subspan(12345)));
    EXPECT_TRUE(std::ranges::equal(std::span(again).subspan(3000), beginning));
}

TEST_F(MixerTest, OnlyLoudMixesAreCompressed)
{
    Start(Tone(0.3f)), Start(Tone(0.3f));
    Render(0.1);
    EXPECT_NEAR(heard.back(), 0.6f, 0.0001f);
    // These tones add up to 18, which must be squeezed to just below 1, while the 0.6 before came
    // through unchanged.
    for (int i = 0; i < 20; ++i)
        Start(Tone(0.9f));
    Render(0.1);
    EXPECT_LE(heard.back(), 1);
    EXPECT_GT(heard.back(), 0.95f);
    EXPECT_LT(LargestStep(), 0.15f); // 20 fades at once
}

TEST_F(MixerTest, SlotsAreReused)
{
    std::weak_ptr<const Clip> clip;
    // More rounds than the mixer has voices, so finished sounds must free theirs.
    for (int round = 0; round < 200; ++round)
    {
        auto sound = Start(Tone(0.1f, 100));
        Render(0.01);
        EXPECT_TRUE(sound->IsOver());
    }
    for (int i = 0; i < 64; ++i)
        EXPECT_FALSE(Start(Tone(0.1f))->IsOver());
    EXPECT_TRUE(Start(Tone(0.1f))->IsOver()); // all 64 voices are in use
}

} // namespace engine
