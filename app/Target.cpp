/*
 * Turns the text of a script command into a point in the world, or into a sentence that says why
 * there is none. Node targets are looked up anew on each call among the nodes visible at that
 * moment, so a result holds only until the scene changes. Position settles for the first match,
 * while TouchablePosition goes on until it finds one that would get the press. The WhyNot methods
 * go through similar checks again to name the one that failed.
 */
#include "app/Target.h"

#include "app/Numbers.h"
#include "engine/host/Device.h"
#include "engine/host/Log.h"
#include "engine/tree/Scene.h"
#include <algorithm>
#include <numeric>
#include <set>

namespace app
{

using namespace engine;

// The parameter has been moved from when `pixel` is set, hence this->text. It is ready by then
// because `text` is declared before `pixel`.
Target::Target(std::string text) : text(std::move(text)), pixel(ToPair(this->text, ',')) {}

static bool MatchesPath(Ref<Node> node, std::string_view path)
{
    // Without a slash rfind gives npos, and npos + 1 wraps to 0, so the whole path is compared
    // with the name.
    size_t slash = path.rfind('/');
    if (node->name != path.substr(slash + 1))
        return false;
    if (slash == path.npos)
        return true;
    // Levels may be skipped. For Shop/btn_close with a panel in between, the rest "Shop" fails on
    // the panel and then fits the node above it.
    for (Ref<Node> above = node->Parent(); above; above = above->Parent())
        if (MatchesPath(above, path.substr(0, slash)))
            return true;
    return false;
}

std::vector<Ref<Node>> Target::VisibleMatches() const
{
    std::vector<Ref<Node>> seen = Scene::VisibleNodes();
    std::erase_if(seen, [&](const Ref<Node>& node) { return !MatchesPath(node, text); });
    // Callers that take the first match depend on this order.
    std::reverse(seen.begin(), seen.end());
    return seen;
}

static Vec2 CenterOf(Ref<Node> node)
{
    return node->ToWorld(node->Area().Center());
}

static bool IsOnScreen(Vec2 world)
{
    return Rect{{}, ThisDevice().pixels}.Contains(ThisDevice().ToPixel(world));
}

static bool IsBelow(Ref<Node> node, Ref<Node> above)
{
    // A node counts as below itself. The null parent of the root ends the climb.
    return node && (node == above || IsBelow(node->Parent(), above));
}

// Whether a press on the node's center reaches the node. The hit test may return an ancestor, like the
// button of a label, or a descendant, like a row of a list.
static bool ReceivesPress(Ref<Node> node)
{
    Ref<Node> hit = Scene::HitTest(CenterOf(node));
    return hit && IsOnScreen(CenterOf(node)) && (IsBelow(hit, node) || IsBelow(node, hit));
}

std::optional<Vec2> Target::Position() const
{
    if (pixel)
        return ThisDevice().ToWorld(*pixel);
    std::vector<Ref<Node>> seen = VisibleMatches();
    return seen.empty() ? std::nullopt : std::optional(CenterOf(seen.front()));
}

std::optional<Vec2> Target::TouchablePosition() const
{
    if (pixel)
        return IsOnScreen(*Position()) ? Position() : std::nullopt;
    // A covered match doesn't end the search, as another node of the same name may be free.
    for (const Ref<Node>& node : VisibleMatches())
        if (ReceivesPress(node))
            return CenterOf(node);
    return {};
}

// The Levenshtein distance, to suggest the names closest to a misspelled one.
static int Distance(const std::string& a, const std::string& b)
{
    // row[j] is the distance between the letters of `a` read so far and the first j letters of
    // `b`. One row is enough because `diagonal` saves the value about to be overwritten. For cat
    // and cut, the row goes from 0 1 2 3 to 1 0 1 2, 2 1 1 2 and 3 2 2 1, so the distance is 1.
    std::vector<int> row(b.size() + 1);
    std::iota(row.begin(), row.end(), 0);
    for (size_t i = 0; i < a.size(); ++i)
    {
        int diagonal = std::exchange(row[0], int(i) + 1);
        for (size_t j = 0; j < b.size(); ++j)
        {
            int replaced = diagonal + (a[i] != b[j]);
            diagonal = row[j + 1];
            row[j + 1] = std::min({replaced, row[j] + 1, row[j + 1] + 1});
        }
    }
    return row.back();
}

static std::string Nearest(const std::string& wanted)
{
    // The set sorts by distance and drops equal descriptions, so like nodes don't use up the three
    // suggestions. The root has no parent and is left out.
    std::set<std::pair<int, std::string>> names;
    for (const Ref<Node>& node : Scene::VisibleNodes())
        if (node->Parent())
            names.insert({Distance(node->name, wanted), DescribeObject(*node)});
    std::string nearest;
    for (auto name = names.begin(); name != names.end() && std::distance(names.begin(), name) < 3; ++name)
        nearest += (nearest.empty() ? "" : ", ") + name->second;
    return nearest.empty() ? "the screen is empty" : "the nearest are " + nearest;
}

std::string Target::WhyNotVisible() const
{
    std::string name = text.substr(text.rfind('/') + 1);
    for (const Ref<Node>& node : Scene::Root().FindAll(name))
        if (MatchesPath(node, text) && !node->Visible())
            return DescribeObject(*node) + " is hidden";
    return "there is no " + text + ", " + Nearest(name);
}

std::string Target::WhyNotTouchable() const
{
    // With several matches, the message is about the topmost one only.
    std::optional<Vec2> place = Position();
    if (!place)
        return WhyNotVisible();
    if (!IsOnScreen(*place))
        return text + " is outside the screen";
    Ref<Node> hit = Scene::HitTest(*place);
    return hit ? text + " is covered by " + DescribeObject(*hit) : "nothing at " + text + " can be touched";
}

} // namespace app
