/*
 * Loads assets through App::Res and answers with the path that worked, or with an empty string if
 * loading failed.
 */
#include "game/services/launcher/QNAssetLoader.h"

#include "framework/App.h"
#include "framework/resources/ResKit.h"

namespace game
{

std::string QNAssetLoader::LoadGameObject(const std::string& key)
{
    return App::Res->LoadAsset(key, "GameObject") ? key : "";
}

std::string QNAssetLoader::LoadSprite(const std::string& spritePath, const std::string& atlasPath)
{
    bool isAlone = atlasPath.empty();
    // Sprite "a" in atlas "b" becomes "b/a"; without an atlas the path stays "a".
    std::string path = isAlone ? spritePath : atlasPath + "/" + spritePath;
    return App::Res->LoadAsset(path, isAlone ? "Sprite" : "SpriteAtlas") ? path : "";
}

} // namespace game
