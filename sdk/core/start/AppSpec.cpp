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
    if (std::string error = engine::FromJson(engine::Assets::Bytes(file), spec).error; !error.empty())
        Log::E(file + ": " + error);
    return spec;
}

} // namespace sdk
