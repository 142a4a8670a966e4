#pragma once

#include <string>
#include <vector>

inline constexpr int SamplesPerSecond = 44100;

// Mono samples, as the instruments produce them.
using Tone = std::vector<float>;

Tone Silence(double seconds);

// A stereo mix. Adding a tone extends it if necessary.
struct Sound
{
    Tone left, right;

    // Mixes a tone in, starting `at` seconds. `pan` goes from -1 (left) to 1 (right).
    void Add(const Tone& tone, double at, double volume = 1, double pan = 0);
    void Add(const Sound& other);

    void TrimTo(double seconds);         // cuts the sound and fades out its last third
    void MakeLoop(double seconds);       // makes a loop: the rest is mixed into the beginning
    void NormalizePeak(double decibels); // normalizes the peak level; 0 is full scale

    void Save(const std::string& path, float quality) const; // as Ogg Vorbis; quality from -0.1 to 1
};

// Reverb of a sound, without the sound itself. It decays by 60 dB in `seconds`.
Sound Reverb(const Sound& sound, double seconds);
