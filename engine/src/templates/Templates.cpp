#include "Engine.h"

namespace engine
{

void detail::Register(std::string_view kind, Component* (*make)())
{
    Engine::classes[std::string(kind)] = make;
}

static constexpr std::tuple Members{
    std::pair{"position", &Node::position},   std::pair{"size", &Node::size},
    std::pair{"anchor", &Node::anchor},       std::pair{"pivot", &Node::pivot},
    std::pair{"rotation", &Node::rotation},   std::pair{"scale", &Node::scale},
    std::pair{"mirrored", &Node::mirrored},   std::pair{"sprite", &Node::sprite},
    std::pair{"color", &Node::color},         std::pair{"slices", &Node::slices},
    std::pair{"fill", &Node::fill},           std::pair{"keepsShape", &Node::keepsShape},
    std::pair{"text", &Node::text},           std::pair{"font", &Node::font},
    std::pair{"alpha", &Node::alpha},         std::pair{"clip", &Node::clip},
    std::pair{"idle", &Node::idle},           std::pair{"layer", &Node::layer},
    std::pair{"order", &Node::order},         std::pair{"layout", &Node::layout},
    std::pair{"hugsWidth", &Node::hugsWidth}, std::pair{"hugsHeight", &Node::hugsHeight},
    std::pair{"placed", &Node::placed},       std::pair{"share", &Node::share},
    std::pair{"blocks", &Node::blocks},       std::pair{"usable", &Node::usable}};

template <class Action> static void EachMember(Action action)
{
    std::apply([&](auto... member) { (action(member.first, member.second), ...); }, Members);
}

static void Read(const Data& data, Font& font)
{
    auto field = [&](const char* name, auto& member) {
        if (const Data* found = detail::Member(data, name))
            engine::Read(*found, member);
    };
    field("family", font.family), field("size", font.size), field("color", font.color),
        field("align", font.align);
    field("lineSpacing", font.lineSpacing), field("wraps", font.wraps), field("shrinks", font.shrinks);
    field("outline", font.outline), field("outlineColor", font.outlineColor);
}

static void Read(const Data& data, Layout& layout)
{
    auto field = [&](const char* name, auto& member) {
        if (const Data* found = detail::Member(data, name))
            engine::Read(*found, member);
    };
    field("kind", layout.kind), field("spacing", layout.spacing), field("padding", layout.padding);
    field("align", layout.align), field("stretches", layout.stretches), field("reversed", layout.reversed);
    field("cell", layout.cell), field("perLine", layout.perLine);
}

Json Engine::LoadTemplate(const std::string& path)
{
    std::string text = Assets::Bytes(path);
    if (text.empty())
        throw std::runtime_error("no template " + path);
    Json json = Json::parse(text, nullptr, false);
    if (json.is_discarded())
        throw std::runtime_error(path + " is no JSON");
    return Expand(json);
}

Json Engine::Expand(Json json)
{
    if (json.contains("use"))
    {
        Json base = LoadTemplate(json["use"]);
        json.erase("use");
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
    for (auto& [key, value] : json.items())
        if (std::isupper(key[0]))
        {
            if (!classes.contains(key))
                wrong(" wants an unknown component '" + key + "'");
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

// ---------------------------------------------------------------- animations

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
