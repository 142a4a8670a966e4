/*
 * Plays one sound at a time and tracks it in playState. PlaySound starts it, and OnUpdate, which
 * has to be called regularly, notices its end, runs the callback and frees the channel.
 */
#include "framework/audio/AudioAgent.h"

#include "framework/App.h"
#include "framework/core/LogKit.h"
#include "framework/resources/ResKit.h"

namespace game
{

void AudioAgent::PlaySound(const std::string& path, bool isLoop, std::function<void(Voice&)> complete,
                           const std::string& packageName)
{
    if (!App::Res->LoadAsset(path, path, packageName))
    {
        LogKit::E("加载音效失败：" + path);
        // Ends whatever this channel was playing, and lets the next OnUpdate free it. The new
        // callback is dropped.
        Stop();
        return;
    }
    playState = PlayState::Playing;
    source.loops = isLoop;
    source.paused = false;
    _playing = source.Play(path);
    _onComplete = std::move(complete);
}

void AudioAgent::Stop()
{
    playState = PlayState::Stop;
    _playing.Stop();
}

void AudioAgent::Pause()
{
    playState = PlayState::Pause;
    source.paused = true;
}

void AudioAgent::Resume()
{
    playState = PlayState::Playing;
    source.paused = false;
}

void AudioAgent::OnUpdate()
{
    // A paused or stopped sound is not in state Playing, so it never counts as completed.
    if (playState == PlayState::Playing && !_playing.Running())
    {
        playState = PlayState::Complete;
        if (auto complete = std::exchange(_onComplete, nullptr)) // may start the next sound on this channel
            complete(source);
    }
    // Checks the state anew: if the callback has started another sound, it is Playing again and
    // must not be freed.
    if (playState == PlayState::Stop || playState == PlayState::Complete)
        playState = PlayState::Free;
}

} // namespace game
