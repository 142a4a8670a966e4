#include "sdk/core/storage/PropertyStore.h"

#include "engine/core/Clock.h"
#include "engine/core/Format.h"
#include "engine/host/Device.h"
#include "engine/host/Preferences.h"
#include "sdk/core/channel/ProtobufChannelCodec.h"
#include "sdk/core/log/Log.h"
#include "sdk/core/start/KivoSdk.h"
#include <filesystem>

namespace sdk
{

using engine::Task;

static constexpr auto Tag = "AppProperty";
static constexpr auto Table = "properties";
static constexpr float ResponseTimeout =
    3; // timeout in seconds for the native side, at the start and at the end

static const DatabaseSchema& Schema()
{
    static const DatabaseSchema schema{
        1,
        {{"CREATE TABLE IF NOT EXISTS properties (k TEXT PRIMARY KEY,v TEXT DEFAULT '',g TEXT DEFAULT '',"
          "u INTEGER DEFAULT 0,t TEXT DEFAULT '',s INTEGER DEFAULT 0,upt INTEGER DEFAULT 0);"},
         {"CREATE INDEX property_idx ON properties (k);"},
         {"CREATE INDEX property_group_idx ON properties (g);"},
         {"CREATE INDEX property_usage_idx ON properties (u);"}}};
    return schema;
}

// ---------------------------------------------------------------- loading

static void Report(const std::string& problem)
{
    KivoSdk::CrashCaptured({Tag, problem, nullptr, LogLevel::Warning, true});
}

PropertyStore& PropertyStore::Instance()
{
    auto& store = engine::The<PropertyStore>();
    if (!std::exchange(store._isOpen, true))
        store.Open();
    return store;
}

void PropertyStore::Open()
{
    const std::string& folder = engine::ThisDevice().dataFolder;
    if (!folder.empty())
    {
        Task reading = Read(folder + "/kivosdk/kivo.db");
        if (!_channel.WaitFor(reading, ResponseTimeout))
        {
            reading.Stop();
            _database = nullptr;
            Report("PrepareDatabase failed!!! The phone doesn't answer");
        }
    }
    if (_properties.empty())
        ImportPreferences();
}

Task PropertyStore::Read(std::string path)
{
    std::string damage;
    try
    {
        Log::D("InitDatabase dbPath: " + path, Tag);
        co_await OpenAndRead(path);
    }
    catch (const DatabaseException& error)
    {
        damage = error.what();
        if (!error.IsFileDamaged())
        {
            _database = nullptr;
            Report("PrepareDatabase failed!!! " + damage);
            co_return;
        }
    }
    if (!damage.empty())
    {
        if (_database)
            co_await _database->Close();
        Report("PrepareDatabase failed!!! The old file now stands in " + SqliteDatabase::MoveToBackup(path) +
               ": " + damage);
        co_await OpenAndRead(path);
    }
    Log::D("Database initialization completed.", Tag);
}

Task PropertyStore::OpenAndRead(std::string path)
{
    _properties.clear();
    _database = nullptr;
    _database = co_await SqliteDatabase::Open(path, Schema());
    if (_database->IsOfLaterVersion())
        Log::W("A later version of the app owns the database, so it is only read", Tag);
    const QueryResult all = co_await _database->Query(SqlBuilder::Query(Table));
    for (size_t row = 0; row < all.Rows.size(); ++row)
    {
        auto column = [&](const char* name) { return all.At(row, name); };
        const std::string stored = column("k").ToText(), group = column("g").ToText();
        if (!stored.starts_with(group + "@"))
        {
            Log::W(engine::Format(
                       "[SqlitePropertyStorage] property row conversion failed. index={0}, columns={1}", row,
                       all.Columns.size()),
                   Tag);
            continue;
        }
        _properties[stored] = {{stored.substr(group.size() + 1), column("t").ToText(), group,
                                column("u").ToInt() == 1 ? PropertyUsage::Setting : PropertyUsage::General,
                                column("s").ToInt() == 1 ? PropertyScope::Device : PropertyScope::Isolation},
                               column("v").ToText()};
    }
}

// Imports properties from the preferences, where they used to be stored. They stay there as a backup.
void PropertyStore::ImportPreferences()
{
    for (const PropertyKey& key :
         {PropertyKey::DeviceScopeGeneral("device_id"), PropertyKey::DeviceScopeSetting("debug_mode")})
        if (engine::Preferences::Has(key.Key()))
            Set(key, engine::Preferences::Get(key.Key(), ""));
}

// ---------------------------------------------------------------- changes

void PropertyStore::Set(const PropertyKey& key, const std::string& value)
{
    if (!IsUtf8(value)) // the whole batch would fail
        return Log::W("The text of " + key.Name + " is no UTF-8 and is not kept", Tag);
    const std::string stored = key.Key();
    auto [known, isNew] = _properties.try_emplace(stored, key, value);
    const PropertyKey& first = known->second.key;
    if (first.Usage != key.Usage || first.Scope != key.Scope)
        Log::W("Key " + key.Name + " already exists with different scope or usage", "PropertyKey");
    if (isNew || std::exchange(known->second.value, value) != value)
        Changed(stored);
}

void PropertyStore::Remove(const std::string& storedKey)
{
    if (_properties.erase(storedKey))
        Changed(storedKey);
}

void PropertyStore::Changed(const std::string& storedKey)
{
    if (!_database || _database->IsOfLaterVersion())
        return;
    _changed.insert(storedKey);
    if (!_saving.Running())
        _saving = Save();
}

// The changes of a frame are written in one transaction.
Task PropertyStore::Save()
{
    do
    {
        co_await engine::FrameEnd();
        co_await Write();
        if (std::exchange(_replacing, false))
            co_await Replace();
    } while (!_changed.empty() && !_hasFailed);
}

Task PropertyStore::Write()
{
    _inFlight.merge(_changed);
    _changed.clear();
    std::vector<SqlStatement> statements;
    for (const std::string& stored : _inFlight)
        if (auto found = _properties.find(stored); found == _properties.end())
            statements.push_back(SqlBuilder::Delete(Table, "k = ?", {stored}));
        else
        {
            const auto& [key, value] = found->second;
            statements.push_back(SqlBuilder::Insert(Table,
                                                    {{"k", stored},
                                                     {"v", value},
                                                     {"g", key.Group},
                                                     {"u", int(key.Usage)},
                                                     {"t", key.Tag},
                                                     {"s", int(key.Scope)},
                                                     {"upt", engine::Clock::UnixMs()}},
                                                    ConflictAlgorithm::Replace));
        }
    try
    {
        co_await _database->Batch(std::move(statements));
        _inFlight.clear();
        _hasFailed = false;
    }
    catch (const DatabaseException& error) // the next change retries these
    {
        _changed.merge(_inFlight);
        if (error.IsFileDamaged() && !std::exchange(_isReplaced, true))
            _replacing = true;
        if (!std::exchange(_hasFailed, true))
            Log::W("Properties can't be written: " + std::string(error.what()), Tag);
    }
}

// The database can be read but not written: renames the file, and saves all properties to a new one.
Task PropertyStore::Replace()
{
    const std::string path = engine::ThisDevice().dataFolder + "/kivosdk/kivo.db";
    co_await _database->Close();
    const std::string backup = SqliteDatabase::MoveToBackup(path);
    std::string problem;
    try
    {
        _database = co_await SqliteDatabase::Open(path, Schema());
    }
    catch (const DatabaseException& error)
    {
        problem = error.what();
    }
    if (!problem.empty()) // no new one either: the old one can still be read at the next start
    {
        _database = nullptr;
        for (const char* ending : {"", "-wal", "-shm"})
        {
            std::error_code none;
            std::filesystem::remove(path + ending, none);
            std::filesystem::rename(backup + ending, path + ending, none);
        }
        co_return Log::W("Properties can't be written: " + problem, Tag);
    }
    Log::W("Properties can't be written. The old file now stands in " + backup, Tag);
    for (const auto& [stored, property] : _properties)
        _changed.insert(stored);
    _hasFailed = false;
}

PropertyStore::~PropertyStore()
{
    _changed.merge(_inFlight);
    if (_database && !_changed.empty())
        _channel.WaitFor(Write(), ResponseTimeout);
}

} // namespace sdk
