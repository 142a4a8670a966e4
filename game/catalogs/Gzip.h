#pragma once

#include "engine/assets/Data.h"
#include <memory>
#include <stdexcept>

// Gzip compression and JSON parsing for level files, on any thread.
namespace game
{

std::string GzipCompress(std::string_view content); // gzip; deterministic
std::string GzipDecompress(std::string_view file);  // throws if the file is corrupt or its content too large

// Parses JSON. Throws on syntax errors and on values of a wrong type.
template <class Record> std::shared_ptr<Record> ParseJsonOrThrow(const std::string& json)
{
    auto record = std::make_shared<Record>();
    if (auto read = engine::FromJson(json, *record); !read || !read.error.empty())
        throw std::runtime_error(read.error);
    return record;
}

} // namespace game
