/*
 * Stores typed values in Preferences under names made of the player's id, "_" and the key, and
 * keeps an index of the keys and their types. The setters go through Set, which updates the index
 * before it writes the value. The index is itself a stored JSON value: ReadKeys loads it at
 * construction and when the player changes, and rebuilds it from the stored names if it can't be
 * parsed. _playerID decides which names are used, so the index has to be reloaded after it
 * changes.
 */
#include "framework/storage/LocalStorageKit.h"

#include "engine/host/Preferences.h"
#include "framework/utility/Json.h"
#include "framework/utility/Time.h"
#include <algorithm>
#include <charconv>

namespace game
{

static constexpr const char* STORAGE_ALL_KEYS_KEY = "STORAGE_ALL_KEYS_KEY";

static bool IsValid(const std::string& key)
{
    if (key.empty())
        LogKit::E("key 为空");
    return !key.empty();
}

LocalStorageKit::LocalStorageKit()
{
    ReadKeys();
}

template <class Value> void LocalStorageKit::Set(const std::string& key, TypeEnum type, const Value& value)
{
    if (!IsValid(key))
        return;
    // Avoids serializing the whole index when a known key is set again with the same type.
    if (auto known = _key2Type.find(key); known == _key2Type.end() || known->second != type)
    {
        _key2Type[key] = type;
        StoreKeys();
    }
    Preferences::Set(AppendID(key), value);
}

void LocalStorageKit::SetData(const std::string& key, int value)
{
    Set(key, TypeEnum::Int, value);
}
void LocalStorageKit::SetData(const std::string& key, float value)
{
    Set(key, TypeEnum::Float, value);
}
void LocalStorageKit::SetData(const std::string& key, bool value)
{
    Set(key, TypeEnum::Bool, value);
}
// Without this overload a string literal would become a bool, as C++ prefers that conversion to
// the one to std::string.
void LocalStorageKit::SetData(const std::string& key, const char* value)
{
    Set(key, TypeEnum::String, value);
}
void LocalStorageKit::SetData(const std::string& key, const std::string& value)
{
    Set(key, TypeEnum::String, value);
}

int LocalStorageKit::GetData(const std::string& key, int defaultVal) const
{
    return IsValid(key) ? Preferences::Get(AppendID(key), defaultVal) : defaultVal;
}
float LocalStorageKit::GetData(const std::string& key, float defaultVal) const
{
    return IsValid(key) ? Preferences::Get(AppendID(key), defaultVal) : defaultVal;
}
bool LocalStorageKit::GetData(const std::string& key, bool defaultVal) const
{
    // Only a stored 1 counts as true: a stored 2 gives false. The default makes the same trip, as
    // 1 or 0.
    return GetData(key, int(defaultVal)) == 1;
}
std::string LocalStorageKit::GetData(const std::string& key, const char* defaultVal) const
{
    return IsValid(key) ? Preferences::Get(AppendID(key), defaultVal) : defaultVal;
}

int LocalStorageKit::GetCount(const std::string& key, int defaultVal) const
{
    // The default is clamped as well: -5 gives 0.
    return std::clamp(GetData(key, defaultVal), 0, 1'000'000'000);
}

long long LocalStorageKit::GetTimestamp(const std::string& key) const
{
    std::string text = GetData(key, "");
    long long seconds = 0;
    std::from_chars(text.data(), text.data() + text.size(), seconds);
    // from_chars leaves 0 if the text doesn't start with a number or the number overflows. The
    // value is then read as an int, and a negative one becomes 0.
    return seconds > 0 ? seconds : std::max(GetData(key, 0), 0);
}

long long LocalStorageKit::DaysSince(const std::string& key) const
{
    constexpr long long Day = 86'400;
    // Counts full periods of 24 hours, not calendar days: 86,399 seconds give 0, 86,400 give 1.
    return (Utility::Time::GetTimestamp() - GetTimestamp(key)) / Day;
}

void LocalStorageKit::SetTimestamp(const std::string& key)
{
    SetData(key, ToText(Utility::Time::GetTimestamp()));
}

bool LocalStorageKit::HasKey(const std::string& key) const
{
    return !key.empty() && Preferences::Has(AppendID(key));
}

void LocalStorageKit::DeleteKey(const std::string& key)
{
    if (!IsValid(key))
        return;
    Preferences::Remove(AppendID(key));
    if (_key2Type.erase(key))
        StoreKeys();
}

void LocalStorageKit::Save()
{
    Preferences::SaveAfterFrame();
}

void LocalStorageKit::OnApplicationPause(bool pause)
{
    if (pause)
        Preferences::Save();
}

void LocalStorageKit::Destroy()
{
    Preferences::Save();
}

void LocalStorageKit::SetPlayerID(const std::string& id)
{
    if (id.empty())
        return LogKit::E("id 为空");
    if (id == _playerID)
        return;
    // Raised while the old id is still set, so that values stored by listeners go to the old
    // player.
    beforeDataChange();
    _playerID = id;
    ReadKeys();
    AdoptEscapedValues();
    afterDataChange();
    Save();
}

std::string LocalStorageKit::IndexKey() const
{
    // For player "a" this is "a_STORAGE_ALL_KEYS_KEY". Without a player it has no "_" in front,
    // unlike the values: "coins" is then stored as "_coins".
    return _playerID.empty() ? STORAGE_ALL_KEYS_KEY : AppendID(STORAGE_ALL_KEYS_KEY);
}

void LocalStorageKit::ReadKeys()
{
    const std::string keys = Preferences::Get(IndexKey(), "");
    auto known = keys.empty() ? std::nullopt : Utility::Json::Deserialize<decltype(_key2Type)>(keys);
    if (known)
        _key2Type = *std::move(known);
    else
        RebuildKeys();

    // If values are lost, or nobody can tell, the version is reset: the server then keeps its copy.
    if (!known || std::erase_if(_key2Type, [this](const auto& entry) { return !HasKey(entry.first); }))
        DeleteKey(STORAGE_VERSION_KEY);
}

// Lists the stored values. Bools are stored as ints and become Int.
void LocalStorageKit::RebuildKeys()
{
    _key2Type.clear();
    // For player "a" the stored name "a_coins" is listed as "coins".
    const std::string prefix = AppendID("");
    for (const auto& [key, value] : Preferences::All())
        if (key.starts_with(prefix) && key != IndexKey())
            _key2Type[key.substr(prefix.size())] = TypeEnum(value.index());
    if (!_key2Type.empty())
        StoreKeys();
}

void LocalStorageKit::StoreKeys() const
{
    Preferences::Set(IndexKey(), Utility::Json::Serialize(_key2Type));
}

std::string LocalStorageKit::AppendID(const std::string& key) const
{
    return _playerID + "_" + key;
}

// Some versions of the game escape "_" and "%" in the id: "guest%5F42_coins". Such values are newer than those
// under the plain id, so they replace them.
void LocalStorageKit::AdoptEscapedValues()
{
    std::string prefix;
    for (char c : _playerID)
        prefix += c == '_' ? "%5F" : c == '%' ? "%25" : std::string(1, c);
    prefix += "_";
    // A copy, because the loop below adds and removes stored values.
    const std::map<std::string, Preferences::StoredValue> all = Preferences::All();
    if (prefix == AppendID("") || !all.contains(prefix + STORAGE_ALL_KEYS_KEY))
        return;
    for (const auto& [key, value] : all)
        if (key.starts_with(prefix))
        {
            // The index under the escaped prefix is moved too and replaces the plain one, so
            // ReadKeys then loads the newer index.
            const std::string plain = AppendID(key.substr(prefix.size()));
            std::visit([&](const auto& stored) { Preferences::Set(plain, stored); }, value);
            Preferences::Remove(key);
        }
    std::map<std::string, TypeEnum> older = _key2Type;
    ReadKeys();
    // merge adds just the keys that the adopted index lacks, so for a key in both, the newer type
    // wins.
    _key2Type.merge(older);
    StoreKeys();
}

} // namespace game
