/*
 * Reads the app's config from a JSON asset into an AppSpec and logs what is wrong with it.
 */
#include "sdk/core/start/AppSpec.h"

#include "engine/assets/Assets.h"

namespace sdk
{

std::optional<AppSpec> KivoSpecFactory::Create(const std::string& flavor)
{
    if (flavor != "main")
    {
        Log::E("Try to create AppSpec but flavor \"" + flavor + "\" is invalid");
        return {};
    }
    const std::string file = "Resources/AppSpec.json";
    AppSpec spec;
    const engine::JsonResult result = engine::FromJson(engine::Assets::Bytes(file), spec);
    // Errors are only logged: the spec is returned anyway, so nullopt stands for an unknown flavor
    // alone.
    if (!result.error.empty())
        Log::E(file + ": " + result.error);
    if (!result.unknown.empty())
        Log::W(file + ": there is no setting '" + result.unknown + "'");
    return spec;
}

} // namespace sdk
