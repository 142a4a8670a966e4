/*
 * Compares the text files of all languages with the English one, and checks that the language of
 * the device selects the right texts. The first test reads the files directly, while the second
 * restarts the game for each language.
 */
#include "GamePlayer.h"
#include "engine/assets/Data.h"
#include "engine/host/Device.h"
#include "engine/host/Files.h"
#include "framework/App.h"
#include "framework/language/LocalizationKit.h"
#include <map>

namespace game
{
namespace
{

using Texts = std::map<std::string, std::string>;

const std::string Folder = "../../assets/Assets/QNGame/Bundles/Texts/";

Texts TextsIn(const std::string& file)
{
    Texts texts;
    // A missing file is read as an empty text, which isn't valid JSON and so is reported here.
    JsonResult result = FromJson(Files::Read(Folder + file).value_or(""), texts);
    EXPECT_TRUE(result) << file << ": " << result.error;
    return texts;
}

// The placeholders in a text, like "{0}{1}".
std::string PlaceholdersIn(const std::string& text)
{
    // Lists each placeholder once and in the order of its digit, so a translation may reorder or
    // repeat them: "{1} of {0}" gives "{0}{1}", the same as "{0}: {1}".
    std::string placeholders;
    for (char digit = '0'; digit <= '9'; ++digit)
        if (std::string placeholder{'{', digit, '}'}; text.find(placeholder) != text.npos)
            placeholders += placeholder;
    return placeholders;
}

TEST(TextsTest, AllLanguagesHaveTheSameKeysAndPlaceholders)
{
    const Texts english = TextsIn("en.json");
    for (const std::string& file : Files::List(Folder))
    {
        Texts texts = TextsIn(file);
        for (const auto& [key, text] : english)
        {
            // The lookup adds an empty text for a missing key, so one check finds both missing and
            // empty texts.
            EXPECT_FALSE(texts[key].empty()) << file << " lacks " << key << ": " << text;
            EXPECT_EQ(PlaceholdersIn(texts[key]), PlaceholdersIn(text)) << file << ": " << key;
        }
        for (const auto& [key, text] : texts)
            EXPECT_TRUE(english.contains(key)) << file << ": unused key " << key;
    }
}

TEST(TextsTest, DeviceLanguageSelectsTheTexts)
{
    struct
    {
        const char* phone;
        ILLanguage language;
        const char* newGame;
    } cases[]{
        {"zh-CN", ILLanguage::ChineseHK, "新遊戲"},
        {"zh-Hant", ILLanguage::ChineseTW, "新遊戲"},
        {"hi-IN", ILLanguage::Hindi, "नया खेल"},
        {"fi-FI", ILLanguage::Finnish, "New game"},
    };
    GamePlayer player;
    for (auto [phone, language, newGame] : cases)
    {
        // The game is restarted after the change, so that it chooses its language anew.
        ThisDevice().language = phone;
        player.Restart();
        player.Wait(0.5f);
        EXPECT_EQ(App::Localization->CurrentLanguage(), language);
        EXPECT_EQ(App::Localization->Translate("k_new_game"), newGame);
    }
    // The device is shared by all tests of the process, so later ones must find English again.
    ThisDevice().language = "en";
}

} // namespace
} // namespace game
