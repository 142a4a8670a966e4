/*
 * Builds sprite paths from the tile style that PrepareForBoard last took over, so a style changed
 * in between doesn't show until its next call.
 */
#include "game/board/TileSprites.h"

#include "engine/assets/Assets.h"
#include "framework/core/LogKit.h"
#include "game/player/RemoteConfigManager.h"

namespace game
{

static const std::string Atlas = "Assets/QNGame/Bundles/Atlas/";

Task TileSprites::PrepareForBoard()
{
    // The style has to be set before the loads, because Body, Shadow and Face build their paths
    // from it.
    _style = ConfigManager::Instance().CurrentTileStyle();
    _useArabicNumerals = _style.spriteAtlasPath == "Tiles_mahjong" &&
                         RemoteConfigManager::Instance().tileFace.style == "number";

    std::vector<Task> loads{Assets::Load(Body()), Assets::Load(Shadow())};
    for (int face = 0; face < int(_style.spriteNames.size()); ++face)
        loads.push_back(Assets::Load(Face(face)));
    co_await All(loads);
}

std::string TileSprites::Face(int face) const
{
    if (face < 0 || face >= int(_style.spriteNames.size()))
    {
        LogKit::W("GetSpriteForIndex 请求的visualTileId超出范围: " + ToText(face));
        return {};
    }
    // With Arabic numerals, "icon_mahjong_wan_3" becomes "icon_mahjong_3"; names without that
    // prefix stay as they are.
    const std::string& name = _style.spriteNames[size_t(face)];
    const std::string wan = "icon_mahjong_wan_";
    return InStyle(_useArabicNumerals && name.starts_with(wan) ? "icon_mahjong_" + name.substr(wan.size())
                                                               : name);
}

std::string TileSprites::Frame(bool isSelected) const
{
    return Special(isSelected ? "select_main" : "select_sub");
}

std::string TileSprites::InStyle(const std::string& name) const
{
    return name.empty() ? "" : Atlas + _style.spriteAtlasPath + ".spriteatlas/" + name;
}

std::string TileSprites::Special(const std::string& name)
{
    return Atlas + "Tiles_special.spriteatlas/special_" + name;
}

std::string TileSprites::LinkOutline(const std::string& part, int group)
{
    // Wraps the group into 1 to 10: 10 stays 10, and 11 gives 1 again.
    return Atlas + "Tiles_link.spriteatlas/link_" + part + "_" + ToText((group + 9) % 10 + 1);
}

} // namespace game
