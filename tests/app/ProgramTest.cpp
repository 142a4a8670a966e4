#include "engine/host/Files.h"
#include "kit/GameProcess.h"
#include "kit/TemporaryFolder.h"
#include "phone/SqliteHandler.h"
#include "tests/game/ContentServer.h"
#include <fstream>
#include <gtest/gtest.h>
#include <random>
#include <regex>
#include <thread>

namespace app
{

class ProgramTest : public testing::Test
{
protected:
    std::string Script(const std::string& text)
    {
        std::ofstream(folder.path + "/script") << text;
        return "--script " + folder.path + "/script ";
    }

    engine::TemporaryFolder folder;
};

TEST_F(ProgramTest, EndsWithTheScriptInAHeadlessRun)
{
    EXPECT_EQ(GameProcess("--headless " + Script("wait 1")).WaitForExit(), 0);
    EXPECT_EQ(GameProcess("--headless " + Script("quit\nexpect nothing")).WaitForExit(), 0);

    GameProcess failing("--headless " + Script("expect nothing"));
    EXPECT_TRUE(failing.WaitForOutput("script:1: expect nothing: there is no nothing"));
    EXPECT_EQ(failing.WaitForExit(), 1);
}

TEST_F(ProgramTest, SavesAndExitsOnSigtermAndSigint)
{
    for (int signal : {SIGTERM, SIGINT})
    {
        std::string data = folder.path + "/" + std::to_string(signal);
        GameProcess program("--headless --data " + data + " " + Script("tree\nwait 1000000000"));
        EXPECT_TRUE(program.WaitForOutput("Root  0,0 1080x2340"));
        program.Signal(signal);
        EXPECT_EQ(program.WaitForExit(), 0);
        EXPECT_TRUE(engine::Files::Exists(data + "/preferences.json")) << "nothing was saved";
    }
}

TEST_F(ProgramTest, LocksItsDataFolder)
{
    std::string options = "--headless --data " + folder.path + " ";
    GameProcess first(options + Script("tree\nwait 1000000000"));
    EXPECT_TRUE(first.WaitForOutput("Root  0,0 1080x2340"));
    GameProcess second(options);
    EXPECT_EQ(second.ReadLine(),
              "pondlight: the game is already running with the data folder " + folder.path);
    EXPECT_EQ(second.WaitForExit(), 2);
    first.Signal(SIGKILL);
    first.WaitForExit();
    EXPECT_EQ(GameProcess(options).WaitForExit(), 0);
}

TEST_F(ProgramTest, HeadlessRunDeletesItsTemporaryFolder)
{
    std::string passing = folder.path + "/passing";
    std::filesystem::create_directory(passing);
    setenv("TMPDIR", passing.c_str(), true);
    EXPECT_EQ(GameProcess("--headless").WaitForExit(), 0);
    EXPECT_TRUE(std::filesystem::is_empty(passing));

    setenv("TMPDIR", "/nowhere", true);
    GameProcess lost("--headless");
    EXPECT_EQ(lost.ReadLine(), "pondlight: no folder for temporary data: name one with --data or TMPDIR");
    EXPECT_EQ(lost.WaitForExit(), 2);
    unsetenv("TMPDIR");
}

TEST_F(ProgramTest, RejectsLinksAndPipesInTheDataFolder)
{
    const std::string data = folder.path + "/data", log = data + "/logs/kivosdk.log";
    std::filesystem::create_directories(data + "/logs");
    for (std::string make : {"ln -s " + folder.path + "/diary ", std::string("mkfifo ")})
    {
        ASSERT_EQ(std::system((make + log).c_str()), 0);
        GameProcess game("--headless --data " + data);
        EXPECT_EQ(game.ReadLine(),
                  "pondlight: the data folder must only contain files and folders, not " + log);
        EXPECT_EQ(game.WaitForExit(), 2);
        std::filesystem::remove(log);
    }
}

// Unlike a folder that can't be listed, one that can't be entered either is harmless: a disk's lost+found.
TEST_F(ProgramTest, RejectsFoldersThatItCanOnlyEnter)
{
    if (geteuid() == 0)
        GTEST_SKIP() << "root can read all folders";
    const std::string data = folder.path + "/data", inner = data + "/inner";
    std::filesystem::create_directories(inner);
    std::filesystem::permissions(inner, std::filesystem::perms::none);
    EXPECT_EQ(GameProcess("--headless --data " + data).WaitForExit(), 0);
    std::filesystem::permissions(inner, std::filesystem::perms::owner_exec);
    GameProcess game("--headless --data " + data);
    EXPECT_EQ(game.ReadLine(), "pondlight: can't read the folder " + inner + ": Permission denied");
    EXPECT_EQ(game.WaitForExit(), 2);
    std::filesystem::permissions(inner, std::filesystem::perms::owner_all);
}

TEST_F(ProgramTest, ScriptFailsWhileTheBoardIsCovered)
{
    GameProcess game("--headless --seed 3 " + Script("tap btn_skip\nwait 3\ntap btn_setting\nclear"));
    EXPECT_TRUE(game.WaitForOutput("clear: the board can't be played: tilesTop is covered by "));
    EXPECT_EQ(game.WaitForExit(), 1);
}

TEST_F(ProgramTest, InvalidOptionsGiveAnErrorMessage)
{
    struct
    {
        std::string options, complaint;
    } cases[]{
        {"--sript x", "pondlight: there is no --sript, see --help"},
        {"--script", "pondlight: --script needs FILE"},
        {"--data ''", "pondlight: --data needs DIR"},
        {"--script /nowhere", "pondlight: can't read /nowhere"},
        {"--script /tmp", "pondlight: can't read /tmp"},
        {"--screen 1080", "pondlight: --screen needs a size in pixels, like 1080x2340, not '1080'"},
        {"--safe-area -4,5",
         "pondlight: --safe-area needs the pixels at the top and bottom, like 90,60, not '-4,5'"},
        {"--time 2024-02-30",
         "pondlight: --time needs a date like 2024-05-31 or 2024-05-31T18:30, not '2024-02-30'"},
        {"--speed 0", "pondlight: --speed needs a number above 0, not '0'"},
        {"--seed 1.5", "pondlight: --seed needs a whole number from 0 to 4294967295, not '1.5'"},
        {"--lang 'no body'", "pondlight: --lang needs a language code, like en or zh-Hant, not 'no body'"},
        {"--data /dev/null/x", "pondlight: can't create the data folder /dev/null/x: Not a directory"},
    };
    for (auto& [options, complaint] : cases)
    {
        GameProcess program("--headless " + options);
        EXPECT_EQ(program.ReadLine(), complaint);
        EXPECT_EQ(program.WaitForExit(), 2) << options;
    }
}

TEST_F(ProgramTest, SameSeedAndTimeGiveTheSameScreenshot)
{
    for (std::string name : {"first", "second"})
    {
        GameProcess program("--headless --seed 7 --time 2024-05-31 " +
                            Script("wait 2.5\nshot " + folder.path + "/" + name + " 0.25"));
        EXPECT_EQ(program.WaitForExit(), 0);
    }
    std::optional<std::string> first = engine::Files::Read(folder.path + "/first");
    EXPECT_GT(first.value_or("").size(), 1000u);
    EXPECT_EQ(first, engine::Files::Read(folder.path + "/second"));
}

// Plays the whole game as a new player does, with repeated kills.
TEST_F(ProgramTest, NewPlayerCanReachTheResultsDespiteKills)
{
    GameProcess road("--headless --seed 3 --time 2026-03-01 --script scripts/road.script");
    EXPECT_EQ(road.WaitForExit(), 0);
}

TEST_F(ProgramTest, SettingsSurviveARestartAndRatingsAreReported)
{
    GameProcess road("--headless --seed 3 --time 2026-03-01 --script scripts/settings.script");
    EXPECT_EQ(road.WaitForExit(), 0);
}

TEST_F(ProgramTest, ShowsAndReportsAllAdFormats)
{
    engine::Files::Write(folder.path + "/remote_config.json",
                         R"({"economy_config": {"hammer_price": 5000, "hint_price": 5000},
                             "journey_config": {"enable": true, "validation": 0}})");
    GameProcess evening("--headless --seed 3 --time 2026-03-01 --kivo_debug=true --kivo_enable_mock=true "
                        "--script scripts/ads.script --data " +
                        folder.path);
    EXPECT_EQ(evening.WaitForExit(), 0);
    std::istringstream lines(engine::Files::Read(folder.path + "/logs/analytics.log").value_or(""));
    std::map<std::string, int> impressions; // number of paid ad impressions by format
    for (std::string line; std::getline(lines, line);)
        if (const size_t value = line.find(R"("value":0.0)"); line.find("> ad_impression") != line.npos)
            for (const char* format : {"Rewarded", "Interstitial", "Banner"})
                impressions[format] += value != line.npos && line.find(format) != line.npos;
    EXPECT_EQ(impressions["Rewarded"], 6);
    EXPECT_EQ(impressions["Interstitial"], 1);
    EXPECT_GT(impressions["Banner"], 0);
}

// The analytics events in the game's console output: "level_end: level=1, result=success".
std::vector<std::string> EventsIn(const std::string& output)
{
    const std::regex event(R"(\n *[0-9.]+ info +(\w+: (\w+=.*)?)(?=\n))");
    std::vector<std::string> events;
    for (std::sregex_iterator next(output.begin(), output.end(), event), end; next != end; ++next)
        events.push_back((*next)[1]);
    return events;
}

// The game's analytics events in the offline log. `others` gets the log's other lines.
std::vector<std::string> ReportsIn(const std::string& log, std::string& others)
{
    std::vector<std::string> events;
    std::istringstream lines(log);
    for (std::string line; std::getline(lines, line);)
    {
        const std::string mark = " [EVENT] <--K---> ";
        const size_t begin = line.find(mark), brace = line.find(" {");
        sdk::KivoMap parameters;
        if (begin == line.npos || line.find("kivosdk_") != line.npos ||
            !engine::FromJson(line.substr(brace), parameters))
        {
            others += line + "\n";
            continue;
        }
        std::string texts;
        for (const auto& [key, value] : parameters)
            texts += (texts.empty() ? "" : ", ") + key + "=" + value.ToText();
        events.push_back(line.substr(begin + mark.size(), brace - begin - mark.size()) + ": " + texts);
    }
    return events;
}

// Also checks that the offline log has all events of the run.
TEST_F(ProgramTest, ThePlayerComesFromClassicToTheJourneyAndThirtyLevelsFar)
{
    engine::Files::Write(folder.path + "/remote_config.json",
                         R"({"analytics_config": {"cap": ["kivo"]}, "kivo_ab_1": {"board": "b|level_end"}})");
    GameProcess way("--headless --seed 3 --time 2026-03-01 --script scripts/journey.script --data " +
                    folder.path);
    const std::vector<std::string> events = EventsIn(way.ReadToEnd());
    EXPECT_EQ(way.WaitForExit(), 0);

    std::string log, others;
    for (const char* file : {"analytics.1.log", "analytics.log"})
        log += engine::Files::Read(folder.path + "/logs/" + file).value_or("");
    const std::vector<std::string> reports = ReportsIn(log, others);
    EXPECT_GT(events.size(), 200u);
    EXPECT_EQ(events.size(), reports.size());
    for (size_t i = 0; i < std::min(events.size(), reports.size()); ++i)
        ASSERT_EQ(events[i], reports[i]) << i;
    for (const char* line : {"[PROPS] device_id=", "[PROPS] user_id=", "[PROPS] noti_perm=granted",
                             "[PROPS] att_status=authorized", "[PROPS] kivo_ab_group=", "[PROPS] ab_board=b"})
        EXPECT_NE(others.find(line), others.npos) << line;
}

// Returns the result of a query with two columns on the SDK's database.
std::map<std::string, std::string> TableIn(const std::string& data, const std::string& sql)
{
    auto answer = phone::MakeSqliteHandler();
    answer(sdk::KivoMap{{"method", "openDatabase"},
                        {"arguments", sdk::KivoMap{{"path", data + "/kivosdk/kivo.db"}}}});
    const sdk::KivoValue result =
        answer(sdk::KivoMap{{"method", "query"}, {"arguments", sdk::KivoMap{{"id", 1}, {"sql", sql}}}});
    std::map<std::string, std::string> table;
    for (const sdk::KivoValue& row : result["rows"].Items())
        table[row.Items()[0].ToText()] = row.Items().back().ToText();
    return table;
}

// The game saves to a file and the SDK to a database: a kill must not leave them inconsistent.
TEST_F(ProgramTest, KillLeavesPreferencesAndDatabaseConsistent)
{
    const std::string data = folder.path + "/data", options = "--headless --data " + data + " --seed ";
    EXPECT_EQ(GameProcess(options + "1 " + Script("tap btn_skip\nwait 1")).WaitForExit(), 0);
    const std::string device = TableIn(data, "SELECT k, v FROM properties")["kivo@device_id"];
    std::mt19937 chance(std::random_device{}());
    int stages = 0;
    for (int kill = 1; kill <= 16; ++kill)
    {
        std::string play = "tap btn_new_game\ntap btn_green_bg\n";
        for (int stage = 0; stage < 10; ++stage)
            play += "clear\n";
        GameProcess program(options + std::to_string(kill) + " " + Script(play));
        if (kill % 2) // odd: killed while a level is played; even: while the game starts
            program.WaitForOutput("level_end_success_" + std::to_string(stages + 1));
        std::this_thread::sleep_for(std::chrono::milliseconds(chance() % 1000));
        program.Signal(SIGKILL);
        program.WaitForExit();
        if (kill % 4 != 0)
            continue;

        EXPECT_EQ(GameProcess(options + "1 " + Script("expect btn_new_game")).WaitForExit(), 0);
        EXPECT_TRUE(TableIn(data, "PRAGMA integrity_check").contains("ok"));
        auto properties = TableIn(data, "SELECT k, v FROM properties");
        sdk::KivoMap preferences;
        engine::FromJson(engine::Files::Read(data + "/preferences.json").value(), preferences);
        EXPECT_EQ(properties["kivo@device_id"], device);
        EXPECT_EQ(properties["user_property@b_play"], preferences["_Statistics_BPlay"].ToText("0"));
        EXPECT_GE(preferences["_Statistics_BPlay"].ToInt(), stages);
        stages = int(preferences["_Statistics_BPlay"].ToInt());
    }
    EXPECT_GT(stages, 0);
    EXPECT_EQ(engine::Files::List(data + "/kivosdk"), std::vector<std::string>{"kivo.db"})
        << "a damaged database was set aside";
}

// Logs and preferences can end up with others, so they must not contain tokens or keys.
TEST_F(ProgramTest, WritesNoSecrets)
{
    const std::string data = folder.path + "/data", options = "--headless --data " + data + " ";
    EXPECT_EQ(GameProcess(options + Script("tap btn_skip\nwait 1")).WaitForExit(), 0);
    TableIn(data, R"(UPDATE properties SET v = 'SECRET-1' WHERE k = 'kivo@anonymous_secret_key')");
    TableIn(
        data,
        R"(UPDATE properties SET v = '{"uid": "u-1234567", "token": "SECRET-2", "firebaseToken": "SECRET-3"}'
                     WHERE k = 'kivo@account_saas_user')");
    engine::Files::Write(data + "/remote_config.json",
                         R"({"level_config": {"cfg_ver": "90000000", "classic_cfg_ver": "90000000",
                             "prefix": "http://me:SECRET-4@127.0.0.1:1/a?key=SECRET-5&b=",
                             "classic_prefix": "http://me:SECRET-4@127.0.0.1:1/a?key=SECRET-5&b="}})");
    GameProcess program(options + Script("tap btn_journey\nwait 5\nrestart\nwait 60"));
    std::string written = program.ReadToEnd();
    EXPECT_EQ(program.WaitForExit(), 0);
    EXPECT_EQ(TableIn(data, "SELECT k, v FROM properties")["kivo@anonymous_secret_key"], "SECRET-1");
    for (const std::string& log : engine::Files::List(data + "/logs"))
        written += engine::Files::Read(data + "/logs/" + log).value();
    written += engine::Files::Read(data + "/preferences.json").value();
    EXPECT_NE(written.find("127.0.0.1"), written.npos); // the request was logged
    const size_t at = written.find("SECRET");
    EXPECT_EQ(at, written.npos) << written.substr(at == written.npos ? 0 : at - std::min<size_t>(at, 200),
                                                  300);
}

// Once the screenshot of level 4 exists, the content server offers newer levels, all of them hard.
TEST_F(ProgramTest, NewerLevelsApplyAfterTheCurrentLevel)
{
    const std::string picture = folder.path + "/level4.png", data = folder.path + "/data";
    game::ContentServer server;
    server.isOpen = [&] { return engine::Files::Exists(picture); };
    server.Publish("90000000", {"pond", "reed"}, game::ENumGameMode::Hard);
    engine::Files::Write(data + "/remote_config.json",
                         R"({"journey_config": {"enable": true, "validation": 0},
                             "level_config": {"cfg_ver": "90000000", "prefix": ")" +
                             server.Url() + R"("}})");

    const std::string level = "clear\ntap WellDoneView/btn_Continue\ntap WinMoneyView/btn_Continue\n";
    GameProcess program("--headless --seed 3 --data " + data + " " +
                        Script("tap btn_skip\nrestart\ntap btn_journey\ntap obj_level\n" + level + level +
                               level + "expect txt_stage \"Level 4\"\nshot " + picture + " 0.1\n" + level +
                               "expect txt_stage \"Level 5\"\nexpect txt_mode Easy\n" + level +
                               "tap btn_claim\ntap obj_level\n" +
                               "expect txt_stage \"Level 6\"\nexpect JourneyHardView"));
    for (const char* event :
         {"level_start: level=5", "level_update: item_name=90000000", "level_end: level=5"})
        EXPECT_TRUE(program.WaitForOutput(event)) << event;
    EXPECT_EQ(program.WaitForExit(), 0);
}

TEST_F(ProgramTest, ScriptCanClearTheTutorialAndGoOn)
{
    GameProcess program("--headless --seed 3 " +
                        Script("tap btn_skip\nclear\nexpect txt_stage_complete \"Stage 1 clear!\""));
    EXPECT_EQ(program.WaitForExit(), 0);
}

TEST_F(ProgramTest, PlaysInAWindowAndStaysOpen)
{
    setenv("SDL_VIDEODRIVER", "dummy", true);
    setenv("SDL_AUDIODRIVER", "dummy", true);
    std::string data = "--data " + folder.path + "/data ";
    EXPECT_EQ(GameProcess(data + Script("expect obj_tiles_container\nquit")).WaitForExit(), 0);

    GameProcess open(data + Script("tree"));
    EXPECT_TRUE(open.WaitForOutput("Root  0,0 1080x2340"));
    open.Signal(SIGTERM);
    EXPECT_EQ(open.WaitForExit(), 0);
}

TEST_F(ProgramTest, SaysThatThereIsNoDisplay)
{
    for (const char* name : {"SDL_VIDEODRIVER", "DISPLAY", "WAYLAND_DISPLAY"})
        unsetenv(name);
    setenv("XDG_RUNTIME_DIR", folder.path.c_str(), true);
    GameProcess program("--data " + folder.path + "/data " + Script("quit"));
    EXPECT_TRUE(program.WaitForOutput("no display"));
    EXPECT_EQ(program.WaitForExit(), 1);
}

TEST_F(ProgramTest, TheReadmeListsEveryOption)
{
    std::string readme = engine::Files::Read("../../README.md").value_or("");
    GameProcess help("--help");
    EXPECT_TRUE(help.WaitForOutput("Usage"));
    help.ReadLine();
    for (std::string line = help.ReadLine(); !line.empty(); line = help.ReadLine())
        EXPECT_NE(readme.find(line + "\n"), std::string::npos) << line;
    EXPECT_EQ(help.WaitForExit(), 0);
}

} // namespace app
