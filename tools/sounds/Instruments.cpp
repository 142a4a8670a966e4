#include "Instruments.h"
#include <algorithm>
#include <cmath>
#include <complex>
#include <map>
#include <numbers>

constexpr double Pi = std::numbers::pi;

static double Hertz(std::string_view note)
{
    static const std::map<char, int> scale{
        {'D', -7}, {'E', -5}, {'F', -3}, {'A', 0}, {'B', 2}}; // semitones from A
    int octave = note[1] - '4';
    return 440 * std::exp2(octave + scale.at(std::toupper(note[0])) / 12.0);
}

// Adds a swing that sinks by 60 dB in that time.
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
static Tone Noise(double hertz, double width, double seconds)
{
    Tone tone = Silence(seconds);
    Chance chance;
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
    Tone noise = Noise(hertz, hertz, seconds);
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

Tone String(std::string_view note, double force)
{
    const double hertz = Hertz(note);
    const double pluckedAt = 0.21; // of its length
    const double rings = 12 * std::sqrt(147 / hertz);
    Tone tone = Silence(rings);
    for (int n = 1; n <= 24; ++n)
    {
        double pitch = n * hertz * std::sqrt(1 + 0.00008 * n * n); // silk is a little stiff
        double level = std::sin(n * Pi * pluckedAt) / std::pow(n, 2.3 - force);
        double seconds = rings / (1 + 0.3 * (n - 1));
        Ring(tone, pitch, level, seconds * 0.6);
        Ring(tone, pitch + 0.15, level * 0.25, seconds); // sideways: longer, and not quite in tune
    }
    Touch(tone, 900, 0.1 * force, 0.03);
    return Finished(tone, 0.004);
}

// One way in which a body swings; its pitch as a multiple of the note's.
struct Mode
{
    double pitch, level, seconds;
};

// `contact` is how long the knuckle or the mallet stays, in seconds; `knock` how much of it one hears.
static Tone Struck(double hertz, double contact, double knock, const std::vector<Mode>& modes)
{
    Tone tone = Silence(1.3 * std::ranges::max(modes, {}, &Mode::seconds).seconds);
    for (const Mode& mode : modes)
        Ring(tone, mode.pitch * hertz, mode.level, mode.seconds);
    Touch(tone, 2 * hertz, knock, 0.015);
    return Finished(tone, contact);
}

Tone Bamboo(std::string_view note, double seconds)
{
    return Struck(
        Hertz(note), 0.002, 0.5,
        {{1, 1, seconds}, {1.98, 0.7, 0.8 * seconds}, {2.9, 0.7, 0.7 * seconds}, {5.1, 0.4, 0.5 * seconds}});
}

Tone Porcelain(std::string_view note)
{
    return Struck(Hertz(note), 0.002, 0.2,
                  {{1, 1, 0.3}, {1.006, 0.5, 0.26}, {2.52, 0.4, 0.14}, {4.49, 0.15, 0.07}});
}

Tone Glass(std::string_view note)
{
    return Struck(Hertz(note), 0.004, 0,
                  {{1, 1, 0.3}, {1.003, 0.4, 0.8}, {2.997, 0.15, 0.2}, {5.04, 0.05, 0.1}});
}

// Hammered until its overtones lie in the scale.
Tone Bowl(std::string_view note)
{
    return Struck(Hertz(note), 0.008, 0.1,
                  {{1, 1, 0.6},
                   {1, 0.5, 7},
                   {1.0024, 0.2, 7}, // beats slowly
                   {2.997, 0.6, 0.8},
                   {3.003, 0.15, 3.5},
                   {5.04, 0.3, 0.7},
                   {8, 0.1, 0.4}});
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

Tone Drop(std::string_view from, std::string_view to)
{
    return Finished(
        Glide(Hertz(from), Hertz(to), 0.14, [](double part) { return std::exp(-5 * part) * (1 - part); }),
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

Tone Thrush(std::string_view note)
{
    return Song(Hertz(note),
                {{0, 0.89, 1, 0.2}, {0.24, 1.12, 1.06, 0.13}, {0.43, 1, 0.79, 0.3}, {0.9, 1.19, 1.33, 0.1}});
}

Tone Robin(std::string_view note)
{
    return Song(Hertz(note), {{0, 1.12, 1.06, 0.08},
                              {0.13, 1.08, 1, 0.09},
                              {0.27, 1.03, 0.94, 0.1},
                              {0.42, 0.97, 0.86, 0.11},
                              {0.58, 0.89, 0.77, 0.12},
                              {0.75, 0.8, 0.67, 0.16}});
}

Tone Cuckoo(std::string_view note)
{
    return Song(Hertz(note), {{0, 1.01, 1, 0.2}, {0.42, 0.8, 0.79, 0.3}});
}

Tone Wind(std::string_view note, double seconds)
{
    const double hertz = Hertz(note);
    Tone tone = Noise(hertz, 4, seconds);
    Tone air = Noise(1.5 * hertz, hertz, seconds);
    for (size_t i = 0; i < tone.size(); ++i)
        tone[i] = (tone[i] + 0.06 * air[i]) * std::pow(std::sin(Pi * i / tone.size()), 2);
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
