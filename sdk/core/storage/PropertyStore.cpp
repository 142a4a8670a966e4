#include "sdk/core/storage/PropertyStore.h"

#include "engine/host/Device.h"
#include "engine/host/Files.h"
#include "engine/host/Preferences.h"
#include "engine/tasks/Clock.h"
#include "engine/tasks/Threads.h"
#include "engine/values/Format.h"
#include "engine/values/Texts.h"
#include "sdk/core/log/Log.h"
#include "sdk/core/start/KivoSdk.h"
#include <filesystem>

namespace sdk
{

using engine::Task;

static constexpr auto Tag = "AppProperty";
static constexpr auto Table = "properties";

// How long the main thread blocks while it waits for the native side, in seconds: when a property is needed
// before the database has been read, and when the program ends.
static constexpr float ResponseTimeout = 10;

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
    KivoSdk::CrashCaptured({.Type = Tag, .Message = problem, .ReportToCrashReporter = true});
}

static std::string DatabasePath()
{
    return engine::ThisDevice().dataFolder + "/kivosdk/kivo.db";
}

// Where the replacement of a damaged database is written.
static std::string ReplacementPath()
{
    return DatabasePath() + ".new";
}

// A file in place of the folder of the database would keep it from being created.
static void MakeRoomForFolder()
{
    const std::filesystem::path folder = std::filesystem::path(DatabasePath()).parent_path();
    if (exists(folder) && !is_directory(folder))
        Report("PrepareDatabase failed!!! A file in place of the folder was moved to " +
               engine::Files::MoveToBackup(folder));
}

// For the case that the program was killed after the damaged database had been moved away.
static void FinishReplacement()
{
    if (SqliteDatabase::DatabaseExists(DatabasePath()) || !SqliteDatabase::DatabaseExists(ReplacementPath()))
        return;
    SqliteDatabase::DeleteDatabase(DatabasePath()); // the write-ahead log of the damaged one
    SqliteDatabase::Move(ReplacementPath(), DatabasePath());
}

PropertyStore& PropertyStore::Instance()
{
    auto& store = engine::The<PropertyStore>();
    const Task reading = store.StartLoading();
    if (!reading.Done())
        store._channel.WaitFor(reading, ResponseTimeout);
    if (!reading.Done())
        store.GiveUp();
    return store;
}

Task PropertyStore::Prepare()
{
    constexpr float Unnoticed = 0.1f; // most databases are read by then, so the caller goes on in this frame
    auto& store = engine::The<PropertyStore>();
    const Task reading = store.StartLoading();
    store._channel.WaitFor(reading, engine::FramesWait() ? ResponseTimeout : Unnoticed);
    if (reading.Done())
        co_return;
    co_await reading;
    co_await engine::FrameEnd(); // this may still be within an access that has blocked until now
}

Task PropertyStore::StartLoading()
{
    if (!std::exchange(_hasStartedLoading, true))
        Load();
    return _reading;
}

Task PropertyStore::Load()
{
    std::string problem;
    if (engine::ThisDevice().dataFolder.empty())
        Log::W("There is no data folder: properties are lost when the program ends", Tag);
    else
    {
        const engine::Future<std::string> reading = ReadDatabase();
        _reading = reading;
        problem = co_await reading;
    }
    if (_properties.empty())
        ImportPreferences();
    if (!problem.empty())
        Report(problem); // only now, as crash reporters may access properties
}

// The run goes on without the database: a late answer must not replace what the app sets meanwhile.
void PropertyStore::GiveUp()
{
    StopTasks();
    _reading = {};
    _database = nullptr;
    ImportPreferences();
    Report("PrepareDatabase failed!!! The native side doesn't respond");
}

engine::Future<std::string> PropertyStore::ReadDatabase()
{
    Log::D("InitDatabase dbPath: " + DatabasePath(), Tag);
    std::string problem;
    bool isDamaged = false;
    try
    {
        MakeRoomForFolder();
        FinishReplacement();
        co_await ReadProperties();
    }
    catch (const DatabaseException& error)
    {
        problem = error.what();
        isDamaged = error.IsFileDamaged();
    }
    catch (const std::exception& error)
    {
        problem = error.what();
    }
    if (problem.empty() && _database->IsReadOnly())
        co_return co_await Replace("A later version of the app has written it");
    if (isDamaged)
        co_return co_await Replace(problem);
    if (!problem.empty())
    {
        _database = nullptr;
        co_return "PrepareDatabase failed!!! " + problem;
    }
    Log::D("Database initialization completed.", Tag);
    co_return "";
}

// Returns nullopt for a damaged row.
static std::optional<PropertyStore::Property> PropertyIn(const QueryResult& all, size_t row)
{
    auto column = [&](const char* name) { return all.At(row, name); };
    const std::string stored = column("k").ToText(), group = column("g").ToText();
    if (!stored.starts_with(group + "@") || !column("v").If<std::string>())
        return {};
    return {{{stored.substr(group.size() + 1), column("t").ToText(), group,
              column("u").ToInt() == 1 ? PropertyUsage::Setting : PropertyUsage::General,
              column("s").ToInt() == 1 ? PropertyScope::Device : PropertyScope::Isolation},
             column("v").ToText()}};
}

Task PropertyStore::ReadProperties()
{
    namespace fs = std::filesystem;
    std::error_code missing;
    if (fs::is_directory(DatabasePath(), missing) || fs::is_empty(DatabasePath(), missing))
        throw DatabaseException(DatabaseException::NoDatabase, "", {}, "This is an empty file or a folder");
    _database = co_await SqliteDatabase::Open(DatabasePath(), Schema());
    const QueryResult all = co_await _database->Query(SqlBuilder::Query(Table));
    for (size_t row = 0; row < all.Rows.size(); ++row)
        if (std::optional<Property> property = PropertyIn(all, row))
            _properties[property->key.Key()] = *std::move(property);
        else
            Log::W(engine::Format(
                       "[SqlitePropertyStorage] property row conversion failed. index={0}, columns={1}", row,
                       all.Columns.size()),
                   Tag);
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
    const std::string stored = key.Key();
    if (!engine::IsUtf8(value) || !engine::IsUtf8(stored) || !engine::IsUtf8(key.Tag)) // the batch would fail
        return Log::W("Property " + key.Name + " isn't valid UTF-8 and isn't stored", Tag);
    auto [known, isNew] = _properties.try_emplace(stored, key, value);
    const PropertyKey& first = known->second.key;
    if (first.Usage != key.Usage || first.Scope != key.Scope)
        Log::W("Key " + key.Name + " already exists with different scope or usage", "PropertyKey");
    if (isNew || std::exchange(known->second.value, value) != value)
        MarkChanged(stored);
}

void PropertyStore::Remove(const std::string& storedKey)
{
    if (_properties.erase(storedKey))
        MarkChanged(storedKey);
}

void PropertyStore::MarkChanged(const std::string& storedKey)
{
    if (!_database)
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
        const std::optional<DatabaseException> error = co_await Write();
        if (error && error->IsFileDamaged())
            Report(co_await Replace(error->what()));
        else if (error)
            co_return; // the next change writes these, too
        _written();
    } while (_database && !_changed.empty());
}

engine::Future<bool> PropertyStore::Saved()
{
    if (_database && !_saving.Running() && !_inFlight.empty())
        _saving = Save(); // the last write has failed
    // The write in progress may lack the latest changes; the next one has them. Don't wait for more: an app
    // that changes something in each frame never finishes saving.
    for (int writes = 0; writes < 2 && _saving.Running(); ++writes)
        co_await engine::Any(_saving, _written);
    const bool isSaved = _database && _inFlight.empty();
    co_return isSaved;
}

engine::Future<std::optional<DatabaseException>> PropertyStore::Write()
{
    _inFlight.merge(_changed);
    _changed.clear();
    std::vector<SqlStatement> statements;
    for (const std::string& stored : _inFlight)
        statements.push_back(StatementFor(stored));
    try
    {
        co_await _database->Batch(std::move(statements));
        _inFlight.clear();
        _hasFailed = false;
        co_return std::nullopt;
    }
    catch (const DatabaseException& error)
    {
        if (!std::exchange(_hasFailed, true))
            Log::W("Properties can't be written: " + std::string(error.what()), Tag);
        co_return error;
    }
}

// Writes a property as it is in memory, or deletes it if it isn't there any more.
SqlStatement PropertyStore::StatementFor(const std::string& storedKey) const
{
    const auto found = _properties.find(storedKey);
    if (found == _properties.end())
        return SqlBuilder::Delete(Table, "k = ?", {storedKey});
    const auto& [key, value] = found->second;
    return SqlBuilder::Insert(Table,
                              {{"k", storedKey},
                               {"v", value},
                               {"g", key.Group},
                               {"u", int(key.Usage)},
                               {"t", key.Tag},
                               {"s", int(key.Scope)},
                               {"upt", engine::Clock::UnixMs()}},
                              ConflictAlgorithm::Replace);
}

// Replaces the database by a new one with all properties that are in memory, and keeps the old one as a
// backup. The new one takes its place only once it is complete, as the program can be killed at any moment.
engine::Future<std::string> PropertyStore::Replace(std::string reason)
{
    const std::string path = DatabasePath(), replacement = ReplacementPath();
    std::string problem;
    try
    {
        if (_database)
            co_await _database->Close();
        SqliteDatabase::DeleteDatabase(replacement); // the program was killed while it wrote this one
        _database = co_await SqliteDatabase::Open(replacement, Schema());
        for (const auto& [stored, property] : _properties)
            _changed.insert(stored);
        if (const std::optional<DatabaseException> error = co_await Write())
            throw *error;
        co_await _database->Close();
        const std::string backup = SqliteDatabase::MoveToBackup(path);
        SqliteDatabase::Move(replacement, path);
        _database = co_await SqliteDatabase::Open(path, Schema());
        co_return "PrepareDatabase failed!!! The old file was moved to " + backup + ": " + reason;
    }
    catch (const std::exception& error)
    {
        problem = error.what();
    }
    if (_database)
        co_await _database->Close();
    _database = nullptr;
    SqliteDatabase::DeleteDatabase(replacement);
    co_return "PrepareDatabase failed!!! " + problem;
}

PropertyStore::~PropertyStore()
{
    _changed.merge(_inFlight);
    if (_database && !_changed.empty())
        _channel.WaitFor(Write(), ResponseTimeout);
    StopTasks(); // after a timeout, they still run and use the members
}

} // namespace sdk
