#include "sdk/core/storage/AppProperty.h"

#include "engine/host/Preferences.h"

namespace sdk
{

namespace Preferences = engine::Preferences;

static std::string KeyOf(const std::string& name)
{
    return "kivo@" + name;
}

template <class Value> static void Keep(const std::string& name, const Value& value)
{
    Preferences::Set(KeyOf(name), value);
    Preferences::SaveAfterFrame();
}

bool AppProperty::GetBool(const std::string& name, bool otherwise)
{
    return Preferences::Get(KeyOf(name), otherwise);
}
std::string AppProperty::GetString(const std::string& name, const std::string& otherwise)
{
    return Preferences::Get(KeyOf(name), otherwise.c_str());
}

void AppProperty::SetBool(const std::string& name, bool value)
{
    Keep(name, value);
}
void AppProperty::SetString(const std::string& name, const std::string& value)
{
    Keep(name, value);
}

} // namespace sdk
