#include "Effects.h"
#include "Instruments.h"
#include <cmath>

// One note of a sound effect.
struct Stroke
{
    Tone tone;
    double at = 0; // seconds
    double volume = 1;
    double pan = 0; // see Sound::Add
};

// Mixes the strokes into a sound of that length. `peak` is its peak level in decibels: lower for long and
// high sounds, which seem louder.
static Sound Mix(double seconds, const std::vector<Stroke>& strokes, double peak = -6)
{
    const double start = 0.003; // seconds; the game fades sounds in that long, which would soften the attack
    Sound sound;
    for (const Stroke& stroke : strokes)
        sound.Add(stroke.tone, start + stroke.at, stroke.volume, stroke.pan);
    sound.TrimTo(seconds);
    sound.NormalizePeak(peak);
    return sound;
}

// The sound of the deal-in animation of a whole board: water drops while the tiles fall, then wooden clicks
// from left to right as they land, from 0.6 to 0.96 seconds. The game stops the sound after 1.2 seconds.
static std::vector<Stroke> Tiles()
{
    std::vector<Stroke> strokes{{Drop("D4", "A4"), 0.4, 0.15, -0.7},
                                {Drop("E4", "B4"), 0.47, 0.2, -0.6},
                                {Drop("A4", "D5"), 0.54, 0.25, -0.5}};
    Chance chance;
    int column = 0;
    for (const char* wood : {"A4", "D5", "B4", "A4", "E5", "B4", "D5", "B4", "A4"})
    {
        double at = 0.61 + 0.043 * column + 0.01 * (1 + chance()), volume = 0.3 + std::sin(0.36 * column);
        strokes.push_back({Bamboo(wood, 0.05), at, volume, 0.15 * column - 0.6});
        strokes.push_back({Porcelain("A6"), at, 0.08 * volume, 0.15 * column - 0.6});
        ++column;
    }
    return strokes;
}

// A run of notes, each on a string and a porcelain cup; a bowl joins the last one.
static std::vector<Stroke> Run(std::initializer_list<const char*> notes, double force, const char* bowl)
{
    std::vector<Stroke> strokes;
    double at = 0;
    for (const char* note : notes)
    {
        strokes.push_back({String(note, force), at, 0.6, -0.1});
        strokes.push_back({Porcelain(note), at, 0.6 * force, 0.2});
        at += 0.11;
    }
    strokes.push_back({Bowl(bowl), at - 0.11, 0.8});
    return strokes;
}

static std::vector<Stroke> RunWithShimmer()
{
    std::vector<Stroke> strokes = Run({"A5", "B5", "E6", "F6", "A6"}, 0.3, "D4");
    double at = 0.5, volume = 0.25;
    for (const char* spark : {"A6", "D6", "F6", "B6", "E6", "A6", "F6", "D6", "B6", "A6", "E6", "F6"})
    {
        strokes.push_back({Glass(spark), at, volume, at - 1});
        at += 0.09;
        volume *= 0.85;
    }
    return strokes;
}

std::map<std::string, Sound> Effects()
{
    return {
        {"btn_click", Mix(0.1, {{Bamboo("D5", 0.06)}})},
        {"move_fail", Mix(0.2, {{Bamboo("A3", 0.09)}, {Bamboo("F3", 0.07), 0.085, 0.4}})},
        {"show_tile", Mix(1.15, Tiles())},
        {"eliminate_tile", Mix(0.39, {{Porcelain("D5"), 0, 1, -0.2},
                                      {Porcelain("A5"), 0.075, 0.8, 0.2},
                                      {Drop("D4", "A5"), 0.16, 0.4}})},
        {"use_hint",
         Mix(0.39, {{Glass("A5"), 0, 0.8, -0.3}, {Glass("D6"), 0.08, 0.9}, {Glass("F6"), 0.16, 1, 0.3}},
             -10)},
        {"popup_open",
         Mix(0.3,
             {{Drop("D4", "A4"), 0, 0.6, -0.2}, {Drop("A4", "E5"), 0.06, 0.8, 0.2}, {Drop("D5", "A5"), 0.12}},
             -9)},
        {"popup_close",
         Mix(0.3,
             {{Drop("A5", "D5"), 0}, {Drop("E5", "A4"), 0.06, 0.8, 0.2}, {Drop("A4", "D4"), 0.12, 0.6, -0.2}},
             -9)},
        {"stage_start", Mix(2.4, {{Bowl("D4")}}, -11)},
        {"stage_clear", Mix(2.6, Run({"D5", "E5", "A5", "B5", "D6"}, 0.6, "D4"), -7)},
        {"break_record", Mix(2.6, RunWithShimmer(), -10)},
        {"congratulation", Mix(3, {{String("D3", 0.6), 0, 0.5, -0.3},
                                   {String("A3", 0.6), 0.05, 0.5, -0.2},
                                   {String("D4", 0.6), 0.1, 0.5, -0.1},
                                   {String("F4", 0.6), 0.15, 0.5, 0.1},
                                   {String("A4", 0.6), 0.2, 0.5, 0.2},
                                   {String("D5", 0.6), 0.25, 0.6, 0.3},
                                   {Bowl("D4"), 0.25, 0.6},
                                   {Glass("A5"), 0.45, 0.3, -0.3},
                                   {Glass("D6"), 0.6, 0.3, 0.3}})},
    };
}
