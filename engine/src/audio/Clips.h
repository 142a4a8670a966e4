#pragma once

#include "audio/Clip.h"
#include "engine/core/Later.h"

namespace engine
{

using ClipRef = std::shared_ptr<const Clip>;

// The sound of that name, loaded once, on a worker. None when it is missing or broken, which is logged once.
Later<ClipRef> ClipOf(const std::string& sound);

void ForgetClip(const std::string& sound); // a voice that plays it goes on

} // namespace engine
