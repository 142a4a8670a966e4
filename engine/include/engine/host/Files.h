#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Files and folders, from any thread. A change that fails throws an error that names the file.
namespace engine::Files
{

bool Exists(const std::string& path);
std::optional<std::string> Read(const std::string& file); // none when it can't be read

// Makes missing folders. Whenever the program or the machine stops, the file holds the old or the new
// content, all of it.
void Write(const std::string& file, std::string_view content);

void Remove(const std::string& path);                     // a folder with all that is in it
std::vector<std::string> List(const std::string& folder); // names, sorted; empty when there is no such folder

// Renames a damaged file, so that nothing is lost when another one takes its place. Returns its new name.
std::string SetAside(const std::string& file);

} // namespace engine::Files
