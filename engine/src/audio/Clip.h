#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace engine
{

// A sound in memory. A short one is decoded, so that it costs nothing to play it again and again; music stays as
// it is in its file, and is decoded while it plays.
struct Clip
{
    int rate = 0;                 // frames a second
    int channels = 0;             // 1 or 2
    long length = 0;              // frames
    std::vector<int16_t> samples; // of a short one, frame after frame
    std::string ogg;              // of a long one

    double Seconds() const { return double(length) / rate; }

    // From an .ogg file; throws what is wrong with it.
    static Clip Loaded(const std::string& file);
    static Clip Measured(const std::string& file); // has neither samples nor ogg: for silent machines
};

} // namespace engine
