#include "Engine.h"

namespace engine
{

Component* Engine::Make(Node& node, std::string_view kind, Component* (*make)(), Json settings)
{
    Making here{&node, &settings, {"enabled"}};
    struct Back
    {
        Making* before;
        ~Back() { making = before; }
    } back{std::exchange(making, &here)};
    Component* component = make();
    component->_kind = kind;
    component->enabled = settings.value("enabled", true);
    TreeOf(node).parts.push_back({component, std::string(kind), make, settings});
    if (Marked(node))
        Mark(*component);
    for (auto& [name, value] : settings.items())
        if (!here.asked.contains(name))
            throw std::runtime_error(TemplateOf(node) + ": " + PathOf(node) + ": " + std::string(kind) +
                                     " has no setting '" + name + "'");
    return component;
}

Component::Component() : node(*Engine::making->node) {}

const Data* Component::FindSetting(const char* name)
{
    Engine::making->asked.insert(name);
    const Json* settings = Engine::making->settings;
    return settings->contains(name) ? &AsData((*settings)[name]) : nullptr;
}

void detail::ThrowMissing(const Node& node, std::string_view component)
{
    throw std::runtime_error(Engine::TemplateOf(node) + ": " + Engine::PathOf(node) + " has no " +
                             std::string(component));
}

Component* Node::Attach(std::string_view kind, Component* (*make)())
{
    Component* component = Engine::Make(*this, kind, make, Json::object());
    Engine::ShowHooks(*this);
    return component;
}

std::vector<Component*> Node::Components() const
{
    std::vector<Component*> living;
    for (const Part& part : _tree->parts)
        if (!Engine::Marked(*part.component))
            living.push_back(part.component);
    return living;
}

std::vector<Component*> Node::ComponentsBelow() const
{
    std::vector<Component*> all = Components();
    for (const Ref<Node>& child : Children())
        for (Component* component : child->ComponentsBelow())
            all.push_back(component);
    return all;
}

} // namespace engine
