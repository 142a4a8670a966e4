#pragma once

#include "drawing/Owned.h"
#include <pango/pango.h>
#include <string>

namespace engine
{

// A node's text, parsed for Pango: valid UTF-8 without tags, and attributes such as <color=#RRGGBB> sets.
struct Markup
{
    std::string text;
    Owned<PangoAttrList, pango_attr_list_unref> attributes{pango_attr_list_new()};

    explicit Markup(const std::string& source);

private:
    void RemoveBoldFromCjk();
};

} // namespace engine
