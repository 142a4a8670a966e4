/*
 * Starts the game on saved data in which one value or one file was damaged, and checks that the
 * rest survives and that a game can still be played. The fixture's constructor plays both modes
 * and fills the storage, then keeps a copy of the files in `kept`. Each test writes a changed copy
 * back through StartWith, which restarts the game and returns the files as they are afterwards.
 * Both tests run with each entry of Damages, and one fixture starts the game many times.
 */
#include "BoardPlayer.h"
#include "FakeAdsSdk.h"

#include "engine/host/Device.h"
#include "engine/host/Files.h"
#include "framework/App.h"
#include "framework/storage/LocalStorageKit.h"
#include "game/flow/ClassicLogic.h"
#include "game/flow/DEZIroReduvav.h"
#include "game/flow/GameLogic.h"
#include "game/flow/GuideLogic.h"
#include "game/flow/JourneyLogic.h"
#include "game/player/PlayerData.h"
#include "game/services/AudioManager.h"
#include "game/services/VibrationManager.h"
#include <regex>

namespace game
{
namespace
{

using Texts = std::map<std::string, std::string>;

std::string PathOf(const std::string& file)
{
    return ThisDevice().dataFolder + "/" + file;
}

Texts AllFiles()
{
    // A file that can't be read is left out, so a later comparison finds an empty text for it.
    Texts files;
    for (const std::string& name : Files::List(ThisDevice().dataFolder))
        if (auto text = Files::Read(PathOf(name)))
            files[name] = *text;
    return files;
}

// The keys and values of the storage file, which has one per line.
Texts Values(const std::string& text)
{
    Texts values;
    std::istringstream lines(text);
    for (std::string line; std::getline(lines, line);)
        if (size_t colon = line.find("\": "); colon != line.npos)
            values[line.substr(0, colon + 1)] =
                line.substr(colon + 3, line.find_last_not_of(',') - colon - 2);
    return values;
}

std::string Text(const Texts& values)
{
    // The reverse of Values. The text is empty only before the first entry, which therefore gets
    // the opening brace, while later entries get a comma before them, so no comma is left at the
    // end.
    std::string text;
    for (const auto& [key, value] : values)
        text += (text.empty() ? "{\n" : ",\n") + key + ": " + value;
    return text + "\n}\n";
}

const char* const RemoteConfig = R"({
    "economy_config": {"level_reward": 25, "hint_price": 90, "hammer_price": 90, "hard_multiplier": 2.5},
    "prop_add_config": {"enable": true, "hint_chance": 2, "hint_count": 2, "hammer_chance": 2, "undo_count": 2},
    "journey_config": {"enable": true, "validation": 1, "hint_unlock": 2, "hammer_unlock": 2, "undo_unlock": 2},
    "iads_config": {"validation": 2, "imp_gap_s": 60},
    "endless_reward_config": {"easy": 10, "growth_number": 0.5},
    "tiles_face_config": {"style": "normal"},
    "highlight_config": {"type": 1}
})";

struct Damage
{
    // `apply` gets either a whole file or one value from Values, and tells them apart by the first
    // character: a brace for a file, a quote for a string.
    std::string name;
    std::function<std::string(const std::string& json)> apply;

    // GoogleTest finds this function by its argument type and prints the name instead of the bytes
    // of the object.
    friend void PrintTo(const Damage& damage, std::ostream* out) { *out << damage.name; }
};

std::string WithNumbers(const std::string& json, const char* number)
{
    // The word boundaries spare digits inside names, such as `level2`. The optional fraction makes
    // 2.5 one match, so it becomes one huge number instead of two joined by a point. Numbers in
    // JSON that is nested in a string are replaced as well.
    return std::regex_replace(json, std::regex("-?\\b[0-9]+(\\.[0-9]+)?\\b"), number);
}

const Damage Damages[]{
    {"Truncated",
     [](const std::string& json) {
         // Rounds up, so a single digit stays as it is instead of becoming an empty value. The
         // string `"abc"` has 5 characters, of which 3 remain, and gets its closing quote back:
         // `"ab"`.
         std::string half = json.substr(0, (json.size() + 1) / 2);
         // A backslash at the end would escape the closing quote added below, and the damage would
         // spread to the next lines of the file.
         while (half.ends_with('\\'))
             half.pop_back();
         return half + (json.starts_with('"') ? "\"" : "");
     }},
    {"Empty",
     [](const std::string& json) { return json.starts_with('{') ? "" : "\"\""; }}, // a file or a value
    {"OfAnotherType", [](const std::string& json) { return json.starts_with('"') ? "7" : "\"seven\""; }},
    {"FromANewerVersion",
     [](const std::string& json) {
         // Only for strings that hold a JSON object: an unknown member is put before the existing
         // ones. Everything else is returned unchanged.
         return json.starts_with("\"{") ? "\"{\\\"Future\\\":[{\\\"is\\\":1}]," + json.substr(2) : json;
     }},
    {"WithHugeNumbers", [](const std::string& json) { return WithNumbers(json, "2147483647"); }},
    {"WithNegativeNumbers", [](const std::string& json) { return WithNumbers(json, "-2147483648"); }},
};

struct DamageTest : testing::TestWithParam<Damage>
{
    static constexpr int Stage = 2; // saved stage of both games

    DamageTest()
    {
        // The unfinished games come first, so that the files already contain a board of each mode
        // when the later steps add to them.
        LeaveBothGames();
        Files::Write(PathOf("remote_config.json"), RemoteConfig);
        StartWith({}); // applies the remote configuration
        // Proves that the classic game continues at its stage before anything is damaged.
        ExpectToPlay(ENumGameStyle::Classic, true);
        FillAllSavedData();
        StartWith({}); // this start may still update some values
        Scene::End();
        kept = AllFiles();
    }

    void LeaveBothGames()
    {
        // Clearing the first stage brings the classic game to the number in Stage. Journey gets
        // the same number below, so ExpectToPlay can compare either mode with one constant.
        player.ClearStage();
        player.Play(player.GoodMove());
        GameLogic::Instance().EndGame(EEndPath::OnlyExit);
        player.Wait(1);
        JourneyLogic::SaveCurrentStage(Stage);
        GameLogic::Instance().CreateJourneyGame();
        player.WaitForBoard();
        GameLogic::Instance().EndGame(EEndPath::OnlyExit);
        player.Wait(1);
    }

    void FillAllSavedData()
    {
        // Each call here makes the game save something that plain play may not, so that those
        // values get damaged too.
        for (PropConfig::PropType type : {PropConfig::PropType::Hint, PropConfig::PropType::Undo,
                                          PropConfig::PropType::Hammer, PropConfig::PropType::Shuffle})
            PlayerData::Instance().GetProp(type)->GameBuyAdd("GameSceneView");
        auto ads = FakeAdsSdk::Install();
        player.Wait(0.1f);
        DEZIroReduvav::Instance().ShowRewardedAd("Test", [] {});
        // The ad must have been shown before CloseAd, which throws otherwise.
        player.Wait(0.1f);
        ads->CloseAd(true);
        ClassicLogic::ProcessClassicDeathStage(ENumGameMode::Easy, 3);
        JourneyLogic::ForceSaveJourneyUnlockShow();
        AudioManager::SetBgmMute(true);
        VibrationManager::SetVibration(false);
    }

    // Starts the program with these files. Returns all files after the start.
    Texts StartWith(const Texts& files)
    {
        // Ends the running game before writing, as it could overwrite the files with its own state
        // while it ends. Files that aren't given stay as they are, so an empty map means a plain
        // restart.
        Scene::End();
        for (const auto& [name, text] : files)
            Files::Write(PathOf(name), text);
        player.GamePlayer::Restart();
        player.Wait(0.5f);
        // Makes the storage write its state, so that the returned files show what the start made
        // of them.
        App::LocalStorage->OnApplicationPause(true);
        return AllFiles();
    }

    // Checks that a game can be played. Journey starts faster, as it reads only its own level.
    void ExpectToPlay(ENumGameStyle style, bool isSameStage)
    {
        // An active tutorial has already opened its own board, so the button for a new game is
        // pressed only without it.
        if (style == ENumGameStyle::Journey)
            GameLogic::Instance().CreateJourneyGame();
        else if (!GuideLogic::Instance().IsGuideActive())
            player.Begin();
        player.WaitForBoard();
        EXPECT_GT(player.TheBoard().CheckLeftCount(), 0);
        player.FollowGuide();
        player.Play(player.GoodMove());
        if (isSameStage)
            EXPECT_EQ(GameLogic::Instance().InGameData->Stage, Stage);
        player.Errors(); // the damage may have been logged
    }

    BoardPlayer player;
    Texts kept;
};

TEST_P(DamageTest, OneDamagedValueKeepsTheOthers)
{
    const Texts values = Values(kept["preferences.json"]);
    // Catches a change that makes FillAllSavedData or Values yield far fewer values, with which
    // the loop would test little.
    EXPECT_GT(values.size(), 42u);
    for (const auto& [key, value] : values)
    {
        SCOPED_TRACE(key + ": " + value.substr(0, 60));
        Texts files = kept, damaged = values;
        damaged[key] = GetParam().apply(value);
        // Some damages don't apply to some values, such as an empty string that is truncated. A
        // start would prove nothing then.
        if (damaged[key] == value)
            continue;
        files["preferences.json"] = Text(damaged);

        Texts now = Values(StartWith(files)["preferences.json"]);
        EXPECT_TRUE(player.Sees("btn_new_game"));
        // A value that got lost reads as an empty string here and fails the comparison.
        for (const auto& [other, good] : values)
            if (other != key)
                EXPECT_EQ(now[other], good) << other;
        // The dot stands for the opening quote of the key. Journey's keys have their mode's name
        // before these words and don't match.
        bool isOfClassic = std::regex_search(key, std::regex("^._(In_Game_Data|Grid_Data|Classic)"));
        // The stage may be lost with the in-game data of classic or with a value of Journey, so
        // the number isn't compared for those.
        ExpectToPlay(isOfClassic ? ENumGameStyle::Classic : ENumGameStyle::Journey,
                     key != "\"_In_Game_Data\"" && key.find("Journey") == key.npos);
    }
}

TEST_P(DamageTest, OneDamagedFileKeepsTheOthers)
{
    for (const auto& [name, text] : kept)
    {
        SCOPED_TRACE(name);
        Texts files = kept;
        files[name] = GetParam().apply(text);
        Texts now = StartWith(files);
        // The cached copy follows its damaged source, so it can't be expected to stay the same.
        if (name == "remote_config.json")
            now["fetched_config.json"] = kept["fetched_config.json"]; // the cached copy of remote_config.json
        for (const auto& [other, good] : kept)
            if (other != name)
                EXPECT_EQ(now[other], good) << other;
        // Must hold even if preferences.json itself was damaged, although the current stage may be
        // lost then.
        EXPECT_GE(PlayerData::Instance().GetModeTopData(ENumGameMode::Easy)->onceCareerTopStage, 1);
        ExpectToPlay(ENumGameStyle::Classic, name != "preferences.json");
    }
}

// The names become part of the test names, so they must be unique and consist of letters, digits
// and underscores.
INSTANTIATE_TEST_SUITE_P(All, DamageTest, testing::ValuesIn(Damages),
                         [](const auto& damage) { return damage.param.name; });

} // namespace
} // namespace game
