#include "app/DumpTree.h"

#include "engine/host/Device.h"
#include "engine/values/Format.h"
#include <algorithm>
#include <cmath>

namespace app
{

using namespace engine;

// The node's bounding box on the screen, in pixels: "left,top widthxheight".
static std::string PlaceOf(Ref<Node> node)
{
    Rect area = node->Area();
    Vec2 first = ThisDevice().ToPixel(node->ToWorld(area.min)), min = first, max = first;
    for (Vec2 corner : {area.max, Vec2{area.min.x, area.max.y}, Vec2{area.max.x, area.min.y}})
    {
        Vec2 pixel = ThisDevice().ToPixel(node->ToWorld(corner));
        min = {std::min(min.x, pixel.x), std::min(min.y, pixel.y)};
        max = {std::max(max.x, pixel.x), std::max(max.y, pixel.y)};
    }
    Vec2 size = max - min;
    return Format("{0},{1} {2}x{3}", std::lround(min.x), std::lround(min.y), std::lround(size.x),
                  std::lround(size.y));
}

static std::string OnOneLine(std::string text)
{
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
    Write(lines, node, 0);
    return lines;
}

} // namespace app
