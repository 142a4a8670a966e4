/*
 * Draws scenes into a small bitmap in memory and checks the colors of single pixels. DrawingTest
 * paints each picture with a new painter, which suits tests of the finished look. MovementTest
 * keeps one painter over many frames, and counts how often sprites are rasterized while they move,
 * grow or hide. In both, the canvas writes into the bitmap of the fixture, and At and Where read
 * it back in the units of the scene.
 */
#include "EngineTest.h"
#include "drawing/Painter.h"
#include "drawing/SoftwareCanvas.h"
#include "engine/assets/Assets.h"
#include "engine/host/Device.h"
#include "engine/host/Picture.h"
#include "engine/values/Random.h"
#include <filesystem>

namespace engine
{

// Counts how many sprites were rasterized, and measures them.
struct CountingCanvas : SoftwareCanvas
{
    // Both grow until a test resets them. `longest` covers the width and the height of all images
    // so far.
    int drawn = 0, longest = 0; // longest: side in pixels

    std::unique_ptr<RasterImage> CreateImage(Bitmap bitmap) override
    {
        ++drawn;
        longest = std::max({longest, bitmap.width, bitmap.height});
        return SoftwareCanvas::CreateImage(std::move(bitmap));
    }
};

static void PrerenderAll(Painter& painter)
{
    // Each step does a part of the waiting work and returns false when nothing is left.
    while (painter.PrerenderStep())
    {
    }
}

// Draws at a quarter of the phone's size and looks at single pixels.
struct DrawingTest : EngineTest
{
    // 1080 x 2340 units divided by 4. It is declared before the canvas, which keeps a pointer to
    // its pixels, so it is also destroyed after it.
    Bitmap picture{270, 585};
    const SDL_Rect screen{0, 0, picture.width, picture.height};
    CountingCanvas canvas; // draws into `picture`
    Node& root = Scene::Root();

    DrawingTest()
    {
        Assets::AddFolder("sprites");
        canvas.SetBuffer(picture.Row(0), picture.width, picture.height, picture.width * 4);
    }

    // As the painter is new, nothing that an earlier one has kept can influence the picture.
    void Draw() { Painter(canvas, Painter::Mode::Screenshot).Draw(screen); }

    // The color of a pixel, like "FF0000". `world` is relative to the center of the canvas; a pixel has 4
    // units.
    std::string At(Vec2 world) const
    {
        // World y points up while rows are counted downwards. For example, {-100, 200} is column
        // 135 - 25 = 110 and row 292.5 - 50, cut to 242.
        uint32_t pixel = picture.Row(int(292.5f - world.y / 4))[int(135 + world.x / 4)];
        char text[7];
        snprintf(text, sizeof text, "%06X", pixel & 0xFFFFFF);
        return text;
    }

    // The bounding box of all pixels of a color.
    Rect Where(const std::string& color) const
    {
        // Starts inside out, so the first match sets all four sides. If the color isn't found it
        // stays that way, and its size is negative.
        Rect all{{1000, 2000}, {-1000, -2000}};
        // The steps hit each pixel in its middle: x = -538 is 0.5, thus column 0, and x = 538 is
        // 269.5, thus column 269. The box goes from middle to middle, so it is one pixel, or 4
        // units, smaller than the ink.
        for (float y = -1168; y < 1170; y += 4)
            for (float x = -538; x < 540; x += 4)
                if (At({x, y}) == color)
                    all = {{std::min(all.min.x, x), std::min(all.min.y, y)},
                           {std::max(all.max.x, x), std::max(all.max.y, y)}};
        return all;
    }

    Ref<Node> Add(const std::string& sprite, Vec2 position, Vec2 size)
    {
        Ref<Node> node = root.Add(sprite);
        node->sprite = sprite;
        node->position = position;
        node->size = size;
        return node;
    }
};

TEST_F(DrawingTest, SpriteHasItsColorsAndSharpEdges)
{
    // The quarters of this sprite are red and green above, blue and white below.
    Add("quarters", {0, 100}, {400, 400});
    Draw();
    EXPECT_EQ(At({-100, 200}) + At({100, 200}) + At({-100, 0}) + At({100, 0}), "FF000000FF000000FFFFFFFF");
    // The left edge is at column 135 - 50 = 85, between two pixels. The upper edge is at row 292.5
    // - 75 = 217.5, in the middle of one, and must still not leave a half covered row.
    EXPECT_EQ(At({-198, 298}) + At({-202, 200}) + At({-100, 302}), "FF0000000000000000"); // sharp edges
}

TEST_F(DrawingTest, LargeSpriteIsDrawnUpToTheScreenEdges)
{
    // Shifts the sprite by less than one pixel. Its height is exactly that of the screen, so
    // rounding must not open a gap at the top or bottom.
    for (float x : {0.f, 1.f, 2.f, 3.f})
    {
        Ref<Node> node = Add("quarters", {x, 0}, {2340, 2340});
        Draw();
        EXPECT_EQ(At({-539, 1169}) + At({539, 1169}), "FF000000FF00") << x;
        EXPECT_EQ(At({-539, -1169}) + At({539, -1169}), "0000FFFFFFFF") << x;
        node->DestroyNow();
    }
}

// Its edges are between two pixels, and only the part on the screen is rasterized.
TEST_F(DrawingTest, LargeSpriteIsNotStretchedToWholePixels)
{
    Ref<Node> node = Add("quarters", {}, {});
    for (int side = 581; side < 600; side += 2)
    {
        node->size = Vec2{4, 4} * float(side);
        Draw();
        // Row 100 is in the upper half, where red meets green. Only the one pixel at their border
        // may contain both colors.
        const uint32_t* row = picture.Row(100);
        const auto isMixed = [](uint32_t pixel) { return (pixel & 0xFF0000) && (pixel & 0xFF00); };
        EXPECT_EQ(std::count_if(row, row + picture.width, isMixed), 1) << side;
    }
}

TEST_F(DrawingTest, NodeMembersChangeHowItIsDrawn)
{
    struct Case
    {
        const char* what;
        std::function<void(Node&)> change;
        const char* corners; // upper left, upper right, lower left, lower right
    };
    // The corners follow from red, green, blue and white. A turn by 90 degrees is
    // counterclockwise, so green moves from the upper right to the upper left. The tint
    // multiplies, which turns green into black and white into magenta. Filling by half of the
    // height keeps the lower half.
    const Case cases[] = {
        {"mirrored", [](Node& node) { node.mirrored = true; }, "00FF00FF0000FFFFFF0000FF"},
        {"turned", [](Node& node) { node.rotation = 90; }, "00FF00FFFFFFFF00000000FF"},
        {"tinted", [](Node& node) { node.color = {1, 0, 1}; }, "FF00000000000000FFFF00FF"},
        {"half there", [](Node& node) { node.alpha = 0.5f; }, "800000008000000080808080"},
        {"filled", [](Node& node) { node.fill = {1, 0.5f}; }, "0000000000000000FFFFFFFF"},
        {"hidden", [](Node& node) { node.Hide(); }, "000000000000000000000000"},
        {"cut off", [](Node& node) { node.Parent()->clip = Edges{.left = 540}; }, "00000000FF00000000FFFFFF"},
        {"in its shape", [](Node& node) { node.size.x = 800, node.keepsAspectRatio = true; },
         "FF000000FF000000FFFFFFFF"},
    };
    for (const Case& each : cases)
    {
        Ref<Node> holder = root.Add("holder");
        holder->size = {1080, 2340};
        Ref<Node> node = Add("quarters", {}, {400, 400});
        // The case "cut off" sets the clip of the parent, so the sprite needs one of its own.
        // Destroying the holder then also removes the sprite before the next case.
        node->Reparent(holder);
        each.change(*node);
        Draw();
        EXPECT_EQ(At({-100, 100}) + At({100, 100}) + At({-100, -100}) + At({100, -100}), each.corners)
            << each.what;
        // This point is outside the 400 units of the sprite, but inside the 800 of the last case,
        // where it would be colored if the sprite were stretched.
        EXPECT_EQ(At({300, 100}), "000000") << each.what;
        holder->DestroyNow();
    }
}

TEST_F(DrawingTest, LargeSpriteCanBeSeenThroughTwoWindows)
{
    // The first window shows the left half and the second one the right half of the same sprite at
    // the same size. What is rasterized for one of them must not be taken for the other.
    for (Edges clip : {Edges{.right = 540}, Edges{.left = 540}})
    {
        Ref<Node> window = root.Add("window");
        window->size = {1080, 2340};
        window->clip = clip;
        Add("quarters", {}, {2340, 2340})->Reparent(window);
    }
    Draw();
    EXPECT_EQ(At({-500, 1000}) + At({500, 1000}), "FF000000FF00");
}

TEST_F(DrawingTest, NineSliceKeepsItsBordersWithoutSeams)
{
    // Widths and positions that are no whole pixels are where gaps or mixed colors between the
    // slices would appear.
    for (float width : {400.f, 401.3f, 517.f})
    {
        Ref<Node> node = Add("frame", {0.7f, 0.3f}, {width, 300});
        node->slices = {20, 20, 20, 20};
        Draw();
        std::string row; // colors from left to right through the middle
        // Adds a color only when it differs from the previous one, so a seam would show up as an
        // additional entry.
        for (float x = -300; x < 300; x += 4)
            if (std::string next = At({x, 0}); !row.ends_with(next))
                row += " " + next;
        EXPECT_EQ(row, " 000000 FF0000 0000FF FF0000 000000") << width;
        // The border is 20 units wide. Both points are 6 units, or one and a half pixels, away
        // from where it ends.
        EXPECT_EQ(At({-width / 2 + 14, 0}), "FF0000");
        EXPECT_EQ(At({-width / 2 + 26, 0}), "0000FF");
        node->DestroyNow();
    }
}

TEST_F(DrawingTest, FillKeepsTheNineSliceBorders)
{
    Ref<Node> node = Add("frame", {}, {400, 200});
    node->slices = {20, 20, 20, 20};
    node->fill = {0.5f, 1};
    Draw();
    // The filled part reaches from -200 to 0 and is drawn as a complete frame of that width. Its
    // right border therefore lies between -20 and 0, which makes the point at -10 red instead of
    // blue.
    EXPECT_EQ(At({-190, 0}) + At({-100, 0}) + At({-10, 0}) + At({10, 0}), "FF00000000FFFF0000000000");
}

TEST_F(DrawingTest, SlicesOfZeroSizeDontBreakTheCanvas)
{
    Ref<Node> bar = Add("frame", {}, {400, 60});
    bar->slices = {20, 28, 20, 28};
    // Added after the bar, so it is drawn later and would be missing if the bar had broken the
    // canvas.
    Add("white", {0, 300}, {100, 100});
    Painter painter(canvas);
    painter.Draw({0, 0, 2 * picture.width, 2 * picture.height}); // before the window shrank
    // Passes the height of 56, at which borders of 28 + 28 leave nothing for the slice between
    // them.
    for (float height = 60; height > 55; height -= 0.1f)
    {
        bar->size.y = height;
        painter.Draw(screen);
        EXPECT_EQ(At({0, 300}), "FFFFFF") << height;
    }
}

TEST_F(DrawingTest, TextCanBeEnlargedFarBeyondTheScreen)
{
    Ref<Node> node = root.Add("text");
    node->text = "I";
    node->size = {400, 400};
    node->font.size = 400;
    // The font gets 400 * 500 = 200,000 units high, which is 50,000 pixels, far too many for one
    // image.
    node->scale = 500;
    Painter painter(canvas);
    for (int frame = 0; frame < 20; ++frame)
    {
        node->position.x = frame < 15 ? 0 : 100;
        painter.Draw(screen);
        // Checked before prerendering, so the first frame and the one after the move at frame 15
        // must already be covered.
        EXPECT_EQ(At({}), "FFFFFF") << frame;
        PrerenderAll(painter);
    }
}

TEST_F(DrawingTest, WindowCanBeTiny)
{
    // Replaces the large buffer by a single pixel of 4 bytes. The test only demands that drawing
    // gets through without an error.
    canvas.SetBuffer(picture.Row(0), 1, 1, 4);
    Painter painter(canvas);
    painter.Draw({0, 0, 1, 1});
    PrerenderAll(painter);
}

TEST_F(DrawingTest, MirroredTextStaysReadableAndIsAlignedToTheOtherSide)
{
    Ref<Node> holder = root.Add("holder"), node = holder->Add("text");
    node->size = {600, 200};
    node->text = "Easy";
    node->font.align = {0, 0.5f};
    holder->mirrored = true;
    Draw();
    auto mirrored = Where("FFFFFF");
    // A copy, because the next picture is drawn into the same bitmap.
    std::vector<uint32_t> pixels(picture.Row(0), picture.Row(picture.height));

    holder->mirrored = false;
    node->font.align.x = 1;
    Draw();
    EXPECT_GT(mirrored.min.x, 0);
    // Mirroring the parent of a text aligned to the left must give exactly the pixels of an
    // unmirrored text aligned to the right.
    EXPECT_TRUE(std::equal(pixels.begin(), pixels.end(), picture.Row(0)));
}

TEST_F(DrawingTest, HigherOrderIsDrawnOnTop)
{
    // With equal order the node that was added later is on top.
    Ref<Node> red = Add("white", {}, {100, 100}), blue = Add("white", {}, {100, 100});
    red->color = {1, 0, 0};
    blue->color = {0, 0, 1};
    Draw();
    EXPECT_EQ(At({}), "0000FF");
    red->order = 1;
    Draw();
    EXPECT_EQ(At({}), "FF0000");
}

TEST_F(DrawingTest, NestedClipsIntersectAndRotatedOnesUseTheirBounds)
{
    Ref<Node> outer = root.Add("outer"), inner = outer->Add("inner");
    outer->size = inner->size = {200, 200};
    outer->clip = inner->clip = Edges{};
    inner->position = {100, 0};
    Add("white", {}, {1000, 1000})->Reparent(inner);
    Draw();
    // The outer clip covers -100 to 100 and the inner one 0 to 200, so only 0 to 100 remains.
    EXPECT_EQ(At({50, 0}) + At({-50, 0}) + At({150, 0}), "FFFFFF000000000000");
    outer->rotation = 45;
    Draw();
    // Turned by 45 degrees, the outer square has bounds of 100 * 1.414 = 141 to each side. The
    // point {120, 120} is outside the turned square but within these bounds, while x = 150 is
    // beyond them.
    EXPECT_EQ(At({120, 120}), "FFFFFF");
    EXPECT_EQ(At({150, 120}), "000000");
}

TEST_F(DrawingTest, MissingOrBrokenSpriteIsLoggedOnce)
{
    Assets::AddFolder("damaged");
    Add("missing", {}, {100, 100});
    Add("broken", {}, {100, 100});
    Draw();
    // The second picture must not log the same errors again.
    Draw();
    EXPECT_EQ(At({}), "000000");
    std::vector<std::string> errors = player.Errors();
    ASSERT_EQ(errors.size(), 2);
    EXPECT_NE(errors[0].find("'missing'"), std::string::npos);
    EXPECT_NE(errors[1].find("'broken'"), std::string::npos);
    EXPECT_EQ(Assets::SizeOf("missing"), Vec2());
    EXPECT_EQ(Assets::SizeOf("frame"), (Vec2{60, 60}));
}

// Assets that fail to load are logged as errors, which fail the test.
TEST_F(DrawingTest, AllSpritesAndEffectsOfTheGameLoad)
{
    std::filesystem::path assets = "../../assets";
    Assets::AddFolder(assets);
    int sprites = 0, effects = 0;
    for (const auto& file : std::filesystem::recursive_directory_iterator(assets))
    {
        std::string path = std::filesystem::relative(file, assets);
        // The counter is raised within the condition. It is never zero there, so it doesn't change
        // the outcome.
        if (file.path().extension() == ".svg" && ++sprites)
            EXPECT_NE(Assets::SizeOf(path), Vec2()) << path;
        if (file.path().parent_path().filename() == "Effects" && ++effects)
            root.Emit(path);
    }
    // Without these limits the test would also pass if the folder were nearly empty.
    EXPECT_GT(sprites, 200);
    EXPECT_GT(effects, 3);
    player.Wait(0.2f);
    Draw();
}

TEST_F(DrawingTest, HebrewIsDrawnFromRightToLeft)
{
    Ref<Node> node = root.Add("text");
    node->text = "<color=#FF0000>אב</color>גד";
    node->font.size = 200;
    Draw();
    // The red letters come first in the text, so they must be to the right of the white ones.
    EXPECT_GT(Where("FF0000").min.x, Where("FFFFFF").max.x);
}

TEST_F(DrawingTest, ShrinkingTextFillsItsNode)
{
    Ref<Node> node = root.Add("text");
    node->font = {.size = 300, .align = {1, 0}, .shrinks = true};
    node->size = {400, 200};
    // One text is a single word that can't be wrapped, the other has many words.
    for (const char* text : {"Wonderful", "Twins with nothing between them leave the pond"})
    {
        node->text = text;
        Draw();
        Rect ink = Where("FFFFFF");
        EXPECT_GT(ink.min.x, -200) << text;
        EXPECT_LT(ink.max.x, 200) << text;
        EXPECT_GT(ink.max.x, 180) << text; // it is aligned to the right
        EXPECT_LT(ink.max.y, 100) << text;
        // The text must not be shrunk much more than necessary: it has to use over 300 of the 400
        // units.
        EXPECT_GT(ink.Size().x, 300) << text;
    }
}

TEST_F(DrawingTest, ScreenshotIsSavedAtTheGivenScale)
{
    Add("quarters", {}, {1080, 2340});
    std::string file = testing::TempDir() + "picture.png";
    SaveImage(file, 0.1f);
    Surface saved(cairo_image_surface_create_from_png(file.c_str()));
    EXPECT_EQ(cairo_image_surface_get_width(saved.get()), 108);
    EXPECT_EQ(cairo_image_surface_get_height(saved.get()), 234);
    // The first pixel is the upper left corner, which is red in this sprite.
    uint32_t first = *reinterpret_cast<uint32_t*>(cairo_image_surface_get_data(saved.get()));
    EXPECT_EQ(first & 0xFFFFFF, 0xFF0000);
    EXPECT_THROW(SaveImage("/no such folder/picture.png"), std::runtime_error);
}

TEST_F(DrawingTest, ScreenshotCanBeUsedAsASprite)
{
    Ref<Node> node = Add("quarters", {}, {1080, 2340});
    // The screenshot is taken before the node gets its new sprite, so it shows the old one.
    node->sprite = Assets::AddSprite(TakeScreenshot(54, 117));
    EXPECT_EQ(Assets::SizeOf(node->sprite), (Vec2{54, 117}));
    node->size = {400, 400};
    Draw();
    EXPECT_EQ(At({-100, 100}) + At({100, 100}) + At({-100, -100}) + At({100, -100}),
              "FF000000FF000000FFFFFFFF");
    EXPECT_EQ(At({-198, 198}) + At({-202, 198}), "FF0000000000"); // sharp edges
    Assets::Unload(node->sprite);
    Draw();
    // An unloaded sprite is not drawn, even though the node still has its name.
    EXPECT_EQ(At({-100, 100}), "000000");
    EXPECT_EQ(player.Errors().size(), 1); // the node still uses the unloaded sprite
}

TEST_F(DrawingTest, UnderlineIsAsWideAsItsLine)
{
    Ref<Node> node = root.Add("text");
    node->text = "\u00A0\u00A0\u00A0\u00A0\n"; // non-breaking spaces have a width
    node->font = {.size = 400, .color = {1, 0, 0}, .underline = 60};
    Draw();
    Vec2 ink = Where("FF0000").Size();
    // The spaces have no ink, so all red pixels belong to the underline. The tolerance is two
    // pixels.
    EXPECT_NEAR(ink.x, node->TextSize().x, 8);
    EXPECT_NEAR(ink.y, 60, 8);
}

TEST_F(DrawingTest, ShadowHasItsOffsetAndSpread)
{
    Ref<Node> node = root.Add("text");
    node->text = "I";
    node->font = {
        .size = 400, .shadow = Color{1, 0, 0}, .shadowOffset = {0.5f, 0.25f}, .shadowSpread = 0.05f};
    Draw();
    const Rect letter = Where("FFFFFF"), shadow = Where("FF0000");
    // Offset and spread are multiples of the font size: 0.5 * 400 = 200 to the right, 0.25 * 400 =
    // 100 upwards, and 0.05 * 400 = 20 on each side, thus 40 in width.
    EXPECT_NEAR(shadow.Center().x - letter.Center().x, 200, 8);
    EXPECT_NEAR(shadow.Center().y - letter.Center().y, 100, 8);
    EXPECT_NEAR(shadow.Size().x - letter.Size().x, 40, 8);
}

TEST_F(DrawingTest, GradientIsPerLineOrOverTheWholeText)
{
    struct Case
    {
        const char* what;
        Color lower;
        bool once;
        std::string colors; // top and bottom of the first line, then of the second
    };
    auto colorAt = [this](float y) {
        // Red is in the upper and blue in the lower 8 bits. A point counts as mixed if neither
        // exceeds 200 but their sum does, and as dark if the color has faded into the black
        // background.
        unsigned long color = std::stoul(At({0, y}), nullptr, 16), red = color >> 16, blue = color & 255;
        return red > 200 ? "red " : blue > 200 ? "blue " : red + blue > 200 ? "mixed " : "dark ";
    };
    const Case cases[] = {
        {"on each line", {0, 0, 1}, false, "red blue red blue "},
        {"over both", {0, 0, 1}, true, "red mixed mixed blue "},
        {"into nothing", {1, 0, 0, 0}, false, "red dark red dark "},
    };
    Ref<Node> node = root.Add("text");
    node->text = "I\nI";
    for (const Case& each : cases)
    {
        node->font = {.size = 600, .color = {1, 0, 0}, .lowerColor = each.lower, .fadesOnce = each.once};
        Draw();
        EXPECT_EQ(colorAt(540) + std::string(colorAt(180)) + colorAt(-210) + colorAt(-570), each.colors)
            << each.what;
    }
}

TEST_F(DrawingTest, EffectStartsAtItsNodeAndEndsWithItsLastParticle)
{
    Ref<Node> node = root.Add("node");
    node->position = {-200, 0};
    Task effect = node->Emit("burst"); // moves 400 to the right in 0.5 s, decelerating
    player.Wait(0.25f);
    Draw();
    // Half of the time has passed, but as the particle decelerates it is already well beyond the
    // middle at x = 0.
    EXPECT_EQ(At({90, 10}) + At({-200, 10}), "FF0000000000");
    // Now 0.55 s have passed, more than the 0.5 s of the particle.
    player.Wait(0.3f);
    EXPECT_TRUE(effect.Done());
    Draw();
    EXPECT_EQ(At({190, 10}), "000000");

    effect = node->Emit("burst");
    effect.Stop();
    Draw();
    // Stopping removes the particles at once, without waiting for their end.
    EXPECT_EQ(At({-210, 10}), "000000");
    // An unknown effect logs an error and returns a task that is already done.
    EXPECT_TRUE(node->Emit("no such effect").Done());
    EXPECT_EQ(player.Errors().size(), 1);
}

struct MovementTest : DrawingTest
{
    // Keeps its rasters from frame to frame. The base class has set the buffer of the canvas
    // before it is used here.
    Painter painter{canvas};

    MovementTest()
    {
        Pass(1); // draws all sprites small
        // Those small rasters serve as placeholders later and must not be counted.
        canvas.drawn = 0;
    }

    void Pass(int frames)
    {
        for (int i = 0; i < frames; ++i)
        {
            player.Wait(1 / 60.f);
            // Drawing comes before prerendering, so a new raster is first seen in the next frame.
            painter.Draw(screen);
            PrerenderAll(painter);
        }
    }
};

TEST_F(MovementTest, ScaledOrRotatedSpriteIsRasterizedOnceAndAgainAtTheEnd)
{
    Ref<Node> popup = Add("quarters", {}, {400, 400});
    popup->scale = 0;
    popup->ScaleTo(1, 0.3f, OutBack);
    // The animation takes 18 frames. Although the size changes in each of them, one raster has to
    // do for all.
    Pass(30);
    EXPECT_EQ(canvas.drawn, 1);
    EXPECT_EQ(At({-198, 198}) + At({-202, 198}), "FF0000000000");
    popup->RotateTo(30, 0.3f);
    // After 15 of the 18 frames the sprite is still turning, so the old raster is used.
    Pass(15);
    EXPECT_EQ(canvas.drawn, 1);
    Pass(15);
    EXPECT_EQ(canvas.drawn, 2); // rasterized again for its final rotation
}

TEST_F(MovementTest, PictureOfALargeScreenIsRasterizedOnceWhileItGrows)
{
    Ref<Node> node = Add("quarters", {}, {6000, 12'000}); // 4.5 million pixels
    node->scale = 0.8f;
    node->ScaleTo(1, 0.3f);
    Pass(40);
    EXPECT_EQ(canvas.drawn, 1);
}

TEST_F(MovementTest, HugePictureIsRasterizedInPartsWhileItScrolls)
{
    // A height of 80,000 units is 20,000 pixels, more than one texture may have, so the picture
    // has to be split.
    for (Vec2 size : {Vec2{1000, 80'000}, Vec2{4000, 80'000}})
    {
        Ref<Node> node = Add("quarters", {}, size);
        Pass(1); // shows a placeholder
        canvas.drawn = 0;
        for (int i = 0; i < 100; ++i)
        {
            node->position.y = float(60 * i);
            Pass(1);
            // The middle of the picture passes y = 1000 between i = 16 and 17, at 960 and 1020,
            // and the color changes from the upper to the lower quarter. A missing part would show
            // up as black.
            EXPECT_EQ(At({-400, 1000}), node->position.y < 1000 ? "FF0000" : "0000FF") << i;
        }
        EXPECT_LE(canvas.drawn, 6);
        node->ScaleTo(0.9f, 0.1f);
        Pass(10);
        EXPECT_LE(canvas.longest, 8192); // the largest texture of some GPUs
        node->DestroyNow();
    }
}

// As a looping news ticker with two copies of its text does.
TEST_F(MovementTest, BothEndsOfALongPictureCanBeSeenAtOnce)
{
    for (float length : {60'000.f, 160'000.f}) // the longer one has more pixels than cairo can draw
    {
        for (float side : {-1.f, 1.f})
        {
            Ref<Node> window = root.Add("window");
            window->size = {500, 100};
            window->position.x = 270 * side;
            window->clip = Edges{};
            Ref<Node> node = Add("quarters", {}, {length, 100});
            node->Reparent(window);
            // Moves the picture so that one end fits its window. In the left window the right end
            // is seen, which is green, and in the right window the left end, which is red. With a
            // length of 60,000 the shift is 29,750.
            node->position = {(length - 500) / 2 * side, 0};
        }
        Pass(20);
        EXPECT_LE(canvas.longest, 8192) << length;
        EXPECT_EQ(At({-200, 20}) + At({200, 20}), "00FF00FF0000") << length;
        for (const Ref<Node>& window : root.Children())
            window->DestroyNow();
    }
}

TEST_F(MovementTest, NewSizeUsesAPlaceholderInItsFirstFrame)
{
    Add("quarters", {}, {400, 400});
    player.Wait(1 / 60.f);
    painter.Draw(screen);
    // Drawing itself must not rasterize, as that would delay the frame. That is left to
    // PrerenderAll below.
    EXPECT_EQ(canvas.drawn, 0);
    EXPECT_EQ(At({-100, 100}) + At({100, 100}) + At({-100, -100}) + At({100, -100}),
              "FF000000FF000000FFFFFFFF");
    EXPECT_NE(At({-2, 100}), "FF0000"); // a stretched copy of the small raster
    PrerenderAll(painter);
    painter.Draw(screen);
    EXPECT_EQ(At({-2, 100}) + At({2, 100}), "FF000000FF00");
    // Nothing has changed since the last picture, so no area is redrawn.
    EXPECT_TRUE(painter.Draw(screen).empty());
}

// Compares two pixels with a tolerance: antialiased edges round differently when drawn in parts.
static bool LookSame(uint32_t a, uint32_t b)
{
    // Compares 8 bits of each pixel: 0x80 and 0x87 are close, 0x80 and 0x88 are not. The alpha is
    // ignored.
    auto close = [&](int shift) { return std::abs(int(a >> shift & 255) - int(b >> shift & 255)) < 8; };
    return close(0) && close(8) && close(16);
}

// Draws the same scene with two painters, of which one only redraws what has changed.
TEST_F(MovementTest, PartialRedrawGivesTheSamePixels)
{
    Bitmap other(picture.width, picture.height);
    SoftwareCanvas otherCanvas;
    otherCanvas.SetBuffer(other.Row(0), other.width, other.height, other.width * 4);
    Painter partPainter(canvas), otherPainter(otherCanvas);
    std::vector<Ref<Node>> nodes;
    for (int i = 0; i < 12; ++i)
        nodes.push_back(Add(i % 3 ? "quarters" : "soft", {}, {200, 200}));

    int parts = 0;
    for (int step = 0; step < 300; ++step)
    {
        Node& node = *nodes[Random::Int(0, 12)];
        // The index below must cover exactly these eight changes. Moving by 0.7 units is less than
        // a fifth of a pixel, and several of the others switch between two states, so that they
        // also undo what they did before.
        const std::function<void()> changes[] = {
            [&] { node.position = {float(Random::Int(-500, 500)), float(Random::Int(-1100, 1100))}; },
            [&] { node.position.x += 0.7f; },
            [&] { node.alpha = node.alpha < 1 ? 1 : 0.4f; },
            [&] { node.Show(!node.Shown()); },
            [&] { node.rotation += 20; },
            [&] { node.order = 1 - node.order; },
            [&] { node.text = node.text.empty() ? "Pond" : ""; },
            [&] { node.color = node.color == Color{} ? Color{1, 0.5f, 0} : Color{}; },
        };
        changes[Random::Int(0, 8)]();
        player.Wait(1 / 60.f);
        // Leaves the first 20 columns outside the scene, and the comparison includes them.
        const SDL_Rect phone{20, 0, picture.width - 20, picture.height};
        std::vector<SDL_Rect> areas = partPainter.Draw(phone, {0, 0, 1});
        parts += areas.size() > 1 || (areas.size() == 1 && areas[0].w < picture.width);
        otherPainter.RedrawAll();
        otherPainter.Draw(phone, {0, 0, 1});
        ASSERT_TRUE(std::equal(picture.Row(0), picture.Row(picture.height), other.Row(0), LookSame)) << step;
    }
    // If the first painter redrew everything each time, the comparison would prove nothing.
    EXPECT_GT(parts, 100);
}

TEST_F(MovementTest, UnusedRastersAreEvicted)
{
    Ref<Node> node = Add("quarters", {}, {400, 400});
    Pass(2);
    node->Hide();
    Pass(100);
    node->Show();
    Pass(2);
    // After 100 hidden frames, less than 2 seconds, the raster is still there. After 700, nearly
    // 12 seconds, it has to be made again.
    EXPECT_EQ(canvas.drawn, 1);
    node->Hide();
    Pass(700);
    node->Show();
    Pass(2);
    EXPECT_EQ(canvas.drawn, 2);
}

TEST_F(DrawingTest, SpritesWithFiltersCanBeRotated)
{
    Ref<Node> node = Add("soft", {}, {240, 240});
    for (float turn = -180; turn <= 180; turn += 15)
    {
        node->rotation = turn;
        Draw();
        // Tries 25 angles, and only asks that the middle of the sprite is drawn at all.
        EXPECT_NE(At({}), "000000") << turn;
    }
}

} // namespace engine
