#include "audio/Clip.h"

#define OV_EXCLUDE_STATIC_CALLBACKS
#include <algorithm>
#include <stdexcept>
#include <vorbis/vorbisfile.h>

namespace engine
{

static constexpr double MostSeconds = 600; // 106 MB

namespace
{
struct OggFile
{
    OggVorbis_File inside;

    explicit OggFile(const std::string& file)
    {
        if (ov_fopen(file.c_str(), &inside) != 0)
            throw std::runtime_error("it is no Ogg Vorbis file");
    }
    ~OggFile() { ov_clear(&inside); }
    OggFile(const OggFile&) = delete;
};
} // namespace

static Clip Measure(OggFile& file)
{
    const vorbis_info* info = ov_info(&file.inside, -1);
    Clip clip{int(info->rate), info->channels, long(ov_pcm_total(&file.inside, -1)), {}};
    if (clip.channels > 2 || ov_streams(&file.inside) != 1)
        throw std::runtime_error("it is more than one sound in stereo");
    if (clip.rate <= 0 || clip.length <= 0)
        throw std::runtime_error("it is empty");
    if (clip.Seconds() > MostSeconds)
        throw std::runtime_error("it is longer than ten minutes");
    return clip;
}

Clip Clip::Measured(const std::string& file)
{
    OggFile ogg(file);
    return Measure(ogg);
}

Clip Clip::Decoded(const std::string& file)
{
    OggFile ogg(file);
    Clip clip = Measure(ogg);
    clip.samples.resize(size_t(clip.length) * size_t(clip.channels));
    char* next = reinterpret_cast<char*>(clip.samples.data());
    char* end = reinterpret_cast<char*>(clip.samples.data() + clip.samples.size());
    while (next < end)
    {
        int stream = 0;
        long read = ov_read(&ogg.inside, next, int(std::min<long>(end - next, 65536)), 0, 2, 1, &stream);
        if (read <= 0)
            throw std::runtime_error("it is damaged");
        next += read;
    }
    return clip;
}

} // namespace engine
