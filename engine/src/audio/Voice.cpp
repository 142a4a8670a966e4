#include "engine/audio/Voice.h"

#include "audio/Mixer.h"
#include "engine/core/Finally.h"

namespace engine
{

Task Voice::Play(std::string sound)
{
    position = _lastPosition = 0;
    _playing = Run(std::move(sound));
    return _playing;
}

Task Voice::Run(std::string sound)
{
    ClipRef clip = co_await ClipOf(sound);
    if (!clip)
        co_return;
    auto sounding = std::make_shared<PlayingSound>(clip);
    Finally end([=] { sounding->ends = true; });
    Tell(*sounding);
    TheMixer().Start(sounding);
    while (!sounding->IsOver())
    {
        co_await NextFrame();
        Tell(*sounding);
    }
}

void Voice::Tell(PlayingSound& sounding)
{
    sounding.volume = muted ? 0 : volume;
    sounding.pitch = pitch;
    sounding.loops = loops;
    sounding.rests = paused;
    if (position != _lastPosition)
        sounding.JumpTo(position);
    position = _lastPosition = float(sounding.Position());
}

} // namespace engine
