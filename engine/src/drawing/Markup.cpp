#include "drawing/Markup.h"

#include <vector>

namespace engine
{

static constexpr std::string_view Opening = "<color=#", Closing = "</color>";
static constexpr const char* WordJoiner = "\u2060"; // invisible, prevents a line break

// Parses "<color=#RRGGBB>" at the start of the text. Returns false if there is none.
static bool ReadOpening(std::string_view text, PangoColor& color)
{
    size_t length = Opening.size() + 6;
    return text.starts_with(Opening) && text.size() > length && text[length] == '>' &&
           pango_color_parse(&color, std::string(text.substr(Opening.size() - 1, 7)).c_str());
}

static bool IsKorean(gunichar letter)
{
    return g_unichar_get_script(letter) == G_UNICODE_SCRIPT_HANGUL;
}

// Korean wraps only between words, unlike Chinese and Japanese. A word that is longer than its line is split
// in spite of the word joiners.
static std::string WithKoreanWordsJoined(const char* text)
{
    std::string joined;
    gunichar last = ' ';
    for (const char* next; *text; text = next)
    {
        const gunichar letter = g_utf8_get_char(text);
        next = g_utf8_next_char(text);
        if ((IsKorean(last) || IsKorean(letter)) && !g_unichar_isspace(last) && !g_unichar_isspace(letter))
            joined += WordJoiner;
        joined.append(text, next);
        last = letter;
    }
    return joined;
}

Markup::Markup(const std::string& source, bool hasTags)
{
    const Owned<char, g_free> valid(g_utf8_make_valid(source.data(), gssize(source.size())));
    const std::string joined = WithKoreanWordsJoined(valid.get());
    if (hasTags)
        ReadTags(joined);
    else
        text = joined;
    RemoveBoldFromCjk();
}

void Markup::ReadTags(std::string_view rest)
{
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
}

// Chinese, Japanese and Korean (CJK) letters are never bold: their font has only one weight, and with a
// synthetic bold their many strokes would run together.
void Markup::RemoveBoldFromCjk()
{
    for (const char* letter = text.c_str(); *letter; letter = g_utf8_next_char(letter))
    {
        if (const gunichar code = g_utf8_get_char(letter);
            !g_unichar_iswide(code) && code != g_utf8_get_char(WordJoiner))
            continue;
        PangoAttribute* weight = pango_attr_weight_new(PANGO_WEIGHT_NORMAL);
        weight->start_index = guint(letter - text.c_str());
        weight->end_index = guint(g_utf8_next_char(letter) - text.c_str());
        pango_attr_list_change(attributes.get(), weight);
    }
}

} // namespace engine
