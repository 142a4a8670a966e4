/*
 * Wraps each match of a keyword in color tags, ignoring ASCII case.
 */
#include "sdk/uikit/retained/HighlightMatches.h"

#include "engine/core/Texts.h"

namespace sdk
{

std::string HighlightMatches(const std::string& text, const std::string& keyword, const std::string& color)
{
    // An empty keyword would match without advancing, and the loop would never end.
    if (keyword.empty())
        return text;
    // Lowering ASCII letters keeps the length, so positions found here also fit `text`.
    const std::string all = engine::ToLowerAscii(text), wanted = engine::ToLowerAscii(keyword);
    std::string marked;
    size_t done = 0;
    for (size_t at = all.find(wanted); at != all.npos; at = all.find(wanted, done))
    {
        marked += text.substr(done, at - done);
        marked += "<color=" + color + ">" + text.substr(at, wanted.size()) + "</color>";
        done = at + wanted.size();
    }
    return marked + text.substr(done);
}

} // namespace sdk
