#pragma once

#include <string>
#include <vector>

namespace engine
{

// Resolves the path of an asset to a file (an atlas to a folder), searching the latest added asset folder
// first. Returns "" if there is none, and for absolute paths or paths with "..".
//
//     asset              file
//     X.png              X.svg, or else X.png
//     X.spriteatlas      the folder X; its sprites are X.spriteatlas/name and X/name
//     X.prefab           X.json
//     X                  X, or else X.json, X.svg or X.png
std::string ResolveAsset(const std::string& asset);

// Appends `extension` if the path has none, as a template and a sprite may share a name.
std::string WithDefaultExtension(const std::string& asset, const std::string& extension);

void RemoveAssetFolders(); // so that a test doesn't see the assets of the previous one

std::vector<std::string> AllSprites(); // paths of all SVG files, relative to their asset folder

} // namespace engine
