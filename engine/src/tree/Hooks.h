#pragma once

#include "engine/core/Node.h"

// When components are called, parents before children.
namespace engine
{

void TellVisibility(Node& branch); // OnShow and OnHide, where something has changed
bool StartComponents();            // OnStart, until nothing new is left; false when nothing was
void CallComponents(float seconds);
bool TellSizes(); // OnResize; false when all are as before

void PartsHaveChanged(); // components were added or removed, or their order has changed

} // namespace engine
