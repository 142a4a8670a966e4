#pragma once

#include "engine/core/Color.h"
#include "engine/core/Ease.h"
#include <string>

namespace engine
{

class Node;

// Pieces of one kind that fly up together. Pairs are the least and the most: each piece has its own share.
struct Swarm
{
    std::string sprite;
    Vec2 size;                          // the sprite's own when there is none
    std::vector<Color> colors{Color{}}; // tint it, one for each piece

    int count = 1;
    float over = 0;     // seconds within which they start
    float lasts = 0.7f; // seconds, each

    Vec2 within;                        // the size of the area around the pivot where they start
    float direction = 90, spread = 360; // degrees; 90 is up
    Vec2 flies;                         // units that it gets away, in its whole life
    float gravity = 0;                  // units per second, more in each second
    Vec2 tilt, turns;                   // degrees at its start, and how many it turns in its life

    std::vector<float> scale{1}, alpha{1, 0}; // over its life, in even steps
    Ease ease = OutQuad;                      // of flight, turn and scale

    void Fields(auto& field)
    {
        field("sprite", sprite), field("size", size), field("colors", colors);
        field("count", count), field("over", over), field("lasts", lasts);
        field("within", within), field("direction", direction), field("spread", spread);
        field("flies", flies), field("gravity", gravity), field("tilt", tilt), field("turns", turns);
        field("scale", scale), field("alpha", alpha), field("ease", ease);
    }
};

// What Node::Emit shows: a JSON text like
//     {"swarms": [{"sprite": "Effects/petal", "count": 6, "flies": [120, 220], "turns": [-180, 180]}]}
struct Effect
{
    std::vector<Swarm> swarms;

    void Fields(auto& field) { field("swarms", swarms); }
};

// A piece as it is now, seen from the pivot of its node.
struct Flake
{
    const std::string& sprite;
    Vec2 at, size; // where its middle is; unscaled
    float largest; // scale of its life
    float scale, rotation;
    Color color;
};

std::vector<Flake> FlakesAt(const Node& node);

} // namespace engine
