#pragma once

#include "assets/Json.h"
#include "engine/tasks/Task.h"

namespace engine
{

// Returns the JSON of a template, merged with the template that it uses. It is cached.
const Json& SourceOf(const std::string& path);

// Preloads a template on a worker thread. Errors are ignored here: SourceOf throws them when it is used.
Task PreloadTemplate(std::string path);

void ClearSourceCache();

} // namespace engine
