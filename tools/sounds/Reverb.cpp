#include "Sound.h"
#include <cmath>

// One delay line of the reverb.
struct Wall
{
    Tone way;        // ring buffer: each new sample overwrites the one just read
    double keeps;    // feedback gain
    double soft = 0; // state of the low-pass filter
};

// A feedback delay network: the outputs of all 16 delay lines are mixed and fed back into each.
Sound Reverb(const Sound& sound, double seconds)
{
    std::vector<Wall> walls;
    for (int samples : {661, 787, 919, 1061, 1193, 1321, 1453, 1607, 1777, 1931, 2111, 2297, 2503, 2719, 2953,
                        3217}) // primes, to avoid common resonances
        walls.push_back({Tone(samples), std::pow(0.001, samples / (seconds * SamplesPerSecond))});

    Sound echoes = sound;
    echoes.left.resize(sound.left.size() + size_t(seconds * SamplesPerSecond));
    echoes.right.resize(echoes.left.size());
    for (size_t now = 0; now < echoes.left.size(); ++now)
    {
        double all = 0;
        for (Wall& wall : walls)
            all += wall.way[now % wall.way.size()];

        float* sides[] = {&echoes.left[now], &echoes.right[now]};
        double heard[] = {0, 0};
        for (size_t i = 0; i < walls.size(); ++i)
        {
            Wall& wall = walls[i];
            float& place = wall.way[now % wall.way.size()];
            heard[i % 2] += i & 2 ? place : -place;
            wall.soft += 0.4 * (wall.keeps * (place - all * 2 / walls.size()) - wall.soft);
            place = *sides[i % 2] + wall.soft;
        }
        *sides[0] = heard[0] / 3;
        *sides[1] = heard[1] / 3;
    }
    return echoes;
}
