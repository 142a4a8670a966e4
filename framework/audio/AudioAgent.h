#pragma once

#include "engine/audio/Voice.h"
#include "framework/core/UsingEngine.h"

namespace game
{

enum class PlayState { Free, Playing, Pause, Stop, Complete };

// An audio channel. After its sound has stopped or ended, the next OnUpdate sets it to PlayState::Free.
class AudioAgent
{
public:
    PlayState playState = PlayState::Free;
    Voice source;

    // `complete` is called when the sound ends by itself, not when it is stopped.
    void PlaySound(const std::string& path, bool isLoop, std::function<void(Voice&)> complete,
                   const std::string& packageName);
    void Stop();
    void Pause();
    void Resume();
    void OnUpdate();

private:
    Task _playing;
    std::function<void(Voice&)> _onComplete;
};

} // namespace game
