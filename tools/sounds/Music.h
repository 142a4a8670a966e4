#pragma once

#include "Sound.h"

Sound Music(); // the background music, as a seamless loop
