#pragma once

#include "audio/Reader.h"
#include <atomic>

namespace engine
{

// A playing sound. The main thread sets its volume, pitch and position, and the audio thread mixes it.
// Neither ever waits for a lock.
class PlayingSound
{
public:
    static constexpr int Rate = 44100; // output sample rate in Hz

    // Returns the gain for the next frame, one small step closer to `wanted`: a sudden change would click.
    static float Towards(float wanted, float gain);

    explicit PlayingSound(ClipRef clip);

    // ---- Main thread
    std::atomic<float> volume = 1, pitch = 1;
    std::atomic<bool> loops = false, rests = false;
    std::atomic<bool> ends = false; // request to fade out and end

    void JumpTo(double seconds);
    double Position() const; // seconds
    bool IsOver() const { return _isOver; }
    void SkipPlayback() { _isOver = true; } // ends it without playing

    // ---- Audio thread
    void AddTo(float* stereo, int frames);
    void Pass(double seconds); // advances without mixing; called while the audio device is closed

private:
    double Pace() const; // clip frames per output frame
    void Jump(double seconds);
    void Advance(double frames);
    void ReadFrom(long frame);
    void Read(long frames);
    float SampleAt(size_t channel) const;

    static constexpr double Nowhere = -1;

    const ClipRef _clip;
    std::atomic<double> _jump = Nowhere; // pending seek in seconds, or Nowhere
    std::atomic<double> _position = 0;   // seconds
    std::atomic<bool> _isOver = false;

    // Audio thread only
    double _at = 0; // position in clip frames
    float _gain = 0;
    bool _isBehind = false; // Pass has moved _at, but not _reader
    Reader _reader;
    std::array<Frame, 4> _near{}; // clip frames from one before _at to two after it
};

} // namespace engine
