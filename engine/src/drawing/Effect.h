#pragma once

#include "engine/values/Color.h"
#include "engine/values/Ease.h"
#include <string>

namespace engine
{

class Node;

// A particle emitter. `distance`, `tilt` and `spin` are ranges, of which each particle gets a random value.
struct ParticleEmitter
{
    std::string sprite;
    Vec2 size;                          // in units; 0, 0: the sprite's own size
    std::vector<Color> colors{Color{}}; // tints, which the particles take in turn

    int count = 1;
    float duration = 0;    // seconds over which the particles are emitted
    float lifetime = 0.7f; // of a particle, in seconds

    Vec2 spawnArea;                     // size of the area around the node's pivot
    float direction = 90, spread = 360; // degrees; 90 is up
    Vec2 distance;                      // that a particle flies in its lifetime, in units
    float gravity = 0;                  // units per second squared
    Vec2 tilt, spin;                    // degrees: initial rotation, and how far it rotates in its lifetime

    std::vector<float> scale{1}, alpha{1, 0}; // over a particle's lifetime, evenly spaced
    Ease ease = OutQuad;                      // of distance, rotation and scale

    void Fields(auto& field)
    {
        field("sprite", sprite), field("size", size), field("colors", colors);
        field("count", count), field("duration", duration), field("lifetime", lifetime);
        field("spawnArea", spawnArea), field("direction", direction), field("spread", spread);
        field("distance", distance), field("gravity", gravity), field("tilt", tilt), field("spin", spin);
        field("scale", scale), field("alpha", alpha), field("ease", ease);
    }
};

// A particle effect, which Node::Emit plays. Its asset is a JSON text like
//     {"emitters": [{"sprite": "Effects/petal", "count": 6, "distance": [120, 220], "spin": [-180, 180]}]}
struct Effect
{
    std::vector<ParticleEmitter> emitters;

    void Fields(auto& field) { field("emitters", emitters); }
};

// The present state of a particle, relative to the pivot of its node.
struct Particle
{
    const std::string& sprite;
    Vec2 at, size;  // center; size before scaling
    float maxScale; // greatest scale in its lifetime
    float scale, rotation;
    Color color;
};

std::vector<Particle> ParticlesOf(const Node& node);

} // namespace engine
