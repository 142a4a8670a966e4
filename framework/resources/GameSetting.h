#pragma once

#include "engine/assets/Data.h"
#include "framework/core/UsingEngine.h"
#include <optional>
#include <vector>

namespace game
{

enum class PlayMode { Simulation, Offline, Host, Web };

// An asset package of the game. `packageVersion` is the version that ships with the build, if there is one.
struct BuiltinPackageElement
{
    std::string packageName;
    PlayMode playMode = PlayMode::Offline;
    std::string generation; // content generation, see RemoteServices
    std::string packageVersion;

    void Fields(auto& field)
    {
        field("packageName", packageName), field("playMode", playMode);
        field("generation", generation), field("packageVersion", packageVersion);
    }
};

// Publisher names and signing ids, used to package the app for a store. Passwords are never stored here.
struct PlatformSetting
{
    std::string package, company, productName;
    std::string keyStoreFilePath, keyaliasName;
    std::string appleDeveloperTeamID;

    void Fields(auto& field)
    {
        field("package", package), field("company", company), field("productName", productName);
        field("keyStoreFilePath", keyStoreFilePath), field("keyaliasName", keyaliasName);
        field("appleDeveloperTeamID", appleDeveloperTeamID);
    }
};

// Only for build tools: the game's version is sdk::AppVersion.
struct AppInfo
{
    std::string appVersion, appBuildCode;

    void Fields(auto& field) { field("appVersion", appVersion), field("appBuildCode", appBuildCode); }
};

struct BuiltinInfo
{
    std::string key, value;

    void Fields(auto& field) { field("key", key), field("value", value); }
};

// The build config, read from assets/Resources/GameSetting.json.
struct GameSetting
{
    PlatformSetting platformSetting;
    AppInfo appInfo;
    std::vector<BuiltinPackageElement> builtinPackageList;
    std::string defaultPackageName;
    std::vector<BuiltinInfo> builtinInfo; // other settings, as key-value pairs
    std::string hostUrl;                  // base URL of the game server
    std::string cdnUrl, cdnUrlFallback;   // of the content server (CDN); use GetCdnUrl to read them
    std::vector<std::string> AssociateDomains;
    int headKey = 0, tailKey = 0; // keys for package files, see EncryptoHTXOR; 0: not encrypted

    // Returns nullptr if there is no such package. An empty name means the default package.
    const BuiltinPackageElement* GetDefaultPackageElement(std::string packageName = "") const;
    bool HasDefaultPlayMode(const std::string& packageName) const;
    void SetDefaultPackagePlayMode(const BuiltinPackageElement& element); // adds or replaces it
    void ClearDefaultPlayMode() { builtinPackageList.clear(); }
    void UseDefaultPackage(); // makes "DefaultPackage" the only package

    // Return the URL last set on this device, otherwise the one from the build config.
    std::string GetCdnUrl() const;
    std::string GetCdnUrlFallback() const;
    void SetCdnUrl(const std::string& cdn);
    void SetCdnUrlFallback(const std::string& cdnFallback);

    std::optional<std::string> GetBuiltInInfo(const std::string& key) const;
    void ClearBuiltInInfo() { builtinInfo.clear(); }

    void Fields(auto& field)
    {
        field("platformSetting", platformSetting), field("appInfo", appInfo);
        field("builtinPackageList", builtinPackageList), field("defaultPackageName", defaultPackageName);
        field("builtinInfo", builtinInfo), field("hostUrl", hostUrl);
        field("cdnUrl", cdnUrl), field("cdnUrlFallback", cdnUrlFallback);
        field("AssociateDomains", AssociateDomains);
        field("headKey", headKey), field("tailKey", tailKey);
    }
};

} // namespace game
