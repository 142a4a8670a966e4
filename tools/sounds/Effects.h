#pragma once

#include "Sound.h"
#include <map>

// All sound effects of the game, by file name without extension.
std::map<std::string, Sound> Effects();
