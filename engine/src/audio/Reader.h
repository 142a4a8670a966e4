#pragma once

#include "audio/Clips.h"
#include "audio/Decoder.h"
#include <optional>

namespace engine
{

using Frame = std::array<float, 2>; // what is heard left and right, from -1 to 1

// Reads a clip frame after frame, and after the last one the first again.
class Reader
{
public:
    explicit Reader(ClipRef clip);

    void GoTo(long frame);
    Frame Next();

private:
    std::span<const int16_t> NextPiece();

    const ClipRef _clip;
    std::optional<Decoder> _decoder; // of a long clip
    std::span<const int16_t> _piece; // what is left of it
};

} // namespace engine
