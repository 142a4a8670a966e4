#pragma once

#include "Sound.h"
#include <random>
#include <string_view>

// Random numbers from -1 to 1, the same sequence in every run.
class Chance
{
public:
    double operator()() { return 2.0 * _generator() / _generator.max() - 1; }

private:
    std::minstd_rand _generator;
};

// Synthesized instruments of about the same loudness. A note includes its octave: "D4". The key is D major,
// so F and C mean F sharp and C sharp. D E F A B (pentatonic) always fit together; G and C need harmony.
Tone String(std::string_view note, double force);      // silk, plucked near its end; force from 0 to 1
Tone Lute(std::string_view note, double force);        // plucked near the middle: softer and shorter
Tone Bamboo(std::string_view note, double seconds);    // a knock on a bamboo cane
Tone Canes(std::string_view note);                     // bamboo chimes, struck with a felt mallet
Tone Porcelain(std::string_view note);                 // two cups that clink
Tone Glass(std::string_view note);                     // a tapped goblet
Tone Bowl(std::string_view note);                      // bronze singing bowl, struck with a felt mallet
Tone Drop(std::string_view from, std::string_view to); // water drop, whose pitch glides
Tone Flute(std::string_view note, double seconds);     // soft bamboo flute
Tone Wind(std::string_view note, double seconds);      // wind in reeds: tonal noise that fades in and out
Tone Bird(std::string_view note, double seconds);      // birdsong: five random notes of about that length

// Pitch bend: the tone starts `semitones` lower and slides up to its own pitch.
Tone PitchBend(const Tone& tone, double semitones);

// Mutes the tone after `seconds`, like a hand on the string.
Tone Damped(Tone tone, double seconds);
