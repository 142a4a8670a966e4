/*
 * Loads sounds from ogg files, either decoded or as the file's bytes, depending on their length. A
 * file that can't be read becomes empty input for the Decoder.
 */
#include "audio/Clip.h"

#include "audio/Decoder.h"
#include "engine/host/Files.h"
#include <stdexcept>

namespace engine
{

static constexpr double MaxDecodedSeconds = 10; // seconds (1.8 MB); longer clips are decoded while they play

static std::string Read(const std::string& file)
{
    return Files::Read(file).value_or("");
}

static std::vector<int16_t> Decode(const std::string& ogg, size_t count)
{
    Decoder decoder(ogg);
    std::vector<int16_t> samples;
    samples.reserve(count);
    while (samples.size() < count)
    {
        auto chunk = decoder.NextChunk();
        // The stream ended before it gave the number of samples that its info promises.
        if (chunk.empty())
            throw std::runtime_error("it is damaged");
        samples.insert(samples.end(), chunk.begin(), chunk.end());
    }
    return samples;
}

Clip Clip::LoadInfo(const std::string& file)
{
    return Decoder(Read(file)).ReadInfo();
}

Clip Clip::Load(const std::string& file)
{
    std::string ogg = Read(file);
    Clip clip = Decoder(ogg).ReadInfo();
    // Fills either ogg or samples, so a player can tell from them which kind it has.
    if (clip.Seconds() > MaxDecodedSeconds)
        clip.ogg = std::move(ogg);
    else
        clip.samples = Decode(ogg, size_t(clip.length * clip.channels));
    return clip;
}

} // namespace engine
