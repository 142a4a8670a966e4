/*
 * Holds the tree of nodes, the life of their components and the steps of a frame, and converts
 * between local and world points. Destroying goes in stages: Mark makes an object count as gone
 * and stops its tasks, Bury calls the last hooks and unlinks it, and Free deletes it. Destroy does
 * the first stage and leaves the others to Clean, which Frame runs at its end. Walks that call
 * hooks go through copies of the lists, as a hook may change the tree.
 */
#include "Engine.h"
#include "engine/host/Device.h"
#include <algorithm>
#include <cmath>

namespace engine
{

using detail::Guarded;

void Engine::ForEach(Node& node, const std::function<void(Node&)>& action)
{
    action(node);
    // Copied after the action, so children that it adds are visited too. One that a later action
    // removes is still visited; its memory lasts until Clean.
    for (Node* child : std::vector(TreeOf(node).children))
        ForEach(*child, action);
}

void Engine::ForEachComponent(Node& node, const std::function<void(Component&)>& action)
{
    ForEach(node, [&](Node& below) {
        for (const Part& part : std::vector(TreeOf(below).parts))
            action(*part.component);
    });
}

void Engine::Mark(Object& object)
{
    if (Marked(object))
        return;
    // Set first, so that another Mark of the same object in the steps below returns at once.
    LifeOf(object).marked = true;
    StopAll(object);
    if (auto* node = dynamic_cast<Node*>(&object))
    {
        for (const Part& part : std::vector(TreeOf(*node).parts))
            Mark(*part.component);
        for (Node* child : std::vector(TreeOf(*node).children))
            Mark(*child);
    }
}

// Calls the last hooks, unlinks the object and puts it in `graves`. A whole subtree becomes `over`
// together and only its top is put there, as Free goes down from it. If a node and its child are
// both doomed, the child is thus freed once, whichever is buried first.
void Engine::Bury(Object& object)
{
    if (LifeOf(object).over)
        return;
    auto say = [](Component& component) {
        if (std::exchange(component._visible, false))
            Guarded([&] { component.OnHide(); });
        Guarded([&] { component.OnDestroy(); });
        // Once more after Mark, for tasks that the hooks have just started.
        StopAll(component);
    };
    if (auto* node = dynamic_cast<Node*>(&object))
    {
        // The hooks of the whole subtree run before anything is unlinked, so they still find their
        // node, parent and siblings.
        ForEachComponent(*node, say);
        ForEachComponent(*node, [](Component& component) { LifeOf(component).over = true; });
        ForEach(*node, [](Node& below) { LifeOf(below).over = true; });
        if (TreeOf(*node).parent)
            std::erase(TreeOf(*TreeOf(*node).parent).children, node);
    }
    else if (auto* component = dynamic_cast<Component*>(&object))
    {
        say(*component);
        LifeOf(*component).over = true;
        std::erase_if(TreeOf(component->node).parts, [&](Part& part) { return part.component == component; });
    }
    // Not deleted yet, as the caller may be running in one of the object's own methods.
    graves.push_back(&object);
}

void Engine::Free(Object* object)
{
    if (auto* node = dynamic_cast<Node*>(object))
    {
        // Works from the bottom up, and components go before the node that they refer to.
        for (Node* child : TreeOf(*node).children)
            Free(child);
        for (const Part& part : TreeOf(*node).parts)
            delete part.component;
    }
    delete object;
}

void Engine::Clean()
{
    // OnDestroy may doom more objects, so this repeats until none are left. Taking the list out
    // first keeps the loop valid while new ones are added. Nothing is freed until everything is
    // buried, so `doomed` can't hold a deleted object.
    while (!doomed.empty())
        for (Object* object : std::exchange(doomed, {}))
            Bury(*object);
    for (Object* object : std::exchange(graves, {}))
        Free(object);
}

// The new node becomes the last child. Without a parent it is the top of a tree, as Reset needs it
// for the root.
Node& Engine::NewNode(Node* parent, const std::string& name)
{
    Node* node = new Node;
    node->name = name;
    TreeOf(*node).parent = parent;
    if (parent)
        TreeOf(*parent).children.push_back(node);
    return *node;
}

// A component's constructor takes no arguments, so its node and settings reach it through
// `making`. FindSetting notes the names that are asked for there.
Component* Engine::Make(Node& node, std::string_view kind, Component* (*make)(), Json settings)
{
    Making here{&node, &settings, {"enabled"}};
    struct Back
    {
        // A constructor may attach another component. This puts the outer one back afterwards,
        // also when something throws.
        Making* before;
        ~Back() { making = before; }
    } back{std::exchange(making, &here)};
    Component* component = make();
    component->_kind = kind;
    component->enabled = settings.value("enabled", true);
    TreeOf(node).parts.push_back({component, std::string(kind), make, settings});
    // A component that is added to a dying node is marked as well, so it isn't started.
    if (Marked(node))
        Mark(*component);
    // A setting that nobody has asked for is an error, which catches misspelled names. "enabled"
    // is on the list from the start because it is read here.
    for (auto& [name, value] : settings.items())
        if (!here.asked.contains(name))
            throw std::runtime_error(TemplateOf(node) + ": " + PathOf(node) + ": " + std::string(kind) +
                                     " has no setting '" + name + "'");
    return component;
}

// Tells components whose visibility differs from what they were last told. It ignores `enabled`
// and `_started`, so OnShow may come before OnStart.
void Engine::ShowHooks(Node& node)
{
    ForEach(node, [](Node& below) {
        for (const Part& part : std::vector(TreeOf(below).parts))
        {
            Component& component = *part.component;
            bool visible = below.Visible();
            if (component._visible == visible || Marked(component))
                continue;
            // Set before the hook, so a nested call from within it doesn't tell the component
            // again.
            component._visible = visible;
            Guarded([&] { visible ? component.OnShow() : component.OnHide(); });
        }
    });
}

// Starts the components that are enabled and visible; the others wait for a later call. OnStart
// may add or show more of them, so passes repeat until one starts nothing. The result says whether
// any pass did.
bool Engine::StartHooks()
{
    bool any = false;
    for (bool more = true; more; any |= more)
    {
        more = false;
        ForEachComponent(*root, [&](Component& component) {
            if (component._started || !component.enabled || Marked(component) || !component.node.Visible())
                return;
            // Set before OnStart, so a component is started once even if the hook leads back here.
            component._started = more = true;
            Guarded([&] { component.OnStart(); });
        });
    }
    return any;
}

void Engine::FrameHooks(float seconds)
{
    ForEachComponent(*root, [&](Component& component) {
        // Checked right before the call, as an earlier hook in this frame may have disabled,
        // hidden or destroyed the component.
        if (component._started && component.enabled && !Marked(component) && component.node.Visible())
            Guarded([&] { component.OnFrame(seconds); });
    });
}

static void CheckDevice()
{
    static Vec2 pixels;
    static Edges safeArea;
    Device& device = ThisDevice();
    // Comes before `resized` is raised, so listeners find the root at its new size.
    Engine::root->size = device.Canvas();
    if (std::exchange(pixels, device.pixels) != device.pixels ||
        !(std::exchange(safeArea, device.safeArea) == device.safeArea))
        device.resized();
}

void Engine::Frame(float seconds)
{
    ++frameNumber;
    frameSeconds = seconds * speed;
    CheckDevice();
    StartHooks();
    Pass(game, game.now + frameSeconds);
    Pass(real, real.now + seconds);
    // The list is emptied first, so a job that joins it while these are closed waits for the next
    // frame.
    for (const JobRef& job : std::exchange(nextFrame, {}))
        Close(job);
    std::erase_if(changes, [](const JobRef& job) { return job->state != Job::Running; });
    // A step may stop or pause other jobs, hence the copy and the second look at the state. The
    // step gets the elapsed share: started at 2, lasting 4 seconds, at time 3 it is 0.25.
    for (const JobRef& job : std::vector(changes))
        if (job->state == Job::Running && !job->paused)
            job->step(float(game.now - job->start) / job->seconds);
    ForEach(*root, [](Node& node) {
        if (!node.idle.empty() && !TreeOf(node).playing.Running() && node.Visible())
            node.Play(node.idle);
    });
    FrameHooks(frameSeconds);
    // Closing a job may lead to new components or new waits for the frame's end, and OnStart may
    // too, so both are repeated until neither has anything left.
    for (bool more = true; more;)
    {
        more = StartHooks() || !frameEnd.empty();
        for (const JobRef& job : std::exchange(frameEnd, {}))
            Close(job);
    }
    // Before the layout, so that destroyed nodes don't take part in it.
    Clean();
    LayOutAll();
    ForEachComponent(*root, [](Component& component) {
        Vec2 size = component.node.Area().Size();
        // `_lastSize` is left alone until the component has started, so a size that it got earlier
        // is still reported afterwards.
        if (component._started && std::exchange(component._lastSize, size) != size)
            Guarded([&] { component.OnResize(); });
    });
    // Deletes what OnResize has destroyed.
    Clean();
}

std::string Engine::PathOf(const Node& node)
{
    Node* parent = TreeOf(node).parent;
    return parent && parent != root ? PathOf(*parent) + "/" + node.name : node.name;
}

std::string Engine::TemplateOf(const Node& node)
{
    for (const Node* above = &node; above; above = TreeOf(*above).parent)
        if (!TreeOf(*above).templatePath.empty())
            return TreeOf(*above).templatePath;
    return "(made in code)";
}

// ---------------------------------------------------------------- Component.h

Component::Component() : node(*Engine::making->node) {}

// Works only while Make runs, as it reads `making`. The name is noted even if the setting is
// absent, and null then lets the caller choose a default.
const Data* Component::FindSetting(const char* name)
{
    Engine::making->asked.insert(name);
    const Json* settings = Engine::making->settings;
    // The const operator[] must not get a missing key, so `contains` comes first.
    return settings->contains(name) ? &AsData((*settings)[name]) : nullptr;
}

// The object counts as gone from now on, but its last hooks wait for Clean. What lies below a
// doomed node is marked already and isn't queued again.
static void Doom(Object& object)
{
    if (Engine::Marked(object))
        return;
    Engine::Mark(object);
    Engine::doomed.push_back(&object);
}

void Component::Destroy()
{
    Doom(*this);
}

void detail::ThrowMissing(const Node& node, std::string_view component)
{
    throw std::runtime_error(Engine::TemplateOf(node) + ": " + Engine::PathOf(node) + " has no " +
                             std::string(component));
}

// ---------------------------------------------------------------- Node.h: the tree

Node::Node() : _tree(std::make_unique<Tree>()) {}
// Doesn't delete children or components, which are held by plain pointers; Engine::Free does that.
Node::~Node() {}

Component* Node::Attach(std::string_view kind, Component* (*make)())
{
    Component* component = Engine::Make(*this, kind, make, Json::object());
    // OnShow can thus run within Attach, while OnStart waits for StartHooks.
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

void Node::Show(bool shown)
{
    // A change affects everything below, as Visible depends on the nodes above. Setting the same
    // value again calls no hooks.
    if (std::exchange(_tree->shown, shown) != shown)
        Engine::ShowHooks(*this);
}

bool Node::Shown() const
{
    return _tree->shown;
}
bool Node::Visible() const
{
    return _tree->shown && (!_tree->parent || _tree->parent->Visible());
}

static void Collect(const Node& node, const std::string& above, const std::string& path,
                    std::vector<std::pair<std::string, Ref<Node>>>& found)
{
    for (const Ref<Node>& child : node.Children())
    {
        // The leading slash makes names match as a whole: "/Home/Shop" ends with "/Shop", but
        // "/Home/BigShop" doesn't.
        std::string here = above + "/" + child->name;
        if (here.ends_with("/" + path))
            found.push_back({here.substr(1), child});
        Collect(*child, here, path, found);
    }
}

Ref<Node> Node::FindChild(const std::string& path) const
{
    std::vector<std::pair<std::string, Ref<Node>>> found;
    Collect(*this, "", path, found);
    // An exact path wins over longer ones that end the same way. Without one, a single end match
    // is taken and several are an error.
    for (auto& [full, node] : found)
        if (full == path)
            return node;
    if (found.size() > 1)
        throw std::runtime_error(Engine::TemplateOf(*this) + ": '" + path + "' below " +
                                 Engine::PathOf(*this) + " could be " + found[0].first + " or " +
                                 found[1].first);
    return found.empty() ? nullptr : found[0].second;
}

Ref<Node> Node::Child(const std::string& path) const
{
    if (Ref<Node> child = FindChild(path))
        return child;
    throw std::runtime_error(Engine::TemplateOf(*this) + ": no '" + path + "' below " +
                             Engine::PathOf(*this));
}

std::vector<Ref<Node>> Node::FindAll(const std::string& name) const
{
    std::vector<Ref<Node>> all;
    for (const Ref<Node>& child : Children())
    {
        if (child->name == name)
            all.push_back(child);
        for (const Ref<Node>& below : child->FindAll(name))
            all.push_back(below);
    }
    return all;
}

std::vector<Ref<Node>> Node::Children() const
{
    std::vector<Ref<Node>> living;
    for (Node* child : _tree->children)
        if (!Engine::Marked(*child))
            living.push_back(child);
    return living;
}

Ref<Node> Node::Parent() const
{
    return _tree->parent;
}

Ref<Node> Node::Add(const std::string& name)
{
    return Engine::NewNode(this, name);
}

// Makes this the last child of `parent`, which must not be this node or lie below it, or the tree
// would become a loop. The position isn't converted, so the node may move on the canvas; LiftInto
// keeps it in place.
void Node::MoveInto(Ref<Node> parent)
{
    if (_tree->parent)
        std::erase(Engine::TreeOf(*_tree->parent).children, this);
    _tree->parent = &*parent;
    Engine::TreeOf(*parent).children.push_back(this);
    // Needed after the move, as the new parents may be hidden where the old ones weren't, or the
    // reverse.
    Engine::ShowHooks(*this);
}

void Node::LiftInto(Ref<Node> parent)
{
    Vec2 world = WorldPosition();
    // The local x axis as seen in the world; its length tells the scale and its angle the
    // rotation. It must be taken before the move.
    Vec2 side = ToWorld({1, 0}) - world;
    MoveInto(parent);
    Vec2 newSide = ToWorld({1, 0}) - WorldPosition();
    // With an old side of 2, 0 and a new one of 0, 1, the scale doubles and the rotation drops by
    // 90. The new side must not have length 0.
    scale *= Length(side) / Length(newSide);
    rotation += (std::atan2(side.y, side.x) - std::atan2(newSide.y, newSide.x)) * 57.2957795f;
    SetWorldPosition(world);
}

// Needs a parent. It counts marked siblings too, so it can differ from the index in Children().
int Node::Index() const
{
    auto& siblings = Engine::TreeOf(*_tree->parent).children;
    return int(std::find(siblings.begin(), siblings.end(), this) - siblings.begin());
}

void Node::SetIndex(int index)
{
    auto& siblings = Engine::TreeOf(*_tree->parent).children;
    // Removed first, so the index counts among the others: moving A in A, B, C to 1 gives B, A, C.
    // An index past the end means the last place.
    std::erase(siblings, this);
    siblings.insert(siblings.begin() + std::min(size_t(index), siblings.size()), this);
}

void Node::ToFront()
{
    SetIndex(1 << 30);
}

void Node::Destroy()
{
    Doom(*this);
}

// Runs OnHide and OnDestroy and unlinks the node within this call, but its memory lasts until the
// next Clean. If it was doomed before, Clean finds it `over` and skips it.
void Node::DestroyNow()
{
    Engine::Mark(*this);
    Engine::Bury(*this);
}

// ---------------------------------------------------------------- Node.h: places

static Vec2 Turn(Vec2 v, float degrees)
{
    float a = degrees * 3.14159265f / 180;
    return {v.x * std::cos(a) - v.y * std::sin(a), v.x * std::sin(a) + v.y * std::cos(a)};
}

Vec2 Engine::HookOf(const Node& node) // where its position counts from, seen from the parent's pivot
{
    if (!node.Parent())
        return {};
    Rect area = node.Parent()->Area();
    Vec2 at{Mix(node.anchor.min.x, node.anchor.max.x, node.pivot.x),
            Mix(node.anchor.min.y, node.anchor.max.y, node.pivot.y)};
    return {Mix(area.min.x, area.max.x, at.x), Mix(area.min.y, area.max.y, at.y)};
}

Vec2 Node::ToWorld(Vec2 local) const
{
    // Mirroring and scale come first, then rotation, then the offset. With scale 2, rotation 90
    // and position 10, 0, the point 1, 0 becomes 2, 0, then 0, 2, then 10, 2.
    Vec2 up = Turn({local.x * scale * (mirrored ? -1 : 1), local.y * scale}, rotation) + position +
              Engine::HookOf(*this);
    return _tree->parent ? _tree->parent->ToWorld(up) : up;
}

Vec2 Node::ToLocal(Vec2 world) const
{
    // Undoes ToWorld in reverse, so the outermost parent comes first. Scales on the way must not
    // be 0.
    Vec2 up = _tree->parent ? _tree->parent->ToLocal(world) : world;
    Vec2 local = Turn(up - position - Engine::HookOf(*this), -rotation);
    return {local.x / (scale * (mirrored ? -1 : 1)), local.y / scale};
}

Vec2 Node::WorldPosition() const
{
    return ToWorld({});
}
void Node::SetWorldPosition(Vec2 world)
{
    // In the parent's space the node's pivot lies at position plus hook, so the hook is taken off.
    position = (_tree->parent ? _tree->parent->ToLocal(world) : world) - Engine::HookOf(*this);
}

static Vec2 Span(const Node& node) // what its anchor gives it
{
    Vec2 outer = node.Parent() ? node.Parent()->Area().Size() : Vec2{};
    return {outer.x * (node.anchor.max.x - node.anchor.min.x),
            outer.y * (node.anchor.max.y - node.anchor.min.y)};
}

Rect Node::Area() const
{
    // For a stretched anchor `size` is the difference from the parent's share: -40 in a span of
    // 500 makes 460.
    Vec2 full = size + Span(*this);
    Vec2 min{-pivot.x * full.x, -pivot.y * full.y};
    return {min, min + full};
}

void Node::SetWidth(float width)
{
    size.x = width - Span(*this).x;
}
void Node::SetHeight(float height)
{
    size.y = height - Span(*this).y;
}

Edges Node::Margins() const
{
    Vec2 min = position - Vec2{size.x * pivot.x, size.y * pivot.y};
    Vec2 max = min + size;
    return {min.x, min.y, -max.x, -max.y};
}

void Node::SetMargins(Edges margins)
{
    size = {-margins.left - margins.right, -margins.bottom - margins.top};
    position = Vec2{margins.left, margins.bottom} + Vec2{size.x * pivot.x, size.y * pivot.y};
}

Node& Scene::Root()
{
    return *Engine::root;
}
void Scene::SetLayers(std::vector<std::string> names)
{
    Engine::layers = std::move(names);
}
void Scene::Frame(float seconds)
{
    Engine::Frame(seconds);
}

void Engine::Reset()
{
    // The list may name jobs that are gone, for which lock() returns null. Exchanging it first
    // lets Stop change the list during the loop.
    for (const auto& job : std::exchange(lasting, {}))
        if (JobRef running = job.lock(); running && running->lasting)
            Stop(running);
    // OnDestroy hooks run in here, so clocks and lists are reset later, which also drops what the
    // hooks have added to them.
    if (root)
        root->DestroyNow();
    Clean();
    game = {};
    real = {};
    speed = 1;
    changes.clear();
    nextFrame.clear();
    frameEnd.clear();
    touches.clear();
    errors.clear();
    layers = {"Default"};
    ThisDevice().pixels = {1080, 2340};
    ThisDevice().safeArea = {};
    // Made after Clean has deleted the old root, to which `root` points until here.
    root = &NewNode(nullptr, "Root");
    root->size = {1080, 2340};
}

} // namespace engine
