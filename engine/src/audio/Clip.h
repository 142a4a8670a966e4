#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace engine
{

// A sound in memory. Short ones are decoded when they are loaded, long ones (music) while they play.
struct Clip
{
    int rate = 0;                 // sample rate in Hz
    int channels = 0;             // 1 or 2
    long length = 0;              // in sample frames
    std::vector<int16_t> samples; // of a short sound: interleaved 16-bit PCM
    std::string ogg;              // of a long sound: the file's bytes

    double Seconds() const { return double(length) / rate; }

    // Loads an .ogg file; throws std::runtime_error if it is missing or invalid.
    static Clip Load(const std::string& file);
    static Clip LoadInfo(const std::string& file); // only rate, channels and length, no sound data
};

} // namespace engine
