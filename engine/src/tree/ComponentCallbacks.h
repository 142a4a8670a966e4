#pragma once

#include "engine/tree/Node.h"

// Calls the callbacks of components, parents before children.
namespace engine
{

void NotifyVisibility(Node& branch); // OnShow or OnHide, where visibility has changed
bool StartComponents();              // OnStart of new components, until none is left; false if none
void CallComponents(float seconds);  // OnFrame
bool NotifyResized();                // OnResize, where the size has changed; false if it has nowhere

void InvalidateParts(); // call it when components were added, removed or reordered

} // namespace engine
