#pragma once

#include "audio/ClipReader.h"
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
    static float NextGain(float wanted, float gain);

    explicit PlayingSound(ClipRef clip);

    // ---- Main thread
    std::atomic<float> volume = 1, pitch = 1;
    std::atomic<bool> loops = false, isPaused = false;
    std::atomic<bool> isStopping = false; // request to fade out and end

    void SeekTo(double seconds);
    double Position() const; // seconds
    bool IsOver() const { return _isOver; }
    void SkipPlayback() { _isOver = true; } // ends it without playing

    // ---- Audio thread
    void MixInto(float* stereo, int frames);
    void AdvanceSilently(double seconds); // called while the audio device is closed

private:
    double ResampleRatio() const; // clip frames per output frame
    void Seek(double seconds);
    void Advance(double frames);
    void ReadFrom(long frame);
    void Read(long frames);
    float SampleAt(size_t channel) const;

    static constexpr double NoSeek = -1;

    const ClipRef _clip;
    std::atomic<double> _seek = NoSeek; // pending seek in seconds, or NoSeek
    std::atomic<double> _position = 0;  // seconds
    std::atomic<bool> _isOver = false;

    // Audio thread only
    double _clipPosition = 0; // in clip frames
    float _gain = 0;
    bool _isReaderBehind = false; // AdvanceSilently has moved _clipPosition, but not _reader
    ClipReader _reader;
    std::array<SampleFrame, 4> _neighbors{}; // from one clip frame before _clipPosition to two after it
};

} // namespace engine
