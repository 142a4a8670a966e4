#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace engine
{

// A sound as it is mixed. Three minutes of music take 34 MB.
struct Clip
{
    int rate = 0;                 // frames a second
    int channels = 0;             // 1 or 2
    long length = 0;              // frames
    std::vector<int16_t> samples; // frame after frame; none in a Measured one

    double Seconds() const { return double(length) / rate; }

    // From an .ogg file; throws what is wrong with it.
    static Clip Decoded(const std::string& file);
    static Clip Measured(const std::string& file); // for where nobody hears it
};

} // namespace engine
