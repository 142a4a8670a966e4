#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

// File system access; thread-safe. Functions that change files throw on failure; the error names the file.
namespace engine::Files
{

bool Exists(const std::string& path);
std::optional<std::string> Read(const std::string& file); // nullopt if it can't be read

// Writes a file atomically: after a crash or power failure, it has either the old or the new content.
// Creates missing folders.
void Write(const std::string& file, std::string_view content);

void Remove(const std::string& path);                     // a file, or a folder with its contents
std::vector<std::string> List(const std::string& folder); // sorted names; empty if there is no such folder

// Both keep a damaged file as "NAME.unreadable" and return that path. BackUp leaves it in its place as well,
// until a new one replaces it, so that a crash in between loses nothing (without hard links, it moves it).
std::string BackUp(const std::string& file);
std::string MoveToBackup(const std::string& file);

} // namespace engine::Files
