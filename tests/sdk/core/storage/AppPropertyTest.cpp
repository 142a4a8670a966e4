#include "sdk/core/storage/AppProperty.h"

#include "engine/host/Device.h"
#include "engine/host/Files.h"
#include "engine/tasks/Threads.h"
#include "kit/Player.h"
#include "kit/TemporaryFolder.h"
#include "phone/SqliteHandler.h"
#include "sdk/core/log/Log.h"
#include "sdk/core/start/KivoSdk.h"
#include "sdk/core/start/PlatformServices.h"
#include "sdk/core/storage/KivoSettings.h"
#include "sdk/core/storage/Sqlite.h"
#include <fstream>
#include <future>
#include <gtest/gtest.h>
#include <random>
#include <ranges>
#include <thread>

namespace sdk
{
namespace
{

const PropertyKey Name = PropertyKey::General("name"), Secret = PropertyKey::General("anonymous_secret_key");

struct AppPropertyTest : testing::Test
{
    engine::TemporaryFolder folder;
    const std::string file = folder.path + "/kivosdk/kivo.db";
    phone::NativeHost::Handler sqlite;
    int sqliteError = 0; // result of every write; 0: they succeed
    int batches = 0;
    phone::NativeHost::Handler phone; // answers instead of `sqlite`
    std::mutex phoneMutex;            // locked while the phone answers, on its own thread
    std::optional<engine::Player> player;

    AppPropertyTest()
    {
        engine::ThisDevice().dataFolder = folder.path;
        Start();
    }
    ~AppPropertyTest()
    {
        End();
        engine::ThisDevice().dataFolder.clear();
    }

    void End()
    {
        player.reset();
        sqlite = {};
    }

    // Restarts the program.
    void Start()
    {
        End();
        player.emplace();
        sqlite = phone::MakeSqliteHandler();
        auto host = std::make_shared<phone::NativeHost>();
        host->AddHandler("sqlite.invoke", [this](const KivoValue& payload) { return Answer(payload); });
        PlatformServices::Register<INativeBridge>(host);
    }

    KivoValue Answer(const KivoValue& payload)
    {
        std::lock_guard lock(phoneMutex);
        const bool isChange = payload["method"].ToText() == "batch";
        batches += isChange;
        if (isChange && sqliteError)
            throw RemoteCallException(
                {"sqlite_error", "no",
                 KivoMap{{"errorResultCode", sqliteError}, {"errorData", payload["arguments"]}}});
        return phone ? phone(payload) : sqlite(payload);
    }

    // From now on, the phone takes this long to open a database.
    void DelayOpening(std::chrono::milliseconds delay)
    {
        phone = [=, this](const KivoValue& payload) {
            if (payload["method"].ToText() == "openDatabase")
                std::this_thread::sleep_for(delay);
            return sqlite(payload);
        };
    }

    // Runs each statement of a batch by itself, up to `most`, and rolls nothing back.
    KivoValue RunOneByOne(const KivoValue& payload, size_t most = 1000)
    {
        const KivoValue& batch = payload["arguments"];
        if (payload["method"].ToText() != "batch")
            return sqlite(payload);
        for (const KivoValue& operation : batch["operations"].Items() | std::views::take(most))
            sqlite(KivoMap{{"method", "execute"},
                           {"arguments", KivoMap{{"id", batch["id"]},
                                                 {"sql", operation["sql"]},
                                                 {"arguments", operation["arguments"]}}}});
        return {};
    }

    // The rows of a query are maps, without the columns that are null.
    KivoValue AnswerWithMaps(const KivoValue& payload)
    {
        const KivoValue answer = sqlite(payload);
        if (payload["method"].ToText() != "query")
            return answer;
        KivoList rows;
        for (const KivoValue& row : answer["rows"].Items())
        {
            KivoMap map;
            for (size_t i = 0; i < row.Items().size(); ++i)
                if (!row.Items()[i].IsNull())
                    map.Set(answer["columns"].Items()[i].ToText(), row.Items()[i]);
            rows.push_back(map);
        }
        return rows;
    }

    // Queries the database over a connection of its own.
    KivoValue Sql(const std::string& sql)
    {
        auto other = phone::MakeSqliteHandler();
        other(KivoMap{{"method", "openDatabase"}, {"arguments", KivoMap{{"path", file}}}});
        return other(KivoMap{{"method", "query"}, {"arguments", KivoMap{{"id", 1}, {"sql", sql}}}})["rows"];
    }

    static int Complaints()
    {
        int count = 0;
        for (const LogRecord& record : Log::DumpRecords("AppProperty"))
            count += record.level >= LogLevel::Warning;
        return count;
    }
};

TEST_F(AppPropertyTest, PropertiesSurviveARestart)
{
    AppProperty::Set(Name, "Ann");
    AppProperty::Set(PropertyKey::DeviceScopeSetting("music", "Game"), true);
    AppProperty::Set(PropertyKey::General("far"), 1LL << 60);
    AppProperty::Set(PropertyKey::General("half"), 0.1);
    AppProperty::Set(PropertyKey::General("gone"), 1);
    player->Wait(0.1f);
    AppProperty::Remove(PropertyKey::General("gone")); // just before the program ends

    Start();
    EXPECT_EQ(AppProperty::Get(Name, ""), "Ann");
    EXPECT_TRUE(SettingData(PropertyKey::DeviceScopeSetting("music"), false).Get());
    EXPECT_EQ(AppProperty::Get(PropertyKey::General("far"), 0LL), 1LL << 60);
    EXPECT_EQ(AppProperty::Get(PropertyKey::General("far"), 7), 7); // too large for an int
    EXPECT_EQ(AppProperty::Get(PropertyKey::General("half"), 0.0), 0.1);
    EXPECT_EQ(AppProperty::Get(Name, 5), 5);
    EXPECT_FALSE(AppProperty::Get(Name, true));
    EXPECT_FALSE(AppProperty::Has(PropertyKey::General("gone")));
    EXPECT_EQ(AppProperty::GetOrCreate(Name, "Bob"), "Ann");
    const AppProperty::PropertyBundle music{{"kivo@music", "1"}};
    EXPECT_EQ(AppProperty::LoadValuesByTag("Game"), music);
    EXPECT_EQ(AppProperty::LoadValuesByUsage(PropertyUsage::Setting), music);
    EXPECT_EQ(engine::ToJson(Sql("SELECT k, v, g, u, t, s FROM properties WHERE k = 'kivo@music'")),
              R"([["kivo@music","1","kivo",1,"Game",1]])");
}

TEST_F(AppPropertyTest, RemoveAllWithTagNeedsATag)
{
    const PropertyKey score = PropertyKey::General("score", "Game");
    AppProperty::Set(Name, "Ann");
    AppProperty::Set(score, 1);
    AppProperty::RemoveAllWithTag("");
    EXPECT_TRUE(AppProperty::Has(Name));
    AppProperty::RemoveAllWithTag("Game");
    EXPECT_FALSE(AppProperty::Has(score));
}

TEST_F(AppPropertyTest, ChangesOfAFrameAreOneTransaction)
{
    AppProperty::Get(Name, "");
    player->Wait(0.1f);
    const int before = batches;
    for (int i = 0; i < 100; ++i)
        AppProperty::Set(PropertyKey::General(std::to_string(i)), i);
    player->Wait(0.1f);
    AppProperty::Set(PropertyKey::General("7"), 7); // unchanged, so nothing is written
    player->Wait(0.1f);
    EXPECT_EQ(batches, before + 1);
    EXPECT_EQ(AppProperty::Saved().Result(), true);
}

engine::Task CountFrames()
{
    for (int frames = 1;; ++frames)
    {
        AppProperty::Set(PropertyKey::General("frames"), frames);
        co_await engine::NextFrame();
    }
}

TEST_F(AppPropertyTest, SavedDoesNotWaitForLaterChanges)
{
    phone = [this](const KivoValue& payload) {
        std::this_thread::sleep_for(std::chrono::milliseconds(5)); // some frames
        return sqlite(payload);
    };
    CountFrames();
    engine::SetFramesWaitForWorkers(false);
    AppProperty::Set(Name, "Ann");
    const auto isSaved = AppProperty::Saved();
    for (int frame = 0; frame < 500 && isSaved.Running(); ++frame)
    {
        player->Wait(1 / 60.f);
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    EXPECT_EQ(isSaved.Result(), true);
}

TEST_F(AppPropertyTest, LoadAllPropertiesMasksSecrets)
{
    AppProperty::Set(Name, "Ann");
    AppProperty::Set(Secret, "0123456789");
    EXPECT_EQ(
        AppProperty::LoadAllProperties(),
        (AppProperty::PropertyBundle{{"kivo@anonymous_secret_key", "01******89"}, {"kivo@name", "Ann"}}));
}

// Writes fail for a while because the disk is full or the database is locked.
TEST_F(AppPropertyTest, FailedWriteIsRetriedWithTheNextChange)
{
    constexpr int Full = 13;
    AppProperty::Get(Name, "");
    sqliteError = Full;
    AppProperty::Set(Name, "Ann");
    auto isSaved = AppProperty::Saved();
    player->Wait(0.1f);
    EXPECT_EQ(isSaved.Result(), false);
    AppProperty::Set(Secret, "0123456789");
    player->Wait(0.1f);
    EXPECT_EQ(Complaints(), 1);
    for (const LogRecord& record : Log::DumpRecords())
        EXPECT_EQ(record.message.find("0123456789"), record.message.npos) << record.message;
    EXPECT_EQ(AppProperty::Get(Name, ""), "Ann");
    sqliteError = 0;
    AppProperty::Set(PropertyKey::General("other"), 1);
    player->Wait(0.1f);
    EXPECT_EQ(Sql("SELECT count(*) FROM properties").Items()[0].Items()[0], KivoValue(3));

    sqliteError = Full;
    AppProperty::Set(Name, "Bob");
    player->Wait(0.1f);
    sqliteError = 0;
    isSaved = AppProperty::Saved(); // tries again
    player->Wait(0.1f);
    EXPECT_EQ(isSaved.Result(), true);
    EXPECT_EQ(Sql("SELECT v FROM properties WHERE k = 'kivo@name'").Items()[0].Items()[0], KivoValue("Bob"));
}

TEST_F(AppPropertyTest, DamagedDatabaseIsBackedUpAndReplaced)
{
    AppProperty::Set(Name, "Ann");
    End();
    const std::string whole = engine::Files::Read(file).value();
    int number = 0;
    for (const std::string& damaged :
         {whole.substr(0, whole.size() / 2), std::string("no database"),
          whole.substr(0, 100) + std::string(whole.size() - 100, 'x'), std::string()})
    {
        engine::Files::Write(file, damaged);
        Start();
        EXPECT_EQ(AppProperty::Get(Name, "nobody"), "nobody");
        EXPECT_EQ(Complaints(), 1);
        AppProperty::Set(Name, "Bob");
        Start();
        EXPECT_EQ(AppProperty::Get(Name, ""), "Bob");
        End();
        const std::string aside = file + ".unreadable" + (number++ ? std::to_string(number) : "");
        EXPECT_TRUE(engine::Files::Read(aside) == damaged);
    }
}

TEST_F(AppPropertyTest, FileInPlaceOfTheFolderIsBackedUp)
{
    engine::Files::Write(folder.path + "/kivosdk", "a file");
    AppProperty::Set(Name, "Ann");
    EXPECT_EQ(Complaints(), 1);
    Start();
    EXPECT_EQ(AppProperty::Get(Name, ""), "Ann");
    EXPECT_EQ(engine::Files::Read(folder.path + "/kivosdk.unreadable"), "a file");
}

// The database can be read, but every write fails, as its table is fine and its index isn't.
TEST_F(AppPropertyTest, DatabaseWithADamagedIndexIsReplaced)
{
    AppProperty::Set(Name, "Ann");
    Start();
    const long long page = Sql("SELECT rootpage FROM sqlite_master WHERE name = 'property_usage_idx'")
                               .Items()[0]
                               .Items()[0]
                               .ToInt();
    std::fstream(file, std::ios::in | std::ios::out | std::ios::binary).seekp((page - 1) * 4096)
        << std::string(4096, 'x');
    AppProperty::Set(Secret, "0123456789");
    player->Wait(0.5f);
    Start();
    EXPECT_EQ(AppProperty::Get(Name, ""), "Ann");
    EXPECT_EQ(AppProperty::Get(Secret, ""), "0123456789");

    constexpr int Corrupt = 11;
    sqliteError = Corrupt; // also for a new database, so the old one stays
    AppProperty::Set(Name, "Bob");
    player->Wait(0.5f);
    sqliteError = 0;
    Start();
    EXPECT_EQ(AppProperty::Get(Name, ""), "Ann");
}

TEST_F(AppPropertyTest, InvalidUtf8AffectsOnlyItsProperty)
{
    AppProperty::Set(PropertyKey::General("campaign"), "caf\xC3");
    AppProperty::Set(PropertyKey::General("caf\xC3"), 1);
    AppProperty::Set(Name, "Ann");
    AppProperty::Set(Secret, "0123456789");
    End();
    Sql("UPDATE properties SET v = cast(x'31fe' AS TEXT) WHERE k = 'kivo@name'"); // one bit has changed
    Start();
    EXPECT_EQ(AppProperty::Get(Name, "nobody"), "nobody");
    EXPECT_EQ(AppProperty::Get(Secret, ""), "0123456789");
}

TEST_F(AppPropertyTest, ReplacementIsCompletedAfterAKill)
{
    AppProperty::Set(Name, "Ann");
    End();
    std::filesystem::copy_file(file, file + ".new");
    std::ofstream(file) << "damaged";
    SqliteDatabase::MoveToBackup(file); // here the program was killed
    engine::Files::Write(file + "-wal", "log of the damaged database");
    Start();
    EXPECT_EQ(AppProperty::Get(Name, "nobody"), "Ann");
}

TEST_F(AppPropertyTest, DatabaseOfALaterVersionIsBackedUpAndReplaced)
{
    AppProperty::Set(Name, "Ann");
    End();
    Sql("PRAGMA user_version = 2");
    const std::string before = engine::Files::Read(file).value();
    Start();
    EXPECT_EQ(AppProperty::Get(Name, ""), "Ann");
    AppProperty::Set(Name, "Bob");
    EXPECT_EQ(Complaints(), 1);
    Start();
    EXPECT_EQ(AppProperty::Get(Name, ""), "Bob");
    EXPECT_EQ(Complaints(), 0);
    EXPECT_TRUE(engine::Files::Read(file + ".unreadable") == before);
}

TEST_F(AppPropertyTest, LockedDatabaseStaysUnchanged)
{
    AppProperty::Set(Name, "Ann");
    End();
    auto other = phone::MakeSqliteHandler();
    auto sql = [&](const std::string& statement) {
        other(KivoMap{{"method", "execute"}, {"arguments", KivoMap{{"id", 1}, {"sql", statement}}}});
    };
    other(KivoMap{{"method", "openDatabase"}, {"arguments", KivoMap{{"path", file}}}});
    sql("PRAGMA locking_mode = EXCLUSIVE");
    sql("BEGIN EXCLUSIVE");
    sql("UPDATE properties SET v = 'Ann '");
    sql("COMMIT");
    Start();
    EXPECT_EQ(AppProperty::GetOrCreate(Name, "nobody"), "nobody");
    EXPECT_EQ(Complaints(), 1);
    End();
    other = {};
    Start();
    EXPECT_EQ(AppProperty::Get(Name, ""), "Ann ");
}

TEST_F(AppPropertyTest, SlowDiskKeepsNewProperties)
{
    engine::Files::Write(file, "");                // as after a kill during the first start
    DelayOpening(std::chrono::milliseconds(1600)); // it is opened twice
    AppProperty::Set(Name, "Ann");
    phone = {};
    Start();
    EXPECT_EQ(AppProperty::Get(Name, ""), "Ann");
}

TEST_F(AppPropertyTest, PictureMovesOnWhileTheDatabaseIsRead)
{
    AppProperty::Set(Name, "Ann");
    Start();
    std::promise<void> disk;
    phone = [this, isReady = disk.get_future().share()](const KivoValue& payload) {
        isReady.wait();
        return sqlite(payload);
    };
    engine::SetFramesWaitForWorkers(false); // as in a window
    const engine::Task start = KivoSdk::Initialize({});
    player->Wait(60);
    EXPECT_TRUE(start.Running());
    disk.set_value();
    engine::SetFramesWaitForWorkers(true);
    player->Wait(0.2f);
    EXPECT_TRUE(KivoSdk::ObservableInitialized().Get());
    EXPECT_EQ(AppProperty::Get(Name, ""), "Ann");
}

// The settings are needed before the SDK has read them.
TEST_F(AppPropertyTest, EarlyAccessWaitsForTheDatabase)
{
    AppProperty::Set(PropertyKey::DeviceScopeSetting("music"), false);
    Start();
    DelayOpening(std::chrono::milliseconds(300));
    engine::SetFramesWaitForWorkers(false);
    const engine::Task start = KivoSdk::Initialize({});
    EXPECT_FALSE(KivoSettings::Instance().Music.Get());
    EXPECT_TRUE(start.Running());
    player->Wait(0.1f);
    EXPECT_TRUE(start.Done());
}

// The phone opens the database only after the SDK has stopped waiting for it.
TEST_F(AppPropertyTest, LateDatabaseIsNotUsed)
{
    AppProperty::Set(Name, "Ann");
    Start();
    DelayOpening(std::chrono::milliseconds(10'500));
    AppProperty::Set(Name, "Bob");
    player->Wait(1);
    EXPECT_EQ(AppProperty::Get(Name, ""), "Bob");
    AppProperty::Set(Name, "Cleo");
    phone = {};
    Start();
    EXPECT_EQ(AppProperty::Get(Name, ""), "Ann");
}

// The phone is still busy when the SDK stops waiting for it at the end.
TEST_F(AppPropertyTest, LateSavingAtTheEndKeepsChanges)
{
    AppProperty::Set(Name, "Ann");
    player->Wait(0.1f);
    DelayOpening(std::chrono::milliseconds(10'500));
    auto other = SqliteDatabase::OpenReadOnly(file);
    AppProperty::Set(Name, "Bob");
    engine::Scene::End();
    player->Errors(); // "KivoChannel disposed"
    phone = {};
    Start();
    EXPECT_EQ(AppProperty::Get(Name, ""), "Bob");
}

TEST_F(AppPropertyTest, WithoutANativeSideNothingIsSaved)
{
    player.reset();
    player.emplace();
    AppProperty::Set(Name, "Ann");
    player->Wait(0.1f);
    EXPECT_EQ(AppProperty::Get(Name, ""), "Ann");
    EXPECT_EQ(Complaints(), 1);
}

// Runs the program again and again with a database that often can't be written, and kills it at a random
// moment. Each property must keep the value that was last saved, or have a later one.
TEST_F(AppPropertyTest, SavedValuesSurviveErrorsAndKills)
{
    namespace fs = std::filesystem;
    const fs::path data = folder.path + "/kivosdk", killed = folder.path + "/killed";
    const auto seed = unsigned(testing::UnitTest::GetInstance()->random_seed());
    std::mt19937 chance(seed), chanceOfPhone(seed); // the phone has a thread of its own
    auto trouble = [&](const KivoValue& payload) {
        constexpr int Errors[]{5, 10, 11, 13}; // SQLITE_BUSY, IOERR, CORRUPT, FULL
        if (payload["method"].ToText() == "batch" && chanceOfPhone() % 10 < 4)
        {
            RunOneByOne(payload, chanceOfPhone() % 6); // nothing, a part, or all of it
            throw RemoteCallException(
                {"sqlite_error", "", KivoMap{{"errorResultCode", Errors[chanceOfPhone() % 4]}}});
        }
        return chanceOfPhone() % 2 ? AnswerWithMaps(payload) : RunOneByOne(payload);
    };
    const PropertyKey lastDay = PropertyKey::General("day");
    AppProperty::Get(lastDay, 0); // creates the database
    int saved = 0, savedDays = 0;
    for (int day = 1; day <= 25; ++day)
    {
        phone = trouble;
        Start();
        EXPECT_GE(AppProperty::Get(lastDay, 0), saved) << day;
        saved = AppProperty::Get(lastDay, 0);
        savedDays += saved == day - 1;
        for (const char* name : {"a", "b", "c"})
        {
            const PropertyKey key = PropertyKey::General(name);
            EXPECT_GE(AppProperty::Get(key, 0), saved) << day << name;
            AppProperty::Set(key, day);
            player->Wait(chance() % 2 ? 0.1f : 0);
        }
        {
            std::lock_guard lock(phoneMutex);
            phone = {};
        }
        AppProperty::Set(lastDay, day); // also saves what has failed before
        player->Wait(float(chance() % 10) / 60);
        {
            std::lock_guard lock(phoneMutex);
            fs::copy(data, killed, fs::copy_options::recursive);
        }
        End();
        fs::remove_all(data);
        fs::rename(killed, data);
    }
    EXPECT_GT(savedDays, 5);
}

// ---------------------------------------------------------------- databases

engine::Future<int> OpenAndCount(std::string path, DatabaseSchema schema)
{
    auto database = co_await SqliteDatabase::Open(path, schema);
    const QueryResult all = co_await database->Query({"SELECT count(*) AS c FROM t"});
    co_await database->Close();
    co_return int(all.At(0, "c").ToInt());
}

TEST_F(AppPropertyTest, FailedMigrationIsRolledBack)
{
    const std::string path = folder.path + "/a.db";
    DatabaseSchema schema{1, {{"CREATE TABLE t (a)"}, {"INSERT INTO t VALUES (1)"}}};
    auto open = [&] {
        auto count = OpenAndCount(path, schema);
        KivoChannel::Shared().WaitFor(count);
        return count.Result().value_or(-1);
    };
    EXPECT_EQ(open(), 1);
    schema.Version = 3;
    schema.Migrations = {{{"INSERT INTO t VALUES (2)"}}, {{"INSERT INTO none VALUES (3)"}}};
    EXPECT_EQ(open(), -1);
    player->Wait(0.1f);
    EXPECT_EQ(player->Errors().size(), 1);
    schema.Migrations[1] = {{"INSERT INTO t VALUES (3)"}};
    EXPECT_EQ(open(), 3); // the failed migration was rolled back
}

// Adds a row with the number of rows.
engine::Task AddRow(SqliteDatabase& inside, bool fails)
{
    const QueryResult all = co_await inside.Query({"SELECT count(*) AS c FROM t"});
    co_await inside.Batch({{"INSERT INTO t VALUES (?)", {all.At(0, "c")}}});
    if (fails)
        throw std::runtime_error("no");
}

engine::Task ChangeInTransactions(std::string path)
{
    auto database = co_await SqliteDatabase::Open(path, {1, {{"CREATE TABLE t (a)"}}});
    auto add = [&](bool fails) {
        return database->Transaction([=](SqliteDatabase& inside) { return AddRow(inside, fails); });
    };
    engine::Task first = add(false), failed = add(true), second = add(false);
    co_await database->Execute({"INSERT INTO t VALUES (7)"}); // waits for all of them
    co_await database->Close();
}

TEST_F(AppPropertyTest, TransactionsRunOneAfterTheOther)
{
    const std::string path = folder.path + "/a.db";
    phone = [this](const KivoValue& payload) { return RunOneByOne(payload); };
    EXPECT_FALSE(SqliteDatabase::DatabaseExists(path));
    auto changes = ChangeInTransactions(path);
    player->Wait(1);
    EXPECT_TRUE(changes.Done());
    EXPECT_EQ(player->Errors().size(), 1u); // of the transaction that failed

    auto opened = SqliteDatabase::OpenReadOnly(path);
    player->Wait(0.1f);
    ASSERT_TRUE(opened.Result());
    auto rows = (*opened.Result())->Query({"SELECT group_concat(a) AS all_rows FROM t"});
    auto change = (*opened.Result())->Execute({"DELETE FROM t"});
    player->Wait(0.1f);
    EXPECT_EQ(rows.Result().value().At(0, "all_rows"), KivoValue("0,1,7"));
    EXPECT_EQ(player->Errors().size(), 1u); // it can't be written
    SqliteDatabase::DeleteDatabase(path);
    EXPECT_FALSE(SqliteDatabase::DatabaseExists(path));
}

engine::Task AddRowAndWait(SqliteDatabase& inside)
{
    co_await inside.Execute({"INSERT INTO t VALUES ('stopped')"});
    co_await engine::Seconds(100);
}

TEST_F(AppPropertyTest, StoppedTransactionIsRolledBack)
{
    auto opening = SqliteDatabase::Open(folder.path + "/a.db", {1, {{"CREATE TABLE t (a)"}}});
    player->Wait(0.2f);
    const std::shared_ptr<SqliteDatabase> database = opening.Result().value();
    engine::Task work;
    auto begin = [&] {
        return database->Transaction([&](SqliteDatabase& inside) { return work = AddRowAndWait(inside); });
    };
    for (int frames = 0; frames < 6; ++frames) // stops it at each of its steps
    {
        engine::Task transaction = begin();
        player->Wait(float(frames) / 60);
        transaction.Stop();
        database->Batch({{"INSERT INTO t VALUES (?)", {frames}}});
        player->Wait(0.2f);
        EXPECT_FALSE(work.Running());
    }
    begin();
    auto rows = database->Query({"SELECT group_concat(a) AS all_rows FROM t"});
    const engine::Task closing = database->Close();
    player->Wait(0.2f);
    work.Stop();
    player->Wait(0.2f);
    EXPECT_EQ(player->Errors().size(), 1u); // of the transaction whose work was stopped
    EXPECT_EQ(rows.Result().value().At(0, "all_rows"), KivoValue("0,1,2,3,4,5"));
    EXPECT_TRUE(closing.Done());
}

} // namespace
} // namespace sdk
