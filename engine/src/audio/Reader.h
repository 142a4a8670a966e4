#pragma once

#include "audio/Clips.h"
#include "audio/Decoder.h"
#include <optional>

namespace engine
{

using Frame = std::array<float, 2>; // left and right sample, from -1 to 1

// Reads a clip one sample frame at a time and restarts at its end. Decodes long clips on the way.
class Reader
{
public:
    explicit Reader(ClipRef clip);

    void GoTo(long frame);
    Frame Next();

private:
    std::span<const int16_t> NextPiece();

    const ClipRef _clip;
    std::optional<Decoder> _decoder; // only for long clips
    std::span<const int16_t> _piece; // samples that are decoded but not read yet
};

} // namespace engine
