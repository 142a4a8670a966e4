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

// "D4" and so on, in D major: F stands for F sharp.
double Hertz(std::string_view note);

// Every instrument is a model, tuned by the numbers in its few lines. All are equally loud.
Tone String(double hertz, double force);   // of silk, plucked; force from 0 to 1
Tone Porcelain(double hertz);              // two cups that touch
Tone Glass(double hertz);                  // a goblet, tapped
Tone Bamboo(double hertz, double seconds); // a cane, knocked at
Tone Bowl(double hertz);                   // of bronze, struck with felt
Tone Drop(double from, double to);         // the bubble that it leaves changes its pitch as it closes
Tone Thrush(double hertz);
Tone Robin(double hertz);
Tone Cuckoo(double hertz);
Tone Wind(double hertz, double seconds, Chance& chance); // in the reeds: it swells, sings a little, and goes

// The string is pressed behind its bridge: the note slides up to its own pitch.
Tone PulledUp(const Tone& tone, double semitones);
