/*
 * Lets the user type at the end of a node's text. All fields share `focused`, so at most one of
 * them receives what Scene::Type delivers. A click on the node takes the focus; a newline or a
 * press elsewhere submits, while hiding the field drops the focus without `submitted`. Every
 * frame, OnFrame first aligns the text so that its end stays in view, then puts the cursor there.
 */
#include "engine/ui/TextField.h"

#include "drawing/Graphemes.h"
#include "drawing/TextLayout.h"
#include "engine/host/Device.h"
#include "engine/tasks/Clock.h"
#include "engine/tree/Scene.h"
#include <algorithm>
#include <cmath>

namespace engine
{

static Ref<TextField> focused;

static void SetFocus(Ref<TextField> field)
{
    focused = field;
    ThisDevice().needsKeyboard = bool(field);
}

static void Submit()
{
    // Needs a focused field. The focus is cleared before the signal, so that a handler can focus
    // another field and keep it focused.
    Ref<TextField> field = focused;
    SetFocus({});
    field->submitted();
}

TextField::TextField()
{
    node.font.hasTags = false;
    node.clicked.Connect(this, &TextField::Focus);
    Scene::PointerPressed().Connect(this, [this](Pointer pointer) {
        if (focused == Ref(this) && Scene::HitTest(pointer.at) != Ref(node))
            Submit();
    });
}

void TextField::Focus()
{
    SetFocus(this);
}

void TextField::OnHide()
{
    if (focused == Ref(this))
        SetFocus({});
}

// ---------------------------------------------------------------- text and cursor

// In a mirrored branch, the text itself is not mirrored, only its alignment.
bool TextField::IsMirrored() const
{
    // Compares where two local points end up in the world: mirrored if the one further right lands
    // further left.
    return node.ToWorld({1, 0}).x < node.ToWorld({}).x;
}

void TextField::KeepEndVisible()
{
    const Vec2 room = node.Area().Size();
    const auto layout = TextLayout::Of(node.text, node.font, room);
    const bool isTooWide = !node.font.wraps && layout->Size().x > room.x;
    const bool isTooTall = node.font.wraps && layout->Size().y > room.y;
    const bool endsAtRight = layout->CursorPosition().x > 0;
    // Text that is too wide is aligned to the side where it ends, so its beginning overflows. With
    // room for 100 and a text of 140, alignment 1 places it from -40 to 100. Once it fits,
    // `_align` applies again.
    node.font.align.x = isTooWide ? float(endsAtRight != IsMirrored()) : _align.x;
    node.font.align.y = isTooTall ? 0 : _align.y;
}

Vec2 TextField::EndOfText() const
{
    const bool isMirrored = IsMirrored();
    const Rect area = node.Area();
    Font font = node.font;
    if (isMirrored)
        font.align.x = 1 - font.align.x;
    auto layout = TextLayout::Of(node.text, font, area.Size());
    const Vec2 free = area.Size() - layout->Size(), end = layout->CursorPosition();
    // Computed as if nothing were mirrored and kept inside the area; the next line reflects it. In
    // an area from 0 to 200, 150 becomes 50.
    const float x = std::clamp(area.min.x + free.x * font.align.x + end.x, area.min.x, area.max.x);
    return {isMirrored ? area.min.x + area.max.x - x : x,
            area.min.y + free.y * font.align.y + layout->Size().y - end.y};
}

void TextField::OnFrame(float)
{
    if (_hint)
        _hint->Show(node.text.empty());
    KeepEndVisible();
    if (!_cursor)
        return;
    _cursor->Show(focused == Ref(this) && std::fmod(Clock::Real(), 1) < 0.5);
    _cursor->SetWorldPosition(node.ToWorld(EndOfText()));
}

// ---------------------------------------------------------------- keyboard input

void Scene::Type(const std::string& text)
{
    // Submitting can move the focus. Of "ab\ncd", "cd" goes to the field focused after the
    // newline, or is dropped if there is none.
    for (size_t next = 0; next < text.size() && focused;)
    {
        if (text[next] == '\n')
        {
            ++next;
            Submit();
            continue;
        }
        Ref<TextField> field = focused;
        size_t end = std::min(text.find_first_of("\b\n", next), text.size());
        if (next == end) // a backspace
            RemoveLastGrapheme(field->node.text);
        else
            field->node.text += text.substr(next, end - next);
        // A backspace leaves `end` at `next`, so step over it: "ab\bc" adds "ac".
        next = std::max(end, next + 1);
        field->typed();
    }
}

} // namespace engine
