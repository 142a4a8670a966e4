#include "sdk/core/storage/AppVersion.h"

#include "engine/assets/Assets.h"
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
    std::istringstream parts(text.substr(0, text.find_last_not_of(" \r\n") + 1));
    for (std::string* part : {&version.Version, &version.BuildNumber})
        if (std::string given; std::getline(parts, given, '-') && !given.empty())
            *part = given;
    return version;
}

} // namespace sdk
