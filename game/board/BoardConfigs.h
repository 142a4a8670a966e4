#pragma once

#include "game/board/Tile.h"
#include <string>
#include <vector>

// Config data for boards, from the JSON files in Assets/QNGame/Bundles/Configs. ConfigManager loads it.
namespace game
{

struct GridConfig
{
    int gridWidth = 10, gridHeight = 12;
    std::string gridBackgroundImg; // file name in Textures/Backgrounds, without .png
    float tileSpacing = 0.1f;      // gap between tiles; 1 is 100 canvas units
    int spritePixelSize = 200;     // edge length of a tile, in canvas units
    std::vector<int> method;       // Classic: number of different faces from each TileStyleGroup

    // Distance between the centers of neighboring tiles, in canvas units.
    float Pitch() const { return float(spritePixelSize) + tileSpacing * 100; }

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
    int SpriteType = 1; // face, counted from 1

    void Fields(auto& field)
    {
        field("GridX", GridX), field("GridY", GridY), field("SpriteType", SpriteType);
    }
};

struct ModeConfig
{
    GridConfig gridConfig;
    float modeScoreMultiplier = 1; // for the points of a cleared stage
    int unlockStage = 1;           // the stage to reach in Normal that unlocks this mode; only Hard uses it
    float winPercentMin = 1, winPercentMax = 1; // limits of GameLogic::GetWinPercent, in percent
    std::vector<TileData> initialTiles;         // if not empty, every board of this mode has these tiles

    void Fields(auto& field)
    {
        field("gridConfig", gridConfig), field("modeScoreMultiplier", modeScoreMultiplier);
        field("unlockStage", unlockStage), field("winPercentMin", winPercentMin);
        field("winPercentMax", winPercentMax), field("initialTiles", initialTiles);
    }
};

// A tutorial step: the pair to remove and its texts.
struct GuideData
{
    int SpriteType = 1;          // face of the pair, counted from 1
    std::string TapTip, TapDesc; // localization keys
    bool ForceHint = false;      // shows the move after a shorter idle time, see HintTimingController

    void Fields(auto& field)
    {
        field("SpriteType", SpriteType), field("TapTip", TapTip), field("TapDesc", TapDesc);
        field("ForceHint", ForceHint);
    }
};

// Percentage of players who don't get past a range of stages, see GameLogic::GetWinPercent.
struct WinPercentConfigData
{
    int minStage = 1, maxStage = 1;
    float minPercent = 0, maxPercent = 0; // at minStage and at maxStage

    void Fields(auto& field)
    {
        field("minStage", minStage), field("maxStage", maxStage);
        field("minPercent", minPercent), field("maxPercent", maxPercent);
    }
};

// A category of tile faces, such as flowers.
struct TileStyleGroup
{
    std::string group;
    std::vector<std::string> spriteNames;

    void Fields(auto& field) { field("group", group), field("spriteNames", spriteNames); }
};

// A tile theme: the sprites for the faces and the body of tiles.
struct TileStyle
{
    int index = 0;
    std::string styleName, spriteAtlasPath, backgroundImageName, shadowImageName;
    Vec2 tileSize{176, 176}, tileBackSize{200, 200}; // size of the face, compared to that of the body
    bool isUseIconToBackground = false;              // the faces are whole tiles and replace the body
    std::vector<TileStyleGroup> spriteGroups;
    std::vector<std::string> spriteNames; // of all groups; Piece::face is an index into it

    void Fields(auto& field)
    {
        field("index", index), field("styleName", styleName), field("spriteAtlasPath", spriteAtlasPath);
        field("backgroundImageName", backgroundImageName), field("shadowImageName", shadowImageName);
        field("tileSize", tileSize), field("tileBackSize", tileBackSize);
        field("isUseIconToBackground", isUseIconToBackground), field("spriteGroups", spriteGroups);
    }
};

} // namespace game
