/*
 * Loads sounds once and shares them. LoadClip stores the future itself, so calls made while a
 * sound still loads get the same one. A failure is cached as nullptr too, until EvictClip removes
 * it.
 */
#include "audio/ClipCache.h"

#include "assets/Lookup.h"
#include "audio/Mixer.h"
#include "engine/assets/Assets.h"
#include "engine/host/Log.h"
#include "engine/tasks/Threads.h"
#include "engine/tree/Service.h"
#include <map>

namespace engine
{

// Without an audio device, sounds only need their length.
static ClipRef ReadClip(const std::string& file, bool hasDevice)
{
    if (file.empty())
        throw std::runtime_error("there is no such file");
    return std::make_shared<const Clip>(hasDevice ? Clip::Load(file) : Clip::LoadInfo(file));
}

static Future<ClipRef> LoadUncached(std::string sound)
{
    try
    {
        // The captures are evaluated before the worker starts, so it doesn't touch the lookup
        // cache, which has no lock.
        co_return co_await RunOnWorker(
            [file = ResolveAsset(sound), hasDevice = bool(TheMixer().setDeviceOpen)] {
                return ReadClip(file, hasDevice);
            });
    }
    catch (const std::exception& error)
    {
        Log::Error("The sound " + sound + " can't be played: " + error.what());
    }
    co_return nullptr;
}

namespace
{
struct ClipCache
{
    std::map<std::string, Future<ClipRef>> byFile; // by name, if there is no file
};
} // namespace

static std::string CacheKeyOf(const std::string& sound)
{
    // Keyed by file, so a path that resolves to another file after a folder was added gets a new
    // entry.
    const std::string file = ResolveAsset(sound);
    return file.empty() ? sound : file;
}

Future<ClipRef> LoadClip(const std::string& sound)
{
    auto& clips = The<ClipCache>().byFile;
    const std::string key = CacheKeyOf(sound);
    auto cached = clips.find(key);
    if (cached == clips.end())
        cached = clips.emplace(key, LoadUncached(sound)).first;
    return cached->second;
}

void EvictClip(const std::string& sound)
{
    The<ClipCache>().byFile.erase(CacheKeyOf(sound));
}

float Assets::LengthOf(const std::string& sound)
{
    try
    {
        // Reads the file on each call, without the cache; a missing or broken one has length 0.
        return float(Clip::LoadInfo(ResolveAsset(sound)).Seconds());
    }
    catch (const std::exception&)
    {
        return 0;
    }
}

} // namespace engine
