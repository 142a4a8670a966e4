#pragma once

#include "engine/core/Node.h"

// A destroyed object stops at once, gets its OnDestroy late in the frame, and is deleted after that. So a
// function of it that is running can return.
namespace engine
{

bool IsEnding(const Object& object);
void BringToRest(Object& object); // with all below: nothing of it runs or is found from now on
void End(Object& object);
bool EndDestroyed(); // false when there was nothing
void FreeBranch(Node* node);

} // namespace engine
