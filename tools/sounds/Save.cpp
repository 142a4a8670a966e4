/*
 * Encodes a stereo mix as variable-bitrate Ogg Vorbis and writes it to disk. Samples pass in
 * blocks through the Vorbis encoder, its packets are gathered into Ogg pages, and Write appends
 * each finished page to the file. The three header packets must go in first, and an empty block at
 * the end closes the stream. The left channel's length sets how much is read, so the right one
 * must be at least as long.
 */
#include "Sound.h"
#include <algorithm>
#include <fstream>
#include <stdexcept>
#include <vorbis/vorbisenc.h>

static void Write(std::ofstream& file, const ogg_page& page)
{
    file.write(reinterpret_cast<const char*>(page.header), page.header_len);
    file.write(reinterpret_cast<const char*>(page.body), page.body_len);
}

void Sound::Save(const std::string& path, float quality) const
{
    std::ofstream file(path, std::ios::binary);

    vorbis_info info;
    vorbis_info_init(&info);
    if (vorbis_encode_init_vbr(&info, 2, SamplesPerSecond, quality))
        throw std::runtime_error("No such quality");
    vorbis_comment comment;
    vorbis_comment_init(&comment);
    vorbis_dsp_state encoder;
    vorbis_analysis_init(&encoder, &info);
    vorbis_block block;
    vorbis_block_init(&encoder, &block);
    ogg_stream_state stream;
    ogg_stream_init(&stream, 1); // a fixed serial number makes the output reproducible

    ogg_page page;
    ogg_packet packets[3];
    vorbis_analysis_headerout(&encoder, &comment, &packets[0], &packets[1], &packets[2]);
    for (ogg_packet& packet : packets)
        ogg_stream_packetin(&stream, &packet);
    // Flushing forces the headers out even if the page is not full, since Vorbis audio has to
    // start on a new page.
    while (ogg_stream_flush(&stream, &page))
        Write(file, page);

    auto encode = [&](size_t from, size_t count) {
        float** channels = vorbis_analysis_buffer(&encoder, count);
        std::copy_n(left.begin() + from, count, channels[0]);
        std::copy_n(right.begin() + from, count, channels[1]);
        vorbis_analysis_wrote(&encoder, count);
        while (vorbis_analysis_blockout(&encoder, &block) == 1)
        {
            vorbis_analysis(&block, nullptr);
            vorbis_bitrate_addblock(&block);
            for (ogg_packet packet; vorbis_bitrate_flushpacket(&encoder, &packet);)
                ogg_stream_packetin(&stream, &packet);
            while (ogg_stream_pageout(&stream, &page))
                Write(file, page);
        }
    };
    const size_t step = 4096;
    // For example, 10000 samples go in as 4096, 4096 and 1808.
    for (size_t at = 0; at < left.size(); at += step)
        encode(at, std::min(step, left.size() - at));
    encode(left.size(), 0); // 0 samples: end of the stream
    while (ogg_stream_flush(&stream, &page))
        Write(file, page);

    ogg_stream_clear(&stream);
    vorbis_block_clear(&block);
    vorbis_dsp_clear(&encoder);
    vorbis_comment_clear(&comment);
    vorbis_info_clear(&info);
    // Stream errors stick, so this one check also catches a failed open or an earlier failed
    // write.
    if (!file.flush())
        throw std::runtime_error("Cannot write " + path);
}
