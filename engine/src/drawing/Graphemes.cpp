/*
 * Shortens a text by going back from its end to the last place where Pango lets a cursor stand.
 */
#include "drawing/Graphemes.h"

#include <pango/pango.h>
#include <vector>

namespace engine
{

void RemoveLastGrapheme(std::string& text)
{
    if (text.empty() || !g_utf8_validate(text.c_str(), -1, nullptr))
        return text.clear();
    long count = g_utf8_strlen(text.c_str(), -1);
    std::vector<PangoLogAttr> places(size_t(count) + 1);
    pango_get_log_attrs(text.c_str(), int(text.size()), -1, pango_language_get_default(), places.data(),
                        int(places.size()));
    // With "e" and a combining accent, count goes from 2 past 1 to 0, so both are removed.
    do
        --count;
    while (count > 0 && !places[size_t(count)].is_cursor_position);
    text.resize(size_t(g_utf8_offset_to_pointer(text.c_str(), count) - text.c_str()));
}

} // namespace engine
