#pragma once

#include "engine/tasks/Future.h"
#include <string>

// Downloads of text files, and the temporary folder. For other files see engine/host/Files.h.
namespace sdk::LocalFileUtils
{

// Returns a folder below "temp" in the data folder, "temp/kivo/config", and creates it if missing.
std::string GetTemporaryDirectory(const std::string& subDirectories = "");

// Throws on failure, also after 30 seconds without data.
engine::Future<std::string> DownloadString(std::string url);

// Also returns the text. The file is replaced atomically.
engine::Future<std::string> DownloadFile(std::string url, std::string file);

} // namespace sdk::LocalFileUtils
