#pragma once

namespace engine
{

void EndServices(); // of this program, the newest first

} // namespace engine
