/*
 * Runs the UI kit the way another app would, with links to the kit's assets, an empty theme and no
 * game behind it. The fixture fills a temporary folder, hands it to Assets and only then registers
 * the services and components; the tests add templates, pages and popups to the scene afterwards.
 * Texts and icons of the app reach the kit through the two objects given to KivoApp::Init, which
 * one test calls before it opens any screen. The remaining tests look at what the kit does without
 * them: its built-in texts, its fit on a wide screen and its behavior in right-to-left reading.
 */
#include "engine/assets/Assets.h"
#include "engine/host/Device.h"
#include "engine/host/Files.h"
#include "framework/Components.h"
#include "framework/adaptation/ReverseRoot.h"
#include "kit/Player.h"
#include "kit/TemporaryFolder.h"
#include "phone/RegisterServices.h"
#include "sdk/core/storage/KivoSettings.h"
#include "sdk/debug/Components.h"
#include "sdk/uikit/Components.h"
#include "sdk/uikit/KivoApp.h"
#include "sdk/uikit/dialogs/PopupUtils.h"
#include "sdk/uikit/settings/SettingPage.h"
#include "sdk/uikit/widgets/NavigationBar.h"
#include <gtest/gtest.h>

namespace game
{
namespace
{

namespace fs = std::filesystem;

struct OwnTexts : sdk::ITranslator
{
    std::string GetRegionCode() const override { return "en"; }
    void SetRegionCode(const std::string&) override {}
    // The prefix shows that a text went through this translator: "sure" must appear on the screen
    // as "own sure".
    std::string GetText(const std::string& key) const override { return "own " + key; }
};

struct OwnIcons : sdk::IAssetLoader
{
    std::string LoadGameObject(const std::string& name) override
    {
        // Only this one name is mapped, and to the kit's own template, so the dialog opened by it
        // still has the node name kivo_dialog that the test reads.
        return name == "Own dialog" ? "Resources/dialog/kivo_dialog" : "";
    }
    std::string LoadSprite(const std::string& name, const std::string&) override
    {
        // For "music" this gives Assets/Kivo/UI/Bundle/Setting/ic_music, the sprite that the
        // leading icon is compared with. The second argument has no influence.
        return "Assets/Kivo/UI/Bundle/Setting/ic_" + name;
    }
};

// Another app with the UI kit. It has the kit's assets, but none of this game, and no component App. The
// player fails the test if a template, a sprite or a color is missing.
struct OtherAppTest : testing::Test
{
    // Declared before the player, so it is destroyed after it and the files stay in place as long
    // as the player exists.
    TemporaryFolder folder;
    Player player;
    std::vector<std::string> templates; // of the kit

    OtherAppTest()
    {
        // The path starts from the working directory of the test. It is made absolute because the
        // target of a relative link would be resolved from the folder that holds the link.
        const fs::path assets = fs::absolute("../../assets"), copy = folder.path;
        // This also puts the folder Resources in place, which the links below need; nothing else
        // here creates it.
        Files::Write(copy / "Resources/KivoTheme.json", "{}");
        fs::create_directory(copy / "Assets");
        fs::create_directory_symlink(assets / "Assets/Kivo", copy / "Assets/Kivo");
        for (const auto& part : fs::directory_iterator(assets / "Resources"))
        {
            if (!part.is_directory()) // a setting of the game
                continue;
            fs::create_directory_symlink(part, copy / "Resources" / part.path().filename());
            // Goes one level deep only. The path is taken relative to the assets and loses its
            // extension, so rating/rating_stars.json becomes Resources/rating/rating_stars, the
            // form that AddTemplate takes.
            for (const auto& file : fs::directory_iterator(part))
                if (file.path().extension() == ".json")
                    templates.push_back(fs::relative(file, assets).replace_extension());
        }
        Assets::AddFolder(folder.path);
        phone::RegisterServices();
        RegisterFramework();
        sdk::RegisterUIKit();
        sdk::RegisterDebugTools();
    }
};

// Visits the node and its whole subtree. The size itself is not used; asking for it makes Assets
// look the sprite up, and that is what exposes a missing one.
void LoadSprites(const Node& node)
{
    if (!node.sprite.empty() && node.sprite != "white")
        Assets::SizeOf(node.sprite);
    for (const Ref<Node>& child : node.Children())
        LoadSprites(*child);
}

TEST_F(OtherAppTest, TemplatesNeedOnlyTheAssetsOfTheKit)
{
    // A list that came out short would let the loop below pass without testing much, so at least
    // 26 templates are demanded first.
    EXPECT_GT(templates.size(), 25u);
    for (const std::string& path : templates)
    {
        Ref<Node> node = Scene::Root().AddTemplate(path);
        // The sprites come before the wait, because a template may have removed its own node by
        // the end of it. The reference then tests as false.
        LoadSprites(*node);
        player.Wait(0.1f);
        if (node) // kivo_ui_root closes without popups
            node->Destroy();
    }
}

TEST_F(OtherAppTest, ScreensHaveTheTextsAndIconsOfTheApp)
{
    // Both objects are handed over for good. This has to come before the page and the popups,
    // which take their texts and icons from them.
    sdk::KivoApp::Init(std::make_unique<OwnTexts>(), std::make_unique<OwnIcons>());
    const sdk::SwitchSetting music{.Name = "music",
                                   .EnabledTitle = "music",
                                   .Leading = "music",
                                   .SettingData = sdk::KivoSettings::Instance().Music};
    sdk::SettingPage::Create({.PageItems = {music}, .Container = Scene::Root().Add("page")});
    // The page lies between the root and the row, so Child also finds nodes further down than the
    // direct children.
    EXPECT_EQ(Scene::Root().Child("music/leading_icon")->sprite, "Assets/Kivo/UI/Bundle/Setting/ic_music");
    // The test gives no text for this button, so the kit asks the translator with a key of its
    // own.
    EXPECT_EQ(Scene::Root().Child("btn_policy")->text, "own k_set_privacy");

    sdk::PopupDelegate& popups = sdk::PopupUtils::Popups();
    popups.ShowToast("saved", 1);
    popups.ShowDialog({.Path = "Own dialog",
                       .Title = "sure",
                       .Positive = {.actionKey = "yes"},
                       .Negative = {.actionKey = "no"}});
    popups.ShowRating({.SubmitText = "send"});
    player.Wait(0.5f);
    EXPECT_EQ(player.Read("kivo_dialog/texts/txt_title"), "own sure");
    // No title was passed, so this is a key of the kit as well, while the "send" passed for the
    // button is translated like the title of the dialog.
    EXPECT_EQ(player.Read("kivo_rating/node_rating/txt_title"), "own k_rate_title");
    EXPECT_EQ(Scene::Root().Child("btn_submit/txt_action")->text, "own send");
    // Page, dialog and rating are still open here, so one walk from the root covers their sprites
    // together.
    LoadSprites(Scene::Root());
}

TEST_F(OtherAppTest, RatingHasItsOwnTextsIfTheAppHasNone)
{
    // Init is not called in this test. The popup then shows English texts of its own, but a text
    // that the caller passes still wins.
    sdk::PopupUtils::Popups().ShowRating({.OkText = "Fine"});
    player.Wait(0.5f);
    const Ref<Node> popup = Scene::Root().Child("kivo_rating");
    EXPECT_EQ(popup->Child("node_rating/txt_title")->text, "How would you rate us?");
    EXPECT_EQ(popup->Child("low_star/txt_title")->text, "Sorry to hear that \U0001F622\uFE0E");
    EXPECT_EQ(popup->Child("btn_submit/txt_action")->text, "Submit");
    EXPECT_EQ(popup->Child("btn_ok/txt_action")->text, "Fine");
}

TEST_F(OtherAppTest, ToastsAndRatingFitOnAPhoneInLandscape)
{
    // Here y grows upwards, so max.y is the upper edge. Both comparisons are strict: a popup that
    // just touches the edge of the screen already fails.
    auto expectOnScreen = [](const char* name) {
        const Rect area = Scene::Root().Child(name)->WorldArea(), screen = Scene::Root().WorldArea();
        EXPECT_LT(area.max.y, screen.max.y) << name;
        EXPECT_GT(area.min.y, screen.min.y) << name;
    };
    Scene::SetLayers({"BaseLayer", "NotifyLayer"});
    ThisDevice().pixels = {2340, 1080};
    ThisDevice().design = {1920, 1080};
    sdk::PopupUtils::Popups().ShowToast("Saved", 1);
    player.Wait(0.1f);
    expectOnScreen("toast");
    sdk::PopupUtils::Popups().ShowRating({});
    player.Wait(0.6f);
    // Two stars bring up the panel with the field for a comment, and it is the buttons of this
    // state that have to fit into the low screen.
    player.Tap("node_rating/stars/star_2");
    player.Wait(0.1f);
    expectOnScreen("btn_close");
    expectOnScreen("btn_submit");
}

TEST_F(OtherAppTest, PopupsFollowTheReadingDirectionOfTheApp)
{
    // Opens a dialog, notes the side of its close button and closes it again, so the next call
    // starts without an old dialog. The x of a world position is 0 in the middle of the screen and
    // negative to the left of it.
    auto closeIsLeft = [&] {
        Future<sdk::DialogResult> answer = sdk::PopupUtils::Popups().ShowDialog({.Title = "sure"});
        player.Wait(0.1f);
        Ref<Node> close = Scene::Root().Child("kivo_dialog/btn_close");
        const bool isLeft = close->WorldPosition().x < 0;
        close->clicked({});
        player.Wait(0.1f);
        return isLeft;
    };
    EXPECT_FALSE(closeIsLeft());
    SetRightToLeft(true);
    EXPECT_TRUE(closeIsLeft());
}

TEST_F(OtherAppTest, PicturesOfTheAppAreNeverMirrored)
{
    SetRightToLeft(true);
    Ref<Node> page = Scene::Root().Add("page");
    page->Add<ReverseRoot>();
    const std::string icon = "Assets/Kivo/UI/Bundle/Setting/ic_music";
    sdk::DialogView::Show({.Parent = page, .Illustration = icon});
    sdk::KivoButton::Create(page, {.leadingPath = icon});
    // The numbers 1 and 2 come back in the node names item_1 and item_2 that are looked up below.
    sdk::NavigationBar::Create(page, {{1, "", icon}, {2, "", icon}});
    sdk::AddRow(page, sdk::EntranceSetting{.Leading = icon});
    for (const char* picture : {"illustration", "kivo_button/parts/leading_icon", "item_1/icon",
                                "item_2/icon", "entrance_setting_item/leading_icon"})
    {
        Ref<Node> node = page->Child(picture);
        // Compares two points of the node in world space, which takes in the scale of all its
        // parents. In a mirrored picture the point at x = 1 would land to the left of the one at
        // 0; a picture that is flipped back inside a mirrored parent passes.
        EXPECT_GT(node->ToWorld({1, 0}).x, node->ToWorld({0, 0}).x) << picture;
    }
}

} // namespace
} // namespace game
