/*
 * Turns the "animations" of a template into steps and plays them on nodes. ReadAnimations checks
 * the JSON and stores each member change as a function with its target value. Play starts one
 * coroutine per step, which waits for its start time and then starts its tweens; together they are
 * the tree's playing task, which the next Play stops. PlayIdle walks a branch and starts idle
 * animations where that task isn't running.
 */
#include "templates/Animation.h"
#include "Engine.h"
#include "tasks/Failure.h"
#include "templates/Members.h"
#include "tree/Destruction.h"
#include "tree/NodePath.h"

namespace engine
{

// ---------------------------------------------------------------- reading

template <class Value> constexpr bool CanAnimate = requires(Value a) { Lerp(a, a, 0.5f); };

static bool ReadTween(Step& step, const std::string& name, const Data& value)
{
    bool isKnown = false;
    EachMember([&](const char* known, auto member) {
        using Value = std::remove_reference_t<decltype(std::declval<Node>().*member)>;
        // Members whose type has no Lerp are skipped at compile time, so naming one in a step
        // counts as unknown and makes ReadField throw.
        if constexpr (CanAnimate<Value>)
            if (name == known)
            {
                Value to{};
                Read(value, to);
                // Captures the member and the value by copy, so playing doesn't need the JSON.
                step.tweens.push_back([=](Node& node, float seconds, const Ease& ease) {
                    return node.AnimateMember(member, to, seconds, ease);
                });
                isKnown = true;
            }
    });
    return isKnown;
}

static void ReadField(Step& step, const std::string& name, const Data& value)
{
    if (name == "at")
        Read(value, step.at);
    else if (name == "for")
        Read(value, step.seconds);
    else if (name == "node")
        Read(value, step.node);
    else if (name == "ease")
        Read(value, step.ease);
    else if (name == "emit")
        Read(value, step.effect);
    else if (!ReadTween(step, name, value))
        throw std::runtime_error("no such member");
}

std::shared_ptr<const Animations> ReadAnimations(const Node& node, const Json& json)
{
    auto animations = std::make_shared<Animations>();
    for (const auto& [name, steps] : json.items())
        for (const Json& step : steps)
        {
            // Entries arise only here, so an animation with an empty list of steps is reported by
            // StepsOf as missing.
            Step& read = animations->steps[name].emplace_back();
            for (const auto& [field, value] : step.items())
                try
                {
                    ReadField(read, field, AsData(value));
                }
                catch (const std::exception&)
                {
                    ThrowError(node,
                               ": animation '" + name + "' can't have " + value.dump() + " as " + field);
                }
            if (!read.node.empty())
                node.Child(read.node);
        }
    return animations;
}

// ---------------------------------------------------------------- playing

static const std::vector<Step>& StepsOf(const Node& node, const std::string& animation)
{
    if (const auto& animations = Engine::TreeOf(node).animations)
        if (auto steps = animations->steps.find(animation); steps != animations->steps.end())
            return steps->second;
    ThrowError(node, " has no animation '" + animation + "'");
}

float Node::LengthOf(const std::string& animation) const
{
    float length = 0;
    // The step that ends last counts: one from 0 for 2.5 seconds and one from 1 for 2 seconds give
    // 3, at speed 1.
    for (const Step& step : StepsOf(*this, animation))
        length = std::max(length, step.at + step.seconds);
    return length;
}

// If another animation takes over one of the members, the rest of the step goes on: Over() completes then.
static Task PlayStep(Node& /*owner*/, Ref<Node> target, std::shared_ptr<const Step> step, float speed)
{
    // At speed 2, a step at 1 for 3 seconds starts after 0.5 seconds and lasts 1.5.
    if (step->at > 0)
        co_await Seconds(step->at / speed);
    // The node may have been destroyed during the wait.
    if (!target)
        co_return;
    std::vector<Task> parts;
    for (const auto& startTween : step->tweens)
        parts.push_back(startTween(*target, step->seconds / speed, step->ease).Over());
    if (!step->effect.empty())
        target->Emit(step->effect);
    // Keeps the step running for its full time even if it has no tweens or they are taken over
    // early.
    if (step->seconds > 0)
        parts.push_back(Seconds(step->seconds / speed));
    co_await All(parts);
}

Task Node::Play(const std::string& animation, float speed)
{
    // Looked up before the stop, so an unknown name throws while the current animation goes on.
    const std::vector<Step>& steps = StepsOf(*this, animation);
    _tree->playing.Stop();
    std::vector<Task> all;
    for (const Step& step : steps)
    {
        Ref<Node> target = step.node.empty() ? Ref<Node>(*this) : Child(step.node);
        // This shared_ptr points to the step but owns the whole Animations, so the step stays
        // valid even if the node is destroyed meanwhile.
        all.push_back(PlayStep(*this, target, {_tree->animations, &step}, speed));
    }
    return _tree->playing = All(all);
}

void PlayIdle(Node& branch)
{
    if (!branch.Shown() || IsDestroyed(branch))
        return;
    if (!branch.idleAnimation.empty() && !Engine::TreeOf(branch).playing.Running())
        try
        {
            branch.Play(branch.idleAnimation);
        }
        catch (...)
        {
            LogCurrentException(PathOf(branch) + " (idleAnimation)");
            branch.idleAnimation.clear(); // log the error only once
        }
    const std::vector<Node*>& children = Engine::TreeOf(branch).children;
    for (size_t i = 0; i < children.size(); ++i) // by index, as a step may change the children
        PlayIdle(*children[i]);
}

} // namespace engine
