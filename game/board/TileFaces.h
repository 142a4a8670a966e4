#pragma once

#include "framework/core/Singleton.h"
#include "game/board/ConfigManager.h"

namespace game
{

// The pictures of which tiles are made, as paths for their nodes.
class TileFaces : public Singleton<TileFaces>
{
public:
    // For the board that is about to be dealt: chooses between written and plain numbers, and gets all pictures
    // ready, so that dealing has no hitch.
    Task PrepareForBoard();

    std::string Face(int face) const; // empty: there is none, which is logged
    std::string Body() const { return InStyle(_style.backgroundImageName); }
    std::string Shadow() const { return InStyle(_style.shadowImageName); }
    std::string Frame(bool isSelected) const; // of a tile that is pressed, or goes with it

    static std::string Special(const std::string& name); // "arrow_up", "bg_arrow", ...

    // "corner_up", "icon", ... of a group's cord. There are ten, then they begin anew.
    static std::string Cord(const std::string& piece, int group);

private:
    std::string InStyle(const std::string& name) const;

    TileStyle _style = ConfigManager::Instance().CurrentTileStyle();
    bool _useArabicNumerals = false;
};

} // namespace game
