#pragma once

#include "audio/Reader.h"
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

    explicit Sounding(ClipRef clip);

    // ---- For the game
    std::atomic<float> volume = 1, pitch = 1;
    std::atomic<bool> loops = false, rests = false;
    std::atomic<bool> ends = false; // it fades out and is over

    void JumpTo(double seconds);
    double Position() const; // seconds
    bool IsOver() const { return _isOver; }
    void LeaveOut() { _isOver = true; } // instead of having it mixed

    // ---- For the thread that mixes
    void AddTo(float* stereo, int frames);
    void Pass(double seconds); // unheard

private:
    double Pace() const; // frames of the clip in one that is mixed
    void Jump(double seconds);
    void Advance(double frames);
    void ReadFrom(long frame);
    void Read(long frames);
    float HeardAt(size_t channel) const;

    static constexpr double Nowhere = -1;

    const ClipRef _clip;
    std::atomic<double> _jump = Nowhere; // seconds
    std::atomic<double> _position = 0;   // seconds
    std::atomic<bool> _isOver = false;

    // Of the thread that mixes
    double _at = 0; // frames of the clip
    float _gain = 0;
    Reader _reader;
    std::array<Frame, 4> _near{}; // the one before _at, the one there, and two that follow
};

} // namespace engine
