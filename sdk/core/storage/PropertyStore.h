#pragma once

#include "engine/tasks/Signal.h"
#include "engine/tree/Service.h"
#include "sdk/core/channel/KivoChannel.h"
#include "sdk/core/storage/PropertyKey.h"
#include "sdk/core/storage/Sqlite.h"
#include <map>
#include <set>

// Implementation of AppProperty. Don't use it directly.
namespace sdk
{

// Keeps all properties in memory, and saves changes to the database in the background.
class PropertyStore : public engine::Service
{
public:
    struct Property
    {
        PropertyKey key;
        std::string value;
    };

    static PropertyStore& Instance(); // blocks the main thread until the database has been read
    static engine::Task Prepare();    // reads it without blocking frames
    ~PropertyStore() override;        // saves pending changes

    const std::map<std::string, Property>& All() const { return _properties; } // by stored key

    void Set(const PropertyKey& key, const std::string& value);
    void Remove(const std::string& storedKey);

    engine::Future<bool> Saved(); // see AppProperty

private:
    engine::Task StartLoading(); // only the first call starts it; returns the task that reads the database
    engine::Task Load();
    void GiveUp();
    engine::Future<std::string> ReadDatabase(); // returns a problem to report, or ""
    engine::Task ReadProperties();
    void ImportPreferences();
    void MarkChanged(const std::string& storedKey);
    engine::Task Save();
    SqlStatement StatementFor(const std::string& storedKey) const;
    engine::Future<std::optional<DatabaseException>> Write(); // returns the error, if any
    engine::Future<std::string> Replace(std::string reason);  // returns what to report

    KivoChannel& _channel = KivoChannel::Shared(); // created first, so that it is destroyed after this
    bool _hasStartedLoading = false;
    engine::Task _reading; // ReadDatabase
    std::map<std::string, Property> _properties;
    std::shared_ptr<SqliteDatabase> _database; // nullptr: changes aren't saved
    std::set<std::string> _changed;            // stored keys of unsaved changes
    std::set<std::string> _inFlight;           // stored keys of the write in progress or failed
    engine::Task _saving;
    engine::Signal<> _written; // after each write that has succeeded
    bool _hasFailed = false;   // the last write
};

} // namespace sdk
