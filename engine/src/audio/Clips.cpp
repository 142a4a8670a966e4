/*
 * Loads clips on worker threads and keeps one future per file, so that repeated requests share a
 * load. A failed load ends as nullptr and stays in the map like any other, so it is tried again
 * only after EvictClip.
 */
#include "audio/Clips.h"

#include "assets/Lookup.h"
#include "audio/Mixer.h"
#include "engine/assets/Assets.h"
#include "engine/core/Log.h"
#include "engine/core/Service.h"
#include "engine/core/Threads.h"
#include <map>

namespace engine
{

static ClipRef Make(const std::string& file, bool isHeard)
{
    if (file.empty())
        throw std::runtime_error("there is none");
    return std::make_shared<const Clip>(isHeard ? Clip::Loaded(file) : Clip::Measured(file));
}

static Future<ClipRef> Load(std::string sound)
{
    try
    {
        // The captures are evaluated before the worker starts, so the worker reads neither the
        // mixer nor `sound`.
        co_return co_await RunOnWorker(
            [file = ResolveAsset(sound), isHeard = bool(TheMixer().speaker)] { return Make(file, isHeard); });
    }
    catch (const std::exception& error)
    {
        Log::Error("The sound " + sound + " can't be played: " + error.what());
    }
    co_return nullptr;
}

namespace
{
struct Clips
{
    std::map<std::string, Future<ClipRef>> byFile; // by name, if there is no file
};
} // namespace

static std::string KeyOf(const std::string& sound)
{
    const std::string file = ResolveAsset(sound);
    // Names that lead to the same file share an entry. Without the fallback, all names without a
    // file would share the empty key.
    return file.empty() ? sound : file;
}

Future<ClipRef> ClipOf(const std::string& sound)
{
    auto& clips = The<Clips>().byFile;
    const std::string key = KeyOf(sound);
    auto known = clips.find(key);
    // Searched first, since the arguments of emplace are evaluated even if the key exists, and
    // that would start another load.
    if (known == clips.end())
        known = clips.emplace(key, Load(sound)).first;
    return known->second;
}

void EvictClip(const std::string& sound)
{
    The<Clips>().byFile.erase(KeyOf(sound));
}

float Assets::LengthOf(const std::string& sound)
{
    try
    {
        // Bypasses the cache. If measuring throws, the length is 0 and, unlike in Load, nothing is
        // logged.
        return float(Clip::Measured(ResolveAsset(sound)).Seconds());
    }
    catch (const std::exception&)
    {
        return 0;
    }
}

} // namespace engine
