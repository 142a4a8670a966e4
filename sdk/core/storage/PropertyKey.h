#pragma once

#include <string>

namespace sdk
{

enum class PropertyUsage { General, Setting };
enum class PropertyScope { Isolation, Device }; // of the account, or of whoever plays on this device

// Names a property of the store. Group and name find it; the rest says what it belongs to, and who names a
// property first decides that. Make one constant of each and put it beside its user.
struct PropertyKey
{
    std::string Name;
    std::string Tag = {}; // all with the same one can be read and removed together
    std::string Group = "kivo";
    PropertyUsage Usage = PropertyUsage::General;
    PropertyScope Scope = PropertyScope::Isolation;

    std::string Key() const { return Group + "@" + Name; } // as it is stored

    static PropertyKey General(std::string name, std::string tag = "")
    {
        return {std::move(name), std::move(tag)};
    }
    static PropertyKey Setting(std::string name, std::string tag = "")
    {
        return {std::move(name), std::move(tag), "kivo", PropertyUsage::Setting};
    }
    static PropertyKey DeviceScopeGeneral(std::string name, std::string tag = "")
    {
        return {std::move(name), std::move(tag), "kivo", PropertyUsage::General, PropertyScope::Device};
    }
    static PropertyKey DeviceScopeSetting(std::string name, std::string tag = "")
    {
        return {std::move(name), std::move(tag), "kivo", PropertyUsage::Setting, PropertyScope::Device};
    }
};

} // namespace sdk
