#pragma once

#include "Sound.h"
#include <random>
#include <string_view>

// Deals the same numbers, from -1 to 1, in every run.
class Chance
{
public:
    double operator()() { return 2.0 * _row() / _row.max() - 1; }

private:
    std::minstd_rand _row;
};

// Every instrument is a model, tuned by the numbers in its few lines; all are equally loud. Notes have their
// octave: "D4". As D major is written, F and C are sharp. D E F A B go with everything; G and C are harmony.
Tone String(std::string_view note, double force);      // of silk, plucked near its end; force from 0 to 1
Tone Lute(std::string_view note, double force);        // plucked near the middle: round, and soon gone
Tone Bamboo(std::string_view note, double seconds);    // a cane, knocked at
Tone Canes(std::string_view note);                     // cut to pitch, struck with felt
Tone Porcelain(std::string_view note);                 // two cups that touch
Tone Glass(std::string_view note);                     // a goblet, tapped
Tone Bowl(std::string_view note);                      // of bronze, struck with felt
Tone Drop(std::string_view from, std::string_view to); // its bubble changes pitch while it closes
Tone Flute(std::string_view note, double seconds);     // of bamboo, blown softly
Tone Wind(std::string_view note, double seconds);      // in reeds: it swells, sings a little, and goes
Tone Bird(std::string_view note, double seconds);      // flutes a few notes of that length, never the same

// The string is pressed behind its bridge: the note slides up to its own pitch.
Tone PulledUp(const Tone& tone, double semitones);

// After that time a hand is laid on it.
Tone Damped(Tone tone, double seconds);
