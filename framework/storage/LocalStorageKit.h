#pragma once

#include "engine/tasks/Signal.h"
#include "engine/tree/Service.h"
#include "framework/core/UsingEngine.h"
#include <map>
#include <string>

namespace game
{

struct RemoteStorageData;

// Persistent key-value storage: the player's progress, settings and current game. Changes are written to
// disk at the end of a frame in which Save was called, when the game pauses, and when it ends. Writes are
// atomic: all changes of a frame are stored, or none.
class LocalStorageKit : public Service
{
public:
    LocalStorageKit();

    void SetData(const std::string& key, int value);
    void SetData(const std::string& key, float value);
    void SetData(const std::string& key, bool value);
    void SetData(const std::string& key, const char* value);
    void SetData(const std::string& key, const std::string& value);

    // Return the default if the key was never set, or if a number is requested and the stored text is none.
    int GetData(const std::string& key, int defaultVal) const;
    float GetData(const std::string& key, float defaultVal) const;
    bool GetData(const std::string& key, bool defaultVal) const;
    std::string GetData(const std::string& key, const char* defaultVal) const;

    // For counts: clamped to 0..1,000,000,000, so damaged data can't cause negative counts or overflow.
    int GetCount(const std::string& key, int defaultVal = 0) const;

    // Unix time in seconds, 0 if never set. Stored as text; also reads ints from old versions of the game.
    long long GetTimestamp(const std::string& key) const;
    void SetTimestamp(const std::string& key);         // stores the current time
    long long DaysSince(const std::string& key) const; // whole days; since 1970 if never set

    bool HasKey(const std::string& key) const;
    void DeleteKey(const std::string& key);
    void Save();

    void OnApplicationPause(bool pause);
    void Destroy();

    // Switches to this player's data: the id and "_" become the prefix of all keys. Other players' data is
    // kept, but the key "b_coins" of player "a" is also the key "coins" of player "a_b".
    void SetPlayerID(const std::string& id);
    const std::string& PlayerID() const { return _playerID; } // empty until set

    // Raised before and after all values are replaced, by SetPlayerID or DownloadStorage. Listeners store
    // pending values on beforeDataChange and reload cached ones on afterDataChange.
    Signal<> beforeDataChange, afterDataChange;

    // Cloud save: copies all values to or from the server at GameSetting::hostUrl, see CloudSave.cpp. An
    // error code from the server is logged. The tasks throw if the server can't be reached or its response is
    // invalid. In both cases the local values stay unchanged.
    Task UploadStorage();
    // Then dispatches STORAGE_UPDATE_COMPLETE. Keys unknown to the server stay. Changes nothing and throws if
    // another player is set before the server responds.
    Task DownloadStorage();
    Task CheckRemoteStorage() { return {}; }

    // Of the last upload or download. 0 if there was none, or if a damaged file may have lost values since:
    // the server then refuses to replace a copy that it has, until the next download.
    int GetStorageVersion() const;
    std::string GetDeviceId() const;
    bool IsCloudStorage = true; // not used here: tells callers whether to use cloud save

private:
    enum class TypeEnum { Int, Float, String, Bool }; // the first three as in Preferences::StoredValue

    template <class Value> void Set(const std::string& key, TypeEnum type, const Value& value);
    std::string IndexKey() const;
    void ReadKeys();
    void RebuildKeys();
    void StoreKeys() const;
    RemoteStorageData GetRemoteData() const;
    void SetStorageVersion(int version);
    std::string AppendID(const std::string& key) const;
    void AdoptEscapedValues();

    static constexpr const char* STORAGE_VERSION_KEY = "STORAGE_VERSION_KEY";

    std::string _playerID;
    std::map<std::string, TypeEnum> _key2Type; // all keys of the player; stored under IndexKey()
};

} // namespace game
