/*
 * Adds nodes from templates and copies of nodes. LoadTemplate reads the JSON and expands "use",
 * Fill or CopyData sets the data of the whole branch and collects one maker per component, and
 * Complete then runs the makers. Components are thus created in a finished branch, those of
 * children before those of their parent. The makers refer to the nodes, so they must run while the
 * branch exists.
 */
#include "Engine.h"
#include "templates/Members.h"

namespace engine
{

void detail::Register(std::string_view kind, Component* (*make)())
{
    Engine::classes[std::string(kind)] = make;
}

Json Engine::LoadTemplate(const std::string& path)
{
    std::string text = Assets::Bytes(path);
    if (text.empty())
        throw std::runtime_error("no template " + path);
    // With false as the last argument, bad JSON gives a discarded value instead of an exception,
    // and the error below can name the path.
    Json json = Json::parse(text, nullptr, false);
    if (json.is_discarded())
        throw std::runtime_error(path + " is no JSON");
    return Expand(json);
}

Json Engine::Expand(Json json)
{
    if (json.contains("use"))
    {
        // Comes back expanded, as LoadTemplate calls Expand, so a chain of templates is merged
        // from its far end.
        Json base = LoadTemplate(json["use"]);
        json.erase("use");
        // Members of json win over those of the base, and a null removes one.
        base.merge_patch(json);
        json = base;
    }
    for (auto& [key, value] : json.items())
        if (key[0] == '/')
            value = Expand(value);
    return json;
}

void Engine::Fill(Node& node, const Json& json, std::vector<std::function<void()>>& makers)
{
    auto wrong = [&](const std::string& what) {
        throw std::runtime_error(TemplateOf(node) + ": " + PathOf(node) + what);
    };
    for (auto& [key, value] : json.items())
    {
        if (key[0] == '/')
            Fill(NewNode(&node, key.substr(1)), value, makers);
        else if (key == "shown")
            TreeOf(node).shown = value;
        else if (key == "animations")
            TreeOf(node).animations = value;
        else if (!std::isupper(key[0]))
        {
            bool known = false;
            EachMember([&](const char* name, auto member) {
                if (key != name)
                    return;
                known = true;
                try
                {
                    Read(AsData(value), node.*member);
                }
                catch (const std::exception&)
                {
                    wrong(" can't have " + value.dump() + " as " + key);
                }
            });
            if (!known)
                wrong(" has no member '" + key + "'");
        }
    }
    // A second pass, so that the makers of the children are in the list before those of this node.
    for (auto& [key, value] : json.items())
        if (std::isupper(key[0]))
        {
            // Checked now, as classes[key] in the maker would add an empty entry for an unknown
            // name.
            if (!classes.contains(key))
                wrong(" wants an unknown component '" + key + "'");
            // Copies key and value, as the loop variables are gone when the maker runs.
            makers.push_back([&node, key = key, value = value] { Make(node, key, classes[key], value); });
        }
}

void Engine::CopyData(Node& copy, const Node& original, std::vector<std::function<void()>>& makers)
{
    EachMember([&](const char*, auto member) { copy.*member = original.*member; });
    TreeOf(copy).animations = TreeOf(original).animations;
    TreeOf(copy).templatePath = TreeOf(original).templatePath;
    TreeOf(copy).shown = TreeOf(original).shown;
    for (const Ref<Node>& child : original.Children())
        CopyData(NewNode(&copy, child->name), *child, makers);
    // The maker captures a copy of the part, so it doesn't depend on the original's list, which
    // may change while components are created.
    for (const Part& part : TreeOf(original).parts)
        if (!Marked(*part.component))
            makers.push_back([&copy, part] { Make(copy, part.kind, part.make, part.settings); });
}

// What fails half-way leaves nothing behind.
static Ref<Node> Complete(Node& node, const std::function<void(std::vector<std::function<void()>>&)>& fill)
{
    try
    {
        std::vector<std::function<void()>> makers;
        fill(makers);
        for (auto& make : makers)
            make();
    }
    catch (...)
    {
        node.DestroyNow();
        throw;
    }
    Engine::ShowHooks(node);
    return node;
}

Ref<Node> Node::AddTemplate(const std::string& path)
{
    // Loaded first, so that a missing or broken template throws before a node is added.
    Json json = Engine::LoadTemplate(path);
    Node& node = Engine::NewNode(this, path.substr(path.rfind('/') + 1));
    Engine::TreeOf(node).templatePath = path;
    return Complete(node, [&](auto& makers) { Engine::Fill(node, json, makers); });
}

Ref<Node> Node::CopyInto(Ref<Node> parent) const
{
    Node& copy = Engine::NewNode(&*parent, name);
    return Complete(copy, [&](auto& makers) { Engine::CopyData(copy, *this, makers); });
}

Ref<Node> Node::Copy() const
{
    return CopyInto(Parent());
}

} // namespace engine
