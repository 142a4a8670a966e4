#include "sdk/debug/OfflineLogUpload.h"

#include "WaitFor.h"
#include "engine/host/Files.h"
#include "kit/FullDisk.h"
#include "kit/WebServer.h"
#include "sdk/core/account/AccountDataStore.h"
#include "sdk/core/start/KivoSdk.h"
#include "sdk/core/storage/KivoSettings.h"
#include "tests/sdk/core/SdkPlayer.h"
#include <gtest/gtest.h>
#include <minizip/unzip.h>

namespace sdk
{

static std::map<std::string, std::string> FilesIn(const std::string& archive)
{
    std::map<std::string, std::string> files;
    unzFile zip = unzOpen(archive.c_str());
    for (int at = zip ? unzGoToFirstFile(zip) : UNZ_PARAMERROR; at == UNZ_OK; at = unzGoToNextFile(zip))
    {
        char name[256];
        unz_file_info info;
        unzGetCurrentFileInfo(zip, &info, name, sizeof name, nullptr, 0, nullptr, 0);
        std::string content(info.uncompressed_size, '\0');
        unzOpenCurrentFile(zip);
        unzReadCurrentFile(zip, content.data(), unsigned(content.size()));
        EXPECT_EQ(unzCloseCurrentFile(zip), UNZ_OK) << name;
        files[name] = content;
    }
    unzClose(zip);
    return files;
}

struct OfflineLogUploadTest : testing::Test
{
    std::string uploaded;
    engine::WebServer server{[this](const std::string& path) {
        if (path.find("upload_media") != path.npos)
            uploaded = server.lastUpload;
        return engine::WebServer::Page(R"({"errcode": 0, "media_id": "m1"})");
    }};
    SdkPlayer player;

    void SetAppEnv(const std::string& webhook)
    {
        KivoSdk::SetAppEnv(
            {.AppSpec = {.AppDetails = {.PackageName = "com.pondlight"}, .ChatWebhook = webhook}});
        KivoSettings::Instance().DebugMode.Set(true);
    }
    bool Send()
    {
        auto sent = OfflineLogUpload::SendLogToTqm();
        WaitFor([&] { return !sent.Running(); });
        return sent.Result().value_or(false);
    }
};

TEST_F(OfflineLogUploadTest, SendsAllLogFilesAsOneArchive)
{
    SetAppEnv(server.url + "/cgi-bin/webhook/send?key=k");
    AccountDataStore::Instance().User.Set(KivoUser{.Uid = "../../up \"7\"/a-b_c"});
    engine::Files::Write(player.folder.path + "/logs/kivosdk.log", "one");
    engine::Files::Write(player.folder.path + "/logs/old/kivosdk.1.log", std::string(100'000, 'x'));
    for (int i = 0; i < 2; ++i) // the second archive overwrites the first
        EXPECT_TRUE(Send());
    const std::string name = "com.pondlight_up7a-b_c_debug_log.zip";
    EXPECT_NE(uploaded.find("filename=\"" + name + "\""), uploaded.npos) << uploaded.substr(0, 1000);
    auto files = FilesIn(player.folder.path + "/cache/" + name);
    EXPECT_TRUE(files["kivosdk.log"].starts_with("one"));
    EXPECT_EQ(files["old/kivosdk.1.log"], std::string(100'000, 'x'));
    EXPECT_LT(uploaded.size(), 20'000u);
}

TEST_F(OfflineLogUploadTest, RepeatedCallsSendTheLogsOnce)
{
    SetAppEnv(server.url + "/cgi-bin/webhook/send?key=k");
    engine::Files::Write(player.folder.path + "/logs/kivosdk.log", "one");
    auto first = OfflineLogUpload::SendLogToTqm();
    EXPECT_TRUE(Send());
    EXPECT_TRUE(first.Result().value_or(false));
    EXPECT_EQ(server.requests, 2) << "the file and the message with it";
}

TEST_F(OfflineLogUploadTest, PacksNothingWithoutAWebhook)
{
    SetAppEnv("");
    engine::Files::Write(player.folder.path + "/logs/kivosdk.log", "one");
    EXPECT_FALSE(Send());
    EXPECT_FALSE(engine::Files::Exists(player.folder.path + "/cache"));
}

// An app that sends the archive in its own way needs no webhook.
TEST_F(OfflineLogUploadTest, GetLogZipLeavesOnlyCompleteArchives)
{
    SetAppEnv("");
    engine::Files::Write(player.folder.path + "/logs/kivosdk.log", "one");
    auto pack = [] {
        auto archive = OfflineLogUpload::GetLogZip();
        WaitFor([&] { return !archive.Running(); });
        return archive.Result().value_or("none");
    };
    const std::string archive = pack();
    EXPECT_TRUE(FilesIn(archive)["kivosdk.log"].starts_with("one"));
    {
        const engine::FullDisk disk;
        EXPECT_EQ(pack(), "");
    }
    EXPECT_EQ(player.Errors().size(), 1u);
    EXPECT_EQ(engine::Files::List(player.folder.path + "/cache").size(), 1u) << "one is incomplete";
}

} // namespace sdk
