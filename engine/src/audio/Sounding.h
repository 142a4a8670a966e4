#pragma once

#include "audio/Clips.h"
#include <atomic>

namespace engine
{

// A sound under way. The game says how it is to be heard, another thread mixes it, and neither ever waits.
class Sounding
{
public:
    static constexpr int Rate = 44100; // frames a second that are mixed

    // The gain of the next frame. It goes in small steps, since a sudden change clicks.
    static float Towards(float wanted, float gain);

    explicit Sounding(ClipRef clip) : _clip(std::move(clip)) {}

    // ---- For the game
    std::atomic<float> volume = 1, pitch = 1;
    std::atomic<bool> loops = false, rests = false;
    std::atomic<bool> ends = false; // it fades out and is over

    void JumpTo(double seconds);
    double Position() const; // seconds
    bool IsOver() const { return _isOver; }
    void LeaveOut() { _isOver = true; } // instead of having it mixed

    // ---- For who mixes
    void AddTo(float* stereo, int frames);
    void Pass(double seconds); // unheard

private:
    double Pace() const; // frames of the clip in one that is mixed
    void Jump(double seconds);
    void Advance(double frames);
    float SampleAt(long frame, int channel) const;
    float HeardAt(int channel) const;

    static constexpr double Nowhere = -1;

    const ClipRef _clip;
    std::atomic<double> _jump = Nowhere; // seconds
    std::atomic<double> _position = 0;   // seconds
    std::atomic<bool> _isOver = false;

    // Of who mixes
    double _at = 0; // frames of the clip
    float _gain = 0;
};

} // namespace engine
