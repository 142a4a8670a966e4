/*
 * Compresses and decompresses gzip data with zlib, and computes hex digests with OpenSSL. Packed
 * writes its result in one call into a buffer of sufficient size, while Unpacked doesn't know the
 * final size and collects the content in parts. Failures of the libraries become exceptions, but
 * an unsupported digest length gives an empty string.
 */
#include "game/catalogs/Packing.h"

#include <array>
#include <openssl/evp.h>
#include <stdexcept>
#include <zlib.h>

namespace game
{
namespace
{

// Adding 16 to the window bits makes zlib use the gzip format instead of its own.
constexpr int WithGzipHeader = MAX_WBITS + 16;
constexpr size_t MostContent = 16 << 20; // bytes; a small file from outside could fill the memory

Bytef* BytesOf(std::string_view text)
{
    // zlib declares its input as non-const but doesn't write to it. For output, the caller must
    // pass a view of memory it may change.
    return reinterpret_cast<Bytef*>(const_cast<char*>(text.data()));
}

} // namespace

std::string Packed(std::string_view content)
{
    z_stream stream{};
    if (deflateInit2(&stream, Z_BEST_COMPRESSION, Z_DEFLATED, WithGzipHeader, 9, Z_DEFAULT_STRATEGY) != Z_OK)
        throw std::runtime_error("gzip can't begin");
    // deflateBound gives the largest size that the result can have, so a single call with Z_FINISH
    // is enough.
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

std::string Unpacked(std::string_view file)
{
    z_stream stream{};
    if (inflateInit2(&stream, WithGzipHeader) != Z_OK)
        throw std::runtime_error("gzip can't begin");
    stream.next_in = BytesOf(file);
    stream.avail_in = uInt(file.size());

    std::string content;
    std::array<char, 1 << 14> part;
    int state = Z_OK;
    // The limit is tested before each part, so the content can exceed it by less than one part.
    while (state == Z_OK && content.size() < MostContent)
    {
        stream.next_out = BytesOf({part.data(), part.size()});
        stream.avail_out = uInt(part.size());
        state = inflate(&stream, Z_NO_FLUSH);
        content.append(part.data(), part.size() - stream.avail_out);
    }
    inflateEnd(&stream);
    // A truncated file and one stopped by the limit both end in another state and are rejected,
    // even though some content was read.
    if (state != Z_STREAM_END)
        throw std::runtime_error("no whole gzip file");
    return content;
}

std::string HashOf(std::string_view content, size_t digits)
{
    const EVP_MD* kind = digits == 32   ? EVP_md5()
                         : digits == 40 ? EVP_sha1()
                         : digits == 64 ? EVP_sha256()
                                        : nullptr;
    if (!kind)
        return {};
    std::array<unsigned char, EVP_MAX_MD_SIZE> hash{};
    unsigned length = 0;
    if (!EVP_Digest(content.data(), content.size(), hash.data(), &length, kind, nullptr))
        throw std::runtime_error("the checksum can't be made");
    std::string text;
    // Each byte gives two digits, the high half first: 175 becomes "af".
    for (unsigned i = 0; i < length; ++i)
        for (int digit : {hash[i] >> 4, hash[i] & 15})
            text += "0123456789abcdef"[digit];
    return text;
}

} // namespace game
