#include "engine/ui/Toggle.h"

namespace engine
{

Toggle::Toggle()
{
    SetSilently(_on);
    node.clicked.Calls(this, [this] { Set(!_on); });
}

void Toggle::Set(bool on)
{
    if (on == _on)
        return;
    SetSilently(on);
    changed(on);
}

void Toggle::SetSilently(bool on)
{
    _on = on;
    if (Ref<Node> mark = FindChild("on"))
        mark->Show(on);
    if (Ref<Node> mark = FindChild("off"))
        mark->Show(!on);
}

} // namespace engine
