#include "drawing/Effect.h"

#include "engine/assets/Assets.h"
#include "engine/assets/Data.h"
#include "engine/core/Finally.h"
#include "engine/core/Log.h"
#include "engine/core/Node.h"
#include "tasks/Change.h"
#include <algorithm>
#include <cmath>
#include <map>
#include <random>

namespace engine
{

namespace
{

struct Piece
{
    const ParticleEmitter* swarm;
    float start; // seconds after the effect has started
    Vec2 from, way;
    float tilt, turn;
    Color color;
};

// An effect that is playing.
struct Burst
{
    Effect effect;
    std::vector<Piece> pieces;
    float length = 0, age = 0; // seconds
};

} // namespace

static std::multimap<const Node*, std::shared_ptr<const Burst>> bursts;

// Has its own random generator: particles must not influence which boards the game deals.
static float Chance(float from, float to)
{
    static std::minstd_rand generator;
    return std::uniform_real_distribution(0.f, 1.f)(generator) * (to - from) + from;
}

static Piece Launch(const ParticleEmitter& swarm, int index)
{
    float side = (index + Chance(0, 1)) / swarm.count - 0.5f; // one sector each, so that they don't clump
    float angle = (swarm.direction + side * swarm.spread) * 3.14159265f / 180;
    float way = Chance(swarm.flies.x, swarm.flies.y);
    return {.swarm = &swarm,
            .start = Chance(0, swarm.over),
            .from = {Chance(-0.5f, 0.5f) * swarm.within.x, Chance(-0.5f, 0.5f) * swarm.within.y},
            .way = {std::cos(angle) * way, std::sin(angle) * way},
            .tilt = Chance(swarm.tilt.x, swarm.tilt.y),
            .turn = Chance(swarm.turns.x, swarm.turns.y),
            .color = swarm.colors[index % swarm.colors.size()]};
}

static std::shared_ptr<Burst> Launch(Effect effect)
{
    auto burst = std::make_shared<Burst>(Burst{std::move(effect), {}});
    for (ParticleEmitter& swarm : burst->effect.swarms)
    {
        if (swarm.size == Vec2{})
            swarm.size = Assets::SizeOf(swarm.sprite);
        for (int i = 0; i < swarm.count; ++i)
            burst->pieces.push_back(Launch(swarm, i));
        burst->length = std::max(burst->length, swarm.over + swarm.lasts);
    }
    return burst;
}

static float At(const std::vector<float>& steps, float part)
{
    float place = std::clamp(part, 0.f, 1.f) * (steps.size() - 1);
    size_t before = size_t(place), after = std::min(before + 1, steps.size() - 1);
    return Lerp(steps[before], steps[after], place - before);
}

std::vector<Particle> ParticlesOf(const Node& node)
{
    std::vector<Particle> flakes;
    for (auto [from, to] = bursts.equal_range(&node); from != to; ++from)
        for (const Piece& piece : from->second->pieces)
        {
            const ParticleEmitter& swarm = *piece.swarm;
            float age = from->second->age - piece.start, part = age / swarm.lasts;
            if (part < 0 || part >= 1)
                continue;
            float eased = swarm.ease(part);
            Color color = piece.color;
            color.a *= At(swarm.alpha, part);
            flakes.push_back({.sprite = swarm.sprite,
                              .at = piece.from + piece.way * eased - Vec2{0, swarm.gravity * age * age / 2},
                              .size = swarm.size,
                              .largest = *std::max_element(swarm.scale.begin(), swarm.scale.end()),
                              .scale = At(swarm.scale, eased),
                              .rotation = piece.tilt + piece.turn * eased,
                              .color = color});
        }
    return flakes;
}

static Task Fly(Node& node, std::shared_ptr<Burst> burst)
{
    auto place = bursts.emplace(&node, burst);
    Finally landed([=] { bursts.erase(place); });
    auto grow = [burst](float part) { burst->age = part * burst->length; };
    co_await Change::Run(node, nullptr, burst->length, grow, Linear);
}

static bool CanFly(const ParticleEmitter& swarm)
{
    return swarm.lasts > 0 && !swarm.colors.empty() && !swarm.scale.empty() && !swarm.alpha.empty();
}

Task Node::Emit(const std::string& path)
{
    Effect effect;
    bool known = FromJson(Assets::Bytes(path), effect) && !effect.swarms.empty();
    if (known && std::all_of(effect.swarms.begin(), effect.swarms.end(), CanFly))
        return Fly(*this, Launch(std::move(effect)));
    Log::Error("Effect '" + path +
               "' can't be shown: " + (known ? "a swarm lacks something" : "there is none"));
    return {};
}

} // namespace engine
