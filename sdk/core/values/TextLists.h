#pragma once

#include "engine/assets/Data.h"
#include <map>
#include <vector>

// Lists that are stored as one string. They can also be members of a record.
namespace sdk
{

// "level_start|next_stage". Blank items are skipped.
struct PipeSeparatedStringList
{
    std::vector<std::string> Items;

    static PipeSeparatedStringList Parse(const std::string& text);
    std::string ToText() const;
};

// "game_start:60;next_stage:90". Malformed entries are skipped.
struct StringToIntDictionary
{
    std::map<std::string, int> Items;

    static StringToIntDictionary Parse(const std::string& text);
    std::string ToText() const;
};

void Read(const engine::Data& data, PipeSeparatedStringList& list);
void Read(const engine::Data& data, StringToIntDictionary& dictionary);
void Write(engine::Data& data, const PipeSeparatedStringList& list);
void Write(engine::Data& data, const StringToIntDictionary& dictionary);

} // namespace sdk
