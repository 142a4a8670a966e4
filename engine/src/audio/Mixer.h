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
    // Opens or closes the audio device, which calls Mix. Returns whether it is open. nullptr: there is none.
    std::function<bool(bool isOpen)> setDeviceOpen;

    void Start(std::shared_ptr<PlayingSound> sound); // skips it, with a warning, if 64 are playing

    // Called every frame. Pauses all sounds while the game is hidden. While the audio device is closed, it
    // also advances them by `seconds`.
    void Update(double seconds, bool isHidden);

    // ---- Audio thread
    void Mix(float* stereo, int frames);

private:
    template <class Action> void ForEach(Action action);
    bool NeedsDevice(double seconds, bool isHidden);

    static constexpr int SlotCount = 64;
    std::array<std::atomic<PlayingSound*>, SlotCount> _slots{};
    std::atomic<bool> _isPaused = false;
    std::atomic<float> _gain = 1; // master volume; fades to 0 while the game is hidden

    // Main thread only
    std::array<std::shared_ptr<PlayingSound>, SlotCount> _sounds; // keeps the sounds in _slots alive
    bool _isDeviceOpen = false;
    double _silentTime = 0; // seconds since the last audible sound
};

// Never destroyed, as the audio device may outlive the game.
Mixer& TheMixer();

} // namespace engine
