#include "drawing/Markup.h"

#include <algorithm>
#include <vector>

namespace engine
{

static constexpr std::string_view Opening = "<color=#", Closing = "</color>";

// Parses "<color=#RRGGBB>" at the start of the text. Returns false if there is none.
static bool ReadOpening(std::string_view text, PangoColor& color)
{
    size_t length = Opening.size() + 6;
    return text.starts_with(Opening) && text.size() > length && text[length] == '>' &&
           pango_color_parse(&color, std::string(text.substr(Opening.size() - 1, 7)).c_str());
}

Markup::Markup(const std::string& source)
{
    Owned<char, g_free> valid(g_utf8_make_valid(source.data(), gssize(source.size())));
    std::string_view rest = valid.get();
    std::vector<PangoAttribute*> open;
    auto close = [&] {
        open.back()->end_index = guint(text.size());
        pango_attr_list_insert(attributes.get(), open.back());
        open.pop_back();
    };
    while (!rest.empty())
    {
        PangoColor color;
        if (ReadOpening(rest, color))
        {
            open.push_back(pango_attr_foreground_new(color.red, color.green, color.blue));
            open.back()->start_index = guint(text.size());
            rest.remove_prefix(Opening.size() + 7);
        }
        else if (!open.empty() && rest.starts_with(Closing))
        {
            close();
            rest.remove_prefix(Closing.size());
        }
        else
        {
            text += rest.front();
            rest.remove_prefix(1);
        }
    }
    while (!open.empty())
        close();
    KeepDenseLettersLight();
    KeepKoreanWordsWhole();
}

// Chinese, Japanese and Korean (CJK) letters are never bold: their font has only one weight, and with a
// synthetic bold their many strokes would run together.
void Markup::KeepDenseLettersLight()
{
    for (const char* letter = text.c_str(); *letter; letter = g_utf8_next_char(letter))
    {
        if (!g_unichar_iswide(g_utf8_get_char(letter)))
            continue;
        PangoAttribute* weight = pango_attr_weight_new(PANGO_WEIGHT_NORMAL);
        weight->start_index = guint(letter - text.c_str());
        weight->end_index = guint(g_utf8_next_char(letter) - text.c_str());
        pango_attr_list_change(attributes.get(), weight);
    }
}

// Korean wraps only between words, unlike Chinese and Japanese.
void Markup::KeepKoreanWordsWhole()
{
    auto beginsHangul = [](unsigned char byte) { return byte >= 0xEA && byte <= 0xED; };
    for (size_t start = 0, end; start < text.size(); start = end + 1)
    {
        end = std::min(text.find_first_of(" \n", start), text.size());
        if (std::none_of(text.begin() + long(start), text.begin() + long(end), beginsHangul))
            continue;
        PangoAttribute* whole = pango_attr_allow_breaks_new(false);
        whole->start_index = guint(start);
        whole->end_index = guint(end);
        pango_attr_list_insert(attributes.get(), whole);
    }
}

} // namespace engine
