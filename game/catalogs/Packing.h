#pragma once

#include "engine/assets/Data.h"
#include <memory>
#include <stdexcept>

// Files as they come from outside. From any thread.
namespace game
{

std::string Packed(std::string_view content); // gzip; the same content gives the same bytes
std::string Unpacked(std::string_view file);  // throws when it is damaged, or would be huge

// Of a JSON text; throws when something in it doesn't fit.
template <class Record> std::shared_ptr<Record> Decoded(const std::string& json)
{
    auto record = std::make_shared<Record>();
    if (auto read = engine::FromJson(json, *record); !read || !read.error.empty())
        throw std::runtime_error(read.error);
    return record;
}

} // namespace game
