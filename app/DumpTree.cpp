/*
 * Walks a node tree depth first and appends one indented line per node to a single string passed
 * down the recursion. A hidden child is skipped together with everything below it.
 */
#include "app/DumpTree.h"

#include "engine/host/Device.h"
#include "engine/values/Format.h"
#include <cmath>

namespace app
{

using namespace engine;

// The node's bounding box on the screen, in pixels: "left,top widthxheight".
static std::string PlaceOf(Ref<Node> node)
{
    const auto [lower, upper] = node->WorldArea();
    const Vec2 start = ThisDevice().ToPixel({lower.x, upper.y}); // pixels count down from the top
    const Vec2 size = ThisDevice().ToPixel({upper.x, lower.y}) - start;
    return Format("{0},{1} {2}x{3}", std::lround(start.x), std::lround(start.y), std::lround(size.x),
                  std::lround(size.y));
}

static std::string OnOneLine(std::string text)
{
    // Keeps a text of several lines on the node's one line. The loop ends because the replacement,
    // a backslash and an n, holds no line feed itself.
    for (size_t end; (end = text.find('\n')) != text.npos;)
        text.replace(end, 1, "\\n");
    return text;
}

static void Write(std::string& lines, Ref<Node> node, int depth)
{
    lines += std::string(depth * 2, ' ') + node->name + "  " + PlaceOf(node);
    if (!node->text.empty())
        lines += "  \"" + OnOneLine(node->text) + "\"";
    if (!node->sprite.empty())
        lines += "  " + node->sprite;
    lines += "\n";
    for (const Ref<Node>& child : node->Children())
        if (child->Shown())
            Write(lines, child, depth + 1);
}

std::string DumpTree(Ref<Node> node)
{
    std::string lines;
    // The starting node itself is written even if it is hidden.
    Write(lines, node, 0);
    return lines;
}

} // namespace app
