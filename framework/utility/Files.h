#pragma once

#include "framework/core/Names.h"
#include <optional>
#include <string>

// Files that the game can do without: errors are logged. engine/host/Files.h throws instead.
namespace game::Utility::Files
{

std::string ReadStringByFile(const std::string& path);               // empty when there is none
std::optional<std::string> ReadBytesByFile(const std::string& path); // none when there is none

// With the folders on the way. A file is replaced as a whole or not at all.
void WriteBytesByFile(const std::string& path, const std::string& dataByte);
inline void WriteStringByFile(const std::string& path, const std::string& content)
{
    WriteBytesByFile(path, content);
}

// While the game goes on. The task fails when the file can't be written.
Task WriteBytesByFileAsync(std::string filePath, std::string data);

// A file that is shipped with the game, in the folder StreamingAssets.
void CopyStreamingAssetsFile(const std::string& form, const std::string& dest);

} // namespace game::Utility::Files
