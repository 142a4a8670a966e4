#pragma once

#include <string>

namespace sdk
{

// Version and build number of the app, "1.0.0-26121958", from the asset Resources/build_info.txt.
struct AppVersion
{
    std::string Version = "1.0.0", BuildNumber = "1";

    static AppVersion Load();
    static AppVersion Parse(const std::string& text); // missing parts keep their defaults

    std::string ToText() const { return Version + "-" + BuildNumber; }
};

} // namespace sdk
