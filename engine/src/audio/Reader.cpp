/*
 * Gives out a clip frame by frame and never runs dry: when `_piece` is used up, it is refilled by
 * the decoder or, without one, with all the samples from the start.
 */
#include "audio/Reader.h"

namespace engine
{

Reader::Reader(ClipRef clip) : _clip(std::move(clip))
{
    if (!_clip->ogg.empty())
        _decoder.emplace(_clip->ogg);
}

void Reader::GoTo(long frame)
{
    _piece = {};
    if (_decoder)
        _decoder->GoTo(frame);
    else if (!_clip->samples.empty())
        _piece = std::span(_clip->samples).subspan(size_t(frame * _clip->channels));
}

std::span<const int16_t> Reader::NextPiece()
{
    static constexpr int16_t Silence[2]{};
    auto piece = _decoder ? _decoder->Next() : std::span(_clip->samples);
    // A single silent frame stands in for an empty piece, since Next reads the front without
    // another check.
    return piece.empty() ? Silence : piece;
}

Frame Reader::Next()
{
    // After GoTo this is also how a decoded clip gets its first piece from the new place.
    if (_piece.empty())
        _piece = NextPiece();
    Frame frame{float(_piece.front()) / 32768, float(_piece[size_t(_clip->channels - 1)]) / 32768};
    _piece = _piece.subspan(size_t(_clip->channels));
    return frame;
}

} // namespace engine
