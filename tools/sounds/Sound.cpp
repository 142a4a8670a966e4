/*
 * Builds stereo mixes in memory and finishes them. Both Add overloads go through MixInto, which
 * sums samples without clipping, so a mix may exceed full scale until NormalizePeak rescales it.
 */
#include "Sound.h"
#include <algorithm>
#include <cmath>
#include <numbers>

Tone Silence(double seconds)
{
    return Tone(size_t(seconds * SamplesPerSecond));
}

static void MixInto(Tone& onto, const Tone& tone, size_t at, double volume)
{
    onto.resize(std::max(onto.size(), at + tone.size()));
    for (size_t i = 0; i < tone.size(); ++i)
        onto[at + i] += volume * tone[i];
}

void Sound::Add(const Tone& tone, double at, double volume, double pan)
{
    size_t start = std::lround(at * SamplesPerSecond);
    // Pan -1 gives angle 0, all left; pan 0 gives about 0.707 on each side, so the squared gains
    // add up to 1.
    double angle = (pan + 1) * std::numbers::pi / 4; // constant-power panning
    MixInto(left, tone, start, volume * std::cos(angle));
    MixInto(right, tone, start, volume * std::sin(angle));
}

void Sound::Add(const Sound& other)
{
    MixInto(left, other.left, 0, 1);
    MixInto(right, other.right, 0, 1);
}

void Sound::TrimTo(double seconds)
{
    size_t end = seconds * SamplesPerSecond, fade = end / 3;
    for (Tone* channel : {&left, &right})
    {
        channel->resize(end);
        // Counts back from the end: the last sample is multiplied by 0, earlier ones by more.
        for (size_t i = 0; i < fade; ++i)
            (*channel)[end - 1 - i] *= std::pow(std::sin(0.5 * std::numbers::pi * i / fade), 2);
    }
}

void Sound::MakeLoop(double seconds)
{
    size_t end = std::lround(seconds * SamplesPerSecond);
    for (Tone* channel : {&left, &right})
    {
        // A tail longer than the loop wraps repeatedly: with end 100, sample 250 lands on 50.
        for (size_t i = end; i < channel->size(); ++i)
            (*channel)[i % end] += (*channel)[i];
        channel->resize(end);
    }
}

void Sound::NormalizePeak(double decibels)
{
    // One peak for both channels keeps the stereo balance.
    float peak = 0;
    for (Tone* channel : {&left, &right})
        for (float sample : *channel)
            peak = std::max(peak, std::abs(sample));
    for (Tone* channel : {&left, &right})
        for (float& sample : *channel)
            sample *= std::pow(10, decibels / 20) / peak;
}
