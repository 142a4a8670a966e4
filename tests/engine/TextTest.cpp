/*
 * Measures and draws text to check wrapping, tags, fonts from asset folders and drawing in bands.
 * Most tests measure a reference first, such as one line or one word, then change the text, width
 * or font and compare. TextSize() without a width doesn't wrap, while a width given to it limits
 * the lines.
 */
#include "EngineTest.h"
#include "drawing/Bitmap.h"
#include "drawing/TextLayout.h"
#include "engine/assets/Assets.h"
#include "engine/host/Device.h"
#include "engine/host/Files.h"
#include "kit/TemporaryFolder.h"
#include "kit/TestFont.h"

namespace engine
{

struct TextTest : EngineTest
{
    Ref<Node> node = Scene::Root().Add("text");
};

TEST_F(TextTest, SizeIsIndependentOfTheResolution)
{
    node->text = "Twins with nothing between them leave the pond";
    Vec2 line = node->TextSize(), wrapped = node->TextSize(400);
    EXPECT_GT(line.x, 900);
    EXPECT_LE(wrapped.x, 400);
    EXPECT_FLOAT_EQ(wrapped.y, line.y * 3);
    // Sizes are in units and not pixels, so even odd screen dimensions must give exactly the same
    // results.
    ThisDevice().pixels = {333, 721};
    player.Wait(0.1f);
    EXPECT_EQ(node->TextSize(), line);
    EXPECT_EQ(node->TextSize(400), wrapped);
    EXPECT_EQ(node->TextSize(line.x), line); // at its own width it doesn't wrap
    node->font.size *= 2;
    EXPECT_NEAR(node->TextSize().x, 2 * line.x, 0.1f);
}

TEST_F(TextTest, SizeCountsLinesAndSpacingButNoTags)
{
    node->text = "Stage";
    Vec2 one = node->TextSize();
    node->text = "<color=#DB452E>St</color>age";
    EXPECT_NEAR(node->TextSize().x, one.x, 1);
    node->text = "Stage\nStage";
    EXPECT_EQ(node->TextSize(), (Vec2{one.x, 2 * one.y}));
    node->font.lineSpacing = 1.5f;
    // The spacing applies to the second line only: 1 + 1.5 = 2.5 line heights.
    EXPECT_FLOAT_EQ(node->TextSize().y, 2.5f * one.y);
    node->text = "a < b <color=red>";
    EXPECT_GT(node->TextSize().x, 2 * one.x); // an unclosed tag is plain text
}

TEST_F(TextTest, AssetFoldersCanHaveFonts)
{
    TemporaryFolder folder;
    Files::Write(folder.path + "/Fonts/lily.ttf", Kuicksand());
    node->text = "Stage";
    const Vec2 size = node->TextSize();
    Assets::AddFolder(folder.path);
    // The family name comes from the font's own data, since the file is called lily.ttf.
    node->font.family = "Kuicksand";
    EXPECT_EQ(node->TextSize(), size);
    node->font.family = "Noto Sans";
    EXPECT_NE(node->TextSize(), size);
}

// The next version of a package is added, then the folder of the previous one is deleted.
TEST_F(TextTest, TextsCanBeReadAfterAnUpdateOfTheirFont)
{
    TemporaryFolder folder;
    // Equal screenshots for both families show that the glyphs of the added font were found and
    // read.
    auto draw = [&](const std::string& family, const std::string& text) {
        node->font.family = family;
        node->text = text;
        return TakeScreenshot(270, 585).pixels;
    };
    std::string previous;
    for (const std::string version : {"1", "2", "3"})
    {
        const std::string next = folder.path + "/" + version;
        Files::Write(next + "/Fonts/lily.ttf", Kuicksand());
        Assets::AddFolder(next);
        // The font in use so far loses its file here, so glyphs not drawn before must come from
        // the new folder.
        if (!previous.empty())
            Files::Remove(previous);
        for (const std::string& text : {std::string("Stage"), "Lily " + version}) // shown before, and new
            EXPECT_TRUE(draw("Kuicksand", text) == draw("Quicksand", text)) << text;
        // Adding the same folder again must not break the font either.
        Assets::AddFolder(next);
        for (const std::string& text : {std::string("Stage"), "Pond " + version})
            EXPECT_TRUE(draw("Kuicksand", text) == draw("Quicksand", text)) << text;
        previous = next;
    }
}

TEST_F(TextTest, CenteredLinesAreBalanced)
{
    node->text = "Il te manque encore des pièces";
    // One unit less than the whole line forces a wrap.
    const float tooNarrow = node->TextSize().x - 1;
    Vec2 even = node->TextSize(tooNarrow);
    // Lines aligned left are filled as far as they go, which makes the first one long. Balancing
    // must narrow the text without adding a line.
    node->font.align.x = 0;
    Vec2 full = node->TextSize(tooNarrow);
    EXPECT_EQ(even.y, full.y);
    EXPECT_LT(even.x, full.x * 0.8f); // lines are balanced

    node->font.align.x = 0.5f;
    node->text = "Überraschungsgeschenk"; // a word too long for the line is split
    EXPECT_LE(node->TextSize(200).x, 201);
}

TEST_F(TextTest, KoreanWrapsBetweenWords)
{
    // Left alignment keeps balancing out of the measured widths.
    node->font.align.x = 0;
    node->text = "나란히 있는";
    const Vec2 line = node->TextSize();
    node->text = "나란히";
    const Vec2 word = node->TextSize();
    node->text = "나란히 있는";
    // The width lacks just 10 units, yet the whole second word moves down, which leaves the first
    // word as the widest line.
    EXPECT_NEAR(node->TextSize(line.x - 10).x, word.x, 1); // "있는" isn't split
    // Without any space the text has to be split between syllables, or it would exceed the width.
    node->text = "가나다라마바사아자차카타파하가나다라마바사아자차카타파하";
    EXPECT_LE(node->TextSize(200).x, 201);
}

TEST_F(TextTest, BandsDrawnSeparatelyGiveTheSamePixels)
{
    // Large letters with outline and shadow reach across the borders of the bands, where
    // differences would show.
    Font font{.size = 200, .outline = 4, .shadow = Color{0, 0, 0, 0.5f}};
    Brush brush = TextLayout::Of("Pond", font, {})->BrushFor({500, 250});
    Bitmap whole(500, 250, brush), shared(500, 250);
    for (int row = 0; row < 250; row += 50)
        shared.Paint(brush, row, row + 50);
    // Row(250) is one past the last row and serves as the end of the range.
    EXPECT_TRUE(std::equal(whole.Row(0), whole.Row(250), shared.Row(0)));
}

} // namespace engine
