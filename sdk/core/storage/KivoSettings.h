#pragma once

#include "engine/core/Service.h"
#include "sdk/core/storage/SettingData.h"

namespace sdk
{

// The switches that every app of the maker has, and which version is installed. `BasicSettings` is the same
// thing.
class KivoSettings : public engine::Service
{
public:
    static KivoSettings& Instance() { return engine::The<KivoSettings>(); }
    KivoSettings(); // notes a new version, and another day

    SettingData<bool> DebugMode{PropertyKey::DeviceScopeSetting("debug_mode"), false}; // --kivo_debug sets it
    SettingData<bool> SoundEffect{PropertyKey::DeviceScopeSetting("sound_effect"), true};
    SettingData<bool> Music{PropertyKey::DeviceScopeSetting("music"), true};
    SettingData<bool> Vibration{PropertyKey::DeviceScopeSetting("vibration"), true};

    SettingData<std::string> Version{PropertyKey::Setting("version", "VersionAudit"), ""};
    SettingData<std::string> BuildNumber{PropertyKey::Setting("build_number", "VersionAudit"), ""};
    SettingData<std::string> FirstInstallVersion{
        PropertyKey::Setting("first_install_version", "VersionAudit"), ""};

    long long FirstInstallTime = 0; // Unix ms
    int LifetimeDays = 0;           // on which the app was started

private:
    void SyncVersion();
    void AuditVersion(const std::string& current);
    void CountDay();
};

} // namespace sdk
