/*
 * Plays a sound as a task that lasts until the sound is over. Every frame, Synchronize passes the
 * settings on to the PlayingSound and brings its position back.
 */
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
    // Waits a frame, so that even a sound without a clip doesn't end at once.
    if (!clip)
        co_return co_await NextFrame();
    auto playingSound = std::make_shared<PlayingSound>(clip);
    // Also runs when the task is destroyed midway, so the sound fades out instead of playing on.
    Finally end([=] { playingSound->isStopping = true; });
    // Comes before Start, so the first mixed frames already have the right settings.
    Synchronize(*playingSound);
    TheMixer().Start(playingSound);
    do
    {
        co_await NextFrame();
        Synchronize(*playingSound);
    } while (!playingSound->IsOver());
}

void Voice::Synchronize(PlayingSound& sound)
{
    sound.volume = muted ? 0 : volume;
    sound.pitch = pitch;
    sound.loops = loops;
    sound.isPaused = paused;
    // `position` differs from the value last read back only if it was set from outside, which
    // means a seek.
    if (position != _lastPosition)
        sound.SeekTo(position);
    position = _lastPosition = float(sound.Position());
}

} // namespace engine
