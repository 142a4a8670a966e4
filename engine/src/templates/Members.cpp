/*
 * Reads the font and layout records of a template into their structs and rejects members that it
 * doesn't know. Each Read passes the known names to a Fields object, which reads and counts those
 * that are there, and End compares this count with the size of the record.
 */
#include "templates/Members.h"

namespace engine
{

// Reads the members of a record in a template. Unlike in saved data, an unknown member is an error.
class Fields
{
public:
    explicit Fields(const Data& data) : _data(data) {}

    template <class Value> void operator()(const char* name, Value& member)
    {
        const Data* found = detail::Member(_data, name);
        // A missing member keeps its value: a font with only a "size" keeps the family that it had
        // before.
        if (!found)
            return;
        engine::Read(*found, member);
        ++_understood;
    }

    void End() const
    {
        // With "size", "bold" and "colour", 2 of 3 are understood, and this throws. A name listed
        // twice in a Read would count twice and could hide an unknown one.
        if (_understood < detail::Count(_data))
            throw std::runtime_error("an unknown member");
    }

private:
    const Data& _data;
    int _understood = 0;
};

void Read(const Data& data, Font& font)
{
    Fields field(data);
    field("family", font.family), field("size", font.size), field("bold", font.bold);
    field("color", font.color), field("lowerColor", font.lowerColor), field("fadesOnce", font.fadesOnce);
    field("align", font.align), field("lineSpacing", font.lineSpacing), field("wraps", font.wraps);
    field("shrinks", font.shrinks), field("outline", font.outline);
    field("outlineColor", font.outlineColor), field("shadow", font.shadow);
    field("shadowOffset", font.shadowOffset), field("shadowSpread", font.shadowSpread);
    field("underline", font.underline);
    field.End();
}

void Read(const Data& data, Layout& layout)
{
    Fields field(data);
    field("kind", layout.kind), field("spacing", layout.spacing), field("padding", layout.padding);
    field("align", layout.align), field("stretches", layout.stretches), field("reversed", layout.reversed);
    field("cell", layout.cell), field("perLine", layout.perLine);
    field("gaps", layout.gaps);
    field.End();
}

} // namespace engine
