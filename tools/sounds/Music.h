#pragma once

#include "Sound.h"

Sound Music();
