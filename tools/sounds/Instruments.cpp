#include "Instruments.h"
#include <algorithm>
#include <cmath>
#include <complex>
#include <map>
#include <numbers>

constexpr double Pi = std::numbers::pi;

static double Hertz(std::string_view note)
{
    static const std::map<char, int> scale{{'C', -8}, {'D', -7}, {'E', -5}, {'F', -3},
                                           {'G', -2}, {'A', 0},  {'B', 2}}; // semitones from A
    int octave = note[1] - '4';
    return 440 * std::exp2(octave + scale.at(std::toupper(note[0])) / 12.0);
}

// Adds a sine wave that decays by 60 dB in `seconds`.
static void AddPartial(Tone& tone, double hertz, double level, double seconds)
{
    if (hertz > 8000) // unpleasant in the long run
        return;
    double decay = std::pow(0.001, 1 / (seconds * SamplesPerSecond));
    std::complex<double> value = level, step = std::polar(decay, 2 * Pi * hertz / SamplesPerSecond);
    size_t count = std::min(tone.size(), size_t(1.3 * seconds * SamplesPerSecond));
    for (size_t i = 0; i < count; ++i, value *= step)
        tone[i] += value.imag();
}

// Band-pass noise around a frequency. `width` is the bandwidth in hertz: the narrower, the more tonal.
static Tone Noise(double hertz, double width, double seconds)
{
    Tone tone = Silence(seconds);
    Chance chance;
    double stiffness = 2 * std::sin(Pi * hertz / SamplesPerSecond);
    double input = 0, position = 0, speed = 0, power = 0;
    for (float& sample : tone)
    {
        input += stiffness * (chance() - input);
        position += stiffness * speed;
        speed += stiffness * (input - position - width / hertz * speed);
        sample = speed;
        power += speed * speed / tone.size();
    }
    for (float& sample : tone)
        sample /= 3 * std::sqrt(power);
    return tone;
}

// Adds the attack noise of a plucked or struck instrument: a noise burst that decays in `seconds`.
static void AddAttackNoise(Tone& tone, double hertz, double level, double seconds)
{
    Tone noise = Noise(hertz, hertz, seconds);
    for (size_t i = 0; i < noise.size(); ++i)
        tone[i] += level * noise[i] * std::pow(0.001, double(i) / noise.size());
}

// Fades the tone in over `attack` seconds, which avoids a click, and normalizes its peak to 1.
static Tone Normalized(Tone tone, double attack)
{
    size_t attackSamples = attack * SamplesPerSecond;
    for (size_t i = 0; i < attackSamples; ++i)
        tone[i] *= std::pow(std::sin(Pi / 2 * i / attackSamples), 2);
    float peak = 0;
    for (float sample : tone)
        peak = std::max(peak, std::abs(sample));
    for (float& sample : tone)
        sample /= peak;
    return tone;
}

// A string, plucked at the fraction `at` of its length. `decayD3` is the decay time of a D3, in seconds.
static Tone Plucked(std::string_view note, double force, double at, double decayD3)
{
    const double hertz = Hertz(note);
    const double decay = decayD3 * std::sqrt(147 / hertz);
    Tone tone = Silence(decay);
    for (int n = 1; n <= 24; ++n)
    {
        double pitch = n * hertz * std::sqrt(1 + 0.00008 * n * n); // inharmonicity of a stiff string
        double body = 1 / (1 + std::pow(120 / pitch, 2)); // high-pass: small bodies radiate low tones weakly
        double level = body * std::sin(n * Pi * at) / std::pow(n, 2.1 - force);
        double seconds = decay / (1 + 0.3 * (n - 1));
        AddPartial(tone, pitch, level, seconds * 0.6);
        AddPartial(tone, pitch + 0.15, level * 0.25, seconds); // sideways vibration: slower decay, detuned
    }
    AddAttackNoise(tone, 900, 0.1 * force, 0.03);
    return Normalized(tone, 0.004);
}

Tone String(std::string_view note, double force)
{
    return Plucked(note, force, 0.21, 12);
}

Tone Lute(std::string_view note, double force)
{
    return Plucked(note, force, 0.43, 5);
}

// A vibration mode (partial) of a struck body. `pitch` is a multiple of the note's frequency.
struct Mode
{
    double pitch, level, seconds;
};

// A struck instrument. `contact` is the mallet's contact time in seconds, `knock` the level of its noise.
static Tone Struck(double hertz, double contact, double knock, const std::vector<Mode>& modes)
{
    Tone tone = Silence(1.3 * std::ranges::max(modes, {}, &Mode::seconds).seconds);
    for (const Mode& mode : modes)
        AddPartial(tone, mode.pitch * hertz, mode.level, mode.seconds);
    AddAttackNoise(tone, 2 * hertz, knock, 0.015);
    return Normalized(tone, contact);
}

Tone Bamboo(std::string_view note, double seconds)
{
    return Struck(
        Hertz(note), 0.002, 0.5,
        {{1, 1, seconds}, {1.98, 0.7, 0.8 * seconds}, {2.9, 0.7, 0.7 * seconds}, {5.1, 0.4, 0.5 * seconds}});
}

Tone Canes(std::string_view note)
{
    return Struck(Hertz(note), 0.004, 0.1,
                  {{1, 1, 0.9}, {1.004, 0.3, 0.7}, {2.76, 0.2, 0.12}, {5.4, 0.08, 0.05}});
}

Tone Porcelain(std::string_view note)
{
    return Struck(Hertz(note), 0.003, 0.2,
                  {{1, 1, 0.3}, {1.006, 0.5, 0.26}, {2.52, 0.4, 0.14}, {4.49, 0.15, 0.07}});
}

Tone Glass(std::string_view note)
{
    return Struck(Hertz(note), 0.004, 0,
                  {{1, 1, 0.3}, {1.003, 0.4, 0.8}, {2.997, 0.15, 0.2}, {5.04, 0.05, 0.1}});
}

// The overtones are tuned to fit the scale.
Tone Bowl(std::string_view note)
{
    return Struck(Hertz(note), 0.008, 0.1,
                  {{1, 1, 0.6},
                   {1, 0.5, 7},
                   {1.0024, 0.2, 7}, // slow beat with the mode above
                   {2.997, 0.6, 0.8},
                   {3.003, 0.15, 3.5},
                   {5.04, 0.3, 0.7},
                   {8, 0.1, 0.4}});
}

// A sine wave that glides between two frequencies. `loudness` is its envelope, for a progress from 0 to 1.
static Tone Glide(double from, double to, double seconds, double (*loudness)(double part))
{
    Tone tone = Silence(seconds);
    double phase = 0;
    for (size_t i = 0; i < tone.size(); ++i)
    {
        double part = double(i) / tone.size();
        phase += from * std::pow(to / from, part) / SamplesPerSecond;
        tone[i] = std::sin(2 * Pi * phase) * loudness(part);
    }
    return tone;
}

Tone Drop(std::string_view from, std::string_view to)
{
    return Normalized(
        Glide(Hertz(from), Hertz(to), 0.14, [](double part) { return std::exp(-5 * part) * (1 - part); }),
        0.005);
}

Tone Bird(std::string_view note, double seconds)
{
    static Chance chance;
    Sound song;
    double at = 0;
    for (int syllable = 0; syllable < 5; ++syllable)
    {
        double from = Hertz(note) * std::exp2(0.3 * chance()), to = from * std::exp2(0.15 * chance());
        double duration = seconds * (1 + 0.6 * chance());
        song.Add(Glide(from, to, duration, [](double part) { return std::pow(std::sin(Pi * part), 2); }), at,
                 1 + 0.4 * chance());
        at += duration + 0.3 * seconds * (1 + chance());
    }
    return song.left;
}

Tone Flute(std::string_view note, double seconds)
{
    const double hertz = Hertz(note), length = seconds + 0.1; // overlaps the next note
    Tone tone = Silence(length), air = Noise(2 * hertz, hertz, length);
    double phase = 0;
    for (size_t i = 0; i < tone.size(); ++i)
    {
        double at = double(i) / SamplesPerSecond;
        double vibrato = std::min(1.0, at / 2) * std::sin(2 * Pi * 4.5 * at);
        phase += hertz * (1 + 0.004 * vibrato - 0.015 * std::exp(-at / 0.05)) / SamplesPerSecond;
        double wave =
            std::sin(2 * Pi * phase) + 0.25 * std::sin(4 * Pi * phase) + 0.08 * std::sin(6 * Pi * phase);
        double breath = std::min({1.0, at / 0.15, (length - at) / 0.25});
        tone[i] = (wave * (1 + 0.1 * vibrato) + 0.2 * air[i]) * std::pow(std::sin(Pi / 2 * breath), 2);
    }
    return Normalized(tone, 0.01);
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

Tone PitchBend(const Tone& tone, double semitones)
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

Tone Damped(Tone tone, double seconds)
{
    const size_t end = seconds * SamplesPerSecond, fade = 0.6 * SamplesPerSecond;
    tone.resize(std::min(tone.size(), end + fade));
    for (size_t i = end; i < tone.size(); ++i)
        tone[i] *= std::pow(0.001, double(i - end) / fade);
    return tone;
}
