#pragma once

#include <string>

namespace engine
{

// Takes away what a reader calls a letter: an accent goes with it, and a flag is one.
void RemoveLastLetter(std::string& text);

} // namespace engine
