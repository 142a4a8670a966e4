#include "sdk/core/web/Download.h"

#include "engine/host/Files.h"
#include "kit/FullDisk.h"
#include "kit/Player.h"
#include "kit/TemporaryFolder.h"
#include "kit/WebServer.h"
#include <gtest/gtest.h>

namespace sdk
{
namespace
{

using engine::WebServer;

struct DownloadTest : testing::Test
{
    engine::Player player;
    engine::TemporaryFolder folder;
    const std::string file = folder.path + "/sub/lily";

    std::shared_ptr<Download> From(const std::string& url) const
    {
        return std::make_shared<Download>(url, file, 1.f, 1000);
    }

    std::string ErrorOf(std::shared_ptr<Download> download)
    {
        engine::Future<std::string> error = Fetch(std::move(download));
        player.Wait(0.1f);
        return error.Result().value_or("it isn't over");
    }
};

TEST_F(DownloadTest, FollowsRedirects)
{
    WebServer server([](const std::string& path) {
        return path == "/old" ? WebServer::Page("moved", "302 Found", "Location: /new\r\n")
                              : WebServer::Page(std::string("\0池\r\n", 6));
    });
    std::shared_ptr<Download> download = From(server.url + "/old");
    EXPECT_EQ(ErrorOf(download), "");
    EXPECT_EQ(engine::Files::Read(file), std::string("\0池\r\n", 6));
    EXPECT_EQ(download->receivedBytes, 6);
    EXPECT_EQ(download->allBytes, 6);
}

TEST_F(DownloadTest, FailureKeepsTheOldFile)
{
    WebServer server([this](const std::string& path) {
        if (path == "/missing")
            return WebServer::Page("no such lily", "404 Not Found");
        if (path == "/half")
            return WebServer::Page("a lily").substr(0, WebServer::Page("a lily").size() - 2);
        if (path == "/local")
            return WebServer::Page("", "302 Found", "Location: file://" + file + "\r\n");
        return WebServer::Page(std::string(1001, 'x'));
    });
    engine::Files::Write(file, "an old lily");
    for (const std::string& url : {server.url + "/missing", server.url + "/half", server.url + "/local",
                                   server.url + "/long", "file://" + file, std::string("http://127.0.0.1:1")})
    {
        EXPECT_NE(ErrorOf(From(url)), "") << url;
        EXPECT_EQ(engine::Files::Read(file), "an old lily") << url;
        EXPECT_EQ(engine::Files::List(folder.path + "/sub").size(), 1u) << url;
    }
    EXPECT_EQ(ErrorOf(From(server.url + "/missing")), "the server answered 404");
}

TEST_F(DownloadTest, ResumesAnInterruptedDownload)
{
    const struct
    {
        bool supportsRanges;
        std::string onServer;
        std::optional<std::string> result; // nullopt: fails, and the next attempt starts over
    } cases[]{{true, "A LILY and a reed", "a lily and a reed"},
              {false, "A LILY and a reed", "A LILY and a reed"},
              {false, "a bud", "a bud"},
              {true, "a bud", std::nullopt}};
    for (const auto& [supportsRanges, onServer, result] : cases)
    {
        WebServer server([page = WebServer::Page(onServer)](const std::string&) { return page; });
        server.supportsRanges = supportsRanges;
        engine::Files::Remove(file);
        engine::Files::Write(file + ".part", "a lily");
        std::shared_ptr<Download> download = From(server.url);
        download->canResume = true;
        EXPECT_EQ(ErrorOf(download).empty(), result.has_value()) << onServer;
        EXPECT_EQ(engine::Files::Read(file), result) << onServer;
        if (result)
            EXPECT_EQ(download->receivedBytes, download->allBytes) << onServer;
        EXPECT_FALSE(engine::Files::Exists(file + ".part")) << onServer;
    }
}

// The app needs the room for what it saves.
TEST_F(DownloadTest, NothingIsKeptOnAFullDisk)
{
    constexpr size_t MB = 1 << 20;
    WebServer server([page = WebServer::Page(std::string(3 * MB, 'x'))](const std::string&) { return page; });
    std::shared_ptr<Download> download = From(server.url);
    download->maxBytes = 3 * MB;
    download->canResume = true;
    std::optional<engine::FullDisk> disk(MB);
    const std::string error = ErrorOf(download);
    disk.reset();
    EXPECT_NE(error, "");
    EXPECT_EQ(engine::Files::List(folder.path + "/sub").size(), 0u);
}

TEST_F(DownloadTest, SilentServerTimesOut)
{
    std::atomic<bool> isOver = false;
    WebServer server([&](const std::string&) {
        isOver.wait(false);
        return "";
    });
    engine::Future<std::string> impatient = Fetch(From(server.url));
    std::shared_ptr<Download> download = From(server.url);
    download->timeout = 60;
    engine::Future<std::string> canceled = Fetch(download);
    download->isCanceled = true;
    player.Wait(0.1f);
    isOver = true;
    isOver.notify_all();
    EXPECT_EQ(impatient.Result(), "Timeout was reached");
    EXPECT_EQ(canceled.Result(), "Operation was aborted by an application callback");
}

} // namespace
} // namespace sdk
