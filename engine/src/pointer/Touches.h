#pragma once

namespace engine
{

void ForgetTouches(); // of fingers that are still down

} // namespace engine
