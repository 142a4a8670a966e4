#pragma once

#include "engine/assets/Assets.h"
#include "sdk/uikit/KivoApp.h"

namespace sdk
{

// A part of a widget that is only there when it has something to show. Texts can be keys.
inline void ShowText(Ref<Node> label, const std::string& text)
{
    label->text = text.empty() ? "" : KivoApp::GetText(text);
    label->Show(!text.empty());
}

// False: there is no such sprite, which the engine logs, and the image stays as it is.
inline bool SetIconToImage(const std::string& sprite, Ref<Node> image)
{
    const bool isThere = sprite == "white" || (!sprite.empty() && engine::Assets::SizeOf(sprite).x > 0);
    if (isThere)
        image->sprite = sprite;
    return isThere;
}

inline void ShowSprite(Ref<Node> image, const std::string& sprite)
{
    image->Show(SetIconToImage(sprite, image));
}

} // namespace sdk
