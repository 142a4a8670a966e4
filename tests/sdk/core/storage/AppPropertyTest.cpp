#include "sdk/core/storage/AppProperty.h"

#include "engine/host/Device.h"
#include "engine/host/Files.h"
#include "kit/Player.h"
#include "kit/TemporaryFolder.h"
#include "phone/NativeHost.h"
#include "sdk/core/log/Log.h"
#include "sdk/core/start/PlatformServices.h"
#include "sdk/core/storage/SettingData.h"
#include "sdk/core/storage/Sqlite.h"
#include <gtest/gtest.h>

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
        const bool isChange = payload["method"].ToText() == "batch";
        batches += isChange;
        if (isChange && sqliteError)
            throw RemoteCallException(
                {"sqlite_error", "no",
                 KivoMap{{"errorResultCode", sqliteError}, {"errorData", payload["arguments"]}}});
        return sqlite(payload);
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

TEST_F(AppPropertyTest, AreThereAgainAfterTheNextStart)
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
    EXPECT_EQ(AppProperty::LoadValuesByTag("Game"), (AppProperty::PropertyBundle{{"kivo@music", "1"}}));
    EXPECT_EQ(engine::ToJson(Sql("SELECT k, v, g, u, t, s FROM properties WHERE k = 'kivo@music'")),
              R"([["kivo@music","1","kivo",1,"Game",1]])");
}

TEST_F(AppPropertyTest, WhatAFrameChangesIsOneTransaction)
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
    EXPECT_TRUE(AppProperty::Saved().Done());
}

TEST_F(AppPropertyTest, TheDebugToolsSeeNoSecrets)
{
    AppProperty::Set(Name, "Ann");
    AppProperty::Set(Secret, "0123456789");
    EXPECT_EQ(
        AppProperty::LoadAllProperties(),
        (AppProperty::PropertyBundle{{"kivo@anonymous_secret_key", "01******89"}, {"kivo@name", "Ann"}}));
}

// Writes fail for a while because the disk is full or the database is locked.
TEST_F(AppPropertyTest, WhatCannotBeWrittenIsTriedAgainWithTheNextChange)
{
    constexpr int Full = 13;
    AppProperty::Get(Name, "");
    sqliteError = Full;
    AppProperty::Set(Name, "Ann");
    player->Wait(0.1f);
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
}

TEST_F(AppPropertyTest, ADamagedDatabaseIsSetAside)
{
    AppProperty::Set(Name, "Ann");
    End();
    const std::string whole = engine::Files::Read(file).value();
    int number = 0;
    for (const std::string& damaged : {whole.substr(0, whole.size() / 2), std::string("no database"),
                                       whole.substr(0, 100) + std::string(whole.size() - 100, 'x')})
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

TEST_F(AppPropertyTest, ADatabaseOfALaterVersionIsOnlyRead)
{
    AppProperty::Set(Name, "Ann");
    End();
    Sql("PRAGMA user_version = 2");
    const std::string before = engine::Files::Read(file).value();
    Start();
    EXPECT_EQ(AppProperty::Get(Name, ""), "Ann");
    AppProperty::Set(Name, "Bob");
    player->Wait(0.1f);
    EXPECT_EQ(AppProperty::Get(Name, ""), "Bob");
    EXPECT_EQ(Complaints(), 1);
    End();
    EXPECT_TRUE(engine::Files::Read(file) == before);
}

TEST_F(AppPropertyTest, ADatabaseThatSomebodyElseHasLockedStaysAsItIs)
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

TEST_F(AppPropertyTest, WithoutAPhoneTheyLastAsLongAsTheProgram)
{
    player.reset();
    player.emplace();
    AppProperty::Set(Name, "Ann");
    player->Wait(0.1f);
    EXPECT_EQ(AppProperty::Get(Name, ""), "Ann");
    EXPECT_EQ(Complaints(), 1);
}

// ---------------------------------------------------------------- databases

engine::Future<int> OpenAndCount(std::string path, DatabaseSchema schema)
{
    auto database = co_await SqliteDatabase::Open(path, schema);
    const QueryResult all = co_await database->Query({"SELECT count(*) AS c FROM t"});
    co_await database->Close();
    co_return int(all.At(0, "c").ToInt());
}

TEST_F(AppPropertyTest, AnOlderDatabaseIsMigratedAsAWhole)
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

} // namespace
} // namespace sdk
