#pragma once

namespace engine
{

void EndServices(); // destroys all services, the newest first

} // namespace engine
