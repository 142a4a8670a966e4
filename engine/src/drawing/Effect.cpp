/*
 * Plays particle effects from JSON assets. The random values of a particle are drawn once, when
 * its effect starts; after that only the age of the effect changes, and the state of the particles
 * is computed from it on demand. Node::Emit loads and checks an effect, PlayEffect lists it in a
 * shared map while a tween advances its age, and ParticlesOf reads that map.
 */
#include "drawing/Effect.h"

#include "engine/assets/Assets.h"
#include "engine/assets/Data.h"
#include "engine/host/Log.h"
#include "engine/tasks/Finally.h"
#include "engine/tree/Node.h"
#include "tasks/Tween.h"
#include "tree/Transform.h"
#include <algorithm>
#include <cmath>
#include <map>
#include <random>

namespace engine
{

namespace
{

// The random values of a particle.
struct EmittedParticle
{
    // Points into the `emitters` of the PlayingEffect that holds this particle, so that vector
    // must not change once particles exist.
    const ParticleEmitter* emitter;
    float start; // seconds after the start of the effect
    Vec2 from, travel;
    float tilt, spin;
    Color color;
};

// An effect that is playing.
struct PlayingEffect
{
    Effect effect;
    std::vector<EmittedParticle> particles;
    float length = 0, age = 0; // seconds
};

} // namespace

static std::multimap<const Node*, std::shared_ptr<const PlayingEffect>> playingEffects;

// Has its own random generator: particles must not influence which boards the game deals.
static float RandomBetween(float from, float to)
{
    static std::minstd_rand generator;
    return std::uniform_real_distribution(0.f, 1.f)(generator) * (to - from) + from;
}

// With a count of 4, a spread of 360 and a direction of 90, particle 0 flies at a random angle
// from -90 to 0 degrees, particle 1 from 0 to 90.
static EmittedParticle EmitParticle(const ParticleEmitter& emitter, int index)
{
    // Each particle has its own sector of the spread, so that they don't clump.
    float sector = (index + RandomBetween(0, 1)) / emitter.count - 0.5f;
    Vec2 direction = UnitVector(emitter.direction + sector * emitter.spread);
    return {.emitter = &emitter,
            .start = RandomBetween(0, emitter.duration),
            .from = {RandomBetween(-0.5f, 0.5f) * emitter.spawnArea.x,
                     RandomBetween(-0.5f, 0.5f) * emitter.spawnArea.y},
            .travel = direction * RandomBetween(emitter.distance.x, emitter.distance.y),
            .tilt = RandomBetween(emitter.tilt.x, emitter.tilt.y),
            .spin = RandomBetween(emitter.spin.x, emitter.spin.y),
            .color = emitter.colors[index % emitter.colors.size()]};
}

static std::shared_ptr<PlayingEffect> EmitParticles(Effect effect)
{
    // The effect moves to its final place before particles are emitted, as they point to its
    // emitters.
    auto playing = std::make_shared<PlayingEffect>(PlayingEffect{std::move(effect), {}});
    for (ParticleEmitter& emitter : playing->effect.emitters)
    {
        if (emitter.size == Vec2{})
            emitter.size = Assets::SizeOf(emitter.sprite);
        for (int i = 0; i < emitter.count; ++i)
            playing->particles.push_back(EmitParticle(emitter, i));
        // A particle may start as late as `duration`, and must still live out its time: 0.5 and
        // 0.7 seconds give 1.2.
        playing->length = std::max(playing->length, emitter.duration + emitter.lifetime);
    }
    return playing;
}

static float Sample(const std::vector<float>& steps, float part)
{
    // The clamp keeps the index in range if an ease overshoots. Steps 0, 1, 0 at 0.75 give place
    // 1.5, halfway between the last two: 0.5. There must be at least one step.
    float place = std::clamp(part, 0.f, 1.f) * (steps.size() - 1);
    size_t before = size_t(place), after = std::min(before + 1, steps.size() - 1);
    return Lerp(steps[before], steps[after], place - before);
}

// The particles refer to sprite names inside the playing effects, so they must not be kept beyond
// the end of those.
std::vector<Particle> ParticlesOf(const Node& node)
{
    std::vector<Particle> particles;
    for (auto [from, to] = playingEffects.equal_range(&node); from != to; ++from)
        for (const EmittedParticle& emitted : from->second->particles)
        {
            const ParticleEmitter& emitter = *emitted.emitter;
            float age = from->second->age - emitted.start, part = age / emitter.lifetime;
            if (part < 0 || part >= 1)
                continue;
            // Travel, rotation and scale follow the ease; alpha and gravity follow the plain age.
            float eased = emitter.ease(part);
            Color color = emitted.color;
            color.a *= Sample(emitter.alpha, part);
            particles.push_back(
                {.sprite = emitter.sprite,
                 .at = emitted.from + emitted.travel * eased - Vec2{0, emitter.gravity * age * age / 2},
                 .size = emitter.size,
                 .maxScale = *std::max_element(emitter.scale.begin(), emitter.scale.end()),
                 .scale = Sample(emitter.scale, eased),
                 .rotation = emitted.tilt + emitted.spin * eased,
                 .color = color});
        }
    return particles;
}

static Task PlayEffect(Node& node, std::shared_ptr<PlayingEffect> playing)
{
    auto place = playingEffects.emplace(&node, playing);
    Finally end([=] { playingEffects.erase(place); });
    auto grow = [playing](float part) { playing->age = part * playing->length; };
    co_await Tween::Run(node, nullptr, playing->length, grow, Linear);
}

// Guards what the code above relies on: it divides by the lifetime, picks colors modulo their
// number, and reads scale and alpha without checking for empty lists.
static bool IsValid(const ParticleEmitter& emitter)
{
    return emitter.lifetime > 0 && !emitter.colors.empty() && !emitter.scale.empty() &&
           !emitter.alpha.empty();
}

Task Node::Emit(const std::string& path)
{
    Effect effect;
    bool known = FromJson(Assets::Bytes(path), effect) && !effect.emitters.empty();
    if (known && std::all_of(effect.emitters.begin(), effect.emitters.end(), IsValid))
        return PlayEffect(*this, EmitParticles(std::move(effect)));
    Log::Error("Effect '" + path + "' can't be shown: " +
               (known ? "an emitter has no lifetime, colors, scale or alpha"
                      : "the file is missing or has no emitters"));
    return {};
}

} // namespace engine
