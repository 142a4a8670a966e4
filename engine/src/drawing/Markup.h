#pragma once

#include "drawing/Owned.h"
#include <pango/pango.h>
#include <string>

namespace engine
{

// A node's text as Pango takes it: valid UTF-8, and what is special about parts of it, such as the colours that
// stood in <color=#RRGGBB>..</color>.
struct Markup
{
    std::string text;
    Owned<PangoAttrList, pango_attr_list_unref> attributes{pango_attr_list_new()};

    explicit Markup(const std::string& source);

private:
    void KeepDenseLettersLight();
    void KeepKoreanWordsWhole();
};

} // namespace engine
