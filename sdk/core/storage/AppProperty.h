#pragma once

#include "engine/core/Task.h"
#include "sdk/core/storage/PropertyKey.h"
#include <map>

// The SDK's own facts, kept between starts in the database kivosdk/kivo.db: about the install, the account,
// its switches. What belongs to the game lies in the framework's storage.
//
// The first question opens the database and reads all of it in one query. From then on answers come from
// memory; what is written in a frame goes to the disk at its end, in one transaction, and at the latest when
// the program ends. A damaged database is set aside. Where it can't be read or written all is kept in memory
// only, and the file stays as it is.
namespace sdk::AppProperty
{

// What is stored as another type and makes no sense as this one counts as missing.
bool Get(const PropertyKey& key, bool otherwise);
int Get(const PropertyKey& key, int otherwise);
long long Get(const PropertyKey& key, long long otherwise);
double Get(const PropertyKey& key, double otherwise);
std::string Get(const PropertyKey& key, const std::string& otherwise);
std::string Get(const PropertyKey& key, const char* otherwise);

void Set(const PropertyKey& key, bool value); // stored as "1" or "0"
void Set(const PropertyKey& key, int value);
void Set(const PropertyKey& key, long long value);
void Set(const PropertyKey& key, double value);
void Set(const PropertyKey& key, const std::string& value);
void Set(const PropertyKey& key, const char* value);

// The stored value; where there is none, `value` is stored.
std::string GetOrCreate(const PropertyKey& key, const std::string& value);
long long GetOrCreate(const PropertyKey& key, long long value);

bool Has(const PropertyKey& key);
void Remove(const PropertyKey& key);
void RemoveAllWithTag(const std::string& tag);

using PropertyBundle = std::map<std::string, std::string>; // stored texts by stored key: "kivo@music"
PropertyBundle LoadValuesByTag(const std::string& tag);
PropertyBundle LoadValuesByUsage(PropertyUsage usage);
PropertyBundle LoadAllProperties(); // for the debug tools: tokens and secrets are masked

engine::Task Saved(); // once all that was set until now is on the disk, or can't be written

} // namespace sdk::AppProperty
