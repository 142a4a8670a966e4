#pragma once

#include "engine/assets/Data.h"
#include "framework/core/Names.h"
#include <optional>
#include <vector>

namespace game
{

enum class PlayMode { Simulation, Offline, Host, Web };

// A package of assets that the game knows, and what of it is shipped with this build.
struct BuiltinPackageElement
{
    std::string packageName;
    PlayMode playMode = PlayMode::Offline;
    std::string generation; // of the content
    std::string packageVersion;

    void Fields(auto& field)
    {
        field("packageName", packageName), field("playMode", playMode);
        field("generation", generation), field("packageVersion", packageVersion);
    }
};

// The maker's names and ids. Read when it is packed for a shop; the passwords of its keys are never written
// here.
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

// What is decided when the game is built: assets/Resources/GameSetting.json.
struct GameSetting
{
    PlatformSetting platformSetting;
    AppInfo appInfo;
    std::vector<BuiltinPackageElement> builtinPackageList;
    std::string defaultPackageName;
    std::vector<BuiltinInfo> builtinInfo; // whatever else a build wants to say
    std::string hostUrl;                  // of the gateway
    std::string cdnUrl, cdnUrlFallback;   // of the content server; to be read by GetCdnUrl
    std::vector<std::string> AssociateDomains;
    int headKey = 0, tailKey = 0; // of package files, see EncryptoHTXOR; 0: they are not scrambled

    // None when there is no such package. An empty name is the default package.
    const BuiltinPackageElement* GetDefaultPackageElement(std::string packageName = "") const;
    bool HasDefaultPlayMode(const std::string& packageName) const;
    void SetDefaultPackagePlayMode(const BuiltinPackageElement& element); // in place of the one of that name
    void ClearDefaultPlayMode() { builtinPackageList.clear(); }
    void UseDefaultPackage(); // the one that every build has

    // As last set on this device, or else by the build.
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
