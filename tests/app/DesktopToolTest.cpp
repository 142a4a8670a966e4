#include "tests/sdk/debug/DesktopTool.h"
#include "engine/host/Files.h"
#include "kit/GameProcess.h"
#include "kit/Player.h"
#include "kit/TemporaryFolder.h"
#include "tests/game/ContentServer.h"
#include <gtest/gtest.h>
#include <regex>

namespace app
{

// Runs the game and a desktop tool in two processes.
struct DesktopToolTest : testing::Test
{
    engine::Player player;
    engine::TemporaryFolder folder;
    sdk::DesktopTool tool;

    DesktopToolTest()
    {
        setenv("SDL_VIDEODRIVER", "dummy", true); // an invisible window: the game runs in real time
        setenv("SDL_AUDIODRIVER", "dummy", true);
    }

    std::string Options(const std::string& more = "") { return "--data " + folder.path + " " + more; }

    // Finds the game's server by the address file that the game has written, as a desktop tool does.
    void Connect()
    {
        ASSERT_TRUE(sdk::WaitFor([&] { return !tool.gameAddress.empty(); }));
        const std::string file = folder.path + "/kivo/config/websocket/server_config.txt";
        const std::optional<std::string> address = engine::Files::Read(file);
        ASSERT_TRUE(address);
        EXPECT_EQ(*address, std::exchange(tool.gameAddress, ""));
        tool.Connect(*address);
        ASSERT_TRUE(tool.game->Done.Running());
    }
};

TEST_F(DesktopToolTest, QueriesTheGameAndReconnectsAfterARestart)
{
    const std::string options =
        Options("--kivo_debug=true --kivo_enable_mock=true --kivo_ws_client_ip_port=" + tool.Address() +
                " >/dev/null");
    GameProcess first(options);
    ASSERT_NO_FATAL_FAILURE(Connect());
    EXPECT_EQ(tool.infos.at(0)["appName"], "Pondlight");
    EXPECT_EQ(tool.infos[0]["websocketCapabilityCatalogVersion"], "1");

    const std::tuple<std::string, sdk::KivoMap, std::string> cases[]{
        {"client.app.property", {}, R"({"kivo@debug_mode":"1"})"},
        {"client.remote.config", {}, R"("tile_config [Default]":"{\"theme\":1}")"},
        {"client.remote.config", {{"force", "yes"}}, "-32603 Internal error"},
        {"client.account.info", {}, R"("isAnonymous":"True")"},
        {"client.logcat", {}, "[]"},
        {"client.download.file", {}, R"({"fileName":"empty","data":"","size":0})"},
        {"client.event.emitter", {{"eventName", "hello"}}, ""},
        {"client.config.mock.ads", {{"color", "red"}}, R"("result":"ignore")"},
        {"client.config.mock.ads", {{"force_load_failed", "yes"}}, R"("result":"ignore")"},
        {"client.config.mock.ads", {{"force_load_failed", sdk::KivoList{true}}}, R"("result":"ignore")"},
        {"client.config.mock.ads", {{"reward_revenue", "abc"}}, R"("result":"ignore")"},
        {"client.config.mock.ads", {{"force_load_failed", true}}, R"("result":"success")"},
        {"client.none", {}, "-32601 Method not found"},
    };
    for (const auto& [method, parameters, expected] : cases)
    {
        const std::string answer = tool.Ask(method, parameters).ToText();
        EXPECT_NE(answer.find(expected), answer.npos) << method << " answers " << answer;
    }
    EXPECT_TRUE(std::regex_search(tool.Ask("client.app.property").ToText(),
                                  std::regex(R"("kivo@anonymous_secret_key":"..\*+..")")));

    game::ContentServer levels;
    levels.Publish("90000000", {"pond", "reed"});
    engine::Files::Write(folder.path + "/remote_config.json",
                         R"({"tile_config": {"theme": 7},
                             "level_config": {"cfg_ver": "90000000", "prefix": ")" +
                             levels.Url() + R"("}})");
    EXPECT_EQ(tool.Ask("client.remote.config", {{"force", "True"}})["tile_config [Remote]"],
              R"({"theme":7})");
    EXPECT_TRUE(sdk::WaitFor([&] { return tool.events.find("> level_update {") != std::string::npos; }));

    first.Signal(SIGKILL);
    first.WaitForExit();
    EXPECT_TRUE(sdk::WaitFor([&] { return !tool.game->Done.Running(); }));
    GameProcess second(options);
    ASSERT_NO_FATAL_FAILURE(Connect());
    EXPECT_NE(tool.Ask("client.remote.config")["tile_config [Remote]"], sdk::KivoValue());

    tool.Disconnect();
    EXPECT_TRUE(sdk::WaitFor([&] { return !tool.game->Done.Running(); }));
    EXPECT_TRUE(sdk::WaitFor([&] { return !second.Listens(); })) << "its server ends with the connection";
    second.Signal(SIGTERM);
    EXPECT_EQ(second.WaitForExit(), 0);
}

TEST_F(DesktopToolTest, NoServerWithoutDebugOptions)
{
    for (const std::string& more : {std::string(), "--kivo_ws_client_ip_port=" + tool.Address(),
                                    std::string("--kivo_debug=true --kivo_ws_client_ip_port=nowhere")})
    {
        engine::Files::Write(folder.path + "/script",
                             "tap btn_skip\nwait 0.5\nabsent DebugButton\ntree\nwait 100");
        GameProcess game("--data " + folder.path + " --script " + folder.path + "/script " + more);
        EXPECT_TRUE(game.WaitForOutput("Root  0,0"));
        EXPECT_FALSE(game.Listens()) << more;
        EXPECT_FALSE(tool.HasGame());
        game.Signal(SIGKILL);
        game.WaitForExit();
        engine::Files::Remove(folder.path + "/preferences.json");
    }
}

} // namespace app
