/*
 * Compares version strings number by number. NumbersOf splits a version and throws if it is
 * malformed; CompareVersion catches that, logs it and answers false.
 */
#include "game/catalogs/VersionUtil.h"

#include "framework/core/LogKit.h"
#include "sdk/core/storage/AppVersion.h"
#include <charconv>
#include <stdexcept>
#include <vector>

namespace game
{

static std::vector<int> NumbersOf(const std::string& version)
{
    std::vector<int> parts;
    const char *at = version.data(), *end = at + version.size();
    for (;;)
    {
        int part = -1;
        auto [rest, error] = std::from_chars(at, end, part);
        // The number must be followed by a dot or the end, so "1.2b" fails. "1.10.2" gives 1, 10,
        // 2.
        if (error != std::errc() || part < 0 || (rest != end && *rest != '.'))
            break;
        parts.push_back(part);
        if (rest == end && parts.size() >= 2 && parts.size() <= 4)
            return parts;
        if (rest == end)
            break;
        // After a trailing dot, as in "1.2.", nothing is left to read and the next pass fails.
        at = rest + 1;
    }
    throw std::invalid_argument("\"" + version + "\" is not a valid version");
}

bool VersionUtil::CompareVersion(const std::string& curVersion, const std::string& targetVersion)
{
    try
    {
        // Vectors compare from left to right, so 1.9 is less than 1.10. If one version begins with
        // the other, the shorter is less: 1.2 < 1.2.0.
        return NumbersOf(curVersion) < NumbersOf(targetVersion);
    }
    catch (const std::exception& error)
    {
        LogKit::E(std::string("Version comparison failed: ") + error.what());
        return false;
    }
}

bool VersionUtil::IsCurrentVersionLessThan(const std::string& targetVersion)
{
    return CompareVersion(sdk::AppVersion::Load().Version, targetVersion);
}

} // namespace game
