#pragma once

#include "framework/core/Singleton.h"
#include "game/board/BoardConfigs.h"
#include "game/board/CardDealingAniGroupConfig.h"
#include "game/flow/GameTypes.h"

namespace game
{

// All that designers decide about boards.
class ConfigManager : public Singleton<ConfigManager>
{
public:
    ConfigManager(); // reads it from the assets

    ModeConfig guideModeConfig, easyModeConfig, normalModeConfig, hardModeConfig;
    std::vector<GuideData> guides;       // one for each pair of guideModeConfig, as they leave
    std::vector<GridConfig> gridConfigs; // of Journey, by the number in its levels; the first is never used
    std::vector<TileStyle> tileStyles;
    CardDealingAniGroupConfig cardDealingAniGroupConfig;
    std::vector<std::string> congratulationWords; // keys of texts
    std::vector<WinPercentConfigData> winPercentConfigs;

    // How tiles look: the first style, until a developer wants another. The next board has it.
    const TileStyle& CurrentTileStyle() const { return tileStyles.at(_tileStyle); }
    void ChangeTileStyle(int index);

    const ModeConfig* GetModeConfig(ENumGameMode mode) const; // none: not a Classic one
    const GridConfig* GetGridConfigById(int id) const;        // none, which is logged
    const WinPercentConfigData*
    GetWinPercentConfigDataByStage(int stage) const; // the last one for all beyond

    // Each of its files holds some of them.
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
