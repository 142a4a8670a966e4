/*
 * Checks how stored preferences convert between types, reach a JSON file and survive damage,
 * failed writes and a killed process. The fixture points the device's data folder at a temporary
 * folder, so tests can write, read or delete preferences.json behind the store's back. Most tests
 * set values, save, load again and compare what Get returns, with a default that differs from the
 * expected value. Reading player.Errors() also takes the errors out, which is why loops can expect
 * one error per round.
 */
#include "engine/host/Preferences.h"
#include "EngineTest.h"
#include "engine/host/Device.h"
#include "engine/host/Files.h"
#include "engine/tasks/Threads.h"
#include "kit/TemporaryFolder.h"
#include <bit>
#include <csignal>
#include <cstdint>
#include <limits>
#include <sys/wait.h>
#include <unistd.h>

namespace engine
{

struct PreferencesTest : EngineTest
{
    TemporaryFolder folder;
    std::string file = folder.path + "/preferences.json";

    PreferencesTest() { ThisDevice().dataFolder = folder.path; }
    // Runs before the folder member is destroyed, so the device no longer names the folder by
    // then.
    ~PreferencesTest() override { ThisDevice().dataFolder.clear(); }

    // Stands for quitting and starting again: after it, Get sees what made it through the file and
    // not what was merely in memory.
    static void Restart()
    {
        Preferences::Save();
        Preferences::Load();
    }
};

TEST_F(PreferencesTest, NumbersAndNumericTextsConvert)
{
    // The json text is pasted raw behind the key; the other three fields are what Get returns for
    // an int, a float and a text default.
    struct Case
    {
        const char* json;
        int whole;
        float number;
        const char* text;
    };
    // Fractions are cut off for ints, so 2.5 reads as 2. Texts that aren't wholly numeric, such as
    // "4 " with its trailing space, give the default 7. 99999999999 doesn't fit an int, so the int
    // read gives 7 while the float read succeeds.
    for (const Case& stored : {Case{"5", 5, 5, "5"},
                               {"\"464\"", 464, 464, "464"},
                               {"2.5", 2, 2.5f, "2.5"},
                               {"\"2.5\"", 2, 2.5f, "2.5"},
                               {"\"many\"", 7, 7, "many"},
                               {"\"4 \"", 7, 7, "4 "},
                               {"\"99999999999\"", 7, 99999999999.f, "99999999999"}})
    {
        Files::Write(file, std::string("{\"coins\": ") + stored.json + "}");
        Preferences::Load();
        EXPECT_EQ(Preferences::Get("coins", 7), stored.whole) << stored.json;
        EXPECT_EQ(Preferences::Get("coins", 7.f), stored.number) << stored.json;
        EXPECT_EQ(Preferences::Get("coins", "none"), stored.text) << stored.json;
    }
    Preferences::Remove("coins");
    // The removal has to reach the file too, or the key would come back with this load.
    Restart();
    EXPECT_FALSE(Preferences::Has("coins"));
}

TEST_F(PreferencesTest, TextOverwrittenByANumberIsKept)
{
    for (const char* text : {"many", "99999999999"})
    {
        // Setting an int over a text that can't be read as an int moves the text to
        // "coins.unreadable" and logs one error. In the second round the new text replaces the
        // first one there.
        Preferences::Set("coins", text);
        Preferences::Set("coins", 5);
        EXPECT_EQ(player.Errors().size(), 1);
        EXPECT_EQ(Preferences::Get("coins", 0), 5);
        EXPECT_EQ(Preferences::Get("coins.unreadable", ""), text);
    }
    // 1e20 doesn't fit an int either, but it was stored as a number, so no copy is kept.
    Preferences::Set("speed", 1e20f);
    Preferences::Set("speed", 5);
    EXPECT_FALSE(Preferences::Has("speed.unreadable"));
}

TEST_F(PreferencesTest, DeeplyNestedFileDoesNotCrash)
{
    // A parser that recurses once per bracket could run out of stack here. The coins entry stands
    // before the nested value and must still be read.
    Files::Write(file, "{\n\"coins\": 5,\n\"name\": " + std::string(300'000, '[') +
                           std::string(300'000, ']') + "\n}");
    Preferences::Load();
    EXPECT_EQ(player.Errors().size(), 1);
    EXPECT_EQ(Preferences::Get("coins", 0), 5);
}

// Spends the coins and asks for a save first, and adds the item only at the end of the same frame.
// A save made before that point would hold the coins without the hammers.
static Task Buy()
{
    co_await NextFrame();
    Preferences::Set("coins", 0);
    Preferences::SaveAfterFrame();
    co_await FrameEnd();
    Preferences::Set("hammers", 1);
}

// Changes of one frame are saved atomically: after a kill, no coins are spent without the purchased item.
TEST_F(PreferencesTest, ChangesOfAFrameAreSavedTogether)
{
    Buy();
    Scene::Frame(0.1f);
    Scene::Frame(0.1f);
    // Replaces the values in memory by the file's, so both keys must have been in the save.
    Preferences::Load();
    EXPECT_TRUE(Preferences::Has("coins") && Preferences::Has("hammers"));
}

TEST_F(PreferencesTest, FloatsRoundTripExactly)
{
    using Limits = std::numeric_limits<float>;
    // Infinities and NaN have no number form in JSON, and values such as 1 / 3.f need up to nine
    // digits to come back exactly.
    std::vector<float> numbers{0,
                               -0.f,
                               1,
                               0.1f,
                               16777216,
                               1e10f,
                               1 / 3.f,
                               7.038531e-26f,
                               Limits::max(),
                               Limits::denorm_min(),
                               Limits::infinity(),
                               -Limits::infinity(),
                               Limits::quiet_NaN()};
    for (float number : numbers)
    {
        Preferences::Set("number", number);
        Restart();
        // Bits are compared because -0 equals 0 and NaN doesn't equal itself. A lost value would
        // give 7, which isn't in the list.
        EXPECT_EQ(std::bit_cast<uint32_t>(Preferences::Get("number", 7.f)), std::bit_cast<uint32_t>(number))
            << *Files::Read(file);
    }
}

TEST_F(PreferencesTest, TextsRoundTrip)
{
    std::string text = "a\r\nb\n\t\"c\\ 游戏 🀄 \u2028{";
    // Appended separately, as a zero inside the literal would end the string there. The text
    // serves as key and value, so both must be escaped.
    text += '\0';
    Preferences::Set(text, text);
    Restart();
    EXPECT_EQ(Preferences::Get(text, ""), text);
    // This byte isn't valid UTF-8. The key has to survive the file; what its value becomes is left
    // open.
    Preferences::Set("broken", "\xff");
    Restart();
    EXPECT_TRUE(Preferences::Has("broken"));
}

TEST_F(PreferencesTest, OnlyChangesAreWrittenAndOnlyWhenSaved)
{
    Preferences::Save();
    Preferences::Set("coins", 5);
    EXPECT_FALSE(Files::Exists(file));
    Preferences::Save();
    ASSERT_TRUE(Files::Exists(file));
    // With the file gone, a write would show by creating it again. Setting the 5 that is already
    // stored isn't a change, so Save leaves the disk alone.
    Files::Remove(file);
    Preferences::Set("coins", 5);
    Preferences::Save();
    EXPECT_FALSE(Files::Exists(file));
}

TEST_F(PreferencesTest, BackgroundSavesEndWithTheLatestState)
{
    SetFramesWaitForWorkers(false);
    for (int i = 0; i < 100; ++i)
    {
        Preferences::Set("coins", i);
        Preferences::Save();
    }
    // Comes right behind 100 saves with no frame between, so it must wait for or know the last
    // state and not read an earlier one.
    Preferences::Load();
    EXPECT_EQ(Preferences::Get("coins", 0), 99);
}

TEST_F(PreferencesTest, FailedSavesAreRetried)
{
    ThisDevice().dataFolder = folder.path + "/blocked";
    // A plain file now has the name of the data folder, so preferences.json can't be created
    // inside it.
    Files::Write(ThisDevice().dataFolder, "by a file");
    Preferences::Set("coins", 5);
    Preferences::Save();
    EXPECT_EQ(player.Errors().size(), 1);
    Files::Remove(ThisDevice().dataFolder);
    // Nothing was set since the failed save, so the value gets written only if the failure left it
    // marked as unsaved.
    Restart();
    EXPECT_EQ(Preferences::Get("coins", 0), 5);
}

TEST_F(PreferencesTest, DamagedFileIsBackedUpAndPartlyRead)
{
    Preferences::Set("a", 1);
    Preferences::Set("b", "two");
    Preferences::Set("c", 3.f);
    Preferences::Save();
    std::string text = *Files::Read(file);
    // Replaces the opening quote of "two", which breaks the value of b and leaves a and c intact.
    text[text.find("two") - 1] = '?';
    // In the second round ".unreadable" is already taken, so the backup must go to ".unreadable2"
    // and not overwrite the first.
    for (const char* name : {".unreadable", ".unreadable2"})
    {
        Files::Write(file, text);
        Preferences::Load();
        EXPECT_EQ(Files::Read(file + name), text);
        EXPECT_EQ(player.Errors().size(), 1);
        // No save came before this load, yet a must still be found. An error logged here would
        // raise the next round's count above one.
        Preferences::Load(); // as after a kill
        EXPECT_EQ(Preferences::Get("a", 0), 1);
        EXPECT_EQ(Preferences::Get("b", "lost"), "lost");
        Restart();
        EXPECT_EQ(Preferences::Get("c", 0.f), 3.f);
    }
}

TEST_F(PreferencesTest, FolderInPlaceOfTheFileIsBackedUp)
{
    // Creates a folder named preferences.json, which can be neither read nor replaced as a file.
    Files::Write(file + "/inside", "");
    // The first use in a test loads by itself, so this call is what logs the error.
    EXPECT_FALSE(Preferences::Has("a"));
    EXPECT_EQ(player.Errors().size(), 1);
    Preferences::Set("a", 1);
    Restart();
    EXPECT_TRUE(Preferences::Has("a"));
}

// Neighboring numbers differ in both length and letter, so a file mixing two saves is noticed: 1
// gives 51000 times 'b', 2 gives 52000 times 'c'.
static std::string TextOf(int number)
{
    return std::string(50'000 + number % 7 * 1000, char('a' + number % 26));
}

// Child process: saves a number and a long text made from it in a loop, and reports each save to the parent.
[[noreturn]] static void SaveForever(int parent)
{
    // Drops the values inherited from the parent through fork; the parent has removed the file.
    Preferences::Load();
    for (int number = 1;; ++number)
    {
        Preferences::Set("number", number);
        Preferences::Set("text", TextOf(number));
        Preferences::Save();
        if (write(parent, &number, sizeof number) < 0)
            _exit(1);
    }
}

TEST_F(PreferencesTest, KillLeavesTheOldOrTheNewState)
{
    for (int round = 0; round < 40; ++round)
    {
        Files::Remove(file);
        int ends[2];
        ASSERT_EQ(pipe(ends), 0);
        pid_t child = fork();
        if (child == 0)
            SaveForever(ends[1]);
        // The parent's copy of the writing end must be closed, or the reading loop below would
        // wait forever after the child's death.
        close(ends[1]);
        int saved = 0;
        // Waits for the first report, so that at least one state is saved before the kill.
        ASSERT_EQ(read(ends[0], &saved, sizeof saved), ssize_t(sizeof saved));
        // Spreads the kills over 0 to 15 ms: round 1 waits 431 µs, round 35 waits 15085 % 15000 =
        // 85 µs.
        usleep(round * 431 % 15'000);
        kill(child, SIGKILL);
        waitpid(child, nullptr, 0);
        // Empties the pipe until its end, which leaves the last reported number in saved.
        while (read(ends[0], &saved, sizeof saved) > 0)
            ;
        close(ends[0]);

        Preferences::Load();
        int number = Preferences::Get("number", 0);
        // The child can die after a save and before its report, so the file may be one number
        // ahead.
        EXPECT_TRUE(number == saved || number == saved + 1) << number << " after " << saved;
        EXPECT_TRUE(Preferences::Get("text", "") == TextOf(number));
    }
}

} // namespace engine
