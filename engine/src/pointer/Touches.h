#pragma once

namespace engine
{

void ResetTouches(); // drops all fingers that are down, without raising signals

} // namespace engine
