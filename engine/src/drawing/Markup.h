#pragma once

#include "drawing/Owned.h"
#include <pango/pango.h>
#include <string>

namespace engine
{

// A node's text, prepared for Pango: valid UTF-8, and attributes for the tags that were in it.
struct Markup
{
    std::string text;
    Owned<PangoAttrList, pango_attr_list_unref> attributes{pango_attr_list_new()};

    Markup(const std::string& source, bool hasTags); // see Font

private:
    void ReadTags(std::string_view rest);
    void RemoveBoldFromCjk();
};

} // namespace engine
