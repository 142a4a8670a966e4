#include "audio/Mixer.h"

#include "engine/host/Log.h"
#include <algorithm>
#include <cmath>

namespace engine
{

Mixer& TheMixer()
{
    static Mixer& mixer = *new Mixer;
    return mixer;
}

void Mixer::Start(std::shared_ptr<PlayingSound> sound)
{
    auto free = std::find(_slots.begin(), _slots.end(), nullptr);
    if (free == _slots.end())
    {
        Log::Warning("More than 64 sounds at once: one is left out");
        return sound->SkipPlayback();
    }
    _sounds[size_t(free - _slots.begin())] = sound;
    *free = sound.get();
}

template <class Action> void Mixer::ForEach(Action action)
{
    for (std::atomic<PlayingSound*>& slot : _slots)
        if (PlayingSound* sound = slot)
        {
            action(*sound);
            if (sound->IsOver())
                slot = nullptr;
        }
}

// False once the sounds of a hidden game have faded out, and after a minute without any audible sound, as
// when the player has muted them all: an open device wakes the processor 90 times a second.
bool Mixer::NeedsDevice(double seconds, bool isHidden)
{
    constexpr double MaxSilence = 60; // seconds
    const bool isAudible = std::ranges::any_of(
        _sounds, [](const auto& sound) { return sound && sound->volume > 0 && !sound->isPaused; });
    _silentTime = isAudible ? 0 : _silentTime + seconds;
    return isHidden ? _isDeviceOpen && _gain > 0 : _silentTime < MaxSilence;
}

void Mixer::Update(double seconds, bool isHidden)
{
    _isPaused = isHidden;
    _isDeviceOpen = setDeviceOpen && setDeviceOpen(NeedsDevice(seconds, isHidden));
    if (!_isDeviceOpen && !isHidden)
        ForEach([=](PlayingSound& sound) { sound.AdvanceSilently(seconds); });
    for (size_t i = 0; i < SlotCount; ++i)
        if (!_slots[i])
            _sounds[i].reset();
}

// Soft clipping: samples up to 0.7 stay as they are, louder ones are compressed to stay below 1.
static float SoftClip(float sample)
{
    constexpr float Threshold = 0.7f;
    float size = std::abs(sample);
    if (size <= Threshold)
        return sample;
    return std::copysign(Threshold + (1 - Threshold) * std::tanh((size - Threshold) / (1 - Threshold)),
                         sample);
}

void Mixer::Mix(float* stereo, int frames)
{
    std::fill_n(stereo, 2 * frames, 0.f);
    bool isPaused = _isPaused;
    if (isPaused && _gain == 0)
        return;
    ForEach([=](PlayingSound& sound) { sound.MixInto(stereo, frames); });
    for (int i = 0; i < frames; ++i, stereo += 2)
    {
        _gain = PlayingSound::NextGain(isPaused ? 0 : 1, _gain);
        stereo[0] = SoftClip(_gain * stereo[0]);
        stereo[1] = SoftClip(_gain * stereo[1]);
    }
}

} // namespace engine
