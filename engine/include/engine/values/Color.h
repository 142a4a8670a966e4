#pragma once

#include "engine/values/Vec2.h"
#include <optional>
#include <string>

namespace engine
{

// An RGBA color, components 0 to 1. In templates: "#RRGGBB", "#RRGGBBAA" or a name, see RegisterColors.
struct Color
{
    float r = 1, g = 1, b = 1, a = 1;

    friend constexpr bool operator==(Color, Color) = default;
};

constexpr Color Lerp(Color a, Color b, float part)
{
    return {Lerp(a.r, b.r, part), Lerp(a.g, b.g, part), Lerp(a.b, b.b, part), Lerp(a.a, b.a, part)};
}

// Parses a color as written in templates. nullopt if the text is not a color; gray for unknown names.
std::optional<Color> ParseColor(const std::string& text);

} // namespace engine
