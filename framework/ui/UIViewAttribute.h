#pragma once

#include "engine/core/detail/Names.h"

namespace game
{

// From the back to the front. The layers of the scene have these names.
enum class UILayer { SceneLayer, BaseLayer, MiddleLayer, PopupLayer, TopLayer, NotifyLayer };

// What every class of screens says of itself:
//     static constexpr UIViewAttribute Attribute{UILayer::PopupLayer, "Assets/QNGame/Bundles/Prefab/WinPopup.prefab"};
struct UIViewAttribute
{
    UILayer uiLayer = UILayer::SceneLayer;
    const char* path = "";       // of its template
    bool hideWhenRemove = false; // closing it hides it only, and the next opening is quick
};

// A class of screens, of which there is at most one screen at a time.
struct ScreenClass
{
    std::string_view name;     // "WinPopup"
    std::string_view fullName; // "game::WinPopup"
    UIViewAttribute attribute;

    template <class Screen> static constexpr ScreenClass Of()
    {
        return {engine::detail::ClassName<Screen>(), engine::detail::FullName<Screen>(), Screen::Attribute};
    }
    friend bool operator==(const ScreenClass& a, const ScreenClass& b) { return a.fullName == b.fullName; }
};

} // namespace game
