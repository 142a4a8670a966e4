#pragma once

#include "audio/Clip.h"
#include "engine/core/Later.h"

namespace engine
{

using ClipRef = std::shared_ptr<const Clip>;

// Loads a sound on a worker thread and caches it. nullptr if it is missing or broken, which is logged once.
Later<ClipRef> ClipOf(const std::string& sound);

void ForgetClip(const std::string& sound); // removes it from the cache; voices that play it continue

} // namespace engine
