/*
 * Declares the loader through which the SDK fetches game objects by key and sprites by path.
 */
#pragma once

#include "sdk/uikit/KivoApp.h"

namespace game
{

class QNAssetLoader : public sdk::IAssetLoader
{
public:
    std::string LoadGameObject(const std::string& key) override;
    std::string LoadSprite(const std::string& spritePath, const std::string& atlasPath = "") override;
};

} // namespace game
