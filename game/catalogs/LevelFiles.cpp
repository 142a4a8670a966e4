/*
 * Turns the bytes of level files into validated records. Journey files go through ReadCompressed,
 * which unpacks, parses and validates them in that order, while classic data is plain JSON and is
 * parsed directly. An exception and a validation message both end as a log line and a nullptr, so
 * a caller has a single kind of failure to check.
 */
#include "game/catalogs/LevelFiles.h"

#include "framework/core/LogKit.h"
#include "framework/core/UsingEngine.h"
#include "game/catalogs/Gzip.h"
#include "game/catalogs/LevelTexts.h"
#include "game/catalogs/LevelValidation.h"
#include "game/player/GameTypes.h"

namespace game
{

template <class Record>
static std::shared_ptr<Record> Checked(std::shared_ptr<Record> record, const std::string& fault)
{
    if (fault.empty())
        return record;
    // The message can quote text from the file, such as a file name in a catalog, so it is reduced
    // to one line first.
    LogKit::W(SingleLine(fault));
    return nullptr;
}

template <class Record, class... Limits>
static std::shared_ptr<Record> ReadCompressed(const std::string& file, const std::string& path,
                                              const std::string& title, const Limits&... limits)
{
    try
    {
        auto record = ParseJsonOrThrow<Record>(GzipDecompress(file));
        // `limits` is empty for the catalog and holds the LevelLimits for a level; this selects
        // the overload of ValidationError.
        return Checked(record, ValidationError(*record, limits..., path));
    }
    catch (const std::exception& error)
    {
        LogKit::E(title + " deserialize failed at " + path + ". " + error.what());
        return nullptr;
    }
}

std::shared_ptr<LevelCatalogConfig> ReadLevelCatalog(const std::string& file, const std::string& path)
{
    return ReadCompressed<LevelCatalogConfig>(file, path, "Journey level catalog");
}

std::shared_ptr<JourneyLevelData> ReadJourneyLevel(const std::string& file, const LevelLimits& limits,
                                                   const std::string& path)
{
    // An empty file gives nullptr without a log line.
    return file.empty() ? nullptr : ReadCompressed<JourneyLevelData>(file, path, "Journey level", limits);
}

std::shared_ptr<JourneyLevelData> ReadDownloadedJourneyLevel(const std::string& file,
                                                             const LevelCatalogEntry& entry,
                                                             const LevelLimits& limits,
                                                             const std::string& path)
{
    // Size and hash are compared on the bytes as received, still compressed. A damaged file is
    // therefore rejected before anything unpacks or parses it.
    const std::string fault = ValidationError(file, entry, path);
    if (fault.empty())
        return ReadJourneyLevel(file, limits, path);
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
        auto data = ParseJsonOrThrow<ClassicModeData>(file);
        return Checked(data, ValidationError(*data, ToText(ENumGameMode(entry.id)), path));
    }
    catch (const std::exception& error)
    {
        LogKit::W("Classic level data deserialize failed. path=" + path + ", error=" + error.what());
        return nullptr;
    }
}

} // namespace game
