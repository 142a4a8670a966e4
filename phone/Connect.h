#pragma once

namespace phone
{

// Gives the SDK all that this desktop has. Before each start: the end of a scene takes it along.
void Connect();

} // namespace phone
