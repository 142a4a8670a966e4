#include "audio/Mixer.h"

#include "engine/core/Log.h"
#include <algorithm>
#include <cmath>

namespace engine
{

Mixer& TheMixer()
{
    static Mixer& mixer = *new Mixer;
    return mixer;
}

void Mixer::Start(std::shared_ptr<PlayingSound> sounding)
{
    auto free = std::find(_places.begin(), _places.end(), nullptr);
    if (free == _places.end())
    {
        Log::Warning("More than 64 sounds at once: one is left out");
        return sounding->SkipPlayback();
    }
    _owned[size_t(free - _places.begin())] = sounding;
    *free = sounding.get();
}

template <class Action> void Mixer::ForEach(Action action)
{
    for (std::atomic<PlayingSound*>& place : _places)
        if (PlayingSound* sounding = place)
        {
            action(*sounding);
            if (sounding->IsOver())
                place = nullptr;
        }
}

// False once the sounds of a hidden game have faded out, and after a minute without any audible sound, as
// when the player has muted them all: an open device wakes the processor 90 times a second.
bool Mixer::NeedsSpeaker(double seconds, bool isHidden)
{
    constexpr double LongestSilence = 60;
    const bool isAudible = std::ranges::any_of(
        _owned, [](const auto& sounding) { return sounding && sounding->volume > 0 && !sounding->rests; });
    _silentTime = isAudible ? 0 : _silentTime + seconds;
    return isHidden ? _isOpen && _gain > 0 : _silentTime < LongestSilence;
}

void Mixer::Pass(double seconds, bool isHidden)
{
    _rests = isHidden;
    _isOpen = speaker && speaker(NeedsSpeaker(seconds, isHidden));
    if (!_isOpen && !isHidden)
        ForEach([=](PlayingSound& sounding) { sounding.Pass(seconds); });
    for (size_t i = 0; i < Most; ++i)
        if (!_places[i])
            _owned[i].reset();
}

// Soft clipping: samples up to 0.7 stay as they are, louder ones are compressed to stay below 1.
static float Bent(float sample)
{
    constexpr float Straight = 0.7f;
    float size = std::abs(sample);
    if (size <= Straight)
        return sample;
    return std::copysign(Straight + (1 - Straight) * std::tanh((size - Straight) / (1 - Straight)), sample);
}

void Mixer::Mix(float* stereo, int frames)
{
    std::fill_n(stereo, 2 * frames, 0.f);
    bool rests = _rests;
    if (rests && _gain == 0)
        return;
    ForEach([=](PlayingSound& sounding) { sounding.AddTo(stereo, frames); });
    for (int i = 0; i < frames; ++i, stereo += 2)
    {
        _gain = PlayingSound::Towards(rests ? 0 : 1, _gain);
        stereo[0] = Bent(_gain * stereo[0]);
        stereo[1] = Bent(_gain * stereo[1]);
    }
}

} // namespace engine
