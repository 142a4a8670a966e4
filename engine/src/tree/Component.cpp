/*
 * Builds components from recipes and hands their constructors the node and settings through a
 * static pointer, as Recipe::make takes no arguments. Construct sets that pointer, the constructor
 * reads through it, and settings that nobody has read are then reported as errors. A component
 * joins the node's parts only after that, so one that fails is never listed.
 */
#include "engine/tree/Component.h"
#include "Engine.h"
#include "engine/tasks/Finally.h"
#include "tree/ComponentCallbacks.h"
#include "tree/Destruction.h"
#include "tree/NodePath.h"
#include <algorithm>

namespace engine
{

// The node and the settings of the component whose constructor is running.
struct Construction
{
    Node& node;
    const Json& settings;
    std::vector<std::string_view> found; // settings that the constructor has read
};

// Points into the stack frame of the innermost Construct, and is null while none runs.
static Construction* construction;

static Construction& CurrentConstruction()
{
    if (!construction)
        throw std::logic_error(
            "components are created by templates and Node::Add, and read settings only meanwhile");
    return *construction;
}

Component::Component() : node(CurrentConstruction().node) {}

const Data* Component::FindSetting(const char* name)
{
    const Json& settings = CurrentConstruction().settings;
    auto setting = settings.find(name);
    if (setting == settings.end())
        return nullptr;
    // Keeps a view and no copy, so the name must outlive the constructor, as a string literal
    // does.
    construction->found.push_back(name);
    return &AsData(*setting);
}

static void CheckSettings(const Node& node, const Recipe& recipe)
{
    for (const auto& [name, value] : recipe.settings.items())
        if (std::ranges::find(construction->found, name) == construction->found.end())
            ThrowError(node, ": " + recipe.kind + " has no setting '" + name + "'");
}

static void Discard(Component* component)
{
    MarkDestroyed(*component);
    Engine::Free(component);
}

static Component* Construct(Node& node, const Recipe& recipe)
{
    // "enabled" counts as read from the start, because Construct reads it itself.
    Construction here{node, recipe.settings, {"enabled"}};
    // Restores the outer construction instead of null, as a constructor may add another component
    // and still read its own settings afterwards.
    Finally end([outer = std::exchange(construction, &here)] { construction = outer; });

    // If a setting turns out wrong, Discard stops the component's tasks before its memory goes.
    std::unique_ptr<Component, void (*)(Component*)> component(recipe.make(), Discard);
    if (auto enabled = recipe.settings.find("enabled"); enabled != recipe.settings.end())
        Read(AsData(*enabled), component->enabled);
    CheckSettings(node, recipe);
    return component.release();
}

Component& AddComponent(Node& node, std::shared_ptr<const Recipe> recipe)
{
    Component& component = *Construct(node, *recipe);
    // Parts are allocated one by one, so pointers to them in other lists stay valid when this
    // vector grows.
    Engine::TreeOf(node).parts.push_back(std::make_unique<Part>(std::move(recipe), &component));
    // MarkDestroyed on the node could not reach this component, which was not listed yet.
    if (IsDestroyed(node)) // its constructor may have destroyed the node
        MarkDestroyed(component);
    InvalidateParts();
    return component;
}

Component* Node::Attach(std::string_view kind, Component* (*make)())
{
    Component& component = AddComponent(*this, std::make_shared<Recipe>(std::string(kind), make));
    NotifyVisibility(*this);
    return &component;
}

void detail::ThrowMissing(const Node& node, std::string_view component)
{
    ThrowError(node, " has no " + std::string(component));
}

} // namespace engine
