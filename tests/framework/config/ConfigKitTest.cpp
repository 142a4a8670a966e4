#include "framework/config/ConfigKit.h"

#include "PackagePlayer.h"
#include "engine/host/Files.h"
#include "engine/values/Format.h"
#include "framework/resources/ResKit.h"
#include "framework/utility/Json.h"

namespace game
{
namespace
{

using Names = std::vector<std::string>;

struct Flower : TableItemBase
{
    std::string name;
};

struct Flowers : TableBase
{
    void Deserialize(const std::string& jsonData) override
    {
        auto names = Utility::Json::Deserialize<std::map<int, std::string>>(jsonData);
        for (const auto& [id, name] : names.value())
        {
            auto flower = std::make_unique<Flower>();
            flower->name = name;
            _dataDic[id] = std::move(flower);
        }
    }
};

TEST(ConfigKitTest, LoadsTablesFromTheContentServer)
{
    PackagePlayer player;
    player.Publish("ConfigPackage", "1",
                   {{"Assets/Flowers.json", R"({"1": "lily"})"}, {"Assets/More.json", R"({"2": "iris"})"}});
    int calls = 0;
    App::Config->LoadPackage("ConfigPackage", "7", [&] { ++calls; });
    player.Wait(0.5f);
    EXPECT_EQ(calls, 1);
    EXPECT_TRUE(App::Config->IsInitialized());
    App::Config->LoadConfig<Flowers>("Assets/Flowers.json");
    player.Wait(0.1f);
    ASSERT_NE((App::Config->GetTableItem<Flowers, Flower>(1)), nullptr);
    EXPECT_EQ((App::Config->GetTableItem<Flowers, Flower>(1)->name), "lily");
    player.Errors();

    App::Config->LoadConfig<Flowers>("Assets/More.json");
    player.Wait(0.1f);
    EXPECT_NE((App::Config->GetTableItem<Flowers, Flower>(2)), nullptr);
    EXPECT_EQ((App::Config->GetTableItem<Flowers, Flower>(1)), nullptr);
    EXPECT_EQ(player.Errors(), Names{"不存在该id：id = 1,table = Flowers"});
}

TEST(ConfigKitTest, MissingTablesAreLogged)
{
    PackagePlayer player;
    int calls = 0;
    App::Config->LoadPackage("ConfigPackage", "7", {}, [&] { ++calls; });
    player.Wait(0.5f);
    EXPECT_EQ(calls, 1);
    EXPECT_FALSE(App::Config->IsInitialized());
    player.Errors();

    EXPECT_EQ((App::Config->GetTableItem<Flowers, Flower>(1)), nullptr);
    EXPECT_EQ(player.Errors(), Names{"不存在配置：Flowers"});
    App::Config->LoadConfig<Flowers>("Assets/Flowers.json");
    player.Wait(0.1f);
    EXPECT_EQ(player.Errors().size(), 1u);
    EXPECT_EQ(App::Config->GetTable<Flowers>(), nullptr);
    player.Errors();
}

TEST(ConfigKitTest, LoadsTablesShippedWithTheBuild)
{
    PackagePlayer player;
    player.Ship("ConfigPackage", "1", {{"Assets/Flowers.json", R"({"1": "lily"})"}});
    App::Config->LoadPackage("ConfigPackage", "7");
    player.Wait(0.5f);
    App::Config->LoadConfig<Flowers>("Assets/Flowers.json");
    player.Wait(0.1f);
    EXPECT_NE((App::Config->GetTableItem<Flowers, Flower>(1)), nullptr);
    EXPECT_EQ(player.RequestedFiles(), Names{});
}

// An update of the app ships new tables, and there is no network when it starts.
TEST(ConfigKitTest, ShippedTablesReplaceOlderOnes)
{
    const auto tables = [](const std::string& flower) {
        return PackagePlayer::Files{{"Assets/Flowers.json", "{\"1\": \"" + flower + "\"}"}};
    };
    const struct
    {
        const char* generation; // of the tables on the device; the build ships 7
        bool areShipped;        // not downloaded
        const char* expected;
    } cases[]{{"6", false, "new"}, {"7", false, "old"}, {"7", true, "new"}};
    for (const auto& [generation, areShipped, expected] : cases)
        for (bool hasOldManifest : {false, true}) // without a generation
        {
            SCOPED_TRACE(Format("{0} {1} {2}", generation, areShipped, hasOldManifest));
            PackagePlayer player;
            areShipped ? player.Ship("ConfigPackage", "1", tables("old"))
                       : player.Publish("ConfigPackage", "1", tables("old"));
            App::Config->LoadPackage("ConfigPackage", generation);
            player.Wait(0.5f);
            const std::string file = ResKit::GetDefaultSandboxRoot() + "/ConfigPackage/manifest.json";
            const std::string manifest = Files::Read(file).value();
            if (hasOldManifest)
                Files::Write(file, manifest.substr(0, manifest.find(",\"generation\"")) + "}");

            player.Ship("ConfigPackage", "2", tables("new"));
            player.SetResponse("ConfigPackage/ConfigPackage.version", "");
            for (int start = 0; start < 2; ++start)
            {
                player.Restart();
                App::Config->LoadPackage("ConfigPackage", "7");
                player.Wait(0.5f);
                App::Config->LoadConfig<Flowers>("Assets/Flowers.json");
                player.Wait(0.1f);
                const auto* flower = App::Config->GetTableItem<Flowers, Flower>(1);
                EXPECT_EQ(flower ? flower->name : "none", expected);
            }
            player.Errors();
        }
}

} // namespace
} // namespace game
