/*
 * Brings the install history up to date whenever KivoSettings is constructed. It applies the debug
 * option, compares the installed version with the stored one, and then counts the day. All results
 * go through AppProperty, so the next start compares against them.
 */
#include "sdk/core/storage/KivoSettings.h"

#include "engine/tasks/Clock.h"
#include "sdk/core/log/Log.h"
#include "sdk/core/log/Secrets.h"
#include "sdk/core/start/LaunchArgsService.h"
#include "sdk/core/storage/AppVersion.h"
#include "sdk/core/values/Dates.h"
#include "sdk/core/values/TextLists.h"

namespace sdk
{

static PropertyKey Audit(const char* name)
{
    return PropertyKey::General(name, "VersionAudit");
}

KivoSettings::KivoSettings()
{
    const auto loaded = AppProperty::LoadValuesByUsage(PropertyUsage::Setting);
    Log::D("Refresh bundle " + RedactSecrets(engine::ToJson(loaded)));
    if (std::optional<bool> option = LaunchArgsService::GetBool("kivo_debug"))
        DebugMode.Set(*option);
    SyncVersion();
    FirstInstallTime = AppProperty::GetOrCreate(Audit("first_install_time"), engine::Clock::UnixMs());
    CountDay();
}

void KivoSettings::SyncVersion()
{
    const AppVersion installed = AppVersion::Load();
    // Logged before the new values are set, to show both. At the first start the left side is just
    // "-".
    Log::D("VERSION: " + Version.Get() + "-" + BuildNumber.Get() + " => " + installed.ToText());
    Version.Set(installed.Version);
    BuildNumber.Set(installed.BuildNumber);
    // Must come before AuditVersion, which starts the history with this value.
    if (FirstInstallVersion.Get().empty())
        FirstInstallVersion.Set(installed.ToText());
    AuditVersion(installed.ToText());
}

// Appends a version to the list of installed versions, which holds the latest 15.
static std::string AppendToHistory(const std::string& before, const std::string& next)
{
    constexpr size_t MaxVersions = 15;
    auto history = PipeSeparatedStringList::Parse(before);
    history.Items.push_back(next);
    // One erase is enough, as each call adds one entry: 15 become 16, and the oldest goes.
    if (history.Items.size() > MaxVersions)
        history.Items.erase(history.Items.begin());
    return history.ToText();
}

void KivoSettings::AuditVersion(const std::string& current)
{
    const PropertyKey latestKey = Audit("latest_install_version");
    const PropertyKey historyKey = PropertyKey::DeviceScopeGeneral("previous_installed_version");
    // A first start stores `current` and gets it back, so it returns below without a history.
    // After an update from 1.0.0-1 to 1.1.0-2 this yields 1.0.0-1, and the history becomes those
    // two, in that order.
    const std::string latest = AppProperty::GetOrCreate(latestKey, current);
    if (latest == current)
        return;
    AppProperty::Set(latestKey, current);
    AppProperty::Set(Audit("prev_install_version"), latest);
    AppProperty::Set(historyKey,
                     AppendToHistory(AppProperty::Get(historyKey, FirstInstallVersion.Get()), current));
}

void KivoSettings::CountDay()
{
    const PropertyKey dateKey = PropertyKey::General("latest_lt_date"),
                      daysKey = PropertyKey::General("lt_days");
    const long long today = DateTimeUtils::yyyyMMddUtcNum();
    LifetimeDays = AppProperty::Get(daysKey, 0);
    // The first start stores today's date and leaves the count at 0. Later, a different UTC date
    // adds one, whatever the gap: starts on 20250101, 20250102 and 20250105 give 0, 1 and 2. An
    // earlier date, after the clock was set back, counts too.
    if (AppProperty::GetOrCreate(dateKey, today) == today)
        return;
    AppProperty::Set(daysKey, ++LifetimeDays);
    AppProperty::Set(dateKey, today);
}

} // namespace sdk
