/*
 * Keeps typed values by key in memory and in a JSON file in the data folder. Getters and setters
 * go through Values, which loads the file when the data folder is new or has changed. Set and
 * Remove change only the map; Save hands its text to the FileWriter, either directly or, after
 * SaveAfterFrame, when SavePreferencesIfDue is called. Changes that Save hasn't seen are lost if
 * the folder changes, since Load clears the map.
 */
#include "engine/host/Preferences.h"

#include "assets/Json.h"
#include "engine/host/Device.h"
#include "engine/host/FileWriter.h"
#include "engine/host/Files.h"
#include "engine/host/Log.h"
#include "engine/tree/Service.h"
#include "engine/values/Texts.h"
#include "host/SavePreferences.h"
#include <cmath>
#include <limits>
#include <sstream>

namespace engine
{

using Preferences::StoredValue;

namespace
{
struct Store
{
    std::map<std::string, StoredValue> values;
    std::optional<std::string> folder; // data folder of the loaded values; nullopt: not loaded yet
    std::string saved;                 // content of the file, once pending writes are done
    bool isSaveDue = false;
    FileWriter& writer = FileWriter::Instance(); // created before the store, so destroyed after it
};
} // namespace

static Store& TheStore()
{
    return The<Store>();
}

// ---------------------------------------------------------------- file format

// A float is written with a point or an exponent, which tells it from an int. Infinity and NaN don't exist
// in JSON, so they are written as a string in a list: ["inf"].
static Json ToJson(const StoredValue& value)
{
    if (const auto* whole = std::get_if<int>(&value))
        return *whole;
    if (const auto* text = std::get_if<std::string>(&value))
        return *text;
    float number = std::get<float>(value);
    return std::isfinite(number) ? Json(ShortestDouble(number)) : Json::array({std::to_string(number)});
}

static std::optional<StoredValue> FromJson(const Json& json)
{
    if (json.is_string())
        return json.get<std::string>();
    // Integers beyond the range of int are refused: 3000000000 would become -1294967296, which
    // differs from it.
    if (json.is_number_integer() && json.get<double>() == json.get<int>())
        return json.get<int>();
    if (json.is_number_float())
        return json.get<float>();
    if (json.is_array() && json.size() == 1 && json[0].is_string())
        return std::strtof(json[0].get<std::string>().c_str(), nullptr);
    return {};
}

// Writes one value per line, so that only the damaged lines of a damaged file are lost.
static std::string Serialize(const std::map<std::string, StoredValue>& values)
{
    // `replace` substitutes invalid UTF-8, for which `dump` would throw otherwise.
    auto print = [](const Json& json) { return json.dump(-1, ' ', false, Json::error_handler_t::replace); };
    std::string text = "{";
    for (const auto& [key, value] : values)
        text += (text == "{" ? "\n" : ",\n") + print(key) + ": " + print(ToJson(value));
    return text + "\n}\n";
}

// Adds the valid values of a JSON object to `values`. Returns false if anything in the text is invalid.
static bool ReadValues(const std::string& text, std::map<std::string, StoredValue>& values)
{
    Json all;
    try
    {
        all = ParseJson(text);
    }
    catch (const std::exception&)
    {
        return false;
    }
    if (!all.is_object())
        return false;
    size_t count = 0;
    for (const auto& [key, json] : all.items())
        if (std::optional<StoredValue> value = FromJson(json))
        {
            // Valid entries are kept even if others make the result false.
            values[key] = *value;
            ++count;
        }
    return count == all.size();
}

// Reads each line as an object of its own: `"a": 1,` loses its comma and becomes `{"a": 1}`.
// Damaged lines, and those with a single brace, fail to parse and add nothing.
static void ReadValuesByLine(const std::string& text, std::map<std::string, StoredValue>& values)
{
    std::istringstream lines(text);
    for (std::string line; std::getline(lines, line);)
        ReadValues("{" + line.substr(0, line.find_last_not_of(",\r") + 1) + "}", values);
}

// ---------------------------------------------------------------- loading and saving

static std::string FileIn(const std::string& folder)
{
    return folder + "/preferences.json";
}

static void BackUp(const std::string& file, size_t rescued)
{
    try
    {
        Log::Error("the preferences are damaged; they are backed up as " + Files::BackUp(file) + ", and " +
                   std::to_string(rescued) + " of their values could be read");
    }
    catch (const std::exception& error)
    {
        Log::Error(error.what());
    }
}

void Preferences::Load()
{
    Store& store = TheStore();
    // The read below would miss a write that is still pending.
    store.writer.Finish();
    store.values.clear();
    store.folder = ThisDevice().dataFolder;
    std::string file = FileIn(*store.folder);
    std::string text = Files::Read(file).value_or("");
    // No folder and no file both count as good, as there is nothing to back up then.
    bool isGood = store.folder->empty() || !Files::Exists(file) || ReadValues(text, store.values);
    // The values are serialized again rather than compared with the file's text, so a different
    // formatting alone causes no write. An empty string differs from any serialized text, so that
    // Save below does write.
    store.saved = isGood ? Serialize(store.values) : "";
    if (isGood)
        return;
    ReadValuesByLine(text, store.values);
    BackUp(file, store.values.size());
    Save(); // replaces the damaged file
}

void Preferences::Save()
{
    Store& store = TheStore();
    if (store.folder.value_or("").empty())
        return;
    std::string file = FileIn(*store.folder), text = Serialize(store.values);
    // `saved` is set before the background write ends, so an equal text is written again if that
    // write has failed.
    if (text == store.saved && !store.writer.HasFailed(file))
        return;
    store.saved = text;
    store.writer.Write(file, std::move(text));
}

// Sets only a flag, so many calls in a frame lead to one Save.
void Preferences::SaveAfterFrame()
{
    TheStore().isSaveDue = true;
}

void SavePreferencesIfDue()
{
    if (std::exchange(TheStore().isSaveDue, false))
        Preferences::Save();
}

// ---------------------------------------------------------------- values

static std::map<std::string, StoredValue>& Values()
{
    // `folder` is nullopt before the first load, which differs from any path, even an empty one.
    if (TheStore().folder != ThisDevice().dataFolder)
        Preferences::Load();
    return TheStore().values;
}

static std::optional<double> ParseNumber(const StoredValue& value)
{
    if (const auto* whole = std::get_if<int>(&value))
        return *whole;
    if (const auto* number = std::get_if<float>(&value))
        return *number;
    return ParseNumber<double>(std::get<std::string>(value));
}

// Converts a value that is stored as another type: the int 5 reads as the text "5", and the float
// 3.7 as the int 3. Numbers out of range give nullopt, such as 1e10 for an int, as the cast would
// be undefined. NaN does so for an int too, because its comparison is false.
template <class Value> static std::optional<Value> As(const StoredValue& kept)
{
    if (const auto* value = std::get_if<Value>(&kept))
        return *value;
    if constexpr (std::is_same_v<Value, std::string>)
        return ToJson(kept).dump();
    else
    {
        std::optional<double> number = ParseNumber(kept);
        constexpr double Max = std::numeric_limits<Value>::max();
        return number && std::abs(*number) <= Max ? std::optional(Value(*number)) : std::nullopt;
    }
}

template <class Value> static Value Find(const std::string& key, Value defaultValue)
{
    auto& values = Values();
    auto found = values.find(key);
    return found == values.end() ? defaultValue : As<Value>(found->second).value_or(defaultValue);
}

// A text that is not a number is not overwritten by one: it is kept under "KEY.unreadable".
template <class Number> static void SetNumber(const std::string& key, Number number)
{
    auto& values = Values();
    // This reference stays valid when the backup is inserted below, as a map doesn't move its
    // elements.
    StoredValue& kept = values[key];
    if (std::holds_alternative<std::string>(kept) && !As<Number>(kept))
    {
        const std::string backupKey = key + ".unreadable";
        Log::Error("the preference " + key + " gets a number, but held " + As<std::string>(kept).value() +
                   ", which now stands in " + backupKey);
        values[backupKey] = kept;
    }
    kept = number;
}

// A bool is stored as the int 0 or 1, and any int except 0 reads as true.
bool Preferences::Get(const std::string& key, bool defaultValue)
{
    return Find<int>(key, defaultValue);
}
int Preferences::Get(const std::string& key, int defaultValue)
{
    return Find(key, defaultValue);
}
float Preferences::Get(const std::string& key, float defaultValue)
{
    return Find(key, defaultValue);
}
std::string Preferences::Get(const std::string& key, const char* defaultValue)
{
    return Find(key, std::string(defaultValue));
}

void Preferences::Set(const std::string& key, bool value)
{
    SetNumber(key, int(value));
}
void Preferences::Set(const std::string& key, int value)
{
    SetNumber(key, value);
}
void Preferences::Set(const std::string& key, float value)
{
    SetNumber(key, value);
}
void Preferences::Set(const std::string& key, const std::string& value)
{
    Values()[key] = value;
}
// Without this overload a string literal would be taken as a bool, since C++ prefers that
// conversion to making a std::string.
void Preferences::Set(const std::string& key, const char* value)
{
    Values()[key] = std::string(value);
}

bool Preferences::Has(const std::string& key)
{
    return Values().contains(key);
}
void Preferences::Remove(const std::string& key)
{
    Values().erase(key);
}

// This is the live map: later calls of Set, Remove or Load show in it.
const std::map<std::string, StoredValue>& Preferences::All()
{
    return Values();
}

} // namespace engine
