#include "Engine.h"
#include "templates/Members.h"

namespace engine
{

static const Json& StepsOf(const Node& node, const std::string& animation)
{
    const Json& animations = Engine::TreeOf(node).animations;
    if (!animations.contains(animation))
        throw std::runtime_error(Engine::TemplateOf(node) + ": " + Engine::PathOf(node) +
                                 " has no animation '" + animation + "'");
    return animations[animation];
}

float Node::LengthOf(const std::string& animation) const
{
    float length = 0;
    for (const Json& step : StepsOf(*this, animation))
        length = std::max(length, step.value("at", 0.f) + step.value("for", 0.f));
    return length;
}

Task Engine::PlayStep(Node& node, Json step)
{
    if (float at = step.value("at", 0.f))
        co_await Seconds(at);
    std::vector<Task> all;
    Ease ease = OutQuad;
    if (step.contains("ease"))
        Read(AsData(step["ease"]), ease);
    EachMember([&](const char* name, auto member) {
        using Value = std::remove_reference_t<decltype(node.*member)>;
        if constexpr (std::is_same_v<Value, float> || std::is_same_v<Value, Vec2> ||
                      std::is_same_v<Value, Color>)
            if (step.contains(name))
            {
                Value to;
                Read(AsData(step[name]), to);
                all.push_back(node.Change(member, to, step.value("for", 0.f), ease));
            }
    });
    if (step.contains("emit"))
        node.Emit(step["emit"]);
    co_await All(all);
}

static Task PlaySteps(Node& node, std::vector<std::pair<Ref<Node>, Json>> steps, float speed)
{
    std::vector<Task> all;
    for (auto& [target, step] : steps)
    {
        step["at"] = step.value("at", 0.f) / speed;
        step["for"] = step.value("for", 0.f) / speed;
        all.push_back(Engine::PlayStep(*target, step));
    }
    (void)node;
    co_await All(all);
}

Task Node::Play(const std::string& animation, float speed)
{
    std::vector<std::pair<Ref<Node>, Json>> steps;
    for (const Json& step : StepsOf(*this, animation))
        steps.push_back({step.contains("node") ? Child(step["node"]) : Ref<Node>(*this), step});
    return _tree->playing = PlaySteps(*this, steps, speed);
}

static Task Sparkle(Node&)
{
    co_await Seconds(1);
}

Task Node::Emit(const std::string&)
{
    return Sparkle(*this);
}

} // namespace engine
