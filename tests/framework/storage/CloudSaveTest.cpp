/*
 * Checks how local data is uploaded to and restored from a server, per player and with a version
 * number. A local web server gives the same prepared answer to whatever is asked and keeps the
 * last upload, which the tests decrypt and search. Player.Errors() also returns notices, such as
 * that of a new storage version, so an expected "error" can mean success. A request is answered
 * during the wait after it, which lets a test change the player in between.
 */
#include "AppPlayer.h"
#include "engine/host/Preferences.h"
#include "framework/events/Define.h"
#include "framework/resources/GameSettingData.h"
#include "framework/storage/LocalStorageKit.h"
#include "framework/utility/Json.h"
#include "framework/web/CryptoAES.h"
#include "kit/WebServer.h"

namespace game
{

struct CloudSaveTest : testing::Test
{
    AppPlayer player;
    // Declared before the server, whose callback uses both strings, so that they are destroyed
    // after it.
    std::string answer, asked;
    WebServer server{[this](const std::string& path) {
        asked = path;
        return WebServer::Page(answer);
    }};
    int invalidTokens = 0, updates = 0;

    CloudSaveTest()
    {
        // Lets the app start first; the settings and the event handlers are put in place after
        // that.
        player.Wait(0.5f);
        GameSettingData::Setting().hostUrl = server.url;
        // Key and initialization vector have 16 characters each, the block size of AES. Success()
        // and Sent() need them to be set.
        GameSettingData::Setting().builtinInfo = {{"aesKey", "0123456789abcdef"},
                                                  {"aesIv", "fedcba9876543210"}};
        using namespace Define::Event;
        App::Event->AddEvent(GATEWAY_TOKEN_INVALID, App::Instance, [this] { ++invalidTokens; });
        App::Event->AddEvent(STORAGE_UPDATE_COMPLETE, App::Instance, [this] { ++updates; });
    }
    ~CloudSaveTest() override { Scene::End(); }

    // Wraps data as the server does on success: the code is plain, the data encrypted.
    static std::string Success(const std::string& data)
    {
        return "{\"err_code\": 0, \"data\": \"" + CryptoAES::Encrypt(data) + "\"}";
    }

    // Uploads the storage. Returns the errors logged, which include some notices.
    std::vector<std::string> Upload()
    {
        App::LocalStorage->UploadStorage();
        player.Wait(0.1f);
        return player.Errors();
    }
    std::vector<std::string> Download()
    {
        App::LocalStorage->DownloadStorage();
        player.Wait(0.1f);
        return player.Errors();
    }

    // The request is kept with its headers, so the JSON starts after the blank line; the line
    // breaks before it are white space to the parser. The decrypted text is JSON again, with the
    // stored values in its field "data".
    std::string Sent() const // the uploaded data, decrypted
    {
        std::map<std::string, std::string> body, fields;
        FromJson(server.lastUpload.substr(server.lastUpload.find("\r\n\r\n")), body);
        FromJson(CryptoAES::Decrypt(body["data"]), fields);
        return fields["data"];
    }
};

using Errors = std::vector<std::string>;

TEST_F(CloudSaveTest, DownloadRestoresTheUpload)
{
    LocalStorageKit& storage = *App::LocalStorage;
    storage.SetData("coins", 12);
    storage.SetData("volume", 0.3f);
    storage.SetData("name", "池");
    storage.SetData("muted", true);
    answer = Success(R"({"storage_version": 4})");
    EXPECT_EQ(Upload(), Errors{"更新Storage Version：4"});
    EXPECT_EQ(asked, "/idle/storage/storage");
    EXPECT_EQ(storage.GetStorageVersion(), 4);
    // Taken from the upload that was sent before version 4 came back, so the copy still holds
    // version 0. That is why the download below logs a 0.
    const std::string copy = Sent();

    // The new player has no coins, so the first handler must see the default -1 and the second one
    // the restored 12.
    storage.SetPlayerID("another device");
    storage.SetData("local", 1);
    int before = 0, after = 0;
    storage.beforeDataChange.Connect(App::Instance, [&] { before = storage.GetData("coins", -1); });
    storage.afterDataChange.Connect(App::Instance, [&] { after = storage.GetData("coins", -1); });
    answer = Success(copy);
    EXPECT_EQ(Download(), Errors{"更新Storage Version：0"});
    EXPECT_EQ(before, -1);
    EXPECT_EQ(after, 12);
    EXPECT_EQ(updates, 1);
    EXPECT_EQ(storage.GetData("coins", 0), 12);
    EXPECT_EQ(storage.GetData("volume", 0.f), 0.3f);
    EXPECT_EQ(storage.GetData("name", ""), "池");
    EXPECT_TRUE(storage.GetData("muted", false));

    // A download keeps local values that it doesn't contain, but the upload below leaves them out.
    EXPECT_EQ(storage.GetData("local", 0), 1);
    answer = Success(R"({"storage_version": 5})");
    Upload();
    EXPECT_EQ(Sent().find("local"), std::string::npos) << "it is no part of the copy";
}

TEST_F(CloudSaveTest, UploadsOnlyTheCurrentPlayersData)
{
    LocalStorageKit& storage = *App::LocalStorage;
    storage.SetPlayerID("anna");
    storage.SetData("coins", 12);
    storage.SetPlayerID("ben");
    storage.SetData("hats", 1);
    storage.SetPlayerID("anna");
    answer = Success(R"({"storage_version": 5})");
    Upload();
    // Anna's coins must still be there after the change to ben and back.
    EXPECT_NE(Sent().find("\"coins\":12"), std::string::npos) << Sent();
    EXPECT_EQ(Sent().find("hats"), std::string::npos) << Sent();
}

TEST_F(CloudSaveTest, ResponsesAreForThePlayerOfTheRequest)
{
    LocalStorageKit& storage = *App::LocalStorage;
    storage.SetPlayerID("anna");
    storage.SetData("coins", 1);
    answer = Success(R"({"storage_version": 3})");
    storage.UploadStorage();
    // The player changes while the answer is on its way. Version 3 must be stored for anna, who
    // sent the request, and not for ben.
    storage.SetPlayerID("ben");
    player.Wait(0.1f);
    EXPECT_EQ(storage.GetStorageVersion(), 0);
    storage.SetPlayerID("anna");
    EXPECT_EQ(storage.GetStorageVersion(), 3);

    answer = Success(R"({"storage_version": 4, "data": {"intData": {"coins": 12}}})");
    storage.DownloadStorage();
    // Here anna's 12 coins arrive while ben is the player; his 5000 must stay.
    storage.SetPlayerID("ben");
    storage.SetData("coins", 5000);
    player.Wait(0.1f);
    EXPECT_EQ(player.Errors().size(), 1u);
    EXPECT_EQ(storage.GetData("coins", 0), 5000);
}

TEST_F(CloudSaveTest, LostValuesResetTheVersion)
{
    LocalStorageKit& storage = *App::LocalStorage;
    // A stored value has the player and an underscore before its key. The second round removes the
    // list of keys instead of a value.
    for (const char* lost : {"ann_coins", "ann_STORAGE_ALL_KEYS_KEY"})
    {
        storage.SetPlayerID("ann");
        storage.SetData("coins", 5000);
        storage.SetData("hats", 1);
        answer = Success(R"({"storage_version": 4})");
        Upload();
        // Changing the player back and forth keeps the version, so the reset further down is due
        // to the loss alone.
        storage.SetPlayerID("ben");
        storage.SetPlayerID("ann");
        EXPECT_EQ(storage.GetStorageVersion(), 4);

        storage.SetPlayerID("ben");
        // Removed while ben is the player, so that the loss is met when ann's data is loaded
        // again.
        Preferences::Remove(lost);
        storage.SetPlayerID("ann");
        // A refused upload brings no new version, and what was sent can still be examined.
        answer = R"({"err_code": 4})";
        Upload();
        // An upload after a loss carries version 0 instead of 4. The hats that are left are sent,
        // and the lost coins are not sent as 0.
        EXPECT_NE(Sent().find("\"storage_version\":0"), std::string::npos) << lost << Sent();
        EXPECT_NE(Sent().find("\"hats\":1"), std::string::npos) << lost << Sent();
        EXPECT_EQ(Sent().find("\"coins\":0"), std::string::npos) << lost << Sent();
    }
}

TEST_F(CloudSaveTest, ErrorCodesAreLogged)
{
    // The messages mean: wrong parameter, token invalid or expired (for 2 and 3), a higher version
    // exists, no authorization. An upload logs nothing for code 6, which has no message.
    const struct
    {
        std::string code;
        Errors ofUpload;
        int invalidTokens;
    } cases[]{{"1", {"参数错误"}, 0},
              {"2", {"token 失效或过期，重新获取token"}, 1},
              {"3", {"token 失效或过期，重新获取token"}, 1},
              {"4", {"存在更高版本，设置失败"}, 0},
              {"5", {"Authorization 不存在"}, 0},
              {"6", {}, 0}};
    for (const auto& refusal : cases)
    {
        answer = "{\"err_code\": \"" + refusal.code + "\"}";
        invalidTokens = 0;
        EXPECT_EQ(Upload(), refusal.ofUpload);
        // Checked before the download, so it counts the events of the upload alone.
        EXPECT_EQ(invalidTokens, refusal.invalidTokens) << refusal.code;
        // A download logs the bare code instead of a message.
        EXPECT_EQ(Download(), Errors{refusal.code});
    }
    EXPECT_EQ(updates, 0);
}

TEST_F(CloudSaveTest, InvalidResponsesChangeNothing)
{
    App::LocalStorage->SetData("coins", 12);
    // The answers lack the version, the data or both. The last one has valid coins next to a
    // volume of the wrong type, and must not be applied in part.
    for (const char* data :
         {"{}", "[]", R"({"storage_version": 3})", R"({"data": {"intData": {"coins": 1}}})",
          R"({"storage_version": 3, "data": {"intData": {"coins": 1}, "floatData": {"volume": "loud"}}})"})
    {
        answer = Success(data);
        EXPECT_EQ(Download().size(), 1u) << data;
        EXPECT_EQ(App::LocalStorage->GetData("coins", 0), 12) << data;
        EXPECT_EQ(App::LocalStorage->GetStorageVersion(), 0) << data;
    }
    answer = Success("{}");
    EXPECT_EQ(Upload().size(), 1u);
    answer = Success(R"({"storage_version": 3})");
    Upload();
    // After the invalid answers, the next upload still sends the unchanged 12 coins.
    EXPECT_NE(Sent().find("\"coins\":12"), std::string::npos);
}

} // namespace game
