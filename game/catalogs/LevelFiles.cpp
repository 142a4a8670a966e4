#include "game/catalogs/LevelFiles.h"

#include "framework/core/LogKit.h"
#include "framework/core/Names.h"
#include "game/catalogs/LevelChecks.h"
#include "game/catalogs/Packing.h"
#include "game/flow/GameTypes.h"

namespace game
{

template <class Record>
static std::shared_ptr<Record> Checked(std::shared_ptr<Record> record, const std::string& fault)
{
    if (fault.empty())
        return record;
    LogKit::W(fault);
    return nullptr;
}

std::shared_ptr<LevelCatalogConfig> ReadLevelCatalog(const std::string& file, const std::string& path)
{
    try
    {
        auto catalog = Decoded<LevelCatalogConfig>(Unpacked(file));
        return Checked(catalog, FaultIn(*catalog, path));
    }
    catch (const std::exception& error)
    {
        LogKit::E("Journey level catalog deserialize failed at " + path + ". " + error.what());
        return nullptr;
    }
}

std::shared_ptr<JourneyLevelData> ReadJourneyLevel(const std::string& file, const LevelCatalogEntry& entry,
                                                   const std::string& path)
{
    if (std::string fault = FaultIn(file, entry, path); !fault.empty())
    {
        LogKit::W(fault);
        return nullptr;
    }
    try
    {
        auto level = Decoded<JourneyLevelData>(Unpacked(file));
        return Checked(level, FaultIn(*level, path));
    }
    catch (const std::exception& error)
    {
        LogKit::E("Journey level deserialize failed at " + path + ". " + error.what());
        return nullptr;
    }
}

std::shared_ptr<ClassicModeData> ReadClassicMode(const std::string& file, const LevelCatalogEntry& entry,
                                                 const std::string& path)
{
    if (file.empty())
        return nullptr;
    try
    {
        auto data = Decoded<ClassicModeData>(file);
        return Checked(data, FaultIn(*data, ToText(ENumGameMode(entry.id)), path));
    }
    catch (const std::exception& error)
    {
        LogKit::W("Classic level data deserialize failed. path=" + path + ", error=" + error.what());
        return nullptr;
    }
}

} // namespace game
