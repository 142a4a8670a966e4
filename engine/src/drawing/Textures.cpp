/*
 * Puts bitmaps into SDL textures. Add gives a large bitmap a page of its own; for a small one it
 * looks for room in the living atlases, oldest first, before it makes a new one. Images share the
 * ownership of their page, while Textures keeps only weak pointers, so a page lives as long as its
 * images.
 */
#include "drawing/Textures.h"

#include <algorithm>
#include <stdexcept>

namespace engine
{

// Two of the largest shared bitmaps fit side by side with their borders: 2 * 502 = 1004 of 1024.
static constexpr int AtlasSide = 1024, MaxSharedSide = 500;

TextureImage::TextureImage(std::shared_ptr<TexturePage> page, SDL_Rect area,
                           std::optional<AtlasPacker::Place> atlasPlace)
    : page(std::move(page)), area(area), atlasPlace(atlasPlace)
{
}

TextureImage::~TextureImage()
{
    // The place is freed while `page` is still held, as members are destroyed after this body.
    if (atlasPlace)
        page->packer.Free(*atlasPlace);
}

// The source factor is 1, because the colors already contain their alpha: half-transparent white,
// stored as 0.5, gives 0.5 on black, where a factor of alpha would give 0.25.
SDL_BlendMode Textures::Blending()
{
    return SDL_ComposeCustomBlendMode(SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA,
                                      SDL_BLENDOPERATION_ADD, SDL_BLENDFACTOR_ONE,
                                      SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA, SDL_BLENDOPERATION_ADD);
}

std::shared_ptr<TexturePage> Textures::NewPage(int width, int height)
{
    Owned<SDL_Texture, SDL_DestroyTexture> texture(
        SDL_CreateTexture(&_renderer, SDL_PIXELFORMAT_ARGB8888, SDL_TEXTUREACCESS_STATIC, width, height));
    if (!texture)
        throw std::runtime_error(std::string("can't create a texture: ") + SDL_GetError());
    SDL_SetTextureScaleMode(texture.get(), SDL_ScaleModeLinear);
    SDL_SetTextureBlendMode(texture.get(), Blending());
    return std::make_shared<TexturePage>(std::move(texture), AtlasPacker(width, height));
}

static void Upload(const Bitmap& bitmap, const TexturePage& page, int x, int y)
{
    SDL_Rect area{x, y, bitmap.width, bitmap.height};
    SDL_UpdateTexture(page.texture.get(), &area, bitmap.Row(0), bitmap.width * int(sizeof(uint32_t)));
}

// Linear scaling mixes in neighboring pixels, so a transparent ring keeps those of other images
// out. It is uploaded with the bitmap, as a freed place still holds old pixels.
static Bitmap WithEmptyBorder(const Bitmap& bitmap)
{
    return {bitmap.width + 2, bitmap.height + 2, [&](cairo_t* context) {
                cairo_set_source_surface(context, bitmap.surface.get(), 1, 1);
                cairo_paint(context);
            }};
}

// Returns nullptr if the page has no room for it.
static std::unique_ptr<TextureImage> AddToAtlas(const std::shared_ptr<TexturePage>& page,
                                                const Bitmap& bitmap)
{
    auto place = page->packer.Allocate(bitmap.width + 2, bitmap.height + 2);
    if (!place)
        return nullptr;
    Upload(WithEmptyBorder(bitmap), *page, place->x, place->y);
    SDL_Rect area{place->x + 1, place->y + 1, bitmap.width, bitmap.height};
    return std::make_unique<TextureImage>(page, area, place);
}

std::unique_ptr<TextureImage> Textures::Add(const Bitmap& bitmap)
{
    if (std::max(bitmap.width, bitmap.height) > MaxSharedSide)
    {
        std::shared_ptr<TexturePage> own = NewPage(bitmap.width, bitmap.height);
        Upload(bitmap, *own, 0, 0);
        return std::make_unique<TextureImage>(own, SDL_Rect{0, 0, bitmap.width, bitmap.height});
    }
    std::erase_if(_atlases, [](const auto& page) { return page.expired(); });
    for (const auto& page : _atlases)
        if (auto image = AddToAtlas(page.lock(), bitmap))
            return image;
    std::shared_ptr<TexturePage> fresh = NewPage(AtlasSide, AtlasSide);
    _atlases.push_back(fresh);
    return AddToAtlas(fresh, bitmap);
}

} // namespace engine
