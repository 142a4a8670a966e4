/*
 * Splits the app's build info text into a version and a build number.
 */
#include "sdk/core/storage/AppVersion.h"

#include "engine/assets/Assets.h"
#include "engine/values/Texts.h"
#include <sstream>

namespace sdk
{

AppVersion AppVersion::Load()
{
    return Parse(engine::Assets::Bytes("Resources/build_info.txt"));
}

AppVersion AppVersion::Parse(const std::string& text)
{
    AppVersion version;
    std::istringstream parts(engine::Trim(text));
    // "2.3.0-45-x" gives "2.3.0" and "45" and ignores the rest; "-45" keeps the default version
    // and sets only the build number.
    for (std::string* part : {&version.Version, &version.BuildNumber})
        if (std::string given; std::getline(parts, given, '-') && !given.empty())
            *part = given;
    return version;
}

} // namespace sdk
