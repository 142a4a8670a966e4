#include "templates/Members.h"

namespace engine
{

void Read(const Data& data, Font& font)
{
    auto field = [&](const char* name, auto& member) {
        if (const Data* found = detail::Member(data, name))
            engine::Read(*found, member);
    };
    field("family", font.family), field("size", font.size), field("bold", font.bold);
    field("color", font.color), field("lowerColor", font.lowerColor), field("align", font.align);
    field("lineSpacing", font.lineSpacing), field("wraps", font.wraps), field("shrinks", font.shrinks);
    field("outline", font.outline), field("outlineColor", font.outlineColor), field("shadow", font.shadow);
}

void Read(const Data& data, Layout& layout)
{
    auto field = [&](const char* name, auto& member) {
        if (const Data* found = detail::Member(data, name))
            engine::Read(*found, member);
    };
    field("kind", layout.kind), field("spacing", layout.spacing), field("padding", layout.padding);
    field("align", layout.align), field("stretches", layout.stretches), field("reversed", layout.reversed);
    field("cell", layout.cell), field("perLine", layout.perLine);
}

} // namespace engine
