#include "framework/config/ConfigKit.h"

#include "PackagePlayer.h"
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

} // namespace
} // namespace game
