/*
 * Checks how asset names are resolved to files, which folder wins, what is cached and when loading
 * completes. The fixture fills a temporary folder with files and registers its "game" part, and
 * each test adds files or folders to it. Most checks are made through the static Assets, so the
 * order of writing, adding, loading and unloading is what matters. Failures show up as empty
 * results and in the errors that the player collects.
 */
#include "engine/assets/Assets.h"
#include "EngineTest.h"
#include "drawing/Bitmap.h"
#include "engine/host/Files.h"
#include "kit/TemporaryFolder.h"

namespace engine
{

struct AssetsTest : EngineTest
{
    TemporaryFolder folder;

    AssetsTest()
    {
        // Each file contains its own path, so the bytes that an asset returns tell which file was
        // chosen. The file "secret" lies beside "game", outside the folder that is registered.
        for (const char* file :
             {"secret", "game/Tiles/lily.svg", "game/Tiles/lily.json", "game/Tiles/rose.svg",
              "game/Shop/Row.json", "game/Levels/1.bytes", "game/click.ogg"})
            Files::Write(folder.path + "/" + file, file);
        Assets::AddFolder(folder.path + "/game");
    }
};

TEST_F(AssetsTest, ResolvesPathsToFiles)
{
    // Both lily.svg and lily.json exist: a name ending in .png finds the picture, while the bare
    // name finds the JSON file. The bare name of the rose falls back to its picture, as it has no
    // JSON file. An atlas name stands for the folder of the same name.
    for (auto [name, file] : {std::pair{"Tiles/lily.png", "game/Tiles/lily.svg"},
                              {"Tiles.spriteatlas/lily.png", "game/Tiles/lily.svg"},
                              {"Tiles.spriteatlas/rose", "game/Tiles/rose.svg"},
                              {"Tiles/rose", "game/Tiles/rose.svg"},
                              {"Tiles/lily", "game/Tiles/lily.json"},
                              {"Shop/Row.prefab", "game/Shop/Row.json"},
                              {"Shop/Row", "game/Shop/Row.json"},
                              {"Shop/Row.json", "game/Shop/Row.json"},
                              {"Levels/1.bytes", "game/Levels/1.bytes"},
                              {"click.ogg", "game/click.ogg"}})
    {
        EXPECT_TRUE(Assets::Has(name)) << name;
        EXPECT_EQ(Assets::Bytes(name), file) << name;
    }
    EXPECT_TRUE(Assets::Has("Tiles.spriteatlas"));
    // None of these is an asset: a plain folder, a picture name for which there is only JSON, an
    // atlas without a folder, and paths that lead out of the registered folder, either by ".." or
    // by being absolute.
    for (const std::string& name :
         {std::string(), std::string("Tiles"), std::string("Shop/Row.png"), std::string("Shop.prefab"),
          std::string("Roses.spriteatlas"), std::string("../secret"), std::string("Tiles/../../secret"),
          std::string(".."), folder.path + "/secret"})
    {
        EXPECT_FALSE(Assets::Has(name)) << name;
        EXPECT_EQ(Assets::Bytes(name), "") << name;
    }
}

TEST_F(AssetsTest, LatestFolderTakesPrecedence)
{
    EXPECT_EQ(Assets::Bytes("Tiles/rose.png"), "game/Tiles/rose.svg");
    Files::Write(folder.path + "/more/Tiles/rose.svg", "newer");
    Assets::AddFolder(folder.path + "/more");
    EXPECT_EQ(Assets::Bytes("Tiles/rose.png"), "newer");
    EXPECT_EQ(Assets::Bytes("Tiles/lily.png"), "game/Tiles/lily.svg");
    // A failed search must not be remembered, since the file appears after its folder was added.
    // It is also empty, so Has must not depend on there being any bytes.
    EXPECT_FALSE(Assets::Has("late"));
    Files::Write(folder.path + "/more/late", "");
    EXPECT_TRUE(Assets::Has("late"));

    Files::Write(folder.path + "/game/Bar.json", R"({"text": "old"})");
    Files::Write(folder.path + "/newest/Bar.json", R"({"text": "new"})");
    Assets::Load("Bar");
    Scene::Frame(0); // begins to load it
    // The folder is added while the old template is still being loaded. That load must not bring
    // back the old text once it finishes.
    Assets::AddFolder(folder.path + "/newest");
    player.Wait(0.1f);
    EXPECT_EQ(Scene::Root().AddTemplate("Bar")->text, "new");
}

TEST_F(AssetsTest, SpritesAreCachedUntilUnloaded)
{
    auto write = [&](const std::string& file, const std::string& side) {
        Files::Write(folder.path + file,
                     "<svg xmlns='http://www.w3.org/2000/svg' width='" + side + "' height='" + side + "'/>");
    };
    write("/game/leaf.svg", "10");
    EXPECT_EQ(Assets::SizeOf("leaf"), (Vec2{10, 10}));
    EXPECT_EQ(Assets::SizeOf("late"), Vec2());
    EXPECT_EQ(player.Errors().size(), 1);
    write("/more/leaf.svg", "20");
    write("/more/late.svg", "5");
    Assets::AddFolder(folder.path + "/more");
    // Adding a folder makes cached sprites be looked up anew: "leaf" changes from 10 to 20, and
    // "late", which failed before, is found.
    EXPECT_EQ(Assets::SizeOf("leaf"), (Vec2{20, 20}));
    EXPECT_EQ(Assets::SizeOf("late"), (Vec2{5, 5}));
    write("/more/leaf.svg", "30");
    EXPECT_EQ(Assets::SizeOf("leaf"), (Vec2{20, 20})); // still in the cache
    Assets::Unload("leaf");
    EXPECT_EQ(Assets::SizeOf("leaf"), (Vec2{30, 30}));
}

TEST_F(AssetsTest, PngFilesAreSprites)
{
    const std::string file = folder.path + "/game/photo.png";
    const Bitmap image(4, 4);
    // Cairo's pixels are premultiplied, so alpha 0x80 with red 0x40 adds exactly 0x402010 to a
    // black background, which is the color expected below.
    std::fill(image.Row(0), image.Row(4), 0x80402010); // half transparent
    cairo_surface_write_to_png(image.surface.get(), file.c_str());
    // The first 50 bytes hold the PNG signature and header, 8 + 25 bytes, but not the whole
    // picture.
    Files::Write(folder.path + "/game/broken.png", Files::Read(file)->substr(0, 50));
    const Future<bool> loaded = Assets::Load("photo");
    player.Wait(0.1f);
    EXPECT_EQ(loaded.Result(), true);
    Files::Remove(file); // the loaded sprite is in memory
    EXPECT_EQ(Assets::SizeOf("photo"), (Vec2{4, 4}));
    Ref<Node> photo = Scene::Root().Add("photo");
    photo->sprite = "photo.png";
    photo->anchor = {{0, 0}, {1, 1}};
    Scene::Frame(0);
    // Pixel 40 is the center of the 9 x 9 screenshot: 4 rows of 9, plus 4.
    EXPECT_EQ(TakeScreenshot(9, 9).pixels.at(40) & 0xFFFFFF, 0x402010u);
    EXPECT_EQ(Assets::SizeOf("broken"), Vec2());
    EXPECT_EQ(player.Errors().size(), 1);
}

TEST_F(AssetsTest, LoadCompletesInALaterFrame)
{
    Files::Write(folder.path + "/game/Bar.json", R"({"text": "ready"})");
    // The content of Shop/Row.json is its path, which is no JSON.
    Future<bool> bar = Assets::Load("Bar"), broken = Assets::Load("Shop/Row"), none = Assets::Load("Nowhere");
    EXPECT_TRUE(bar.Running() && broken.Running() && none.Running());
    player.Wait(0.1f);
    EXPECT_EQ(bar.Result(), true);
    EXPECT_EQ(none.Result(), false);
    EXPECT_EQ(Scene::Root().AddTemplate("Bar")->text, "ready");
    EXPECT_THROW(Scene::Root().AddTemplate("Shop/Row"), std::exception); // throws only when used

    // This file contains text instead of sound, so loading it fails.
    Future<bool> sound = Assets::Load("click.ogg");
    player.Wait(0.1f);
    EXPECT_EQ(sound.Result(), false);
    EXPECT_EQ(player.Errors().size(), 1);
    Files::Write(folder.path + "/game/click.ogg",
                 *Files::Read("../../assets/Assets/QNGame/Bundles/Audio/Sound/btn_click.ogg"));
    // Without unloading, the failed attempt from before could still answer for this name.
    Assets::Unload("click.ogg");
    sound = Assets::Load("click.ogg");
    EXPECT_TRUE(sound.Running());
    player.Wait(0.1f);
    EXPECT_EQ(sound.Result(), true);
}

} // namespace engine
