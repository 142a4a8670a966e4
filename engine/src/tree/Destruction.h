#pragma once

#include "engine/tree/Node.h"

// Destruction of nodes and components: their tasks stop at once, OnDestroy is called late in the frame, and
// then they are deleted. So a member function that destroys its own object can still return.
namespace engine
{

bool IsDestroyed(const Object& object);
void MarkDestroyed(Object& object);     // stops its tasks and hides it from lookups, with everything below
void FinishDestruction(Object& object); // calls OnDestroy and removes it from the tree
bool DeleteDestroyed();                 // deletes what was destroyed; false if there was nothing
void FreeBranch(Node* node);            // deletes it and all below at once

} // namespace engine
