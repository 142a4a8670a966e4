#pragma once

#include "audio/Clip.h"
#include <array>
#include <memory>
#include <span>

struct OggVorbis_File;

namespace engine
{

// Decodes an Ogg Vorbis file in chunks of about 20 ms. That takes 0.03 ms, so the audio thread can do it.
class Decoder
{
public:
    explicit Decoder(const std::string& ogg); // the file's bytes, which must outlive it; throws if invalid

    Clip ReadInfo() const; // rate, channels and length, without samples; throws if unsupported

    void SeekTo(long frame);
    std::span<const int16_t> NextChunk(); // the next chunk; restarts at the end; empty if corrupt

private:
    struct Close
    {
        void operator()(OggVorbis_File* file) const;
    };

    long Decode();

    std::unique_ptr<OggVorbis_File, Close> _file;
    std::array<int16_t, 4096> _chunk{};
};

} // namespace engine
