#include "engine/host/Preferences.h"

#include "assets/Json.h"
#include "engine/core/Log.h"
#include "engine/core/Service.h"
#include "engine/host/Device.h"
#include "engine/host/Files.h"
#include "host/Writer.h"
#include "tasks/Workers.h"
#include <cmath>
#include <map>
#include <sstream>
#include <variant>

namespace engine
{

using Kept = std::variant<int, float, std::string>;

static std::map<std::string, Kept> kept;
static std::optional<std::string> folder; // that they were read from
static std::string saved;                 // the text that stands there, or soon will

// A float always has a point or an exponent, which tells it from an int. JSON has no infinity: that is a text in
// a list.
static Json ToJson(const Kept& value)
{
    if (const auto* whole = std::get_if<int>(&value))
        return *whole;
    if (const auto* text = std::get_if<std::string>(&value))
        return *text;
    float number = std::get<float>(value);
    return std::isfinite(number) ? Json(Shortened(number)) : Json::array({std::to_string(number)});
}

static std::optional<Kept> FromJson(const Json& json)
{
    if (json.is_string())
        return json.get<std::string>();
    if (json.is_number_integer() && json.get<double>() == json.get<int>())
        return json.get<int>();
    if (json.is_number_float())
        return json.get<float>();
    if (json.is_array() && json.size() == 1 && json[0].is_string())
        return std::strtof(json[0].get<std::string>().c_str(), nullptr);
    return {};
}

static std::string Print()
{
    Json all = Json::object();
    for (const auto& [key, value] : kept)
        all[key] = ToJson(value);
    return all.dump(0, ' ', false, Json::error_handler_t::replace) + "\n";
}

// Keeps what makes sense. False when anything does not.
static bool Take(const std::string& text)
{
    Json all = Json::parse(text, nullptr, false);
    if (!all.is_object())
        return false;
    size_t taken = 0;
    for (const auto& [key, json] : all.items())
        if (std::optional<Kept> value = FromJson(json))
        {
            kept[key] = *value;
            ++taken;
        }
    return taken == all.size();
}

// Each value has a line of its own, so damage takes no more than the lines that it hits.
static void TakeLines(const std::string& text)
{
    std::istringstream lines(text);
    for (std::string line; std::getline(lines, line);)
        Take("{" + line.substr(0, line.find_last_not_of(",\r") + 1) + "}");
}

static void Rescue(const std::string& file, const std::string& text)
{
    TakeLines(text);
    saved.clear();
    try
    {
        Log::Error("the preferences are damaged and now stand in " + Files::SetAside(file) + "; " +
                   std::to_string(kept.size()) + " of their values could be read");
    }
    catch (const std::exception& error)
    {
        Log::Error(error.what());
    }
}

void Preferences::Load()
{
    The<Writer>().Finish();
    folder = ThisDevice().dataFolder;
    kept.clear();
    std::string file = *folder + "/preferences.json";
    if (!folder->empty() && Files::Exists(file))
    {
        std::string text = Files::Read(file).value_or("");
        if (!Take(text))
            return Rescue(file, text);
    }
    saved = Print();
}

void Preferences::Save()
{
    if (!folder || folder->empty())
        return;
    Writer& writer = The<Writer>();
    std::string text = Print();
    if (text == saved && !writer.HasFailed())
        return;
    saved = text;
    writer.Write(*folder + "/preferences.json", std::move(text));
    if (FramesWait())
        writer.Finish();
}

static std::map<std::string, Kept>& All()
{
    if (folder != ThisDevice().dataFolder)
        Preferences::Load();
    return kept;
}

template <class Value> static Value Find(const std::string& key, Value otherwise)
{
    auto found = All().find(key);
    auto* value = found == kept.end() ? nullptr : std::get_if<Value>(&found->second);
    return value ? *value : otherwise;
}

bool Preferences::Get(const std::string& key, bool otherwise)
{
    return Find<int>(key, otherwise);
}
int Preferences::Get(const std::string& key, int otherwise)
{
    return Find(key, otherwise);
}
float Preferences::Get(const std::string& key, float otherwise)
{
    return Find(key, otherwise);
}
std::string Preferences::Get(const std::string& key, const char* otherwise)
{
    return Find(key, std::string(otherwise));
}

void Preferences::Set(const std::string& key, bool value)
{
    All()[key] = int(value);
}
void Preferences::Set(const std::string& key, int value)
{
    All()[key] = value;
}
void Preferences::Set(const std::string& key, float value)
{
    All()[key] = value;
}
void Preferences::Set(const std::string& key, const std::string& value)
{
    All()[key] = value;
}
void Preferences::Set(const std::string& key, const char* value)
{
    All()[key] = std::string(value);
}

bool Preferences::Has(const std::string& key)
{
    return All().contains(key);
}
void Preferences::Remove(const std::string& key)
{
    All().erase(key);
}

} // namespace engine
