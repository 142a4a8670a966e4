#pragma once

#include "assets/Json.h"

namespace engine
{

// The text of a template, laid over the one that it uses. It is read once.
const Json& SourceOf(const std::string& path);

void ForgetSources();

} // namespace engine
