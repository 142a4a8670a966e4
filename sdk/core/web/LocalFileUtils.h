#pragma once

#include "engine/core/Later.h"
#include <string>

// Files that come from the net or are of no use for long. All others: engine/host/Files.h. The functions of
// `HttpExtensions` are here, too.
namespace sdk::LocalFileUtils
{

// Below the saved data: "temp/kivo/config". Made when it is missing.
std::string GetTemporaryDirectory(const std::string& subDirectories = "");

engine::Later<std::string> DownloadString(std::string url); // throws what went wrong

// Gives the text, too. The file holds the old or the new content, all of it.
engine::Later<std::string> DownloadFile(std::string url, std::string file);

} // namespace sdk::LocalFileUtils
