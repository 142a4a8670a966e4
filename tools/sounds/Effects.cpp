#include "Effects.h"
#include "Instruments.h"
#include <algorithm>
#include <cmath>

static Sound Ended(Sound sound, double seconds)
{
    sound.EndAt(seconds);
    sound.PeakAt(-9);
    return sound;
}

static Sound Click()
{
    Sound sound;
    sound.Add(Bamboo(Hertz("D5"), 0.07), 0);
    return Ended(sound, 0.1);
}

// Deal-in: many tiles are set on wood, like rain that walks over the pond.
static Sound TilesSet()
{
    Sound sound;
    const char* knocks[] = {"A4", "D5", "B4", "A4", "E5", "B4", "D5",
                            "A4", "B4", "E5", "D5", "A4", "B4", "A4"};
    const int count = std::size(knocks);
    for (int i = 0; i < count; ++i)
    {
        double way = (i + 0.5) / count;
        double at = 0.055 * i + 0.012 * (i * 7 % 3);
        sound.Add(Bamboo(Hertz(knocks[i]), 0.05), at, std::sin(3.14 * way), 1.4 * way - 0.7);
        sound.Add(Porcelain(4 * Hertz(knocks[i])), at, 0.08 * std::sin(3.14 * way), 1.4 * way - 0.7);
    }
    return Ended(sound, 0.95);
}

static Sound PairLeaves()
{
    Sound sound;
    sound.Add(Porcelain(Hertz("A5")), 0, 1, -0.2);
    sound.Add(Porcelain(Hertz("E6")), 0.075, 0.8, 0.2);
    sound.Add(Drop(Hertz("A4"), Hertz("D6")), 0.17, 0.5);
    return Ended(sound, 0.39);
}

static Sound MoveFails()
{
    Sound sound;
    sound.Add(Bamboo(Hertz("A3"), 0.09), 0);
    sound.Add(Bamboo(Hertz("F3"), 0.07), 0.085, 0.4);
    return Ended(sound, 0.2);
}

static Sound Hint()
{
    Sound sound;
    sound.Add(Glass(Hertz("A5")), 0, 0.8, -0.3);
    sound.Add(Glass(Hertz("D6")), 0.08, 0.9, 0);
    sound.Add(Glass(Hertz("F6")), 0.16, 1, 0.3);
    return Ended(sound, 0.4);
}

static Sound WaterRises()
{
    Sound sound;
    sound.Add(Drop(Hertz("D4"), Hertz("A4")), 0, 0.6, -0.2);
    sound.Add(Drop(Hertz("A4"), Hertz("E5")), 0.06, 0.8, 0.2);
    sound.Add(Drop(Hertz("D5"), Hertz("A5")), 0.12, 1, 0);
    return Ended(sound, 0.3);
}

static Sound WaterSinks()
{
    Sound sound;
    sound.Add(Drop(Hertz("A5"), Hertz("D5")), 0, 1, 0);
    sound.Add(Drop(Hertz("E5"), Hertz("A4")), 0.06, 0.8, 0.2);
    sound.Add(Drop(Hertz("A4"), Hertz("D4")), 0.12, 0.6, -0.2);
    return Ended(sound, 0.3);
}

static Sound StageStarts()
{
    Sound sound;
    sound.Add(Bowl(Hertz("D4")), 0);
    return Ended(sound, 2.4);
}

static void Run(Sound& sound, std::initializer_list<const char*> notes, double octave)
{
    double at = 0;
    for (const char* note : notes)
    {
        sound.Add(String(octave * Hertz(note), 0.6), at, 0.6, -0.2);
        sound.Add(Porcelain(octave * Hertz(note)), at, 0.4, 0.2);
        at += 0.11;
    }
}

static Sound StageCleared()
{
    Sound sound;
    Run(sound, {"D5", "E5", "F5", "A5", "D6"}, 1);
    sound.Add(Bowl(Hertz("D4")), 0.44, 0.6);
    return Ended(sound, 2.6);
}

static Sound RecordBroken()
{
    Sound sound;
    Run(sound, {"D5", "E5", "F5", "A5", "D6"}, 2);
    sound.Add(Bowl(Hertz("D5")), 0.44, 0.6);
    const char* sparks[] = {"A6", "D6", "F6", "B6", "E6", "A6", "F6", "D6", "B6", "A6", "E6", "F6"};
    double volume = 0.25, at = 0.5;
    for (const char* spark : sparks)
    {
        sound.Add(Glass(Hertz(spark)), at, volume, at - 1);
        at += 0.09;
        volume *= 0.85;
    }
    return Ended(sound, 2.6);
}

static Sound Congratulation()
{
    Sound sound;
    double at = 0;
    for (const char* note : {"D3", "A3", "D4", "F4", "A4", "D5"})
        sound.Add(String(Hertz(note), 0.6), at += 0.05, 0.5);
    Run(sound, {"D5"}, 1);
    sound.Add(Bowl(Hertz("D4")), 0.3, 0.5);
    return Ended(sound, 3);
}

std::map<std::string, Sound> Effects()
{
    return {
        {"btn_click", Click()},
        {"show_tile", TilesSet()},
        {"eliminate_tile", PairLeaves()},
        {"move_fail", MoveFails()},
        {"use_hint", Hint()},
        {"popup_open", WaterRises()},
        {"popup_close", WaterSinks()},
        {"stage_start", StageStarts()},
        {"stage_clear", StageCleared()},
        {"break_record", RecordBroken()},
        {"congratulation", Congratulation()},
    };
}
