/*
 * Keeps the app's translator and asset loader in one shared holder, and creates nodes from
 * templates with their help. Without a translator, GetText falls back to the key.
 */
#include "sdk/uikit/KivoApp.h"

#include "engine/assets/Assets.h"
#include "engine/tree/Service.h"
#include "sdk/core/log/Log.h"

namespace sdk
{

namespace
{
struct AppServices
{
    std::unique_ptr<ITranslator> translator;
    std::unique_ptr<IAssetLoader> assetLoader;
};
} // namespace

void KivoApp::Init(std::unique_ptr<ITranslator> translator, std::unique_ptr<IAssetLoader> assetLoader)
{
    // A second Init destroys the previous services, so pointers from Translator() or AssetLoader()
    // must not be kept across it.
    engine::The<AppServices>() = {std::move(translator), std::move(assetLoader)};
}

ITranslator* KivoApp::Translator()
{
    return engine::The<AppServices>().translator.get();
}
IAssetLoader* KivoApp::AssetLoader()
{
    return engine::The<AppServices>().assetLoader.get();
}

std::string KivoApp::GetText(const std::string& key)
{
    return Translator() ? Translator()->GetText(key) : key;
}

Ref<Node> KivoAssetManager::CreateGameObject(const std::string& assetPath, Ref<Node> parent)
{
    if (!parent)
    {
        Log::E("UI Root is null, please find a canvas as root");
        return nullptr;
    }
    std::string path = "Resources/" + assetPath;
    // The kit's own path comes first, so the loader can't replace a template that exists there.
    // Its answer must pass the same check below.
    if (!engine::Assets::Has(path) && KivoApp::AssetLoader())
        path = KivoApp::AssetLoader()->LoadGameObject(assetPath);
    if (engine::Assets::Has(path))
        return parent->AddTemplate(path);
    Log::E("Can't load asset with path:" + assetPath);
    return nullptr;
}

} // namespace sdk
