#include "framework/downloads/DownloadFileMgr.h"

#include "engine/host/Files.h"
#include "kit/Player.h"
#include "kit/TemporaryFolder.h"
#include "kit/WebServer.h"
#include <atomic>
#include <gtest/gtest.h>

namespace game
{
namespace
{

using Names = std::vector<std::string>;

struct DownloadFileMgrTest : testing::Test
{
    Player player;
    TemporaryFolder folder;
    const std::string file = folder.path + "/lily";
    Names calls;

    std::function<void()> Notes(const std::string& call)
    {
        return [=, this] { calls.push_back(call); };
    }
};

TEST_F(DownloadFileMgrTest, RequestsForOneUrlAreMerged)
{
    WebServer server([](const std::string&) { return WebServer::Page("a lily"); });
    DownloadFileMgr& downloads = DownloadFileMgr::Instance();
    float progress = 0;
    downloads.DownloadFile(server.url, file, Notes("first"), {}, [&](float part) { progress = part; });
    Task second = downloads.DownloadFile(server.url, folder.path + "/elsewhere", Notes("second"));
    player.Wait(0.1f);
    EXPECT_TRUE(second.Done());
    EXPECT_EQ(calls, (Names{"first", "second"}));
    EXPECT_EQ(progress, 1);
    EXPECT_EQ(server.requests, 1);
    EXPECT_EQ(Files::Read(file), "a lily");
    EXPECT_FALSE(Files::Exists(folder.path + "/elsewhere"));

    downloads.DownloadFile(server.url, file);
    player.Wait(0.1f);
    EXPECT_EQ(server.requests, 2);
}

TEST_F(DownloadFileMgrTest, RetriesThenFails)
{
    WebServer server([](const std::string&) { return ""; });
    DownloadFileMgr::Instance().DownloadFile(server.url, file, Notes("success"), Notes("fail"));
    player.Wait(0.5f);
    EXPECT_EQ(server.requests, 3);
    EXPECT_EQ(calls, Names{"fail"});
    const Names errors = player.Errors();
    ASSERT_EQ(errors.size(), 3u);
    EXPECT_EQ(errors[0], "重试 2");
    EXPECT_EQ(errors[1], "重试 3");
}

// So a callback that starts the download again can't overflow the stack.
TEST_F(DownloadFileMgrTest, FailsAfterTheCallIfTheFileCannotBeCreated)
{
    DownloadFileMgr::Instance().DownloadFile("http://127.0.0.1:1", "/dev/null/file", Notes("success"),
                                             Notes("fail"));
    EXPECT_EQ(calls, Names{});
    player.Wait(0.5f);
    EXPECT_EQ(calls, Names{"fail"});
    player.Errors();
}

TEST_F(DownloadFileMgrTest, AFileCanBeDownloadedAgainByTheCallbackThatReportsItsSuccess)
{
    WebServer server([](const std::string&) { return WebServer::Page("a lily"); });
    DownloadFileMgr& downloads = DownloadFileMgr::Instance();
    downloads.DownloadFile(
        server.url, file, [&] { downloads.DownloadFile(server.url, folder.path + "/copy", Notes("again")); });
    player.Wait(0.5f);
    EXPECT_EQ(calls, Names{"again"});
    EXPECT_TRUE(Files::Exists(folder.path + "/copy"));
}

TEST_F(DownloadFileMgrTest, AFailedDownloadCanBeStartedAgainByItsCallback)
{
    std::atomic<bool> works = false;
    WebServer server([&](const std::string&) { return works ? WebServer::Page("a lily") : ""; });
    DownloadFileMgr& downloads = DownloadFileMgr::Instance();
    downloads.DownloadFile(server.url, file, {}, [&] {
        works = true;
        downloads.DownloadFile(server.url, file, Notes("again"));
    });
    player.Wait(0.5f);
    EXPECT_EQ(calls, Names{"again"});
    player.Errors();
}

} // namespace
} // namespace game
