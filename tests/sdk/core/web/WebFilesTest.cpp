#include "SdkPlayer.h"
#include "engine/assets/Data.h"
#include "engine/host/Files.h"
#include "kit/WebServer.h"
#include "sdk/core/log/Log.h"
#include "sdk/core/storage/KivoSettings.h"
#include "sdk/core/web/CdnConfig.h"
#include "sdk/core/web/LocalFileUtils.h"
#include "sdk/core/web/WeChatRobot.h"
#include <gtest/gtest.h>

namespace sdk
{
namespace
{

using engine::WebServer;

struct WebFilesTest : testing::Test
{
    std::string upload = R"({"errcode": 0, "media_id": "m1"})", message = R"({"errcode": 0})", uploaded;
    WebServer server{[this](const std::string& path) {
        if (path == "/long")
            return WebServer::Page(std::string(1'100'000, 'x'));
        if (path.starts_with("/cgi-bin/webhook/upload_media?key=secret-key&type=file"))
            uploaded = server.lastUpload;
        return WebServer::Page(path.starts_with("/cgi-bin") ? upload : message);
    }};
    SdkPlayer player;
    const std::string file = player.folder.path + "/a \"log\".txt";

    WebFilesTest() { Log::SetRuntimeLevel(LogLevel::Verbose); }

    bool Send(const std::string& address)
    {
        auto sent = WeChatRobot::SendFile(file, address);
        for (int i = 0; i < 100 && sent.Running(); ++i)
            player.Wait(0.1f);
        return sent.Result().value_or(false);
    }
};

TEST_F(WebFilesTest, DownloadFileReplacesTheFileOnSuccess)
{
    engine::Files::Write(file, "old");
    auto failed = LocalFileUtils::DownloadFile("http://127.0.0.1:1/", file);
    player.Wait(1);
    EXPECT_EQ(player.Errors().size(), 1);
    EXPECT_EQ(engine::Files::Read(file), "old");
    auto text = LocalFileUtils::DownloadFile(server.url + "/long", file);
    player.Wait(1);
    EXPECT_EQ(text.Result().value_or("").size(), 1'100'000u);
    EXPECT_EQ(engine::Files::Read(file), text.Result());
}

TEST_F(WebFilesTest, WeChatRobotSendsOnlyInDebugMode)
{
    const std::string address = server.url + "/send?key=secret-key";
    engine::Files::Write(file, "12345");
    EXPECT_FALSE(Send(address));
    EXPECT_EQ(server.requests, 0);

    KivoSettings::Instance().DebugMode.Set(true);
    EXPECT_TRUE(Send(address));
    EXPECT_NE(
        uploaded.find(
            "filename=\"a %22log%22.txt\"\r\nContent-Type: application/octet-stream\r\n\r\n12345\r\n--"),
        uploaded.npos)
        << uploaded;
    EXPECT_TRUE(server.lastUpload.ends_with(R"({"msgtype":"file","file":{"media_id":"m1"}})"))
        << server.lastUpload;
    EXPECT_EQ(player.Errors().size(), 0);

    EXPECT_FALSE(Send(server.url + "/send")); // URL without a key
    upload = R"({"errcode": 7, "errmsg": "full"})";
    EXPECT_FALSE(Send(address));
    engine::Files::Write(file, "1234");
    EXPECT_FALSE(Send(address));
    EXPECT_EQ(player.Errors().size(), 3);
    for (const LogRecord& record : Log::DumpRecords())
        EXPECT_EQ(record.message.find("secret-key"), record.message.npos) << record.message;
}

TEST(CdnConfigTest, MissingMembersGetTheDefaults)
{
    const CdnConfig config = CdnConfig::FromJson("{}", "s", "c");
    EXPECT_EQ(engine::ToJson(config),
              R"({"category":["s"],"cdn":"c","fallback":"s","fatal_threshold":5,"monitor":false})");
    EXPECT_EQ(CdnConfig::FromJson(R"({"cdn": "mine", "fatal_threshold": 2})", "s", "c").CdnPrefix, "mine");
}

} // namespace
} // namespace sdk
