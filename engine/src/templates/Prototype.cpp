/*
 * Builds a branch from the JSON of a template, once per path, and keeps it for copying. Fill turns
 * the keys into members, child nodes and recipes; a recipe holds the kind, maker and settings of a
 * component, which is itself created only when the branch is copied. SetMembers applies JSON to
 * nodes that exist already. Prototypes depend on the registered font and on the cached sources, so
 * they are cleared when either changes.
 */
#include "templates/Prototype.h"
#include "Engine.h"
#include "engine/templates/Template.h"
#include "templates/Animation.h"
#include "templates/Members.h"
#include "templates/Source.h"
#include "tree/Destruction.h"
#include "tree/NodePath.h"

namespace engine
{

using Maker = Component* (*)();

static std::map<std::string, Maker, std::less<>>& Makers()
{
    // Created at the first call, so that Register also works while static objects of other files
    // are initialized.
    static std::map<std::string, Maker, std::less<>> makers;
    return makers;
}

void detail::Register(std::string_view kind, Component* (*make)())
{
    // emplace keeps an existing entry, so registering the same maker again is fine and only a
    // different one throws.
    auto known = Makers().emplace(kind, make).first;
    if (known->second != make)
        throw std::logic_error("two component classes are called " + known->first);
}

static bool ReadMember(Node& node, const std::string& name, const Data& value)
{
    bool isKnown = name == "shown";
    if (isKnown)
        Read(value, Engine::TreeOf(node).shown);
    EachMember([&](const char* known, auto member) {
        if (name == known)
            Read(value, node.*member), isKnown = true;
    });
    return isKnown;
}

static void SetMember(Node& node, const std::string& name, const Json& value)
{
    bool isKnown = false;
    try
    {
        isKnown = ReadMember(node, name, AsData(value));
    }
    catch (const std::exception&)
    {
        ThrowError(node, " can't have " + value.dump() + " as " + name);
    }
    if (!isKnown)
        ThrowError(node, " has no member '" + name + "'");
}

static void ApplyMembers(Node& node, const Json& members)
{
    // A key with "/" leads to a child that exists already, unlike in Fill, which adds one.
    for (const auto& [name, value] : members.items())
        if (name.starts_with('/'))
            ApplyMembers(*node.Child(name.substr(1)), value);
        else
            SetMember(node, name, value);
}

void SetMembers(Node& node, const std::string& json)
{
    ApplyMembers(node, Json::parse(json));
}

static void AddRecipe(Node& node, const std::string& kind, const Json& settings)
{
    auto maker = Makers().find(kind);
    if (maker == Makers().end())
        ThrowError(node, " has an unknown component '" + kind + "': no Components.cpp registers it");
    auto recipe = std::make_shared<Recipe>(kind, maker->second, settings);
    Engine::TreeOf(node).parts.push_back(std::make_unique<Part>(recipe));
}

static std::string fontFamily = Font().family;

static void Fill(Node& node, const Json& json)
{
    // Set before the keys are read, so that a "font" without a family keeps this one.
    node.font.family = fontFamily;
    for (const auto& [key, value] : json.items())
    {
        // For example, "/Title" is a child, "Button" a component and "size" a member.
        bool isChild = key.starts_with('/'), isComponent = std::isupper(static_cast<unsigned char>(key[0]));
        // A child or component with null is not made, and a member with null keeps its default.
        if (value.is_null())
            continue;
        if ((isChild || isComponent) && !value.is_object())
            ThrowError(node, " can't have " + value.dump() + " as " + key);
        if (isChild)
            Fill(AddNode(&node, key.substr(1)), value);
        else if (isComponent)
            AddRecipe(node, key, value);
        else if (key != "animations")
            SetMember(node, key, value);
    }
    if (auto animations = json.find("animations"); animations != json.end()) // last: they refer to children
        Engine::TreeOf(node).animations = ReadAnimations(node, *animations);
}

using Branch = std::unique_ptr<Node, void (*)(Node*)>;
static std::map<std::string, Branch> prototypes;

// "Prefab/WinPopup.prefab" makes a node called "WinPopup".
static std::string NameOf(const std::string& path)
{
    std::string file = path.substr(path.rfind('/') + 1);
    return file.substr(0, file.find('.'));
}

const Node& PrototypeOf(const std::string& path)
{
    if (auto known = prototypes.find(path); known != prototypes.end())
        return *known->second;
    // Owned from the start: if Fill throws, the branch is freed and nothing is cached, so the next
    // call tries again.
    Branch prototype(&AddNode(nullptr, NameOf(path)), FreeBranch);
    Engine::TreeOf(*prototype).templatePath = path;
    Fill(*prototype, SourceOf(path));
    return *prototypes.emplace(path, std::move(prototype)).first->second;
}

void ClearTemplateCache()
{
    // References that PrototypeOf has returned are invalid from here on.
    prototypes.clear();
    ClearSourceCache();
}

void RegisterFont(const std::string& family)
{
    // The cached nodes have the old family in their fonts, so they must be made again.
    if (family != fontFamily)
        ClearTemplateCache();
    fontFamily = family;
}

} // namespace engine
