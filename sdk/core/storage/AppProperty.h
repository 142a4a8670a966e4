#pragma once

#include "engine/tasks/Future.h"
#include "sdk/core/storage/PropertyKey.h"
#include <map>

// The SDK's persistent key-value store, in the SQLite database kivosdk/kivo.db: data about the install and
// the account, and settings. The game's own data belongs in the framework's storage, except for what must be
// known to be saved, such as a purchase: see Saved.
//
// All properties are loaded at once, and later reads come from memory. The SDK's start does this before it
// initializes the app's packages. An earlier access, also by a SettingData, blocks the main thread until they
// are loaded, and goes on without the database after 10 s. Device::dataFolder and the platform services must
// be set before. The changes of a frame are saved at its end in one transaction, so killing the program loses
// at most the latest ones. Failed writes are repeated by Saved, with the next change and when the program
// exits.
//
// A damaged database is renamed and replaced by a new one with the properties that are in memory, which is
// empty if the damage is found at startup. So is one that a later version of the app has written, with all
// that can be read in it. If the database can't be opened, the file stays unchanged and changes are kept in
// memory only.
namespace sdk::AppProperty
{

// Return `defaultValue` if the key is missing or a number can't be parsed. A bool is true only if it is "1".
bool Get(const PropertyKey& key, bool defaultValue);
int Get(const PropertyKey& key, int defaultValue);
long long Get(const PropertyKey& key, long long defaultValue);
double Get(const PropertyKey& key, double defaultValue);
std::string Get(const PropertyKey& key, const std::string& defaultValue);
std::string Get(const PropertyKey& key, const char* defaultValue);

void Set(const PropertyKey& key, bool value); // stored as "1" or "0"
void Set(const PropertyKey& key, int value);
void Set(const PropertyKey& key, long long value);
void Set(const PropertyKey& key, double value);
void Set(const PropertyKey& key, const std::string& value);
void Set(const PropertyKey& key, const char* value);

// Returns the stored value. If the key is missing, stores `value` first.
std::string GetOrCreate(const PropertyKey& key, const std::string& value);
long long GetOrCreate(const PropertyKey& key, long long value);

bool Has(const PropertyKey& key);
void Remove(const PropertyKey& key);
void RemoveAllWithTag(const std::string& tag); // "" is ignored: that would include the device id

using PropertyBundle = std::map<std::string, std::string>; // values by stored key: "kivo@music"
PropertyBundle LoadValuesByTag(const std::string& tag);
PropertyBundle LoadValuesByUsage(PropertyUsage usage);
PropertyBundle LoadAllProperties(); // for the debug tools: tokens and secrets are masked

// Waits until all changes so far are saved. Returns false if that has failed.
engine::Future<bool> Saved();

engine::Task Initialize(); // loads the properties without blocking frames; called by KivoSdk::Initialize

} // namespace sdk::AppProperty
