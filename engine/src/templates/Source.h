#pragma once

#include "assets/Json.h"
#include "engine/core/Task.h"

namespace engine
{

// The text of a template, laid over the one that it uses. It is read once.
const Json& SourceOf(const std::string& path);

// Reads it on another thread, because it is needed soon. Errors are thrown when it is used.
Task ReadAhead(std::string path);

void ForgetSources();

} // namespace engine
