/*
 * Tests the SQLite handler through the same kind of message an app sends: a map with a method name
 * and its arguments. The fixture opens a new database in a temporary folder and creates the table
 * `t`, and the tests then run SQL through Do() or expect a failure through ErrorOf(). Assigning a
 * new handler to `answer` closes the old one's databases, which the tests on file permissions and
 * full disks use to reopen a file under other conditions.
 */
#include "phone/SqliteHandler.h"
#include "engine/tasks/Finally.h"
#include "kit/FullDisk.h"
#include "kit/TemporaryFolder.h"
#include "sdk/core/storage/SqlBuilder.h"
#include <filesystem>
#include <gtest/gtest.h>
#include <sqlite3.h>
#include <unistd.h>

namespace phone
{
namespace
{

using namespace sdk;

struct SqliteHandlerTest : testing::Test
{
    // Declared first because `path` is built from it, and so that it is deleted last, after the
    // handler has closed its files.
    engine::TemporaryFolder folder;
    // The folder "sdk" doesn't exist yet; opening the database has to create it.
    const std::string path = folder.path + "/sdk/a.db";
    NativeHost::Handler answer = MakeSqliteHandler();

    KivoValue Call(const std::string& method, KivoMap arguments)
    {
        return answer(KivoMap{{"method", method}, {"arguments", std::move(arguments)}});
    }
    KivoValue Do(const std::string& method, const std::string& sql, KivoList arguments = {})
    {
        // The id 1 belongs to the first database a handler opens, so this also works after a new
        // handler has opened its first file.
        return Call(method, {{"id", 1}, {"sql", sql}, {"arguments", std::move(arguments)}});
    }
    // Returns an empty string if the call succeeds. Exceptions of other types pass through and
    // fail the test.
    std::string ErrorOf(const std::string& method, KivoMap arguments)
    {
        try
        {
            Call(method, std::move(arguments));
            return "";
        }
        catch (const RemoteCallException& error)
        {
            return error.what();
        }
    }

    SqliteHandlerTest()
    {
        Call("openDatabase", {{"path", path}});
        // The columns have no type, so SQLite stores each value as it comes instead of converting
        // it.
        Do("execute", "CREATE TABLE t (a PRIMARY KEY, b)");
    }
};

TEST_F(SqliteHandlerTest, StoresAllValueTypes)
{
    // Includes a number too large for 32 bits, and both empty bytes and null, which must not be
    // mixed up.
    const KivoList kinds{std::int64_t(1) << 60, -2.5, "水", KivoBytes{0, 255}, KivoBytes(), KivoValue()};
    // The keys are 0 to 5, while the insert returns the row ids 1 to 6.
    for (size_t i = 0; i < kinds.size(); ++i)
        EXPECT_EQ(Do("insert", "INSERT INTO t VALUES (?, ?)", {i, kinds[i]}), KivoValue(i + 1));
    const KivoValue all = Do("query", "SELECT b FROM t ORDER BY a");
    for (size_t i = 0; i < kinds.size(); ++i)
        EXPECT_EQ(all["rows"].Items()[i].Items()[0], kinds[i]);
    // Removes the keys 3, 4 and 5 and returns the number of rows changed.
    EXPECT_EQ(Do("update", "DELETE FROM t WHERE a > 2"), KivoValue(3));
}

TEST_F(SqliteHandlerTest, BatchIsAtomic)
{
    auto batch = [&](std::vector<std::string> statements) {
        KivoList operations;
        for (const std::string& sql : statements)
            operations.push_back(KivoMap{{"method", "execute"}, {"sql", sql}});
        return ErrorOf("batch", {{"id", 1}, {"operations", operations}});
    };
    auto rows = [&] { return Do("query", "SELECT count(*) FROM t")["rows"].Items()[0].Items()[0].ToInt(); };
    // The second insert repeats the key 1, so the batch stops before its COMMIT. The first insert
    // must be undone as well, which the count of 0 shows.
    EXPECT_EQ(
        batch({"BEGIN IMMEDIATE", "INSERT INTO t VALUES (1, 1)", "INSERT INTO t VALUES (1, 2)", "COMMIT"}),
        "[sqlite_error] UNIQUE constraint failed: t.a");
    EXPECT_EQ(rows(), 0);
    // The failed batch has left no transaction open.
    EXPECT_EQ(batch({"BEGIN IMMEDIATE", "INSERT INTO t VALUES (1, 1)", "COMMIT"}), "");
    EXPECT_EQ(rows(), 1);
}

TEST_F(SqliteHandlerTest, InvalidRequestsFailWithAMessage)
{
    EXPECT_EQ(ErrorOf("query", {{"id", 1}, {"sql", "SELECT * FROM none"}}),
              "[sqlite_error] no such table: none");
    // No database with the id 9 has been opened.
    EXPECT_EQ(ErrorOf("query", {{"id", 9}, {"sql", "SELECT 1"}}), "[sqlite_error] database_closed");
    EXPECT_EQ(ErrorOf("execute", {{"id", 1}, {"sql", "DELETE FROM t; DELETE FROM t"}}),
              "[sqlite_error] expected exactly one SQL statement");
    EXPECT_EQ(ErrorOf("execute", {{"id", 1}, {"sql", "DELETE FROM t WHERE a = ?"}}),
              "[sqlite_error] wrong number of arguments");
    EXPECT_EQ(ErrorOf("dance", {{"id", 1}, {"sql", "DELETE FROM t"}}),
              "[not_implemented] this phone has no sqlite.dance");
}

TEST_F(SqliteHandlerTest, OnlyTheOwnerCanReadTheFile)
{
    using std::filesystem::perms;
    // Compares the whole set of permissions, so any right for the group or for others fails the
    // test.
    EXPECT_EQ(std::filesystem::status(path).permissions(), perms::owner_read | perms::owner_write);
    EXPECT_EQ(std::filesystem::status(folder.path + "/sdk").permissions(), perms::owner_all);
}

// Without write permission for the file and its folder, the database opens read-only.
TEST_F(SqliteHandlerTest, OpensReadOnlyWithoutWritePermission)
{
    namespace fs = std::filesystem;
    Do("execute", "INSERT INTO t VALUES (1, 'kept')");
    answer = MakeSqliteHandler(); // closes the database
    constexpr uid_t Nobody = 65534;
    const bool isRoot = geteuid() == 0; // root ignores file permissions
    for (const std::string& one : {path, folder.path + "/sdk"})
        if (isRoot)
            ASSERT_EQ(chown(one.c_str(), Nobody, Nobody), 0);
    // The temporary folder belongs to root alone, so the other user couldn't reach the database
    // inside it.
    if (isRoot)
        fs::permissions(folder.path, fs::perms::all);
    fs::permissions(path, fs::perms::owner_read);
    fs::permissions(folder.path + "/sdk", fs::perms::owner_read | fs::perms::owner_exec);
    // Changes only the effective user, so the process can become root again below. It comes after
    // the changes to owners and permissions, which need root.
    if (isRoot)
        ASSERT_EQ(seteuid(Nobody), 0);
    // Runs even if a check ends the test early. The folder must be writable again before the
    // fixture deletes it, and the user must be restored first.
    engine::Finally back([&] {
        if (isRoot)
            EXPECT_EQ(seteuid(0), 0);
        fs::permissions(folder.path + "/sdk", fs::perms::owner_all);
    });
    Call("openDatabase", {{"path", path}});
    EXPECT_EQ(engine::ToJson(Do("query", "SELECT b FROM t")["rows"]), R"([["kept"]])");
    EXPECT_EQ(ErrorOf("execute", {{"id", 1}, {"sql", "DELETE FROM t"}}),
              "[sqlite_error] attempt to write a readonly database");
}

// The program was killed, so all data is still in the write-ahead log. Now no file can grow.
TEST_F(SqliteHandlerTest, OpensOnAFullDisk)
{
    Do("execute", "INSERT INTO t VALUES (1, 'kept')");
    const std::string copy = folder.path + "/copy";
    // Copied while the database is still open, so the log hasn't been merged into the main file,
    // just as after a kill.
    std::filesystem::copy(folder.path + "/sdk", copy);
    // Without this index of the log, SQLite has to build it anew, although no file can grow.
    std::filesystem::remove(copy + "/a.db-shm");
    answer = MakeSqliteHandler();

    std::optional<engine::FullDisk> disk(std::in_place);
    Call("openDatabase", {{"path", copy + "/a.db"}});
    const KivoValue rows = Do("query", "SELECT b FROM t")["rows"];
    const std::string error = ErrorOf("execute", {{"id", 1}, {"sql", "DELETE FROM t"}});
    const std::string second = ErrorOf("openDatabase", {{"path", copy + "/a.db"}});
    // The results are checked only after the limit is lifted, so that a failure message can be
    // written even when the output goes to a file.
    disk.reset();
    EXPECT_EQ(engine::ToJson(rows), R"([["kept"]])");
    EXPECT_EQ(error, "[sqlite_error] disk I/O error");
    EXPECT_EQ(second, "") << "several parts of an app can open the same file";
    // The count of 1 also shows that the failed DELETE has left the row in place, and that the
    // connection recovers without being reopened.
    EXPECT_EQ(Do("update", "DELETE FROM t"), KivoValue(1)); // there is space again
}

TEST_F(SqliteHandlerTest, SqlBuilderQuotesAllKeywords)
{
    for (int i = 0; i < sqlite3_keyword_count(); ++i)
    {
        const char* word = nullptr;
        int length = 0;
        // The name isn't null-terminated, so it is only valid together with its length.
        sqlite3_keyword_name(i, &word, &length);
        const std::string name(word, size_t(length));
        EXPECT_EQ(SqlBuilder::Delete(name).Sql, "DELETE FROM \"" + name + "\"");
    }
}

} // namespace
} // namespace phone
