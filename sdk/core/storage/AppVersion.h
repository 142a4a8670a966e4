#pragma once

#include <string>

namespace sdk
{

// "1.0.0-26121958": the version of the app and its build, from the asset "build_info". It is
// `KivoAppVersion`, too.
struct AppVersion
{
    std::string Version = "1.0.0", BuildNumber = "1";

    static AppVersion Load();
    static AppVersion Parse(const std::string& text); // what is missing keeps its default

    std::string ToText() const { return Version + "-" + BuildNumber; }
};

} // namespace sdk
