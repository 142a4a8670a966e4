/*
 * Resamples a clip and adds it to the output with short fades. MixInto interpolates at
 * `_clipPosition`, then moves the reader and the position on together. AdvanceSilently moves only
 * the position and marks the reader as behind, so the next MixInto has to catch up first. A seek
 * is requested through `_seek` and carried out by these two methods, in MixInto only after a fade
 * to silence.
 */
#include "audio/PlayingSound.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace engine
{

static constexpr int RampFrames = 130; // fades last 3 ms

float PlayingSound::NextGain(float wanted, float gain)
{
    constexpr float Step = 1.f / RampFrames;
    // A rest smaller than a step passes the clamp unchanged, so a fade to 0 ends at exactly 0,
    // which MixInto tests for.
    return gain + std::clamp(wanted - gain, -Step, Step);
}

PlayingSound::PlayingSound(ClipRef clip) : _clip(clip), _reader(std::move(clip))
{
    ReadFrom(0);
}

static float ClampFactor(float factor)
{
    // NaN fails the comparison and becomes 0, like negative factors.
    return factor > 0 ? std::min(factor, 100.f) : 0;
}

// ---------------------------------------------------------------- position

void PlayingSound::SeekTo(double seconds)
{
    // With 0 as the first argument, max turns NaN into 0. The result is never negative, so it
    // can't be taken for NoSeek.
    _seek = std::min(std::max(0., seconds), 1e6);
}

double PlayingSound::Position() const
{
    double seek = _seek;
    // A pending seek counts as done, so that a caller who reads the position right after SeekTo
    // doesn't get the old one.
    return seek == NoSeek ? _position.load() : seek;
}

double PlayingSound::ResampleRatio() const
{
    // A clip of 22050 Hz at pitch 1 gives 0.5: each of its frames lasts for two output frames.
    return double(ClampFactor(pitch)) * _clip->rate / Rate;
}

void PlayingSound::Advance(double frames)
{
    _clipPosition += frames;
    if (_clipPosition < _clip->length)
        return;
    // One step may span several rounds: with a length of 100, position 250 becomes 50.
    if (loops)
        _clipPosition = std::fmod(_clipPosition, _clip->length);
    else
        _isOver = true;
}

void PlayingSound::Seek(double seconds)
{
    _clipPosition = 0;
    // Advance applies the rules for the end here too: a target beyond it wraps around in a loop
    // and otherwise ends the sound.
    Advance(seconds * _clip->rate);
    if (!_isOver)
        ReadFrom(long(_clipPosition));
    // Stored before `_seek` is cleared, or else Position could briefly return the place before the
    // seek.
    _position = seconds;
    _seek.compare_exchange_strong(seconds, NoSeek); // unless the main thread has requested another seek
}

void PlayingSound::AdvanceSilently(double seconds)
{
    if (double seek = _seek; seek != NoSeek)
        Seek(seek);
    // Nothing is heard, so no fade is needed.
    if (isStopping)
        _isOver = true;
    if (!isPaused)
        Advance(seconds * Rate * ResampleRatio());
    _isReaderBehind = true;
    _position = _clipPosition / _clip->rate;
}

// ---------------------------------------------------------------- mixing

void PlayingSound::MixInto(float* stereo, int frames)
{
    if (std::exchange(_isReaderBehind, false) && !_isOver)
        ReadFrom(long(_clipPosition));
    double ratio = ResampleRatio(), seek = _seek;
    float wantedGain = ClampFactor(volume);
    for (int frame = 0; frame < frames && !_isOver; ++frame, stereo += 2)
    {
        bool isStopped = isPaused || isStopping || seek != NoSeek;
        // The fade must start 130 output frames before the end, which is 260 clip frames at a
        // ratio of 2.
        bool isAtEnd = !loops && _clipPosition + RampFrames * ratio >= _clip->length;
        _gain = NextGain(isStopped || isAtEnd ? 0 : wantedGain, _gain);
        // Pausing, stopping and seeking wait until the fade has reached 0.
        if (_gain == 0 && isStopped)
        {
            if (isStopping)
                _isOver = true;
            if (isStopping || seek == NoSeek)
                break;
            // Clearing the local copy lets the following frames fade in again, unless the sound is
            // paused, which ends the loop in the next pass.
            Seek(std::exchange(seek, NoSeek));
            continue;
        }
        stereo[0] += _gain * SampleAt(0);
        stereo[1] += _gain * SampleAt(1);
        // Reads one clip frame for each whole number passed: from 10.75 to 11.25 it is one, from
        // 11.25 to 11.75 none. Advance must come later, as it changes `_clipPosition`.
        Read(long(_clipPosition + ratio) - long(_clipPosition));
        Advance(ratio);
    }
    _position = _clipPosition / _clip->rate;
}

void PlayingSound::ReadFrom(long frame)
{
    _reader.SeekTo(frame);
    _neighbors = {};
    // Three reads put the frame at the position into `_neighbors[1]` and leave silence before it.
    Read(3);
}

void PlayingSound::Read(long frames)
{
    for (; frames > 0; --frames)
        _neighbors = {_neighbors[1], _neighbors[2], _neighbors[3], _reader.Next()};
}

// Interpolates between the four frames around _clipPosition (Catmull-Rom).
float PlayingSound::SampleAt(size_t channel) const
{
    float a = _neighbors[0][channel], b = _neighbors[1][channel], c = _neighbors[2][channel],
          d = _neighbors[3][channel];
    float part = float(_clipPosition - std::floor(_clipPosition));
    // Gives exactly `b` for a part of 0 and `c` for 1, so the curve is continuous from one clip
    // frame to the next.
    return b + part / 2 * (c - a + part * (2 * a - 5 * b + 4 * c - d + part * (3 * (b - c) + d - a)));
}

} // namespace engine
