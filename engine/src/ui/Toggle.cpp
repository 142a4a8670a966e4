/*
 * Keeps a state that clicks flip, shows the child "on" or "off" accordingly, and signals `changed`
 * only when Set alters the state.
 */
#include "engine/ui/Toggle.h"

namespace engine
{

Toggle::Toggle()
{
    SetWithoutNotify(_on);
    node.clicked.Connect(this, [this] { Set(!_on); });
}

void Toggle::Set(bool on)
{
    if (on == _on)
        return;
    SetWithoutNotify(on);
    changed(_on);
}

void Toggle::SetWithoutNotify(bool on)
{
    _on = on;
    if (Ref<Node> mark = FindChild("on"))
        mark->Show(on);
    if (Ref<Node> mark = FindChild("off"))
        mark->Show(!on);
}

} // namespace engine
