/*
 * Hands out a clip as stereo frames without end. A clip with `ogg` data is decoded chunk by chunk,
 * another is one chunk of samples, and whenever a chunk is used up, NextChunk supplies the next.
 */
#include "audio/ClipReader.h"

namespace engine
{

ClipReader::ClipReader(ClipRef clip) : _clip(std::move(clip))
{
    if (!_clip->ogg.empty())
        _decoder.emplace(_clip->ogg);
}

void ClipReader::SeekTo(long frame)
{
    _chunk = {};
    if (_decoder)
        _decoder->SeekTo(frame);
    else if (!_clip->samples.empty())
        _chunk = std::span(_clip->samples).subspan(size_t(frame * _clip->channels));
}

std::span<const int16_t> ClipReader::NextChunk()
{
    // Two zeros are one whole frame for up to two channels, so Next has something to read even if
    // the decoder returns nothing.
    static constexpr int16_t Silence[2]{};
    auto chunk = _decoder ? _decoder->NextChunk() : std::span(_clip->samples);
    return chunk.empty() ? Silence : chunk;
}

SampleFrame ClipReader::Next()
{
    if (_chunk.empty())
        _chunk = NextChunk();
    // In a mono clip both indexes are 0, so the sample goes to both sides.
    SampleFrame frame{float(_chunk.front()) / 32768, float(_chunk[size_t(_clip->channels - 1)]) / 32768};
    _chunk = _chunk.subspan(size_t(_clip->channels));
    return frame;
}

} // namespace engine
