#include "framework/downloads/DownLoadTaskQueueMgr.h"

#include "PackagePlayer.h"
#include <algorithm>

namespace game
{
namespace
{

using Names = std::vector<std::string>;
using enum EDownloadTaskPriority;

struct DownLoadTaskQueueMgrTest : testing::Test
{
    PackagePlayer player;
    Names calls;

    DownLoadTaskQueueMgrTest()
    {
        for (const char* name : {"Pond", "Lake", "Sea", "Well"})
            player.Publish(name, "1", {{std::string("Assets/") + name, name}});
    }
    ~DownLoadTaskQueueMgrTest() override { player.Errors(); } // missing packages are logged as errors

    static DownLoadTaskQueueMgr& Queue() { return DownLoadTaskQueueMgr::Instance(); }

    DownLoadTaskQueueMgr::Callback Notes(const std::string& call)
    {
        return [=, this](const std::string& packageName) { calls.push_back(packageName + call); };
    }
    void Start(const std::string& packageName, EDownloadTaskPriority priority, bool immediately = false)
    {
        Queue().StartDownload(packageName, "of" + packageName, "", priority, Notes(""), Notes(" fails"), {},
                              immediately);
    }
    Names TakeCalls()
    {
        player.Wait(1);
        return std::exchange(calls, {});
    }
};

TEST_F(DownLoadTaskQueueMgrTest, HighestPriorityIsNext)
{
    Start("Pond", Normal);
    Start("Well", VeryLow);
    Start("Sea", Low);
    Start("Lake", VeryHigh);
    Start("Well", High); // raises its priority from VeryLow
    EXPECT_EQ(TakeCalls(), (Names{"Pond", "Lake", "Well", "Well", "Sea"}));

    Start("Pond", Low);
    EXPECT_EQ(calls, Names{"Pond"}); // downloaded already: completes at once
    Queue().StartDownload("Pond", "", "", Low, {}, Notes(" has no generation"));
    EXPECT_EQ(calls.back(), "Pond has no generation");
}

TEST_F(DownLoadTaskQueueMgrTest, InterruptedGroupResumes)
{
    Start("Pond", Normal);
    Start("Sea", Normal);
    Start("Lake", High, true);
    Names order = TakeCalls();
    ASSERT_EQ(order.size(), 3u);
    EXPECT_EQ(order[0], "Lake");
}

TEST_F(DownLoadTaskQueueMgrTest, RequestsForOnePackageAreMerged)
{
    Start("Pond", Normal);
    Start("Pond", Normal);
    Start("Pond", High);
    EXPECT_EQ(TakeCalls(), (Names{"Pond", "Pond", "Pond"}));
    EXPECT_EQ(std::ranges::count(player.RequestedFiles(), "Pond/Pond_1"), 1);
}

TEST_F(DownLoadTaskQueueMgrTest, HighPriorityIsRetriedAtNormal)
{
    const std::string manifest = player.SetResponse("Lake/Lake_1.json", "");
    Start("Lake", VeryHigh);
    EXPECT_EQ(TakeCalls(), Names{"Lake fails"});
    EXPECT_EQ(std::ranges::count(player.RequestedFiles(), "Lake/Lake.version"), 2);
    Start("Lake", Normal);
    EXPECT_EQ(TakeCalls(), Names{"Lake fails"});
    EXPECT_EQ(std::ranges::count(player.RequestedFiles(), "Lake/Lake.version"), 1);

    Start("Lake", VeryHigh);
    Queue().StartDownload("Pond", "7", "", Normal, [&](const std::string& packageName) {
        calls.push_back(packageName);
        player.SetResponse("Lake/Lake_1.json", manifest);
    });
    EXPECT_EQ(TakeCalls(), (Names{"Pond", "Lake"}));
}

TEST_F(DownLoadTaskQueueMgrTest, FailedPackageCanBeRequestedAgain)
{
    Queue().StartDownload("GamePackage", "7", "", Normal, {}, [this](const std::string&) {
        Start("GamePackage", Normal); // fails, as it has no content server
        Start("Pond", Normal);
    });
    Names order = TakeCalls();
    std::ranges::sort(order);
    EXPECT_EQ(order, (Names{"GamePackage fails", "Pond"}));
}

TEST_F(DownLoadTaskQueueMgrTest, PauseAbortsRunningDownloads)
{
    player.Ship("Pond", "0", {{"Assets/Pond", "a shipped asset, which it installs first"}});
    Start("Pond", Normal);
    Queue().PauseDownload();
    Start("Lake", High);
    EXPECT_EQ(TakeCalls(), Names{});
    EXPECT_EQ(player.RequestedFiles(), Names{});
    Queue().ResumeDownload();
    EXPECT_EQ(TakeCalls(), (Names{"Lake", "Pond"}));
}

} // namespace
} // namespace game
