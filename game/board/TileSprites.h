#pragma once

#include "framework/core/Singleton.h"
#include "game/board/ConfigManager.h"

namespace game
{

// Paths of the sprites of which tiles are composed, in the current tile style.
class TileSprites : public Singleton<TileSprites>
{
public:
    // Call it before a board is dealt. Applies the current style, with Chinese or Arabic numerals, and
    // preloads all sprites, so that the deal-in animation doesn't stutter.
    Task PrepareForBoard();

    std::string Face(int face) const; // empty if there is none, which is logged
    std::string Body() const { return InStyle(_style.backgroundImageName); }
    std::string Shadow() const { return InStyle(_style.shadowImageName); }
    std::string Frame(bool isSelected) const; // of the pressed tile, or of a highlighted one
    const TileStyle& Style() const { return _style; }

    static std::string Special(const std::string& name); // of special tiles: "arrow_up", "bg_arrow", ...

    // Parts of the outline of a link group: "corner_up", "icon", ... Only groups 1 to 10 look different.
    static std::string LinkOutline(const std::string& part, int group);

private:
    std::string InStyle(const std::string& name) const; // empty if `name` is

    TileStyle _style = ConfigManager::Instance().CurrentTileStyle();
    bool _useArabicNumerals = false;
};

} // namespace game
