#pragma once

#include "framework/core/Singleton.h"
#include "game/board/BoardConfigs.h"
#include "game/board/CardDealingAniGroupConfig.h"
#include "game/player/GameTypes.h"

namespace game
{

// Loads the configs for boards: modes, grids, tile styles, deal-in animations, tutorial steps.
class ConfigManager : public Singleton<ConfigManager>
{
public:
    ConfigManager(); // loads the files from the assets and logs errors

    ModeConfig guideModeConfig, easyModeConfig, normalModeConfig, hardModeConfig;
    std::vector<GuideData> guides;       // tutorial steps, one for each pair of guideModeConfig, in order
    std::vector<GridConfig> gridConfigs; // for Journey, by grid id in the level files; [0] is unused
    std::vector<TileStyle> tileStyles;
    CardDealingAniGroupConfig cardDealingAniGroupConfig;
    std::vector<std::string> congratulationWords; // localization keys
    std::vector<WinPercentConfigData> winPercentConfigs;

    // The first style, unless the debug menu has changed it. A change takes effect with the next board.
    const TileStyle& CurrentTileStyle() const { return tileStyles.at(_tileStyle); }
    void ChangeTileStyle(int index);

    const ModeConfig* GetModeConfig(ENumGameMode mode) const; // nullptr except for Easy, Normal and Hard
    const GridConfig* GetGridConfigById(int id) const;        // nullptr if unknown, which is logged

    // Stages beyond the last row use that row; nullptr if there are no rows.
    const WinPercentConfigData* GetWinPercentConfigDataByStage(int stage) const;

    // Each config file contains some of these fields.
    void Fields(auto& field)
    {
        field("guideModeConfig", guideModeConfig), field("guides", guides);
        field("easyModeConfig", easyModeConfig), field("normalModeConfig", normalModeConfig);
        field("hardModeConfig", hardModeConfig);
        field("gridConfigs", gridConfigs), field("tileStyles", tileStyles);
        field("cardDealingAniGroupConfig", cardDealingAniGroupConfig);
        field("congratulationWords", congratulationWords), field("winPercentConfigs", winPercentConfigs);
    }

private:
    size_t _tileStyle = 0;
};

} // namespace game
