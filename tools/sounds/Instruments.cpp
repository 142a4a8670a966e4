#include "Instruments.h"
#include <algorithm>
#include <cmath>
#include <complex>
#include <numbers>

constexpr double Pi = std::numbers::pi;

double Hertz(std::string_view note)
{
    const int aboveC[] = {9, 11, 1, 2, 4, 6, 7}; // A to G, in semitones
    int aboveA4 = aboveC[note[0] - 'A'] - 9 + 12 * (note[1] - '4');
    return 440 * std::exp2(aboveA4 / 12.0);
}

// One way in which a body swings. It sinks by 60 dB in that time.
static void Ring(Tone& tone, double hertz, double level, double seconds)
{
    if (hertz > 8000) // stings after an hour
        return;
    double decay = std::pow(0.001, 1 / (seconds * SamplesPerSecond));
    std::complex<double> swing = level, step = std::polar(decay, 2 * Pi * hertz / SamplesPerSecond);
    size_t heard = std::min(tone.size(), size_t(1.3 * seconds * SamplesPerSecond));
    for (size_t i = 0; i < heard; ++i, swing *= step)
        tone[i] += swing.imag();
}

// Air around a pitch; the narrower, in hertz, the more it sings.
static Tone Noise(double hertz, double width, double seconds, Chance& chance)
{
    Tone tone = Silence(seconds);
    double stiffness = 2 * std::sin(Pi * hertz / SamplesPerSecond);
    double breath = 0, place = 0, speed = 0, power = 0;
    for (float& sample : tone)
    {
        breath += stiffness * (chance() - breath);
        place += stiffness * speed;
        speed += stiffness * (breath - place - width / hertz * speed);
        sample = speed;
        power += speed * speed / tone.size();
    }
    for (float& sample : tone)
        sample /= 3 * std::sqrt(power);
    return tone;
}

// The finger, the knuckle, the wood below: noise that is gone at once.
static void Touch(Tone& tone, double hertz, double level, double seconds)
{
    Chance chance;
    Tone noise = Noise(hertz, hertz, seconds, chance);
    for (size_t i = 0; i < noise.size(); ++i)
        tone[i] += level * noise[i] * std::pow(0.001, double(i) / noise.size());
}

// No sound starts like a switch.
static Tone Finished(Tone tone, double attack)
{
    size_t rise = attack * SamplesPerSecond;
    for (size_t i = 0; i < rise; ++i)
        tone[i] *= std::pow(std::sin(Pi / 2 * i / rise), 2);
    float peak = 0;
    for (float sample : tone)
        peak = std::max(peak, std::abs(sample));
    for (float& sample : tone)
        sample /= peak;
    return tone;
}

Tone String(double hertz, double force)
{
    const double pluckedAt = 0.21; // of its length
    const double rings = 12 * std::sqrt(147 / hertz);
    Tone tone = Silence(rings);
    for (int n = 1; n <= 24; ++n)
    {
        double pitch = n * hertz * std::sqrt(1 + 0.00008 * n * n); // silk is a little stiff
        double level = std::sin(n * Pi * pluckedAt) / std::pow(n, 2.3 - force);
        double seconds = rings / (1 + 0.3 * (n - 1));
        Ring(tone, pitch, level, seconds * 0.6);
        Ring(tone, pitch + 0.15, level * 0.25,
             seconds); // swinging sideways it lasts longer, not quite in tune
    }
    Touch(tone, 900, 0.1 * force, 0.03);
    return Finished(tone, 0.004);
}

Tone Porcelain(double hertz)
{
    Tone tone = Silence(0.35);
    Ring(tone, hertz, 1, 0.3);
    Ring(tone, hertz * 1.006, 0.5, 0.26); // no cup is quite round
    Ring(tone, hertz * 2.52, 0.35, 0.14);
    Ring(tone, hertz * 4.49, 0.12, 0.07);
    Touch(tone, 2500, 0.2, 0.012);
    return Finished(tone, 0.002);
}

Tone Glass(double hertz)
{
    Tone tone = Silence(0.8);
    Ring(tone, hertz, 1, 0.6);
    Ring(tone, hertz * 1.003, 0.4, 0.8);
    Ring(tone, hertz * 2.997, 0.12, 0.25);
    Ring(tone, hertz * 5.04, 0.04, 0.1);
    return Finished(tone, 0.005);
}

Tone Bamboo(double hertz, double seconds)
{
    Tone tone = Silence(seconds * 1.3);
    Ring(tone, hertz, 1, seconds);
    Ring(tone, hertz * 2.02, 0.3, seconds * 0.6);
    Ring(tone, hertz * 2.99, 0.25, seconds * 0.5); // closed by its knots, a cane prefers the odd ones
    Ring(tone, hertz * 5.1, 0.08, seconds * 0.3);
    Touch(tone, hertz * 2, 0.3, 0.02);
    return Finished(tone, 0.002);
}

Tone Bowl(double hertz)
{
    Tone tone = Silence(7);
    Ring(tone, hertz, 1, 1.2);
    Ring(tone, hertz, 0.5, 7);
    Ring(tone, hertz + 0.7, 0.2, 7);     // beats slowly
    Ring(tone, hertz * 2.997, 0.6, 2.5); // hammered until its overtones lie in the scale
    Ring(tone, hertz * 2.997 + 1.7, 0.25, 3);
    Ring(tone, hertz * 5.04, 0.3, 1.2);
    Ring(tone, hertz * 8, 0.08, 0.6);
    return Finished(tone, 0.01);
}

// A pitch that glides, and swells and sinks as `loudness` says of each part of it.
static Tone Glide(double from, double to, double seconds, double (*loudness)(double part))
{
    Tone tone = Silence(seconds);
    double turns = 0;
    for (size_t i = 0; i < tone.size(); ++i)
    {
        double part = double(i) / tone.size();
        turns += from * std::pow(to / from, part) / SamplesPerSecond;
        tone[i] = std::sin(2 * Pi * turns) * loudness(part);
    }
    return tone;
}

Tone Drop(double from, double to)
{
    return Finished(Glide(from, to, 0.14, [](double part) { return std::exp(-6 * part) * (1 - part); }),
                    0.005);
}

struct Syllable
{
    double at, from, to, seconds; // from and to: as parts of the song's pitch
};

static Tone Song(double hertz, std::initializer_list<Syllable> syllables)
{
    Sound song;
    for (const Syllable& syllable : syllables)
        song.Add(Glide(syllable.from * hertz, syllable.to * hertz, syllable.seconds,
                       [](double part) { return std::pow(std::sin(Pi * part), 2); }),
                 syllable.at);
    return song.left;
}

Tone Thrush(double hertz)
{
    return Song(hertz,
                {{0, 0.89, 1, 0.2}, {0.24, 1.12, 1.06, 0.13}, {0.43, 1, 0.79, 0.3}, {0.9, 1.19, 1.33, 0.1}});
}

Tone Robin(double hertz)
{
    return Song(hertz, {{0, 1.12, 1.06, 0.08},
                        {0.13, 1.08, 1, 0.09},
                        {0.27, 1.03, 0.94, 0.1},
                        {0.42, 0.97, 0.86, 0.11},
                        {0.58, 0.89, 0.77, 0.12},
                        {0.75, 0.8, 0.67, 0.16}});
}

Tone Cuckoo(double hertz)
{
    return Song(hertz, {{0, 1.01, 1, 0.2}, {0.42, 0.8, 0.79, 0.3}});
}

Tone Wind(double hertz, double seconds, Chance& chance)
{
    Tone tone = Noise(hertz, 4, seconds, chance);
    Tone air = Noise(2 * hertz, hertz, seconds, chance);
    for (size_t i = 0; i < tone.size(); ++i)
        tone[i] = (tone[i] + 0.08 * air[i]) * std::pow(std::sin(Pi * i / tone.size()), 2);
    return tone;
}

Tone PulledUp(const Tone& tone, double semitones)
{
    Tone pulled;
    for (double at = 0; at + 1 < tone.size();)
    {
        size_t before = at;
        pulled.push_back(std::lerp(tone[before], tone[before + 1], at - before));
        double seconds = double(pulled.size()) / SamplesPerSecond;
        at += std::exp2(-semitones / 12 * std::exp(-std::pow(seconds / 0.12, 2)));
    }
    return pulled;
}
