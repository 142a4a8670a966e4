#pragma once

#include "Sound.h"
#include <map>

// Every sound of the game by its name.
std::map<std::string, Sound> Effects();
