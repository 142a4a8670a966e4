#include "audio/PlayingSound.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace engine
{

static constexpr int RampFrames = 130; // fades last 3 ms

float PlayingSound::Towards(float wanted, float gain)
{
    constexpr float Step = 1.f / RampFrames;
    return gain + std::clamp(wanted - gain, -Step, Step);
}

PlayingSound::PlayingSound(ClipRef clip) : _clip(clip), _reader(std::move(clip))
{
    ReadFrom(0);
}

static float Sane(float factor)
{
    return factor > 0 ? std::min(factor, 100.f) : 0;
}

// ---------------------------------------------------------------- position

void PlayingSound::JumpTo(double seconds)
{
    _jump = std::min(std::max(0., seconds), 1e6);
}

double PlayingSound::Position() const
{
    double jump = _jump;
    return jump == Nowhere ? _position.load() : jump;
}

double PlayingSound::Pace() const
{
    return double(Sane(pitch)) * _clip->rate / Rate;
}

void PlayingSound::Advance(double frames)
{
    _at += frames;
    if (_at < _clip->length)
        return;
    if (loops)
        _at = std::fmod(_at, _clip->length);
    else
        _isOver = true;
}

void PlayingSound::Jump(double seconds)
{
    _at = 0;
    Advance(seconds * _clip->rate);
    if (!_isOver)
        ReadFrom(long(_at));
    _position = seconds;
    _jump.compare_exchange_strong(seconds, Nowhere); // unless the main thread has requested another seek
}

void PlayingSound::Pass(double seconds)
{
    if (double jump = _jump; jump != Nowhere)
        Jump(jump);
    if (ends)
        _isOver = true;
    if (!rests)
        Advance(seconds * Rate * Pace());
    _isBehind = true;
    _position = _at / _clip->rate;
}

// ---------------------------------------------------------------- mixing

void PlayingSound::AddTo(float* stereo, int frames)
{
    if (std::exchange(_isBehind, false) && !_isOver)
        ReadFrom(long(_at));
    double pace = Pace(), jump = _jump;
    float loud = Sane(volume);
    for (int frame = 0; frame < frames && !_isOver; ++frame, stereo += 2)
    {
        bool isStopped = rests || ends || jump != Nowhere;
        bool isAtEnd = !loops && _at + RampFrames * pace >= _clip->length;
        _gain = Towards(isStopped || isAtEnd ? 0 : loud, _gain);
        if (_gain == 0 && isStopped)
        {
            if (ends)
                _isOver = true;
            if (ends || jump == Nowhere)
                break;
            Jump(std::exchange(jump, Nowhere));
            continue;
        }
        stereo[0] += _gain * SampleAt(0);
        stereo[1] += _gain * SampleAt(1);
        Read(long(_at + pace) - long(_at));
        Advance(pace);
    }
    _position = _at / _clip->rate;
}

void PlayingSound::ReadFrom(long frame)
{
    _reader.GoTo(frame);
    _near = {};
    Read(3);
}

void PlayingSound::Read(long frames)
{
    for (; frames > 0; --frames)
        _near = {_near[1], _near[2], _near[3], _reader.Next()};
}

// Interpolates between the four frames around _at (Catmull-Rom).
float PlayingSound::SampleAt(size_t channel) const
{
    float a = _near[0][channel], b = _near[1][channel], c = _near[2][channel], d = _near[3][channel];
    float part = float(_at - std::floor(_at));
    return b + part / 2 * (c - a + part * (2 * a - 5 * b + 4 * c - d + part * (3 * (b - c) + d - a)));
}

} // namespace engine
