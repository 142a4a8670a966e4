#pragma once

#include "engine/host/Files.h"

namespace engine
{

// The contents of a font file whose family "Kuicksand" isn't installed: Quicksand under another name.
inline std::string Kuicksand()
{
    std::string font = Files::Read("/usr/share/fonts/truetype/quicksand/Quicksand-Bold.ttf").value();
    for (const std::string& name : {std::string("Quicksand"), std::string("Q\0u\0i\0c\0k\0s\0a\0n\0d", 17)})
        for (size_t at = 0; (at = font.find(name, at)) != font.npos; ++at)
            font[at] = 'K';
    return font;
}

} // namespace engine
