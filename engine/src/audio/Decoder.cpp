/*
 * Decodes Ogg Vorbis data in memory by giving vorbisfile a FILE over the bytes. Every chunk lands
 * in the same buffer, so the span from NextChunk holds its samples only until the next call.
 */
#include "audio/Decoder.h"

#define OV_EXCLUDE_STATIC_CALLBACKS
#include <algorithm>
#include <stdexcept>
#include <vorbis/vorbisfile.h>

namespace engine
{

Decoder::Decoder(const std::string& ogg) : _file(new OggVorbis_File{})
{
    FILE* bytes = fmemopen(const_cast<char*>(ogg.data()), ogg.size(), "r");
    // ov_open takes over the FILE only if it succeeds, so after a failure it has to be closed
    // here.
    if (bytes && ov_open(bytes, _file.get(), nullptr, 0) == 0)
        return; // ov_clear closes `bytes` from now on
    if (bytes)
        fclose(bytes);
    throw std::runtime_error("it is no Ogg Vorbis file");
}

void Decoder::Close::operator()(OggVorbis_File* file) const
{
    ov_clear(file);
    delete file;
}

Clip Decoder::ReadInfo() const
{
    const vorbis_info* info = ov_info(_file.get(), -1);
    Clip clip{int(info->rate), info->channels, long(ov_pcm_total(_file.get(), -1)), {}, {}};
    // Chained streams may differ in rate and channels, but a clip has one value for each.
    if (clip.channels > 2 || ov_streams(_file.get()) != 1)
        throw std::runtime_error("it is more than one sound in stereo");
    if (clip.rate <= 0 || clip.length <= 0)
        throw std::runtime_error("it is empty");
    return clip;
}

void Decoder::SeekTo(long frame)
{
    ov_pcm_seek(_file.get(), frame);
}

// Returns the number of decoded bytes: 0 at the end of the file, negative if the data is corrupt.
long Decoder::Decode()
{
    int stream = 0;
    // 0, 2, 1 stand for little-endian, two bytes per sample, signed.
    return ov_read(_file.get(), reinterpret_cast<char*>(_chunk.data()), sizeof _chunk, 0, 2, 1, &stream);
}

std::span<const int16_t> Decoder::NextChunk()
{
    long bytes = Decode();
    // Rewinds just once: if the start yields 0 bytes too, the chunk is empty instead of the loop
    // being endless.
    if (bytes == 0)
    {
        SeekTo(0);
        bytes = Decode();
    }
    // Errors are negative and become an empty span; 4096 bytes become 2048 samples.
    return std::span(_chunk).first(size_t(std::max(0L, bytes)) / sizeof(int16_t));
}

} // namespace engine
