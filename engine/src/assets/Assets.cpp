#include "engine/assets/Assets.h"

#include "assets/Lookup.h"
#include "audio/Clips.h"
#include "drawing/Sprite.h"
#include "engine/host/Files.h"
#include "templates/Source.h"

namespace engine
{

bool Assets::Has(const std::string& path)
{
    return !FileOf(path).empty();
}

std::string Assets::Bytes(const std::string& path)
{
    return Files::Read(FileOf(path)).value_or("");
}

Later<bool> Assets::Load(std::string path)
{
    std::string file = FileOf(path);
    co_await NextFrame();
    if (file.ends_with(".ogg"))
        co_return bool(co_await ClipOf(path));
    if (file.ends_with(".json") && !path.ends_with(".json"))
        co_await ReadAhead(path);
    if (file.ends_with(".svg"))
        SizeOf(path); // loads the sprite into the cache
    co_return !file.empty();
}

void Assets::Unload(const std::string& path)
{
    ForgetClip(path);
    Sprite::Forget(path);
}

} // namespace engine
