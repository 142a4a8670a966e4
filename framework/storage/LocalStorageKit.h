#pragma once

#include "engine/core/Service.h"
#include "engine/core/Signal.h"
#include "framework/core/Names.h"
#include <map>
#include <string>

namespace game
{

struct RemoteStorageData;

// Everything that the player leaves behind: progress, settings, the game that is running. It reaches the
// device at the end of a frame with a Save, when the game pauses and when it ends. All changes of a frame are
// kept, or none.
class LocalStorageKit : public Service
{
public:
    LocalStorageKit();

    void SetData(const std::string& key, int value);
    void SetData(const std::string& key, float value);
    void SetData(const std::string& key, bool value);
    void SetData(const std::string& key, const char* value);
    void SetData(const std::string& key, const std::string& value);

    // A key that was never set, or holds a text that is no number, gives the default.
    int GetData(const std::string& key, int defaultVal) const;
    float GetData(const std::string& key, float defaultVal) const;
    bool GetData(const std::string& key, bool defaultVal) const;
    std::string GetData(const std::string& key, const char* defaultVal) const;

    // How many there are of something: at least none, and there is always room for more, whatever was stored.
    int GetCount(const std::string& key, int defaultVal = 0) const;

    // Unix seconds, kept as text; 0: never. Early versions kept a number.
    long long GetTimestamp(const std::string& key) const;
    void SetTimestamp(const std::string& key);         // now
    long long DaysSince(const std::string& key) const; // whole ones; since never it is a great many

    bool HasKey(const std::string& key) const;
    void DeleteKey(const std::string& key);
    void Save();

    void OnApplicationPause(bool pause);
    void Destroy();

    // From now on everything is read and written for this player. Earlier data stays with the last player.
    void SetPlayerID(const std::string& id);
    const std::string& PlayerID() const { return _playerID; } // empty until one was set

    // Other data takes the place of the present: another player's, or the copy from the server. Before it,
    // what is still to be stored is stored; after it, whoever keeps a value in memory reads it anew.
    Signal<> playerLeaves, playerChanged;

    // All values have a copy on the server of this build; see ServerCopy.cpp. A refusal is logged. The tasks
    // fail when the server can't be reached or its answer can't be read. In both cases nothing changes here.
    Task UploadStorage();
    Task DownloadStorage(); // raises STORAGE_UPDATE_COMPLETE. Values that the copy doesn't have stay here
    Task CheckRemoteStorage() { return {}; } // there is nothing to check beforehand

    int GetStorageVersion() const; // of the copy that was last sent or fetched; 0: there was none
    std::string GetDeviceId() const;
    bool IsCloudStorage = true; // whether the player's values belong on a server; only for callers

private:
    enum class TypeEnum { Int, Float, String, Bool };

    template <class Value> void Set(const std::string& key, TypeEnum type, const Value& value);
    std::string IndexKey() const;
    void ReadKeys();
    void StoreKeys() const;
    RemoteStorageData GetRemoteData() const;
    void SetStorageVersion(int version);
    std::string AppendID(const std::string& key) const;

    std::string _playerID;
    std::map<std::string, TypeEnum> _key2Type; // of all keys of the player, as it is stored beside them
};

} // namespace game
