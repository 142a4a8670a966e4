#pragma once

#include "engine/tree/Component.h"
#include <map>

namespace engine
{

namespace detail
{
void Register(std::string_view kind, Component* (*make)());
}

// A template is a JSON file that describes a node with its descendants. The first character of a key tells
// its kind: lower case for a member of Node, upper case for a component, "/" for a child. The keys within a
// component are its settings, see Component::Setting. The special keys of a node are "use", "shown" and
// "animations". Data.h shows how the values of each type are written.
//
//     {
//         "use": "Common/GreenButton",        inherits from that template; null removes a key
//         "position": [0, -200],
//         "ButtonFeel": {"pressScale": 0.9},
//         "/icon": {"sprite": "Common/coin", "shown": false},
//         "animations": {
//             "hop": [{"position": [0, -180], "for": 0.1}, {"at": 0.1, "node": "icon", "alpha": 0}]
//         }
//     }
//
// A step of an animation changes members of the node itself, or of the one that "node" names. It starts after
// "at" seconds and takes "for" seconds; "ease" is its curve, and "emit" plays a particle effect.
//
// Mistakes throw an exception that names the template and the node.

// Registers component classes, so that templates can use them: `Register<WinPopup, Tile>()`.
template <class... Components> void Register()
{
    (detail::Register(ClassName<Components>(), []() -> Component* { return new Components; }), ...);
}

// Sets members of a node and its children from JSON, written as in a template. Throws on mistakes, too.
//     SetMembers(button, R"({"size": [90, 90], "/label": {"text": "Hi"}})");
void SetMembers(Node& node, const std::string& json);

// Defines the named colors (theme) for templates that are instantiated from now on. Names begin with a
// capital letter. Unknown names give a medium gray; they log an error if any names are registered.
void RegisterColors(std::map<std::string, Color> names);

// Sets the font family for templates that are instantiated from now on, where they don't name another.
void RegisterFont(const std::string& family);

} // namespace engine
