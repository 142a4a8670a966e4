#pragma once

#include "audio/PlayingSound.h"
#include <array>

namespace engine
{

// Mixes all playing sounds, without locks: the main thread puts them into free slots, and the audio thread
// clears the slots of those that have ended.
class Mixer
{
public:
    // ---- Main thread
    std::atomic<bool> isHeard = false; // there is an audio device, which calls Mix

    void Start(std::shared_ptr<PlayingSound> sounding); // skips it, with a warning, if 64 are playing

    // Called every frame. Pauses all sounds while the game is hidden. Without an audio device, it also
    // advances them by `seconds`.
    void Pass(double seconds, bool isHidden);
    std::function<void(bool isNeeded)> speaker; // opens or closes the audio device; called every frame

    // ---- Audio thread
    void Mix(float* stereo, int frames);

private:
    template <class Action> void ForEach(Action action);

    static constexpr int Most = 64;
    std::array<std::atomic<PlayingSound*>, Most> _places{};
    std::array<std::shared_ptr<PlayingSound>, Most>
        _owned; // main thread only: keeps them alive in their slots
    std::atomic<bool> _rests = false;
    std::atomic<float> _gain = 1; // master volume; fades to 0 while the game is hidden
};

// Never destroyed, as the audio device may outlive the game.
Mixer& TheMixer();

} // namespace engine
