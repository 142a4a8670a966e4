#pragma once

#include <string>

namespace sdk
{

enum class PropertyUsage { General, Setting };
// Stored with the property, but without effect: an installation has one account.
enum class PropertyScope { Isolation, Device };

// Key of a stored property. Group and Name identify it. Tag, Usage and Scope are stored with it, and the
// first Set decides them. Define one constant for each key, next to the code that uses it. Apps use a group
// of their own: "kivo" has the SDK's properties, with names like "version" and "music".
struct PropertyKey
{
    std::string Name;
    std::string Tag = {}; // properties with the same tag can be loaded and removed together
    std::string Group = "kivo";
    PropertyUsage Usage = PropertyUsage::General;
    PropertyScope Scope = PropertyScope::Isolation;

    std::string Key() const { return Group + "@" + Name; } // key in the database

    static PropertyKey General(std::string name, std::string tag = "", std::string group = "kivo")
    {
        return {std::move(name), std::move(tag), std::move(group)};
    }
    static PropertyKey Setting(std::string name, std::string tag = "", std::string group = "kivo")
    {
        return {std::move(name), std::move(tag), std::move(group), PropertyUsage::Setting};
    }
    static PropertyKey DeviceScopeGeneral(std::string name, std::string tag = "", std::string group = "kivo")
    {
        return {std::move(name), std::move(tag), std::move(group), PropertyUsage::General,
                PropertyScope::Device};
    }
    static PropertyKey DeviceScopeSetting(std::string name, std::string tag = "", std::string group = "kivo")
    {
        return {std::move(name), std::move(tag), std::move(group), PropertyUsage::Setting,
                PropertyScope::Device};
    }
};

} // namespace sdk
