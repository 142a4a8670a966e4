/*
 * Converts lists to and from one string, and lets engine::Read and engine::Write store them in
 * that form. Both Parse functions cut the text with Split, which drops blank parts, and ReadList
 * replaces the whole target with the parsed result.
 */
#include "sdk/core/values/TextLists.h"

#include "engine/values/Texts.h"
#include <sstream>

namespace sdk
{

static std::vector<std::string> Split(const std::string& text, char between)
{
    std::vector<std::string> parts;
    std::istringstream rest(text);
    // Trim only decides whether a part is blank. The part is kept with its spaces, so "a| b" gives
    // "a" and " b".
    for (std::string part; std::getline(rest, part, between);)
        if (!engine::Trim(part).empty())
            parts.push_back(part);
    return parts;
}

PipeSeparatedStringList PipeSeparatedStringList::Parse(const std::string& text)
{
    return {Split(text, '|')};
}

std::string PipeSeparatedStringList::ToText() const
{
    std::string text;
    for (const std::string& item : Items)
        text += (text.empty() ? "" : "|") + item;
    return text;
}

StringToIntDictionary StringToIntDictionary::Parse(const std::string& text)
{
    StringToIntDictionary dictionary;
    for (const std::string& entry : Split(text, ';'))
    {
        const std::vector<std::string> parts = Split(entry, ':');
        // Needs exactly two parts that aren't blank: "a:1:2" and "a:" are skipped. For a repeated
        // name the last number wins.
        if (auto number = parts.size() == 2 ? engine::ParseNumber<int>(engine::Trim(parts[1])) : std::nullopt)
            dictionary.Items[engine::Trim(parts[0])] = *number;
    }
    return dictionary;
}

std::string StringToIntDictionary::ToText() const
{
    std::string text;
    // The map is sorted, so "b:2;a:1" is written back as "a:1;b:2".
    for (const auto& [name, number] : Items)
        text += (text.empty() ? "" : ";") + name + ":" + std::to_string(number);
    return text;
}

template <class List> static void ReadList(const engine::Data& data, List& list)
{
    std::string text;
    engine::Read(data, text);
    list = List::Parse(text);
}

void Read(const engine::Data& data, PipeSeparatedStringList& list)
{
    ReadList(data, list);
}
void Read(const engine::Data& data, StringToIntDictionary& dictionary)
{
    ReadList(data, dictionary);
}
void Write(engine::Data& data, const PipeSeparatedStringList& list)
{
    engine::Write(data, list.ToText());
}
void Write(engine::Data& data, const StringToIntDictionary& dictionary)
{
    engine::Write(data, dictionary.ToText());
}

} // namespace sdk
