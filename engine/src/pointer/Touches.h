#pragma once

namespace engine
{

void ForgetTouches(); // drops all fingers that are down, without raising signals

} // namespace engine
