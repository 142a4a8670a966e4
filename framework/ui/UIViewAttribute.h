#pragma once

#include "engine/values/TypeNames.h"

namespace game
{

// The layers of screens, from back to front. The scene has layers with the same names.
enum class UILayer { SceneLayer, BaseLayer, MiddleLayer, PopupLayer, TopLayer, NotifyLayer };

// Static properties of a screen class, which declares them like this:
//     static constexpr UIViewAttribute Attribute{UILayer::PopupLayer,
//                                                "Assets/QNGame/Bundles/Prefab/WinPopup.prefab"};
struct UIViewAttribute
{
    UILayer uiLayer = UILayer::SceneLayer;
    const char* path = "";       // asset path of the template
    bool hideWhenRemove = false; // closing only hides the screen, so it reopens faster
};

// Identifies a screen class at runtime. At most one screen of each class is open at a time.
struct ScreenClass
{
    std::string_view name;     // "WinPopup"
    std::string_view fullName; // "game::WinPopup"
    UIViewAttribute attribute;

    template <class Screen> static constexpr ScreenClass Of()
    {
        return {engine::ClassName<Screen>(), engine::FullName<Screen>(), Screen::Attribute};
    }
    friend bool operator==(const ScreenClass& a, const ScreenClass& b) { return a.fullName == b.fullName; }
};

} // namespace game
