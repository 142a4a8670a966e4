#pragma once

#include <string>

// Gzip compression for level files, on any thread.
namespace game
{

std::string GzipCompress(std::string_view content); // deterministic: equal contents give equal files
std::string GzipDecompress(std::string_view file);  // throws if the file is corrupt or its content too large

} // namespace game
