#pragma once

#include <string>
#include <vector>

namespace engine
{

// The file behind the name of an asset, in the latest folder that has it; for an atlas its folder. Empty when
// there is none. Names that lead out of the folders have none.
//
//     X.png              X.svg
//     X.spriteatlas      the folder X; its sprites are X.spriteatlas/name and X/name
//     X.prefab           X.json
//     X                  X.json, or else X.svg
std::string FileOf(const std::string& asset);

// For callers that know the kind of asset: a template and a sprite may have the same name.
std::string WithEnding(const std::string& asset, const std::string& usual);

std::vector<std::string> AllSprites(); // their names

} // namespace engine
