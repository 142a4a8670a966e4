#pragma once

#include "audio/Clip.h"
#include "engine/tasks/Future.h"

namespace engine
{

using ClipRef = std::shared_ptr<const Clip>;

// Loads a sound on a worker thread and caches it. nullptr if it is missing or broken, which is logged once.
Future<ClipRef> LoadClip(const std::string& sound);

void EvictClip(const std::string& sound); // removes it from the cache; voices that play it continue

} // namespace engine
