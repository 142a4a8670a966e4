#include "Sound.h"
#include <cmath>

struct Wall
{
    Tone way; // there and back; what comes back now is overwritten by what is sent now
    double keeps;
    double soft = 0;
};

// Eight walls, each of which hears what the others send back.
Sound Echoes(const Sound& sound, double seconds)
{
    std::vector<Wall> walls;
    for (int samples : {1433, 1601, 1867, 2053, 2251, 2399, 2617, 2797}) // prime, or they would ring together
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
        *sides[0] = heard[0] / 2;
        *sides[1] = heard[1] / 2;
    }
    return echoes;
}
