#pragma once

#include "audio/Clip.h"
#include <array>
#include <memory>
#include <span>

struct OggVorbis_File;

namespace engine
{

// Decodes an Ogg Vorbis file piece by piece. A piece lasts 20 ms and takes 0.03 ms, so the thread that mixes
// decodes it itself.
class Decoder
{
public:
    explicit Decoder(const std::string& ogg); // the file's bytes, which outlive it; throws what is wrong

    Clip Measure() const; // without samples

    void GoTo(long frame);
    std::span<const int16_t> Next(); // after the end comes the beginning; nothing where the file is damaged

private:
    struct Close
    {
        void operator()(OggVorbis_File* file) const;
    };

    long Decode();

    std::unique_ptr<OggVorbis_File, Close> _file;
    std::array<int16_t, 4096> _piece{};
};

} // namespace engine
