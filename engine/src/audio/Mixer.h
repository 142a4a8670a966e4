#pragma once

#include "audio/Sounding.h"
#include <array>

namespace engine
{

// All playing sounds. The game fills free places, and the mixing thread takes out sounds that have ended.
class Mixer
{
public:
    // ---- For the game
    std::atomic<bool> isHeard = false; // there is a loudspeaker, which calls Mix

    void Start(std::shared_ptr<Sounding> sounding);

    // Lets a frame pass; without a loudspeaker this moves the sounds on. All stand still while the game is
    // hidden.
    void Pass(double seconds, bool isHidden);
    std::function<void(bool isNeeded)> speaker; // told in each frame

    // ---- For the loudspeaker
    void Mix(float* stereo, int frames);

private:
    template <class Action> void ForEach(Action action);

    static constexpr int Most = 64;
    std::array<std::atomic<Sounding*>, Most> _places{};
    std::array<std::shared_ptr<Sounding>, Most>
        _owned; // of the game, which frees them when their place is free
    std::atomic<bool> _rests = false;
    float _gain = 1; // 0 when all stand still
};

// Never ends: a loudspeaker may outlive the game.
Mixer& TheMixer();

} // namespace engine
