#pragma once

#include "game/board/Tile.h"
#include <string>
#include <vector>

// What designers decide about boards, as it stands in Configs/.
namespace game
{

struct GridConfig
{
    int gridWidth = 10, gridHeight = 12;
    std::string gridBackgroundImg; // below Textures/Backgrounds
    float tileSpacing = 0.1f;      // between neighbours, in 100 canvas units
    int spritePixelSize = 200;     // a tile's edge, in canvas units
    std::vector<int> method;       // how many different faces of each group of the style a Classic board has

    float Pitch() const { return float(spritePixelSize) + tileSpacing * 100; } // from tile to tile

    void Fields(auto& field)
    {
        field("gridWidth", gridWidth), field("gridHeight", gridHeight);
        field("gridBackgroundImg", gridBackgroundImg), field("tileSpacing", tileSpacing);
        field("spritePixelSize", spritePixelSize), field("method", method);
    }
};

struct TileData
{
    int GridX = 0, GridY = 0;
    int SpriteType = 1; // its face, counted from 1

    void Fields(auto& field)
    {
        field("GridX", GridX), field("GridY", GridY), field("SpriteType", SpriteType);
    }
};

struct ModeConfig
{
    GridConfig gridConfig;
    float modeScoreMultiplier = 1; // of the points for a cleared stage
    int unlockStage = 1;           // of the mode before
    float winPercentMin = 1, winPercentMax = 1;
    std::vector<TileData> initialTiles; // not empty: every board of this mode

    void Fields(auto& field)
    {
        field("gridConfig", gridConfig), field("modeScoreMultiplier", modeScoreMultiplier);
        field("unlockStage", unlockStage), field("winPercentMin", winPercentMin);
        field("winPercentMax", winPercentMax), field("initialTiles", initialTiles);
    }
};

// A step of the tutorial: the pair that is to leave, and the texts about it.
struct GuideData
{
    int SpriteType = 1;          // its face, counted from 1
    std::string TapTip, TapDesc; // keys of texts
    bool ForceHint = false;      // the hand shows the move at once, not only after a while

    void Fields(auto& field)
    {
        field("SpriteType", SpriteType), field("TapTip", TapTip), field("TapDesc", TapDesc);
        field("ForceHint", ForceHint);
    }
};

// How many players of a hundred don't get further than such a stage.
struct WinPercentConfigData
{
    int minStage = 1, maxStage = 1;
    float minPercent = 0, maxPercent = 0; // at the first and the last of these stages

    void Fields(auto& field)
    {
        field("minStage", minStage), field("maxStage", maxStage);
        field("minPercent", minPercent), field("maxPercent", maxPercent);
    }
};

// Faces of one kind, such as flowers.
struct TileStyleGroup
{
    std::string group;
    std::vector<std::string> spriteNames;

    void Fields(auto& field) { field("group", group), field("spriteNames", spriteNames); }
};

struct TileStyle
{
    int index = 0;
    std::string styleName, spriteAtlasPath, backgroundImageName, shadowImageName;
    std::vector<TileStyleGroup> spriteGroups;
    std::vector<std::string> spriteNames; // of all groups: a face is a place in this list

    void Fields(auto& field)
    {
        field("index", index), field("styleName", styleName), field("spriteAtlasPath", spriteAtlasPath);
        field("backgroundImageName", backgroundImageName), field("shadowImageName", shadowImageName);
        field("spriteGroups", spriteGroups);
    }
};

} // namespace game
