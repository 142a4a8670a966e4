#pragma once

#include "engine/core/Service.h"
#include "sdk/core/channel/KivoChannel.h"
#include "sdk/core/storage/PropertyKey.h"
#include "sdk/core/storage/Sqlite.h"
#include <map>
#include <set>

// Only for AppProperty.
namespace sdk
{

// All properties in memory, and their way to the disk.
class PropertyStore : public engine::Service
{
public:
    struct Property
    {
        PropertyKey key;
        std::string value;
    };

    static PropertyStore& Instance(); // the first call reads the database
    ~PropertyStore() override;        // writes what isn't written yet

    const std::map<std::string, Property>& All() const { return _properties; } // by stored key

    void Set(const PropertyKey& key, const std::string& value);
    void Remove(const std::string& storedKey);

    engine::Task Saved() const { return _saving; }

private:
    void Open();
    engine::Task Read(std::string path);
    engine::Task OpenAndRead(std::string path);
    void TakeOverPreferences();
    void Changed(const std::string& storedKey);
    engine::Task Save();
    engine::Task Write();
    engine::Task Replace();

    KivoChannel& _channel = KivoChannel::Shared(); // made before this, so that it ends after it
    bool _isOpen = false;
    std::map<std::string, Property> _properties;
    std::shared_ptr<SqliteDatabase> _database; // null: nothing is written
    std::set<std::string> _changed;            // stored keys whose state isn't on the disk
    std::set<std::string> _underWay;           // and those that are just being written
    engine::Task _saving;
    bool _replacing = false, _isReplaced = false;
    bool _hasFailed = false; // at the last attempt
};

} // namespace sdk
