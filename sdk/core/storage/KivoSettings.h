#pragma once

#include "engine/tree/Service.h"
#include "sdk/core/storage/SettingData.h"

namespace sdk
{

// Settings that all apps have (sound, music, vibration, debug mode), and the history of the install:
// versions, time of the first install, days of use.
class KivoSettings : public engine::Service
{
public:
    static KivoSettings& Instance() { return engine::The<KivoSettings>(); }
    KivoSettings(); // records a new version, and counts each day of use

    // Stays on until --kivo_debug=false. Also turned on by the ten taps in the settings.
    SettingData<bool> DebugMode{PropertyKey::DeviceScopeSetting("debug_mode"), false};
    SettingData<bool> SoundEffect{PropertyKey::DeviceScopeSetting("sound_effect"), true};
    SettingData<bool> Music{PropertyKey::DeviceScopeSetting("music"), true};
    SettingData<bool> Vibration{PropertyKey::DeviceScopeSetting("vibration"), true};

    SettingData<std::string> Version{PropertyKey::Setting("version", "VersionAudit"), ""};
    SettingData<std::string> BuildNumber{PropertyKey::Setting("build_number", "VersionAudit"), ""};
    SettingData<std::string> FirstInstallVersion{
        PropertyKey::Setting("first_install_version", "VersionAudit"), ""};

    long long FirstInstallTime = 0; // Unix ms
    int LifetimeDays = 0;           // number of days on which the app was started, without the first

private:
    void SyncVersion();
    void AuditVersion(const std::string& current);
    void CountDay();
};

} // namespace sdk
