#include "sdk/uikit/KivoApp.h"

#include "engine/core/Service.h"

namespace sdk
{

namespace
{
struct Hub
{
    std::unique_ptr<ITranslator> translator;
    std::unique_ptr<IAssetLoader> assetLoader;
};
} // namespace

void KivoApp::Init(std::unique_ptr<ITranslator> translator, std::unique_ptr<IAssetLoader> assetLoader)
{
    engine::The<Hub>() = {std::move(translator), std::move(assetLoader)};
}

ITranslator* KivoApp::Translator()
{
    return engine::The<Hub>().translator.get();
}
IAssetLoader* KivoApp::AssetLoader()
{
    return engine::The<Hub>().assetLoader.get();
}

} // namespace sdk
