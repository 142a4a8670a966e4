#include "sdk/core/log/Secrets.h"

#include "engine/values/Texts.h"
#include <algorithm>
#include <cctype>
#include <initializer_list>
#include <strings.h>
#include <vector>

namespace sdk
{

bool IsSecretName(const std::string& name)
{
    const std::string lower = engine::ToLowerAscii(name);
    return std::ranges::any_of(std::initializer_list{"token", "secret", "password", "passwd", "pwd", "key",
                                                     "auth", "credential", "cookie"},
                               [&](const char* word) { return lower.find(word) != lower.npos; });
}

namespace
{

constexpr auto blanks = " \t\r\n";

struct Part
{
    size_t start = 0, end = 0; // byte range of a secret
};

size_t FindFirst(const std::string& text, const std::string& letters, size_t from)
{
    return std::min(text.find_first_of(letters, from), text.size());
}

// Credentials in a URL: https://name:password@host/
Part CredentialsAfter(const std::string& text, size_t colon)
{
    const size_t start = colon + 3, end = FindFirst(text, "/?#\"\\ \t\r\n", start);
    const size_t sign = text.substr(start, end - start).rfind('@');
    return {start, sign == text.npos ? start : start + sign};
}

// Value of a query parameter: ?name=value&name=value
Part ValueInQuery(const std::string& text, size_t sign)
{
    const size_t separator = sign ? text.find_last_of("?&=\" \t\r\n", sign - 1) : text.npos;
    const bool isQuery = separator != text.npos && (text[separator] == '?' || text[separator] == '&');
    if (!isQuery || !IsSecretName(text.substr(separator, sign - separator)))
        return {};
    size_t end = FindFirst(text, "&#\"\\ \t\r\n", sign + 1);
    if (text[end - 1] == ',') // punctuation after the URL, not part of it
        --end;
    return {sign + 1, end};
}

// JSON can be nested in a JSON string. Its quotes are then escaped, all with the same number of backslashes.
// Quotes within its own strings have more backslashes, and each backslash there is escaped, too.
size_t BackslashesBefore(const std::string& text, size_t quote)
{
    size_t count = 0;
    while (count < quote && text[quote - count - 1] == '\\')
        ++count;
    return count;
}

size_t NextQuote(const std::string& text, size_t from, size_t backslashes)
{
    auto isWithin = [&](size_t quote) {
        const size_t count = BackslashesBefore(text, quote);
        return count > backslashes && (count - backslashes) % (2 * backslashes + 2) != 0;
    };
    size_t quote = text.find('"', from);
    while (quote != text.npos && isWithin(quote))
        quote = text.find('"', quote + 1);
    return std::min(quote, text.size());
}

// End of the JSON array or object that starts at `at`.
size_t EndOfValue(const std::string& text, size_t at, size_t backslashes)
{
    for (int depth = 0; at < text.size(); ++at)
        if (text[at] == '"')
            at = NextQuote(text, at + 1, backslashes);
        else if (text[at] == '[' || text[at] == '{')
            ++depth;
        else if ((text[at] == ']' || text[at] == '}') && --depth == 0)
            return at + 1;
    return text.size();
}

// Value of a header: a line "Name: value", or Authorization anywhere in the text.
Part ValueOfHeader(const std::string& text, size_t colon, size_t start)
{
    const size_t nameStart = colon ? text.find_last_of("\":,{= \t\r\n", colon - 1) + 1 : colon;
    const size_t before = nameStart ? text.find_last_not_of(" \t", nameStart - 1) : text.npos;
    const std::string name = text.substr(nameStart, colon - nameStart);
    const bool isLine = (before == text.npos || text[before] == '\n') && start > colon + 1;
    if (isLine ? !IsSecretName(name) : strcasecmp(name.c_str(), "Authorization") != 0)
        return {};
    return {start, FindFirst(text, "\r\n", start)};
}

// Value of a JSON member, "name": value, or else of a header.
Part JsonValueAfter(const std::string& text, size_t colon)
{
    const size_t start = std::min(text.find_first_not_of(blanks, colon + 1), text.size());
    const size_t nameEnd = colon ? text.find_last_not_of(blanks, colon - 1) : text.npos;
    if (nameEnd == text.npos || text[nameEnd] != '"')
        return ValueOfHeader(text, colon, start);
    const size_t backslashes = BackslashesBefore(text, nameEnd), beforeEnd = nameEnd - backslashes;
    const size_t name = beforeEnd ? text.rfind('"', beforeEnd - 1) : text.npos;
    if (name == text.npos || !IsSecretName(text.substr(name, beforeEnd - name)))
        return {};
    if (const size_t quote = text.find_first_not_of('\\', start); quote != text.npos && text[quote] == '"')
    {
        const size_t end = NextQuote(text, quote + 1, backslashes);
        return {quote + 1, end == text.size() ? end : end - backslashes};
    }
    const bool hasParts = start < text.size() && (text[start] == '[' || text[start] == '{');
    return {start,
            hasParts ? EndOfValue(text, start, backslashes) : FindFirst(text, ",]}\"\\ \t\r\n", start)};
}

} // namespace

std::string RedactSecrets(const std::string& text, size_t maxBytes)
{
    if (text.size() > maxBytes) // cut between words, as a part of a URL's credentials isn't recognized
        return RedactSecrets(text.substr(0, text.find_last_of("/?#\"\\ \t\r\n", maxBytes) + 1)) + "...";
    std::string redacted;
    size_t next = 0;
    for (size_t sign = text.find_first_of(":="); sign != text.npos;
         sign = text.find_first_of(":=", std::max(sign + 1, next)))
    {
        const Part secret = text[sign] == '='                   ? ValueInQuery(text, sign)
                            : text.compare(sign, 3, "://") == 0 ? CredentialsAfter(text, sign)
                                                                : JsonValueAfter(text, sign);
        if (secret.start >= secret.end)
            continue;
        redacted += text.substr(next, secret.start - next) + "***";
        next = secret.end;
    }
    return redacted + text.substr(next);
}

std::string ToSecretString(std::string_view value, size_t maxVisible)
{
    std::vector<size_t> letters; // byte offset of each character
    for (size_t i = 0; i < value.size(); ++i)
        if ((value[i] & 0xC0) != 0x80)
            letters.push_back(i);
    const size_t count = letters.size();
    if (count <= 2 * maxVisible)
        return std::string(count, '*');
    return std::string(value.substr(0, letters[maxVisible])) + std::string(count - 2 * maxVisible, '*') +
           std::string(maxVisible ? value.substr(letters[count - maxVisible]) : "");
}

} // namespace sdk
