/*
 * Offers typed access to PropertyStore, which keeps every value as text. Setters turn their value
 * into text and end in the string overload; getters look the text up in memory and parse it. The
 * bulk functions copy matching properties into a bundle, so changing a bundle doesn't change the
 * store.
 */
#include "sdk/core/storage/AppProperty.h"

#include "engine/values/Format.h"
#include "engine/values/Texts.h"
#include "sdk/core/log/Log.h"
#include "sdk/core/log/Secrets.h"
#include "sdk/core/storage/PropertyStore.h"
#include <algorithm>

namespace sdk
{

// ---------------------------------------------------------------- lookup

static const std::string* Find(const PropertyKey& key)
{
    // Instance() loads the store first if needed. The returned pointer leads into the store's map,
    // so use it before the property is changed or removed.
    const auto& all = PropertyStore::Instance().All();
    auto found = all.find(key.Key());
    return found == all.end() ? nullptr : &found->second.value;
}

template <class Number> static Number NumberOf(const PropertyKey& key, Number defaultValue)
{
    const std::string* text = Find(key);
    // Text that isn't a number counts as missing here, although Has still returns true for it.
    return text ? engine::ParseNumber<Number>(*text).value_or(defaultValue) : defaultValue;
}

// ---------------------------------------------------------------- values

bool AppProperty::Get(const PropertyKey& key, bool defaultValue)
{
    const std::string* text = Find(key);
    return text ? *text == "1" : defaultValue;
}
int AppProperty::Get(const PropertyKey& key, int defaultValue)
{
    return NumberOf(key, defaultValue);
}
long long AppProperty::Get(const PropertyKey& key, long long defaultValue)
{
    return NumberOf(key, defaultValue);
}
double AppProperty::Get(const PropertyKey& key, double defaultValue)
{
    return NumberOf(key, defaultValue);
}
std::string AppProperty::Get(const PropertyKey& key, const std::string& defaultValue)
{
    const std::string* text = Find(key);
    return text ? *text : defaultValue;
}
// Without this overload a literal would pick the bool one, as a pointer converts to bool in
// preference to std::string.
std::string AppProperty::Get(const PropertyKey& key, const char* defaultValue)
{
    return Get(key, std::string(defaultValue));
}

void AppProperty::Set(const PropertyKey& key, bool value)
{
    // Both literals go to the const char* overload. If that were removed, this call would resolve
    // to the bool overload and recurse forever.
    Set(key, value ? "1" : "0");
}
void AppProperty::Set(const PropertyKey& key, int value)
{
    Set(key, engine::ToText(value));
}
void AppProperty::Set(const PropertyKey& key, long long value)
{
    Set(key, engine::ToText(value));
}
void AppProperty::Set(const PropertyKey& key, double value)
{
    Set(key, engine::ToText(value));
}
void AppProperty::Set(const PropertyKey& key, const std::string& value)
{
    PropertyStore::Instance().Set(key, value);
}
void AppProperty::Set(const PropertyKey& key, const char* value)
{
    Set(key, std::string(value));
}

std::string AppProperty::GetOrCreate(const PropertyKey& key, const std::string& value)
{
    if (!Has(key))
        Set(key, value);
    // Reads back what the store holds. If the store has refused the text because it isn't valid
    // UTF-8, the caller still gets `value`.
    return Get(key, value);
}
long long AppProperty::GetOrCreate(const PropertyKey& key, long long value)
{
    if (!Has(key))
        Set(key, value);
    // A stored text that can't be parsed isn't overwritten: with "abc" in the store, each call
    // returns its own `value`.
    return Get(key, value);
}

bool AppProperty::Has(const PropertyKey& key)
{
    return Find(key);
}
void AppProperty::Remove(const PropertyKey& key)
{
    PropertyStore::Instance().Remove(key.Key());
}

// ---------------------------------------------------------------- bulk access

template <class Condition> static AppProperty::PropertyBundle Load(Condition isWanted)
{
    AppProperty::PropertyBundle bundle;
    for (const auto& [stored, property] : PropertyStore::Instance().All())
        if (isWanted(property.key))
            bundle[stored] = property.value;
    return bundle;
}

AppProperty::PropertyBundle AppProperty::LoadValuesByTag(const std::string& tag)
{
    return Load([&](const PropertyKey& key) { return key.Tag == tag; });
}

AppProperty::PropertyBundle AppProperty::LoadValuesByUsage(PropertyUsage usage)
{
    return Load([&](const PropertyKey& key) { return key.Usage == usage; });
}

void AppProperty::RemoveAllWithTag(const std::string& tag)
{
    if (tag.empty())
        return Log::W("RemoveAllWithTag needs a tag", "AppProperty");
    // Iterates over a copy, as Remove erases from the map that Load goes through.
    for (const auto& [stored, value] : LoadValuesByTag(tag))
        PropertyStore::Instance().Remove(stored);
}

static bool HasSecret(const std::string& stored)
{
    // The parts may occur anywhere, since the stored key starts with its group:
    // "kivo@account_device" matches "account_device".
    return IsSecretName(stored) ||
           std::ranges::any_of(
               std::initializer_list{"account_saas_user", "account_device", "deleted_account_headers_"},
               [&](const char* part) { return stored.find(part) != stored.npos; });
}

AppProperty::PropertyBundle AppProperty::LoadAllProperties()
{
    PropertyBundle bundle = Load([](const PropertyKey&) { return true; });
    for (auto& [stored, value] : bundle)
        if (HasSecret(stored))
            value = ToSecretString(value, 2);
    return bundle;
}

engine::Task AppProperty::Initialize()
{
    // Goes through the static Prepare, because Instance() would block until the database is read.
    return PropertyStore::Prepare();
}

engine::Future<bool> AppProperty::Saved()
{
    // As the first access of all, this loads the properties before it waits for their changes.
    return PropertyStore::Instance().Saved();
}

} // namespace sdk
