#pragma once

#include "sdk/uikit/Names.h"
#include <memory>

namespace sdk
{

class ITranslator
{
public:
    virtual ~ITranslator() = default;
    virtual std::string GetRegionCode() const = 0; // of the language: "en-US"
    virtual void SetRegionCode(const std::string& regionCode) = 0;
    virtual std::string GetText(const std::string& key) const = 0; // a finished text is its own key
};

// `AssetUtils` is this, too. Fonts need no loading: see KivoFontFamily.
class IAssetLoader
{
public:
    virtual ~IAssetLoader() = default;
    virtual bool LoadGameObject(const std::string& key) = 0; // a template; false when there is none

    // Gives the path for Node::sprite; empty when there is no such sprite.
    virtual std::string LoadSprite(const std::string& spritePath, const std::string& atlasPath = "") = 0;
};

// The parts of the app that the UI kit needs to show its pages.
namespace KivoApp
{

void Init(std::unique_ptr<ITranslator> translator, std::unique_ptr<IAssetLoader> assetLoader);

// None before Init: null.
ITranslator* Translator();
IAssetLoader* AssetLoader();

std::string GetText(const std::string& key); // before Init the key itself

} // namespace KivoApp

// The kit's own templates, by their path below assets/Resources. Null: there is none, and the log says so.
namespace KivoAssetManager
{

Ref<Node> CreateGameObject(const std::string& assetPath, Ref<Node> parent);

template <class T> Ref<T> GetComponent(const std::string& assetPath, Ref<Node> parent)
{
    Ref<Node> made = CreateGameObject(assetPath, parent);
    return made ? made->Get<T>() : nullptr;
}

} // namespace KivoAssetManager

} // namespace sdk
