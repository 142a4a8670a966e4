#include "sdk/uikit/widgets/HighlightMatches.h"

#include <algorithm>
#include <bit>
#include <cwctype>
#include <vector>

namespace sdk
{

struct Letter
{
    wint_t code = 0;   // Unicode code point, in lower case
    size_t offset = 0; // byte offset in the UTF-8 text
};

static std::vector<Letter> ToLowerLetters(const std::string& text)
{
    static const locale_t unicode = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
    std::vector<Letter> letters;
    for (size_t i = 0; i < text.size(); ++i)
    {
        const auto byte = static_cast<unsigned char>(text[i]);
        const int ones = std::countl_one(byte); // 0: ASCII; 1: continues a letter; otherwise its length
        if (ones == 1 && !letters.empty())
            letters.back().code = letters.back().code << 6 | (byte & 0x3Fu);
        else
            letters.push_back({byte & 0x7Fu >> ones, i});
    }
    for (Letter& letter : letters)
        letter.code = towlower_l(letter.code, unicode);
    return letters;
}

std::string HighlightMatches(const std::string& text, const std::string& keyword, const std::string& color)
{
    if (keyword.empty())
        return text;
    const std::vector<Letter> all = ToLowerLetters(text), pattern = ToLowerLetters(keyword);
    std::string result;
    size_t done = 0;
    for (auto from = all.begin();;)
    {
        const auto match = std::ranges::search(from, all.end(), pattern.begin(), pattern.end(), {},
                                               &Letter::code, &Letter::code);
        if (match.empty())
            return result + text.substr(done);
        const size_t begin = match.begin()->offset,
                     end = match.end() == all.end() ? text.size() : match.end()->offset;
        result += text.substr(done, begin - done);
        result += "<color=" + color + ">" + text.substr(begin, end - begin) + "</color>";
        done = end;
        from = match.end();
    }
}

} // namespace sdk
