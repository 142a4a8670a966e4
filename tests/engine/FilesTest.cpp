/*
 * Exercises file access on a real temporary folder: writers in parallel processes, backups,
 * failing writes, and the order in which queued writes arrive. The first three tests call Files
 * directly and read the result right after a write, while FileWriter's results count as complete
 * only after Finish.
 */
#include "engine/host/Files.h"
#include "EngineTest.h"
#include "engine/host/FileWriter.h"
#include "engine/tasks/Threads.h"
#include "kit/TemporaryFolder.h"
#include <sys/wait.h>
#include <unistd.h>

namespace engine
{

TEST(FilesTest, ConcurrentWritesDoNotMix)
{
    TemporaryFolder folder;
    std::string file = folder.path + "/a/b/file";
    for (char letter : {'a', 'b', 'c'})
        if (fork() == 0)
        {
            for (int i = 0; i < 30; ++i)
                Files::Write(file, std::string(200'000 + letter, letter));
            // Ends the child here, or it would go on to fork children of its own and then run the
            // remaining tests.
            _exit(0);
        }
    for (int status = 0; wait(&status) > 0;)
        EXPECT_EQ(status, 0);
    std::string text = Files::Read(file).value();
    // Each letter has its own length, 200'097 for 'a' up to 200'099 for 'c', so a mix of two
    // writers or a leftover tail fails the comparison.
    EXPECT_TRUE(text == std::string(200'000 + text[0], text[0]));
    EXPECT_EQ(Files::List(folder.path + "/a/b"), std::vector<std::string>{"file"});
    Files::Remove(folder.path + "/a");
    EXPECT_FALSE(Files::Exists(file));
    EXPECT_FALSE(Files::Read(file));
}

TEST(FilesTest, BackedUpFileStaysUntilItIsReplaced)
{
    TemporaryFolder folder;
    std::string file = folder.path + "/file";
    Files::Write(file, "old");
    std::string backup = Files::BackUp(file);
    EXPECT_EQ(Files::BackUp(file), backup) << "the new file couldn't be written";
    EXPECT_EQ(Files::Read(file), "old");
    Files::Write(file, "new");
    EXPECT_EQ(Files::Read(backup), "old");
    EXPECT_NE(Files::MoveToBackup(file), backup);
}

TEST(FilesTest, FailedWriteThrowsAndKeepsTheOldContent)
{
    TemporaryFolder folder;
    std::string file = folder.path + "/file";
    Files::Write(file, "old");
    EXPECT_THROW(Files::Write(file + "/below", "new"), std::exception);
    EXPECT_THROW(Files::Write(folder.path, "new"), std::exception);
    EXPECT_EQ(Files::Read(file), "old");
}

using FileWriterTest = EngineTest;

// Files are written in the order of the calls, so a kill can't save a game without the best score it
// brought.
TEST_F(FileWriterTest, FilesAreWrittenInTheOrderOfTheCalls)
{
    TemporaryFolder folder;
    SetFramesWaitForWorkers(false);
    auto numberIn = [&](const char* name) {
        return std::atoi(Files::Read(folder.path + name).value_or("0").c_str());
    };
    for (int i = 1; i <= 500; ++i)
    {
        FileWriter::Instance().Write(folder.path + "/best", std::to_string(i));
        FileWriter::Instance().Write(folder.path + "/game", std::to_string(i));
        // The game is read before the best score. A write that lands between the two reads can
        // then only put the best score further ahead, never behind.
        int game = numberIn("/game");
        ASSERT_GE(numberIn("/best"), game);
    }
    FileWriter::Instance().Finish();
    EXPECT_EQ(numberIn("/game"), 500);
}

} // namespace engine
