#include "game/catalogs/LevelFiles.h"

#include "framework/core/LogKit.h"
#include "framework/core/Names.h"
#include "game/catalogs/LevelTexts.h"
#include "game/catalogs/LevelValidation.h"
#include "game/catalogs/Packing.h"
#include "game/player/GameTypes.h"

namespace game
{

template <class Record>
static std::shared_ptr<Record> Checked(std::shared_ptr<Record> record, const std::string& fault)
{
    if (fault.empty())
        return record;
    LogKit::W(SingleLine(fault));
    return nullptr;
}

template <class Record>
static std::shared_ptr<Record> ReadPacked(const std::string& file, const std::string& path,
                                          const std::string& title)
{
    try
    {
        auto record = Decoded<Record>(Unpacked(file));
        return Checked(record, ValidationError(*record, path));
    }
    catch (const std::exception& error)
    {
        LogKit::E(title + " deserialize failed at " + path + ". " + error.what());
        return nullptr;
    }
}

std::shared_ptr<LevelCatalogConfig> ReadLevelCatalog(const std::string& file, const std::string& path)
{
    return ReadPacked<LevelCatalogConfig>(file, path, "Journey level catalog");
}

std::shared_ptr<JourneyLevelData> ReadJourneyLevel(const std::string& file, const LevelCatalogEntry& entry,
                                                   const std::string& path)
{
    const std::string fault = ValidationError(file, entry, path);
    if (fault.empty())
        return ReadPacked<JourneyLevelData>(file, path, "Journey level");
    LogKit::W(SingleLine(fault));
    return nullptr;
}

std::shared_ptr<ClassicModeData> ReadClassicMode(const std::string& file, const LevelCatalogEntry& entry,
                                                 const std::string& path)
{
    if (file.empty())
        return nullptr;
    try
    {
        auto data = Decoded<ClassicModeData>(file);
        return Checked(data, ValidationError(*data, ToText(ENumGameMode(entry.id)), path));
    }
    catch (const std::exception& error)
    {
        LogKit::W("Classic level data deserialize failed. path=" + path + ", error=" + error.what());
        return nullptr;
    }
}

} // namespace game
