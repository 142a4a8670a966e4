/*
 * Draws one scene twice, through the GPU and in software, and compares the pixels. The scene is
 * built once from nodes that each use another drawing feature; the same Painter code then walks it
 * for both canvases, so a difference comes from the canvas and not from the scene. The SDL
 * renderer works offscreen and needs no display.
 */
#include "drawing/GpuCanvas.h"
#include "EngineTest.h"
#include "drawing/Painter.h"
#include "drawing/SoftwareCanvas.h"
#include "engine/assets/Assets.h"
#include <SDL2/SDL.h>

namespace engine
{

// A quarter of the 1080 x 2340 background in each direction, so the scene is drawn scaled down.
static constexpr int Width = 270, Height = 585;

// Everything that GPU rendering could get wrong: tint, alpha, slices, clips, rotated and mirrored nodes,
// texts.
static void AddOneOfEach()
{
    Node& root = Scene::Root();
    auto add = [&](const std::string& sprite, Vec2 position) {
        Ref<Node> node = root.Add(sprite);
        node->sprite = sprite;
        node->position = position;
        node->size = {200, 200};
        return node;
    };
    add("white", {})->size = {1080, 2340};
    add("quarters", {0, -1200})->size = {1080, 2200}; // too large to share a texture
    add("quarters", {-300, 600});
    add("quarters", {0, 600})->color = {1, 0.5f, 0};
    add("quarters", {300, 600})->alpha = 0.4f;
    add("quarters", {-300, 300})->mirrored = true;
    add("quarters", {0, 300})->fill = {0.5f, 1};
    Ref<Node> frame = add("frame", {200, -100});
    frame->slices = {20, 20, 20, 20};
    frame->size = {500, 300};
    Ref<Node> window = add("", {-300, -100});
    window->clip = Edges{};
    // Reparent keeps {100, 100} as the local position. That is half the window's size, so the clip
    // has something to cut.
    add("quarters", {100, 100})->Reparent(window);
    add("quarters", {})->rotation = 30;
    Ref<Node> text = add("", {0, 900});
    text->text = "Level 13";
    text->font = {.size = 120, .color = {0, 0.2f, 0.4f}, .shadow = Color{1, 0, 0}};
    text->alpha = 0.8f;
}

TEST(GpuCanvasTest, GpuAndSoftwareCanvasDrawTheSame)
{
    Player player;
    Assets::AddFolder("sprites");
    AddOneOfEach();
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    ASSERT_EQ(SDL_Init(SDL_INIT_VIDEO), 0) << SDL_GetError();
    // Never destroyed: memory that the driver keeps would be reported as a leak once it is unloaded.
    SDL_Window* window = SDL_CreateWindow("", 0, 0, Width, Height, SDL_WINDOW_OPENGL);
    SDL_Renderer* renderer = SDL_CreateRenderer(window, -1, SDL_RENDERER_ACCELERATED);
    ASSERT_TRUE(renderer) << SDL_GetError();

    Bitmap gpuPixels(Width, Height), softwarePixels(Width, Height);
    GpuCanvas gpuCanvas(*renderer);
    SoftwareCanvas softwareCanvas;
    softwareCanvas.SetBuffer(softwarePixels.Row(0), Width, Height, Width * 4);
    for (Canvas* canvas : {static_cast<Canvas*>(&gpuCanvas), static_cast<Canvas*>(&softwareCanvas)})
        Painter(*canvas).Draw({0, 0, Width, Height}, {0, 0, 0.5f});
    // Read before anything is presented, because presenting leaves the back buffer undefined. A
    // pixel takes four bytes, hence the row length of Width * 4.
    SDL_RenderReadPixels(renderer, nullptr, SDL_PIXELFORMAT_RGB888, gpuPixels.Row(0), Width * 4);

    // Counts color channels, not pixels: the shifts pick blue, green and red, and the top byte is
    // ignored. Rounding may differ by up to 3, so 128 against 131 passes and 128 against 132
    // counts.
    int different = 0;
    for (int i = 0; i < Width * Height; ++i)
        for (int shift : {0, 8, 16})
            different += std::abs(int(gpuPixels.Row(0)[i] >> shift & 255) -
                                  int(softwarePixels.Row(0)[i] >> shift & 255)) > 3;
    EXPECT_EQ(different, 0);
}

} // namespace engine
