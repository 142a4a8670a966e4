/*
 * Packs and unpacks strings in the gzip format with zlib. Compression finishes in one call because
 * its output buffer is sized for the worst case beforehand, while decompression can't know the
 * final size and collects the content in pieces of 16 KiB.
 */
#include "game/catalogs/Gzip.h"

#include <array>
#include <stdexcept>
#include <zlib.h>

namespace game
{
namespace
{

// Adding 16 to the window bits selects the gzip header and trailer instead of zlib's own.
constexpr int WithGzipHeader = MAX_WBITS + 16;
constexpr size_t MaxContentBytes = 16 << 20; // protects from decompression bombs

Bytef* BytesOf(std::string_view text)
{
    return reinterpret_cast<Bytef*>(const_cast<char*>(text.data()));
}

} // namespace

std::string GzipCompress(std::string_view content)
{
    z_stream stream{};
    if (deflateInit2(&stream, Z_BEST_COMPRESSION, Z_DEFLATED, WithGzipHeader, 9, Z_DEFAULT_STRATEGY) != Z_OK)
        throw std::runtime_error("gzip can't be initialized");
    std::string packed(deflateBound(&stream, content.size()), '\0');
    stream.next_in = BytesOf(content);
    stream.avail_in = uInt(content.size());
    stream.next_out = BytesOf(packed);
    stream.avail_out = uInt(packed.size());
    deflate(&stream, Z_FINISH);
    packed.resize(stream.total_out);
    deflateEnd(&stream);
    return packed;
}

std::string GzipDecompress(std::string_view file)
{
    z_stream stream{};
    if (inflateInit2(&stream, WithGzipHeader) != Z_OK)
        throw std::runtime_error("gzip can't be initialized");
    stream.next_in = BytesOf(file);
    stream.avail_in = uInt(file.size());

    std::string content;
    std::array<char, 1 << 14> part;
    int state = Z_OK;
    // Truncated input ends the loop too, because inflate returns Z_BUF_ERROR once it can make no
    // progress. Content that reaches 16 MiB before the end of the stream leaves Z_OK. Both cases
    // throw below.
    while (state == Z_OK && content.size() < MaxContentBytes)
    {
        stream.next_out = BytesOf({part.data(), part.size()});
        stream.avail_out = uInt(part.size());
        state = inflate(&stream, Z_NO_FLUSH);
        content.append(part.data(), part.size() - stream.avail_out);
    }
    inflateEnd(&stream);
    if (state != Z_STREAM_END)
        throw std::runtime_error("the gzip file is corrupt or too large");
    return content;
}

} // namespace game
