#pragma once

#include "sdk/uikit/UsingEngine.h"
#include <memory>

namespace sdk
{

// Translates all texts of the UI kit, also those of its own templates in assets/Resources: "k_common_ok",
// "k_set_privacy", "k_set_terms", and those of the rating popup, which begin with "k_rate_". Where it returns
// the key, the English text of the template stays.
class ITranslator
{
public:
    virtual ~ITranslator() = default;
    virtual std::string GetRegionCode() const = 0; // language and region: "en-US"; the kit doesn't use it
    virtual void SetRegionCode(const std::string& regionCode) = 0;
    virtual std::string GetText(const std::string& key) const = 0; // returns `key` if there is no such key
};

// Finds the app's templates and sprites by the names that the app uses for them. Fonts need no loading: see
// KivoFontFamily.
class IAssetLoader
{
public:
    virtual ~IAssetLoader() = default;

    // Returns the path for Node::AddTemplate, or an empty string if there is no such template. The kit asks for
    // those that are not its own, such as the app's dialogs.
    virtual std::string LoadGameObject(const std::string& key) = 0;

    // Returns the path for Node::sprite, or an empty string if there is no such sprite. The kit asks for each
    // icon that the app passes, and takes the name for a path if the answer is empty.
    virtual std::string LoadSprite(const std::string& spritePath, const std::string& atlasPath = "") = 0;
};

// The app's services that the UI kit uses: translation and assets.
namespace KivoApp
{

void Init(std::unique_ptr<ITranslator> translator, std::unique_ptr<IAssetLoader> assetLoader);

// nullptr before Init.
ITranslator* Translator();
IAssetLoader* AssetLoader();

std::string GetText(const std::string& key); // translates `key`; returns it unchanged before Init

} // namespace KivoApp

// Creates nodes from templates: by their path below assets/Resources, or else by the name that the app's asset
// loader knows. Returns nullptr if there is no parent or no such template, which is logged.
namespace KivoAssetManager
{

Ref<Node> CreateGameObject(const std::string& assetPath, Ref<Node> parent);

template <class T> Ref<T> GetComponent(const std::string& assetPath, Ref<Node> parent)
{
    Ref<Node> made = CreateGameObject(assetPath, parent);
    Ref<T> component = made ? made->Get<T>() : nullptr;
    if (made && !component)
        made->Destroy();
    return component;
}

// The same, but calls `fill` with the new component. If that throws, as when an app's own template lacks a
// part, the node is destroyed: it would cover the app for good.
template <class T, class Fill> Ref<T> GetComponent(const std::string& assetPath, Ref<Node> parent, Fill fill)
{
    Ref<T> component = GetComponent<T>(assetPath, parent);
    try
    {
        if (component)
            fill(*component);
    }
    catch (...)
    {
        component->node.Destroy();
        throw;
    }
    return component;
}

} // namespace KivoAssetManager

} // namespace sdk
