#include "engine/ui/TextField.h"

#include "drawing/Letters.h"
#include "engine/core/Clock.h"
#include "engine/core/Scene.h"
#include "engine/host/Device.h"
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
    Ref<TextField> field = focused;
    SetFocus({});
    field->submitted();
}

TextField::TextField()
{
    node.clicked.Calls(this, &TextField::Focus);
    Scene::AnyPress().Calls(this, [this](Pointer pointer) {
        if (focused == Ref(this) && !(Scene::NodeAt(pointer.at) == Ref(node)))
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

// ---------------------------------------------------------------- what it shows

void TextField::OnFrame(float)
{
    if (_hint)
        _hint->Show(node.text.empty());
    if (!_cursor)
        return;
    _cursor->Show(focused == Ref(this) && std::fmod(Clock::Real(), 1) < 0.5);
    Rect area = node.Area();
    float text = node.TextSize().x, start = Mix(area.min.x, area.max.x - text, node.font.align.x);
    Vec2 place{std::min(start + text, area.max.x), node.ToLocal(_cursor->WorldPosition()).y};
    _cursor->SetWorldPosition(node.ToWorld(place));
}

// ---------------------------------------------------------------- what the player types

void Scene::Type(const std::string& text)
{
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
            RemoveLastLetter(field->node.text);
        else
            field->node.text += text.substr(next, end - next);
        next = std::max(end, next + 1);
        field->typed();
    }
}

} // namespace engine
