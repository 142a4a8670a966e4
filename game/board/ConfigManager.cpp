/*
 * Fills the board configs from three JSON files and answers lookups in them. The constructor reads
 * each file into this same object and then derives the flat list of face names. The getters return
 * pointers into the members, so these lists must not change while a caller keeps one.
 */
#include "game/board/ConfigManager.h"

#include "engine/assets/Assets.h"
#include "framework/core/LogKit.h"

namespace game
{

ConfigManager::ConfigManager()
{
    for (const char* name : {"Modes", "TileStyles", "CardDealing"})
    {
        std::string file = std::string("Assets/QNGame/Bundles/Configs/") + name + ".json";
        if (JsonResult result = FromJson(Assets::Bytes(file), *this); !result.error.empty())
            LogKit::E(file + ": " + result.error);
    }
    // Joins the groups in order, since faces are indexes into the joined list: after a first group
    // of 9 names, the second starts at index 9.
    for (TileStyle& style : tileStyles)
        for (const TileStyleGroup& group : style.spriteGroups)
            std::ranges::copy(group.spriteNames, std::back_inserter(style.spriteNames));
}

void ConfigManager::ChangeTileStyle(int index)
{
    // A bad index leaves the current style in place.
    if (index < 0 || index >= int(tileStyles.size()))
        return LogKit::E("TileStyleConfig theme is out of range");
    _tileStyle = size_t(index);
}

const ModeConfig* ConfigManager::GetModeConfig(ENumGameMode mode) const
{
    switch (mode)
    {
    case ENumGameMode::Easy:
        return &easyModeConfig;
    case ENumGameMode::Normal:
        return &normalModeConfig;
    case ENumGameMode::Hard:
        return &hardModeConfig;
    default:
        return nullptr;
    }
}

const GridConfig* ConfigManager::GetGridConfigById(int id) const
{
    if (id >= 1 && id < int(gridConfigs.size()))
        return &gridConfigs[size_t(id)];
    LogKit::E("GetGridConfigById Error!! invalid id:" + ToText(id));
    return nullptr;
}

const WinPercentConfigData* ConfigManager::GetWinPercentConfigDataByStage(int stage) const
{
    for (const WinPercentConfigData& row : winPercentConfigs)
        if (stage >= row.minStage && stage <= row.maxStage)
            return &row;
    // Also reached by a stage that lies below or between the rows.
    return winPercentConfigs.empty() ? nullptr : &winPercentConfigs.back();
}

} // namespace game
