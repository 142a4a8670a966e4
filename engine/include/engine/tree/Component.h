#pragma once

#include "engine/assets/Data.h"
#include "engine/tree/Node.h"

namespace engine
{

// Base class of the behaviors that are attached to nodes. A template names the class, and the engine
// constructs the component once the node and all its descendants exist. So member initializers can look up
// nodes and settings:
//
//     class CoinBar : public Component
//     {
//         Ref<Node> _number = Child("txt_coin"); // throws if missing; the error names the template
//         float _punch = Setting("punch", 1.18f); // 1.18 unless the template sets "punch"
//     };
//
// Initialize in the constructor, where only the components of descendants are sure to exist. Look up all
// others in OnStart.
class Component : public Object
{
public:
    Node& node;

    // While false, OnStart, OnFrame and OnResize are not called. Templates can set it, too.
    bool enabled = true;

    void Destroy(); // destroys only this component, at the end of the frame

protected:
    Component();

    Ref<Node> Child(const std::string& path) const { return node.Child(path); }
    template <class T> Ref<T> Child(const std::string& path) const { return node.Child<T>(path); }
    Ref<Node> FindChild(const std::string& path) const { return node.FindChild(path); }

    // The template's value, or else the default, of any type with a Read. Only for use during construction.
    template <class T> T Setting(const char* name, T defaultValue) const;
    std::string Setting(const char* name, const char* defaultValue) const;

    // Lifecycle callbacks. Each is called on parents before their children.
    virtual void OnShow() {}       // whenever the node becomes visible; the first time before OnStart
    virtual void OnStart() {}      // once, before the first OnFrame; never on a node that stays hidden
    virtual void OnFrame(float) {} // every frame, with the elapsed seconds; after timers and animations
    virtual void OnResize() {}     // after the first layout, and after each change of the node's size
    virtual void OnHide() {}       // whenever the node becomes invisible, or is destroyed while visible
    virtual void OnDestroy() {}    // nodes and components destroyed along with this one are still valid

private:
    friend struct Engine;
    static const Data* FindSetting(const char* name);
};

template <class T> T Component::Setting(const char* name, T defaultValue) const
{
    if (const Data* data = FindSetting(name))
        Read(*data, defaultValue);
    return defaultValue;
}

inline std::string Component::Setting(const char* name, const char* defaultValue) const
{
    return Setting(name, std::string(defaultValue));
}

template <class T> Ref<T> Node::Add()
{
    return static_cast<T*>(Attach(ClassName<T>(), []() -> Component* { return new T; }));
}

template <class T> Ref<T> Node::Get() const
{
    for (Component* component : Components())
        if (auto* found = dynamic_cast<T*>(component))
            return found;
    return {};
}

template <class T> Ref<T> Node::GetInAncestors() const
{
    Ref<T> found = Get<T>();
    return found || !Parent() ? found : Parent()->GetInAncestors<T>();
}

template <class T> std::vector<Ref<T>> Node::GetAll() const
{
    std::vector<Ref<T>> all;
    for (Component* component : ComponentsBelow())
        if (auto* found = dynamic_cast<T*>(component))
            all.push_back(found);
    return all;
}

namespace detail
{
[[noreturn]] void ThrowMissing(const Node& node, std::string_view component);
}

template <class T> Ref<T> Node::Child(const std::string& path) const
{
    Ref<Node> child = Child(path);
    if (Ref<T> found = child->Get<T>())
        return found;
    detail::ThrowMissing(*child, ClassName<T>());
}

} // namespace engine
