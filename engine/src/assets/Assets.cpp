/*
 * Looks up assets by path and fills or empties the caches behind them. Loading is chosen by the
 * ending of the resolved file, not of the path that was asked for.
 */
#include "engine/assets/Assets.h"

#include "assets/Lookup.h"
#include "audio/ClipCache.h"
#include "drawing/Sprite.h"
#include "engine/host/Files.h"
#include "templates/Source.h"

namespace engine
{

bool Assets::Has(const std::string& path)
{
    return !ResolveAsset(path).empty();
}

std::string Assets::Bytes(const std::string& path)
{
    return Files::Read(ResolveAsset(path)).value_or("");
}

Future<bool> Assets::Load(std::string path)
{
    std::string file = ResolveAsset(path);
    co_await NextFrame();
    if (file.ends_with(".ogg"))
        co_return bool(co_await LoadClip(path));
    // X and X.prefab both resolve to X.json and are preloaded as templates; a path that itself
    // ends in .json is not.
    if (file.ends_with(".json") && !path.ends_with(".json"))
        co_await PreloadTemplate(path);
    if (file.ends_with(".svg") || file.ends_with(".png"))
        SizeOf(path); // loads the sprite into the cache
    co_return !file.empty();
}

void Assets::Unload(const std::string& path)
{
    EvictClip(path);
    Sprite::Forget(path);
}

} // namespace engine
