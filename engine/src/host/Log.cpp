#include "engine/core/Log.h"
#include "host/LoggedErrors.h"
#include <utility>

namespace engine
{

static std::vector<std::string> errors;

void Log::Info(std::string_view) {}
void Log::Warning(std::string_view) {}
void Log::Error(std::string_view text)
{
    errors.emplace_back(text);
}

std::vector<std::string> Log::TakeErrors()
{
    return std::exchange(errors, {});
}

} // namespace engine
