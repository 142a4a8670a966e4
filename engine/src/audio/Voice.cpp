#include "engine/audio/Voice.h"
#include "engine/assets/Assets.h"
#include "engine/core/Clock.h"

namespace engine
{

Task Voice::Play(std::string sound)
{
    _playing = Run(sound);
    return _playing;
}

Task Voice::Run(std::string sound)
{
    double last = Clock::Game();
    for (position = 0; position < Assets::LengthOf(sound); last = Clock::Game())
    {
        co_await NextFrame();
        if (!paused)
            position += float(Clock::Game() - last) * pitch;
        if (loops && position >= Assets::LengthOf(sound))
            position = 0;
    }
}

} // namespace engine
