/*
 * Runs SqliteDatabase against real files in the player's data folder and checks what is stored
 * when several handles, transactions and failures meet. Calls are queued without blocking, so a
 * test starts them, lets the player's time pass with Wait, and then reads results, rows and
 * errors. Most checks are about order: a transaction holds back later writes made through other
 * handles to the same file, and its own statements go through the handle passed to its function.
 * Coroutines with pauses keep a transaction open long enough for other calls to arrive.
 */
#include "sdk/core/storage/Sqlite.h"

#include "SdkPlayer.h"
#include "engine/host/Device.h"
#include "engine/host/Files.h"
#include "kit/FullDisk.h"
#include "phone/NativeHost.h"
#include "phone/SqliteHandler.h"
#include "sdk/core/start/PlatformServices.h"
#include <filesystem>
#include <gtest/gtest.h>

namespace sdk
{
namespace
{

namespace fs = std::filesystem;
using Database = std::shared_ptr<SqliteDatabase>;

// The UNIQUE column lets tests provoke a conflict by inserting a value twice.
const DatabaseSchema Schema{1, {{"CREATE TABLE t (a UNIQUE)"}}};

struct SqliteTest : testing::Test
{
    SdkPlayer player;

    // Gives null if opening fails or takes longer than the wait, so tests of bad paths and schemas
    // can check the pointer and then look at the errors.
    Database Open(const std::string& path, const DatabaseSchema& schema = Schema)
    {
        auto opening = SqliteDatabase::Open(path, schema);
        player.Wait(0.2f);
        return opening.Result().value_or(nullptr);
    }

    // Joins all values into one text, so a single comparison covers both content and order. With
    // no rows, group_concat gives NULL, which the tests see as an empty text.
    std::string Rows(const Database& database)
    {
        auto rows = database->Query({"SELECT group_concat(a) AS all_rows FROM t"});
        player.Wait(0.2f);
        return rows.Result().value().At(0, "all_rows").ToText();
    }

    // Counts this process's descriptors whose link target lies in the databases folder. Passing an
    // error code makes read_symlink return an empty path, which doesn't match, instead of throwing
    // for a descriptor that has gone.
    int OpenFiles() const // in the data folder
    {
        int count = 0;
        std::error_code closed; // such as the descriptor of this loop
        for (const fs::directory_entry& file : fs::directory_iterator("/proc/self/fd"))
            count += fs::read_symlink(file, closed).string().starts_with(player.folder.path + "/databases/");
        return count;
    }
};

// Stays open for a second between its two rows, so a test can act while the first is written but
// not committed.
engine::Task AddSlowly(SqliteDatabase& inside)
{
    co_await inside.Execute({"INSERT INTO t VALUES ('slow')"});
    co_await engine::Seconds(1);
    co_await inside.Execute({"INSERT INTO t VALUES ('slower')"});
}

TEST_F(SqliteTest, SeveralPartsOfAnAppCanUseTheSameFile)
{
    fs::create_directory_symlink(player.folder.path, player.folder.path + "/link");
    auto opening = SqliteDatabase::Open("notes.db", Schema);
    // Reaches the same file through a symbolic link and a "." step. Its writes must still queue
    // behind a transaction of the first handle, so comparing path texts would not be enough.
    auto other = SqliteDatabase::Open(player.folder.path + "/link/databases/./notes.db", Schema);
    auto reader = SqliteDatabase::OpenReadOnly("notes.db");
    player.Wait(0.5f);
    const Database first = opening.Result().value(), second = other.Result().value();
    EXPECT_EQ(Rows(reader.Result().value()), "");

    first->Transaction(AddSlowly);
    second->Execute({"INSERT INTO t VALUES ('meanwhile')"});
    player.Wait(0.5f);
    EXPECT_EQ(Rows(reader.Result().value()), ""); // doesn't wait
    EXPECT_TRUE(Open("notes.db")) << "a transaction may wait for it";
    // Comes about 0.9 seconds after the transaction started (0.5 + 0.2 + 0.2), before its second
    // insert. Closing the handle must let the running transaction finish.
    first->Close();
    player.Wait(1);
    EXPECT_EQ(Rows(second), "slow,slower,meanwhile");
    EXPECT_TRUE(player.Errors().empty());
}

TEST_F(SqliteTest, DatabaseIsClosedOnceNobodyHoldsIt)
{
    Database database = Open("notes.db");
    EXPECT_GT(OpenFiles(), 0);
    Database busy = Open("notes.db");
    busy->Transaction(AddSlowly);
    database->Execute({"INSERT INTO t VALUES ('last')"}); // waits for the transaction
    // Drops the handle while its insert is still queued. The row must be written all the same, and
    // the file closed afterwards.
    database = nullptr;
    player.Wait(0.1f);
    busy = nullptr; // rolls back
    player.Wait(0.2f);
    EXPECT_EQ(OpenFiles(), 0);
    EXPECT_EQ(Rows(Open("notes.db")), "last");
    EXPECT_TRUE(player.Errors().empty());
}

// On a full disk, all parts of an app share one connection to a file.
TEST_F(SqliteTest, DeletedFileIsNotUsedAgain)
{
    // The first round has no limit on file size. In the second, a limit of 20,000 bytes stands in
    // for a full disk while the old handle is opened.
    for (const rlim_t maxFileSize : {RLIM_INFINITY, rlim_t(20'000)})
    {
        Open("notes.db")->Execute({"INSERT INTO t VALUES ('old')"});
        player.Wait(0.1f);
        std::optional<engine::FullDisk> disk(maxFileSize);
        // Held until the end of the round, so the connection to the deleted file is still alive
        // when the name is opened again. If it were handed out again, the rows would include
        // "old".
        const Database old = Open("notes.db");
        disk.reset();
        SqliteDatabase::DeleteDatabase("notes.db");
        const Database now = Open("notes.db");
        now->Execute({"INSERT INTO t VALUES ('new')"});
        EXPECT_EQ(Rows(now), "new") << maxFileSize;
        EXPECT_EQ(Rows(Open("notes.db")), "new") << maxFileSize;
        SqliteDatabase::DeleteDatabase("notes.db");
    }
}

TEST_F(SqliteTest, RelativePathsStayInTheDatabasesFolder)
{
    const std::string folder = player.folder.path + "/databases";
    EXPECT_TRUE(Open("shop/items.db"));
    player.Wait(0.1f); // until it is closed
    EXPECT_TRUE(fs::exists(folder + "/shop/items.db"));
    EXPECT_TRUE(SqliteDatabase::DatabaseExists("shop/items.db"));
    SqliteDatabase::Move("shop/items.db", "items.db");
    EXPECT_EQ(SqliteDatabase::MoveToBackup("items.db"), folder + "/items.db.unreadable");

    const auto files = engine::Files::List(player.folder.path);
    // These paths leave the folder, or name a folder instead of a file. For example,
    // "shop/../../x.db" ends beside the databases folder, and "shop/.." is the databases folder
    // itself.
    for (const char* path : {"", ".", "..", "../x.db", "shop/../../x.db", "shop/..", "shop/"})
    {
        EXPECT_FALSE(Open(path)) << path;
        // Errors hands over what was reported since it was last called, so each path must add
        // exactly one.
        EXPECT_EQ(player.Errors().size(), 1u) << path;
        EXPECT_THROW(SqliteDatabase::DeleteDatabase(path), DatabaseException) << path;
    }
    EXPECT_EQ(engine::Files::List(player.folder.path), files);
    EXPECT_TRUE(fs::exists(folder + "/shop"));

    // Each opening of ":memory:" gives a separate database, so the row in one must not appear in
    // the other.
    const Database memory = Open(":memory:"), another = Open(":memory:");
    memory->Execute({"INSERT INTO t VALUES (1)"});
    EXPECT_EQ(Rows(memory), "1");
    EXPECT_EQ(Rows(another), "");
    EXPECT_FALSE(fs::exists(folder + "/:memory:"));
}

TEST_F(SqliteTest, PathsInARelativeDataFolderStayAsTheyAre)
{
    const std::string folder = fs::relative(player.folder.path).string();
    engine::ThisDevice().dataFolder = folder;
    // The path already starts with the data folder, so it must not be placed below "databases"
    // like the plain name that follows.
    EXPECT_TRUE(Open(folder + "/own/notes.db"));
    EXPECT_TRUE(Open("notes.db"));
    EXPECT_TRUE(fs::exists(player.folder.path + "/own/notes.db"));
    EXPECT_TRUE(fs::exists(player.folder.path + "/databases/notes.db"));
}

TEST_F(SqliteTest, IncompleteSchemasAreErrors)
{
    // The second schema wants version 3 but has a single, empty migration, which covers the step
    // from 1 to 2. The step from 2 to 3 is the one reported.
    const std::pair<DatabaseSchema, std::string> cases[]{
        {{0, {}}, "Version cannot be set to 0 in OpenDatabase"},
        {{3, {}, {{}}}, "There is no migration from version 2 to 3"}};
    for (const auto& [schema, problem] : cases)
    {
        EXPECT_FALSE(Open("notes.db", schema));
        const std::vector<std::string> errors = player.Errors();
        ASSERT_EQ(errors.size(), 1u);
        EXPECT_NE(errors[0].find(problem), std::string::npos) << errors[0];
    }
    EXPECT_FALSE(SqliteDatabase::DatabaseExists("notes.db"));
}

TEST_F(SqliteTest, InsertReturnsTheNewRowOnly)
{
    const Database database = Open("notes.db");
    std::vector<std::int64_t> ids;
    for (const char* value : {"x", "y", "x"})
    {
        auto id = database->Insert(SqlBuilder::Insert("t", {{"a", value}}, ConflictAlgorithm::Ignore));
        player.Wait(0.1f);
        ids.push_back(id.Result().value());
    }
    // The second "x" is ignored, so its result is 0. SQLite's own last row id would still be 2 at
    // that point, and would pass for a new row.
    EXPECT_EQ(ids, (std::vector<std::int64_t>{1, 2, 0}));
}

// Stops the transaction from within, between two inserts, so the second is requested when the
// rollback is already due.
engine::Task AddAroundStop(SqliteDatabase& inside, engine::Task* transaction)
{
    co_await inside.Execute({"INSERT INTO t VALUES ('before')"});
    transaction->Stop();
    co_await inside.Execute({"INSERT INTO t VALUES ('after')"});
}

// Catches the refusal of the nested transaction and goes on in the outer one, then throws so that
// the outer one is rolled back too.
engine::Task AddAfterNestedTransaction(SqliteDatabase& inside)
{
    try
    {
        co_await inside.Transaction(AddSlowly);
    }
    catch (const DatabaseException&) // it can't be nested
    {
    }
    co_await inside.Execute({"INSERT INTO t VALUES ('after')"});
    throw std::runtime_error("no");
}

// OR ROLLBACK makes SQLite end the whole transaction on the conflict. Without a check, the last
// insert would then run outside any transaction and be stored at once.
engine::Task AddAfterConflict(SqliteDatabase& inside)
{
    co_await inside.Execute({"INSERT INTO t VALUES ('before')"});
    try
    {
        co_await inside.Execute({"INSERT OR ROLLBACK INTO t VALUES ('before')"});
    }
    catch (const DatabaseException&) // SQLite has rolled back, as it also does on a full disk
    {
    }
    co_await inside.Execute({"INSERT INTO t VALUES ('after')"});
}

// A statement that follows a rollback must not be stored on its own.
TEST_F(SqliteTest, NothingIsStoredAfterARollback)
{
    const Database database = Open("notes.db");
    // Declared before it is assigned because the function stops the task through its address.
    engine::Task transaction;
    transaction =
        database->Transaction([&](SqliteDatabase& inside) { return AddAroundStop(inside, &transaction); });
    player.Wait(0.2f);
    EXPECT_EQ(Rows(database), "");
    EXPECT_EQ(player.Errors().size(), 1u); // the database is closed

    database->Transaction(AddAfterNestedTransaction);
    player.Wait(0.2f);
    EXPECT_EQ(Rows(database), "");
    EXPECT_EQ(player.Errors().size(), 1u); // "no"

    database->Transaction(AddAfterConflict);
    player.Wait(0.2f);
    EXPECT_EQ(Rows(database), "");
    EXPECT_EQ(player.Errors().size(), 1u); // the transaction was rolled back
}

// Stores the number of rows already there, so each value shows its place in the order: 0, 1, 2 in
// an empty table.
const SqlStatement AddCount{"INSERT INTO t SELECT count(*) FROM t"};

engine::Task AddEachMinute(SqliteDatabase& inside)
{
    for (int i = 0; i < 3; ++i)
    {
        co_await engine::Seconds(60);
        co_await inside.Execute(AddCount);
    }
}

TEST_F(SqliteTest, CallsWaitForAllEarlierTransactions)
{
    const Database database = Open("notes.db"), other = Open("notes.db");
    database->Transaction(AddEachMinute);
    other->Transaction(AddEachMinute);
    auto rows = database->Query({"SELECT count(*) AS n FROM t"});
    // Each transaction takes 3 × 60 seconds and the second waits for the first, so the query is
    // answered after 360 seconds.
    player.Wait(361);
    EXPECT_EQ(rows.Result().value().At(0, "n"), 6);
}

TEST_F(SqliteTest, CallsKeepTheirOrderDuringALongTransaction)
{
    const Database database = Open("notes.db"), other = Open("notes.db");
    database->Transaction(AddEachMinute);
    other->Execute({"INSERT INTO t VALUES ('first')"});
    player.Wait(90);
    other->Execute({"INSERT INTO t VALUES ('second')"});
    // Brings the time to 181 seconds, just past the transaction's last insert at 180. Both outside
    // rows must follow it in the order they were requested, though they came 90 seconds apart.
    player.Wait(91);
    EXPECT_EQ(Rows(database), "0,1,2,first,second");
}

TEST_F(SqliteTest, CallsThatWaitAreCarriedOutWhenTheProgramEnds)
{
    const Database database = Open("notes.db"), other = Open("notes.db");
    database->Transaction(AddEachMinute);
    other->Execute({"INSERT INTO t VALUES ('first')"});
    other->Transaction(AddSlowly);
    other->Batch({{"INSERT INTO t VALUES ('second')"}});
    player.Wait(61);
    // At 61 seconds the first transaction has written one row, which is rolled back. The queued
    // statement and batch are still carried out, but not the queued transaction, whose function
    // would need more time.
    player.Restart();
    EXPECT_EQ(Rows(Open("notes.db")), "first,second");
}

TEST_F(SqliteTest, NothingOfAFailedBatchIsStored)
{
    const Database database = Open("notes.db");
    database->Batch({AddCount, {"nonsense"}});
    database->Transaction(AddSlowly); // is already on its way when the batch fails
    player.Wait(1.2f);
    EXPECT_EQ(player.Errors().size(), 1u);
    EXPECT_EQ(Rows(database), "slow,slower");
}

// Executes the statements of a batch, and leaves the rest to the caller if one fails.
KivoValue RunBatch(const phone::NativeHost::Handler& phone, const KivoValue& batch)
{
    for (const KivoValue& operation : batch["operations"].Items())
        phone(KivoMap{{"method", "execute"},
                      {"arguments", KivoMap{{"id", batch["id"]}, {"sql", operation["sql"]}}}});
    return {};
}

// Otherwise such a phone would store nothing more until the next start.
TEST_F(SqliteTest, FailedBatchIsRolledBackOnAPhoneThatLeavesItOpen)
{
    auto host = std::make_shared<phone::NativeHost>();
    host->AddHandler("sqlite.invoke", [phone = phone::MakeSqliteHandler()](const KivoValue& call) {
        return call["method"].ToText() == "batch" ? RunBatch(phone, call["arguments"]) : phone(call);
    });
    PlatformServices::Register<INativeBridge>(host);
    const Database database = Open("notes.db");
    database->Batch({AddCount, {"nonsense"}});
    player.Wait(0.2f);
    EXPECT_EQ(player.Errors().size(), 1u);
    database->Execute({"INSERT INTO t VALUES ('one')"});
    database->Batch({{"INSERT INTO t VALUES ('two')"}});
    player.Wait(0.2f);
    // Reads through a newly opened database, so the rows must have been committed, not merely be
    // visible to the connection that wrote them.
    EXPECT_EQ(Rows(Open("notes.db")), "one,two");
}

// Awaits a batch that is queued behind the very transaction awaiting it, so neither can proceed. A
// null handle makes it open its own one inside the transaction.
engine::Task AddThroughAnother(SqliteDatabase& inside, Database another)
{
    co_await inside.Execute({"INSERT INTO t VALUES ('inside')"});
    co_await engine::Seconds(1);
    if (!another)
        another = co_await SqliteDatabase::Open("notes.db", Schema);
    co_await another->Batch({AddCount});
}

// Otherwise nothing could be stored any more, and nobody would know.
TEST_F(SqliteTest, TransactionThatWaitsForItselfFails)
{
    const Database database = Open("notes.db"), other = Open("notes.db");
    // The rounds use the transaction's own handle, a second one to the same file, and one opened
    // inside.
    for (const Database& outside : {database, other, Database()})
    {
        database->Transaction([&](SqliteDatabase& inside) { return AddThroughAnother(inside, outside); });
        player.Wait(0.5f);
        // Queued during the one-second pause, before the batch, so these calls are stuck as well
        // until the transaction fails.
        other->Execute(AddCount);
        database->Transaction([](SqliteDatabase& inside) { return inside.Execute(AddCount); });
        player.Wait(122);
        const std::vector<std::string> errors = player.Errors();
        ASSERT_EQ(errors.size(), 1u);
        EXPECT_NE(errors[0].find("Does it wait for a call"), std::string::npos) << errors[0];
    }
    // Once the transaction has failed, the statement, the later transaction and the batch each add
    // a row, so three rounds give 3 × 3 = 9 rows, 0 to 8.
    EXPECT_EQ(Rows(database), "0,1,2,3,4,5,6,7,8") << "all but what was inside";
}

} // namespace
} // namespace sdk
