#pragma once

#include "framework/core/UsingEngine.h"
#include <optional>
#include <string>

// File access for files that are not essential: logs errors where engine/host/Files.h throws.
namespace game::Utility::Files
{

std::string ReadStringByFile(const std::string& path);               // empty if it can't be read
std::optional<std::string> ReadBytesByFile(const std::string& path); // nullopt if it can't be read

// Creates missing folders and replaces the file atomically.
void WriteBytesByFile(const std::string& path, const std::string& dataByte);
inline void WriteStringByFile(const std::string& path, const std::string& content)
{
    WriteBytesByFile(path, content);
}

// Writes on a worker thread. The task throws if the file can't be written.
Task WriteBytesByFileAsync(std::string filePath, std::string data);

// Copies `form`, a file in the folder StreamingAssets that ships with the game, to the path `dest`.
void CopyStreamingAssetsFile(const std::string& form, const std::string& dest);

} // namespace game::Utility::Files
