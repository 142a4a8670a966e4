#include "framework/language/LocalizationKit.h"
#include "engine/assets/Assets.h"
#include "engine/host/Device.h"
#include "engine/host/Files.h"
#include "engine/values/Format.h"
#include "framework/App.h"
#include "framework/events/Define.h"
#include "kit/Player.h"
#include "kit/TemporaryFolder.h"
#include <gtest/gtest.h>

namespace game
{

struct LocalizationKitTest : testing::Test
{
    Player player;
    TemporaryFolder folder;
    EventKit events;
    int told = 0;
    LocalizationKit kit{"Texts"};

    LocalizationKitTest()
    {
        engine::Files::Write(folder.path + "/Texts/en.json", R"({"k_ok": "OK", "k_shop": "Shop"})");
        engine::Files::Write(folder.path + "/Texts/ar.json", R"({"k_ok": "حسنا"})");
        engine::Files::Write(folder.path + "/Texts/pt.json", R"({"k_ok": "Está bem"})");
        engine::Files::Write(folder.path + "/Texts/pt-BR.json", R"({"k_ok": "Beleza"})");
        engine::Files::Write(folder.path + "/Texts/fr-FR.json", R"({"k_ok": "D'accord"})");
        Assets::AddFolder(folder.path);
        App::Event = &events;
        events.AddEvent(Define::Event::CHANGE_LANGUAGE_INTERNAL, &Scene::Root(), [this] { ++told; });
    }
    ~LocalizationKitTest() override
    {
        App::Event = nullptr;
        ThisDevice().language = "en";
    }
};

TEST_F(LocalizationKitTest, StartsWithTheDeviceLanguage)
{
    using enum ILLanguage;
    const std::pair<const char*, ILLanguage> languages[]{
        {"en-GB", English},      {"ja", Japanese},       {"zh-Hans", Chinese}, {"zh-CN", Chinese},
        {"zh", Chinese},         {"zh-Hant", ChineseTW}, {"zh-HK", ChineseTW}, {"zh-Hans-HK", Chinese},
        {"sh", Serbian},         {"hi", English},        {"fo", English},      {"", English},
        {"pt-BR", PortugueseBR}, {"pt-AO", Portuguese},  {"fr", French},       {"nn-NO", Norwegian},
        {"in-ID", Indonesian},   {"iw", Hebrew}};
    for (auto [locale, language] : languages)
    {
        ThisDevice().language = locale;
        kit.InitGameLanguage();
        EXPECT_EQ(kit.CurrentLanguage(), language) << locale;
        EXPECT_EQ(kit.GetLanguageStr(None), kit.GetLanguageStr(language)) << locale;
    }
    EXPECT_EQ(told, 0);
}

TEST_F(LocalizationKitTest, ChangesLanguageByCode)
{
    EXPECT_EQ(kit.CurrentLanguage(), ILLanguage::None);
    for (const char* unknown : {"", "xx", "zh-cn"})
        EXPECT_FALSE(kit.ChangeLanguage(unknown));
    EXPECT_EQ(kit.CurrentLanguage(), ILLanguage::None);
    EXPECT_EQ(told, 0);

    EXPECT_TRUE(kit.ChangeLanguage("zu"));
    EXPECT_EQ(kit.CurrentLanguage(), ILLanguage::Zulu);
    EXPECT_EQ(ToText(kit.CurrentLanguage()), "Zulu");
    EXPECT_EQ(told, 1);
}

TEST_F(LocalizationKitTest, MissingTextsFallBackToEnglish)
{
    kit.ChangeLanguage(ILLanguage::Arabic);
    EXPECT_TRUE(kit.CurrentIsRTLLanguage());
    EXPECT_EQ(kit.Translate("k_ok"), "حسنا");
    EXPECT_EQ(kit.Translate("k_shop"), "Shop");
    EXPECT_EQ(kit.Translate("k_unknown"), "k_unknown");

    kit.ChangeLanguage(ILLanguage::PortugueseBR);
    EXPECT_EQ(kit.Translate("k_ok"), "Beleza");
    kit.ChangeLanguage(ILLanguage::Portuguese); // falls back to texts without a country
    EXPECT_EQ(kit.Translate("k_ok"), "Está bem");
    kit.ChangeLanguage(ILLanguage::FrenchCA); // falls back to the language of that name
    EXPECT_EQ(kit.Translate("k_ok"), "D'accord");

    kit.ChangeLanguage("he"); // has no texts at all
    EXPECT_FALSE(kit.CurrentIsRTLLanguage());
    EXPECT_EQ(kit.Translate("k_ok"), "OK");
}

TEST_F(LocalizationKitTest, TranslatesTheTextsOfTheGame)
{
    Assets::AddFolder("../../assets");
    LocalizationKit game("Assets/QNGame/Bundles/Texts");
    game.ChangeLanguage(ILLanguage::German);
    EXPECT_EQ(game.Translate("k_game_title"), "Pondlight");
}

} // namespace game
