#pragma once

#include "audio/ClipCache.h"
#include "audio/Decoder.h"
#include <optional>

namespace engine
{

using SampleFrame = std::array<float, 2>; // left and right sample, from -1 to 1

// Reads a clip one sample frame at a time and restarts at its end. Decodes long clips on the way.
class ClipReader
{
public:
    explicit ClipReader(ClipRef clip);

    void SeekTo(long frame);
    SampleFrame Next();

private:
    std::span<const int16_t> NextChunk();

    const ClipRef _clip;
    std::optional<Decoder> _decoder; // only for long clips
    std::span<const int16_t> _chunk; // samples that are decoded but not read yet
};

} // namespace engine
