#pragma once

#include "assets/Json.h"
#include "engine/core/Task.h"

namespace engine
{

// The text of a template, laid over the one that it uses. It is read once.
const Json& SourceOf(const std::string& path);

// Reads it on another thread, for who needs it soon. What is wrong with it is told to him.
Task ReadAhead(std::string path);

void ForgetSources();

} // namespace engine
