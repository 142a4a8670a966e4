#pragma once

#include "engine/assets/Assets.h"
#include "sdk/uikit/KivoApp.h"

namespace sdk
{

// Sets the text of a label, which can be a translation key. Hides the label if the text is empty.
inline void ShowText(Ref<Node> label, const std::string& text)
{
    label->text = text.empty() ? "" : KivoApp::GetText(text);
    label->Show(!text.empty());
}

// Sets the sprite of an image, by the name that the app's asset loader knows or by its path. Returns false if
// there is no such sprite; the image then stays as it is.
inline bool SetIconToImage(const std::string& sprite, Ref<Node> image)
{
    IAssetLoader* loader = KivoApp::AssetLoader();
    std::string path = loader && !sprite.empty() ? loader->LoadSprite(sprite) : "";
    if (path.empty())
        path = sprite;
    const bool isThere = path == "white" || (!path.empty() && engine::Assets::SizeOf(path).x > 0);
    if (isThere)
        image->sprite = path;
    return isThere;
}

// Sets the sprite of an image, and hides the image if there is no such sprite.
inline void ShowSprite(Ref<Node> image, const std::string& sprite)
{
    image->Show(SetIconToImage(sprite, image));
}

} // namespace sdk
