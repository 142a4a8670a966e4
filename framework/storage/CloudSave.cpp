/*
 * Exchanges the player's stored values with the storage server as one JSON document with a version
 * number. UploadStorage collects the values by type through GetRemoteData, sends them with the
 * local version and stores the version that the server answers with. DownloadStorage goes the
 * other way and replaces the local values, between beforeDataChange and afterDataChange. Both wait
 * for the server, and the player can change meanwhile, so they remember whose data the request was
 * for.
 */
#include "engine/host/Preferences.h"
#include "framework/App.h"
#include "framework/events/Define.h"
#include "framework/resources/GameSettingData.h"
#include "framework/storage/LocalStorageKit.h"
#include "framework/utility/Json.h"
#include "framework/web/HttpKit.h"
#include "sdk/core/storage/AppProperty.h"
#include "sdk/core/values/IdUtils.h"

// Cloud save: the part of LocalStorageKit that talks to the storage server.
namespace game
{

struct StorageData
{
    std::map<std::string, std::string> stringData;
    std::map<std::string, int> intData;
    std::map<std::string, float> floatData;
    std::map<std::string, bool> boolData;

    void Fields(auto& field)
    {
        field("stringData", stringData), field("intData", intData);
        field("floatData", floatData), field("boolData", boolData);
    }
};

struct RemoteStorageData
{
    // Optional, so that a missing version can be told from version 0.
    std::optional<int> storage_version;
    // ParseCloudSave accepts an answer without it: an upload needs only the version, while
    // DownloadStorage checks for the data itself.
    std::optional<StorageData> data;

    void Fields(auto& field) { field("storage_version", storage_version), field("data", data); }
};

static std::string CloudSaveUrl()
{
    return GameSettingData::GetHost() + "/idle/storage/storage";
}

// Throws if the response is incomplete: using it would erase the local data, or the server's copy with the
// next upload. The exception text contains none of the values.
static RemoteStorageData ParseCloudSave(HttpKit::Json& answer)
{
    RemoteStorageData remote;
    if (!FromJson(answer["data"].text, remote).error.empty() || !remote.storage_version)
        throw std::runtime_error("the storage server sent no data that can be read");
    return remote;
}

int LocalStorageKit::GetStorageVersion() const
{
    return GetData(STORAGE_VERSION_KEY, 0);
}

void LocalStorageKit::SetStorageVersion(int version)
{
    SetData(STORAGE_VERSION_KEY, version);
    LogKit::E("更新Storage Version：" + ToText(version));
}

std::string LocalStorageKit::GetDeviceId() const
{
    return sdk::AppProperty::GetOrCreate(sdk::PropertyKey::DeviceScopeGeneral("device_id"),
                                         sdk::IdUtils::UuidV4());
}

RemoteStorageData LocalStorageKit::GetRemoteData() const
{
    StorageData data;
    // Only keys with an entry in _key2Type are uploaded. The type recorded there decides which of
    // the four maps gets the value, and a key without a stored value is sent with the default
    // given here.
    for (const auto& [key, type] : _key2Type)
        switch (type)
        {
        case TypeEnum::Int:
            data.intData[key] = GetData(key, 0);
            break;
        case TypeEnum::Float:
            data.floatData[key] = GetData(key, 0.f);
            break;
        case TypeEnum::String:
            data.stringData[key] = GetData(key, "");
            break;
        case TypeEnum::Bool:
            data.boolData[key] = GetData(key, false);
            break;
        }
    return {GetStorageVersion(), data};
}

Task LocalStorageKit::UploadStorage()
{
    // The values are collected before the wait, so changes made during the request are not part of
    // this upload.
    const HttpKit::PostData postData{{"data", Utility::Json::Serialize(GetRemoteData())}};
    // Both are taken before the wait, while they still belong to the player whose data is sent.
    const std::string player = _playerID, versionKey = AppendID(STORAGE_VERSION_KEY);
    HttpKit::Json answer = co_await App::Http->PostJsonWithDecrypto(CloudSaveUrl(), postData);
    const std::string code = answer["err_code"].text;
    if (code == "0")
    {
        // Throws if the answer has no version, and the local version then stays as it was.
        const int version = *ParseCloudSave(answer).storage_version;
        // The version belongs to the player who uploaded. If A uploads and B is set before the
        // answer arrives, it is saved under A's key, and B's version stays untouched.
        if (_playerID == player)
            SetStorageVersion(version);
        else // another player was set before the server responded
            Preferences::Set(versionKey, version);
    }
    else if (code == "1")
        LogKit::E("参数错误");
    else if (code == "2" || code == "3")
    {
        LogKit::E("token 失效或过期，重新获取token");
        // The upload is not repeated here: whoever handles the event has to start it again.
        App::Event->DispatchEvent(Define::Event::GATEWAY_TOKEN_INVALID);
    }
    else if (code == "4")
        LogKit::E("存在更高版本，设置失败");
    else if (code == "5")
        LogKit::E("Authorization 不存在");
}

// Everything that can be wrong with the answer is checked before the first local change, so a bad
// one leaves the local data as it was.
Task LocalStorageKit::DownloadStorage()
{
    const std::string player = _playerID;
    HttpKit::Json answer = co_await App::Http->GetJsonWithDecrypto(CloudSaveUrl());
    // Without this check, the values of the former player would be written into the storage of the
    // new one.
    if (_playerID != player)
        throw std::runtime_error("another player was set before the storage server responded");
    // Unlike the failures that throw, an error code is only logged and the task completes
    // normally. Completion alone thus doesn't mean that data was replaced; STORAGE_UPDATE_COMPLETE
    // is sent only in that case.
    if (const std::string& code = answer["err_code"].text; code != "0")
    {
        LogKit::E(code);
        co_return;
    }
    const RemoteStorageData remote = ParseCloudSave(answer);
    if (!remote.data)
        throw std::runtime_error("the storage server has no copy");

    beforeDataChange();
    // Forgets the keys of the old data, as GetRemoteData would otherwise upload keys that the
    // server's copy doesn't have.
    _key2Type.clear();
    auto set = [this](const auto& values) {
        for (const auto& [key, value] : values)
            SetData(key, value);
    };
    set(remote.data->intData);
    set(remote.data->floatData);
    set(remote.data->stringData);
    set(remote.data->boolData);
    // Set after the values: if it came first and SetData then threw, old values would be marked
    // with the new version.
    SetStorageVersion(*remote.storage_version);
    LogKit::I("本地更新Storage完成");
    afterDataChange();
    App::Event->DispatchEvent(Define::Event::STORAGE_UPDATE_COMPLETE);
}

} // namespace game
