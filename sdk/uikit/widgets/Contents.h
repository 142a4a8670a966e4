#pragma once

#include "sdk/uikit/KivoApp.h"

namespace sdk
{

// A part of a widget that is only there when it has something to show. Texts can be keys.
inline void ShowText(Ref<Node> label, const std::string& text)
{
    label->text = text.empty() ? "" : KivoApp::GetText(text);
    label->Show(!text.empty());
}

inline void ShowSprite(Ref<Node> image, const std::string& sprite)
{
    image->sprite = sprite;
    image->Show(!sprite.empty());
}

} // namespace sdk
