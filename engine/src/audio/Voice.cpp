#include "engine/audio/Voice.h"

#include "audio/Mixer.h"
#include "engine/tasks/Finally.h"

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
    ClipRef clip = co_await LoadClip(sound);
    if (!clip)
        co_return;
    auto playingSound = std::make_shared<PlayingSound>(clip);
    Finally end([=] { playingSound->isStopping = true; });
    Synchronize(*playingSound);
    TheMixer().Start(playingSound);
    while (!playingSound->IsOver())
    {
        co_await NextFrame();
        Synchronize(*playingSound);
    }
}

void Voice::Synchronize(PlayingSound& sound)
{
    sound.volume = muted ? 0 : volume;
    sound.pitch = pitch;
    sound.loops = loops;
    sound.isPaused = paused;
    if (position != _lastPosition)
        sound.SeekTo(position);
    position = _lastPosition = float(sound.Position());
}

} // namespace engine
