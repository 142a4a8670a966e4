#include "engine/host/Preferences.h"
#include <map>
#include <variant>

namespace engine
{

static std::map<std::string, std::variant<int, float, std::string>> kept;

template <class Value> static Value Find(const std::string& key, Value otherwise)
{
    auto found = kept.find(key);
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
    kept[key] = int(value);
}
void Preferences::Set(const std::string& key, int value)
{
    kept[key] = value;
}
void Preferences::Set(const std::string& key, float value)
{
    kept[key] = value;
}
void Preferences::Set(const std::string& key, const std::string& value)
{
    kept[key] = value;
}
void Preferences::Set(const std::string& key, const char* value)
{
    kept[key] = std::string(value);
}

} // namespace engine
