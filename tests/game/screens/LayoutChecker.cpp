/*
 * Walks through the nodes of a screen and reports layout faults as test failures: elements off the
 * screen, buttons that are too small, texts that don't fit or are aligned wrongly, and overlaps.
 * Visit collects the visible icons, buttons and texts with their world areas, parents before
 * children, and Check then compares them in pairs. The list is rebuilt for each Check, but the
 * faults already reported are kept, so a repeated one is not reported again.
 */
#include "LayoutChecker.h"

#include "engine/host/Device.h"
#include "engine/values/Format.h"
#include "framework/App.h"
#include "framework/language/LocalizationKit.h"
#include "framework/ui/UIButtonClickScaleEffect.h"
#include "framework/ui/UIKit.h"
#include <algorithm>
#include <gtest/gtest.h>

namespace game
{

// Sorts the coordinates, because a mirrored node turns its left edge into the right one and min
// would exceed max.
static Rect Around(Vec2 a, Vec2 b)
{
    return {{std::min(a.x, b.x), std::min(a.y, b.y)}, {std::max(a.x, b.x), std::max(a.y, b.y)}};
}

static Rect ToWorld(const Node& node, const Rect& area)
{
    return Around(node.ToWorld(area.min), node.ToWorld(area.max));
}

static bool IsWithin(const Rect& area, const Rect& room)
{
    constexpr float Slack = 1;
    return area.min.x > room.min.x - Slack && area.min.y > room.min.y - Slack &&
           area.max.x < room.max.x + Slack && area.max.y < room.max.y + Slack;
}

// Areas must share more than 4 units in both directions: 0 to 100 and 97 to 200 pass as
// neighbours, but 0 to 100 and 95 to 200 overlap.
static bool Overlap(const Rect& a, const Rect& b)
{
    constexpr float Slack = 4;
    return a.min.x + Slack < b.max.x && b.min.x + Slack < a.max.x && a.min.y + Slack < b.max.y &&
           b.min.y + Slack < a.max.y;
}

// A node counts as inside itself. The walk ends with null above the root if the ancestor isn't
// met.
static bool IsInside(Ref<Node> node, const Ref<Node>& ancestor)
{
    while (node && node != ancestor)
        node = node->Parent();
    return bool(node);
}

static bool IsButton(const Node& node)
{
    return bool(node.Get<UIButtonClickScaleEffect>());
}

static bool IsPlate(const Node& node)
{
    return !node.sprite.empty() && node.slices != Edges{};
}

static bool IsIcon(const Node& node)
{
    constexpr float Largest = 260; // larger pictures are backgrounds for texts
    Vec2 size = node.Area().Size();
    return !node.sprite.empty() && !IsPlate(node) && size.x < Largest && size.y < Largest;
}

static bool IsOnScreen(const Rect& area)
{
    const Device& phone = ThisDevice();
    const Edges& taken = phone.safeArea;
    return IsWithin(area, Around(phone.ToWorld({taken.left, taken.top}),
                                 phone.ToWorld(phone.pixels - Vec2{taken.right, taken.bottom})));
}

// The touchable area of a button, which may be larger than its picture.
static Rect ReachOf(const Node& button)
{
    Rect reach = ToWorld(button, button.Area());
    for (const Ref<Node>& child : button.Children())
        if (Rect more = ToWorld(*child, child->Area()); child->blocksPointer)
            reach = {{std::min(reach.min.x, more.min.x), std::min(reach.min.y, more.min.y)},
                     {std::max(reach.max.x, more.max.x), std::max(reach.max.y, more.max.y)}};
    return reach;
}

// Whether this is the first byte of a Chinese, Japanese or Korean letter in UTF-8. Not written with
// find_first_of: clang 19 miscompiles that for adjacent bytes above 127.
static bool BeginsEastAsianLetter(unsigned char byte)
{
    return byte >= 0xE3 && byte <= 0xE9;
}

// The width of the longest word, which would be split in a narrower node. 0 for Chinese and Japanese, which
// can be wrapped anywhere.
static float LongestWord(Node& node)
{
    if (std::ranges::any_of(node.text, BeginsEastAsianLetter))
        return 0;
    // With a line break for each space, every word gets its own line, and the width of the whole
    // text is that of its longest word. The node is changed for this, so its text has to be put
    // back.
    const std::string text = node.text;
    std::ranges::replace(node.text, ' ', '\n');
    float width = node.TextSize().x;
    node.text = text;
    return width;
}

void LayoutChecker::Check(const std::string& where)
{
    Check(where, App::UI->GetTopUI()->node);
}

void LayoutChecker::Check(const std::string& where, Node& screen)
{
    _where = where;
    _elements.clear();
    Visit(screen, {});
    // Compares each pair once. A later element is drawn above an earlier one, which Collide relies
    // on for its two arguments.
    for (size_t upper = 0; upper < _elements.size(); ++upper)
        for (size_t lower = 0; lower < upper; ++lower)
            if (Collide(_elements[lower], _elements[upper]))
                Report(_elements[upper], "overlaps " + _elements[lower].name);
}

void LayoutChecker::Report(const Element& element, const std::string& fault)
{
    if (_reported.insert(element.name + fault).second)
        ADD_FAILURE() << _where << ": " << element.name << " " << fault << "  \"" << element.node->text
                      << '"';
}

bool LayoutChecker::Collide(const Element& lower, const Element& upper)
{
    // At least one of the two must be a text, and neither may contain the other. If the upper one
    // lies on a plate, it can only collide with elements on the same plate, as the plate hides
    // whatever is below it. A label under a dialog's panel is therefore no fault.
    return (lower.kind == Element::Text || upper.kind == Element::Text) && Overlap(lower.area, upper.area) &&
           !IsInside(lower.node, upper.node) && !IsInside(upper.node, lower.node) &&
           (!upper.plate || IsInside(lower.node, upper.plate));
}

void LayoutChecker::Visit(Node& node, Inherited inherited)
{
    // inherited is a copy, so these changes reach the children but not the siblings. Alpha
    // multiplies: a node at 0.5 in a parent at 0.5 is seen at 0.25, and one in a parent at 0 isn't
    // seen.
    inherited.path += "/" + node.name;
    inherited.alpha *= node.alpha;
    inherited.scrolls |= node.clip.has_value();
    if (IsPlate(node))
        inherited.plate = node;

    const Element element{Element::Icon,   inherited.path,   node, ToWorld(node, node.Area()),
                          inherited.plate, inherited.scrolls};
    const bool isSeen = node.Visible() && inherited.alpha > 0;
    if (isSeen && IsIcon(node))
        Add(element);
    if (isSeen && IsButton(node))
        CheckButton(element);
    if (!node.text.empty())
        CheckText(element, isSeen);
    // Hidden nodes are entered too, since their texts are still checked.
    for (const Ref<Node>& child : node.Children())
        Visit(*child, inherited);
}

void LayoutChecker::Add(const Element& element)
{
    _elements.push_back(element);
    if (!element.scrolls && !IsOnScreen(element.area))
        Report(element, "is partly off the screen");
}

void LayoutChecker::CheckButton(Element element)
{
    element.kind = Element::Button;
    element.area = ReachOf(*element.node);
    Vec2 size = element.area.Size();
    if (size.x < 119 || size.y < 119)
        Report(element, Format("is a button of only {0} x {1}", size.x, size.y));
    Add(element);
}

// Checks size and alignment even of hidden texts, and overlaps only of visible ones.
void LayoutChecker::CheckText(Element element, bool isSeen)
{
    const Node& node = *element.node;
    const Rect area = node.Area();
    const Vec2 size = Measure(element), free = area.Size() - size;
    const bool isMirrored = node.ToWorld({1, 0}).x < node.ToWorld({}).x;
    Vec2 align = node.font.align;
    if (isMirrored)
        align.x = 1 - align.x;
    // Centred texts look the same both ways and are exempt. Others must be mirrored exactly when
    // the language runs from right to left.
    if (align.x != 0.5f && isMirrored != App::Localization->CurrentIsRTLLanguage())
        Report(element, "is aligned to the wrong side");
    if (node.text.starts_with("k_"))
        Report(element, "is the key of a text that doesn't exist");
    if (!isSeen)
        return;

    // The free space is divided by the alignment: a text of 200 in a node of 300 leaves 100, so at
    // 0.5 it starts 50 from the edge.
    const Vec2 corner = area.min + Vec2{free.x * align.x, free.y * align.y};
    const Vec2 air{0, node.font.size * 0.12f}; // above and below the letters
    element.kind = Element::Text;
    element.area = ToWorld(node, {corner + air, corner + size - air});
    Add(element);
    Ref<Node> line = node.Parent();
    if (line->layout.kind != Layout::Free && node.inLayout &&
        !IsWithin(element.area, ToWorld(*line, line->Area())))
        Report(element, "does not fit into " + line->name);
}

// Returns the size of a text, and reports it if it doesn't fit. A shrinking text may shrink to 80 % or wrap.
// A text on a button or panel needs a margin on both sides.
Vec2 LayoutChecker::Measure(const Element& text)
{
    constexpr float Rim = 30;
    Node& node = *text.node;
    const Font font = node.font;
    const bool shrinks = font.shrinks && !IsPlate(node);
    const Vec2 room = node.Area().Size() - Vec2{IsPlate(node) ? 2 * Rim : 0, 0};
    // A room of 0 or less sets no limit in that direction. Height may exceed the room by a tenth
    // and 1: 111 fits into 100.
    auto fits = [&](Vec2 size) {
        return (room.x <= 0 || size.x <= room.x + 1) && (room.y <= 0 || size.y <= room.y * 1.1f + 1);
    };
    Vec2 size = node.TextSize(font.shrinks || !font.wraps ? 0 : room.x);
    // The first pass tries a single line at 100, 95, 90, 85 and 80 %, the second starts again at
    // full size with line breaks if the font allows them. The limit of 0.79 keeps rounding from
    // skipping the last step. Once a size fits, both passes stop changing it.
    if (shrinks)
        for (bool wraps : {false, font.wraps})
            for (float part = 1; part > 0.79f && !fits(size); part -= 0.05f)
            {
                node.font.size = font.size * part;
                size = node.TextSize(wraps ? room.x : 0);
            }
    if (!fits(size) || (room.x > 0 && LongestWord(node) > room.x + 1))
        Report(text, Format("takes {0} x {1} where there are {2} x {3}", size.x, size.y, room.x, room.y));
    // Word boundaries are unknown in Chinese and Japanese, so their line breaks must be part of the text.
    if (std::ranges::any_of(node.text, BeginsEastAsianLetter) && size.y > node.TextSize(0).y + 1)
        Report(text, "is wrapped inside a word");
    // Restored after the last measurement, as the longest word had to be measured at the shrunken
    // size, and later checks need the original font.
    node.font = font;
    return size;
}

} // namespace game
