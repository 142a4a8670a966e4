#pragma once

#include <string>
#include <vector>

inline constexpr int SamplesPerSecond = 44100;

// One channel: what an instrument gives.
using Tone = std::vector<float>;

Tone Silence(double seconds);

// Two channels: what is heard. It grows as tones are laid into it.
struct Sound
{
    Tone left, right;

    // `side` goes from -1, left, to 1, right.
    void Add(const Tone& tone, double at, double volume = 1, double side = 0);
    void Add(const Sound& other);

    void EndAt(double seconds);  // fading over its last third
    void LoopAt(double seconds); // the rest of the sound is added to the beginning
    void PeakAt(double decibels);

    void Save(const std::string& path, float quality) const; // as Ogg Vorbis; quality from -0.1 to 1
};

// The echoes from the garden walls, without the sound itself; they fade within that time.
Sound Echoes(const Sound& sound, double seconds);
