#include "sdk/core/log/FallbackLog.h"

#include "engine/host/Log.h"
#include "engine/values/Format.h"

namespace sdk
{

void FallbackLog::W(std::string_view message, std::string_view tag, const std::exception* exception)
{
    if (Logger::IsValid())
        Logger::W(message, tag, exception);
    else
        engine::Log::Warning(Format(message, tag, exception));
}

std::string FallbackLog::Format(std::string_view message, std::string_view tag,
                                const std::exception* exception)
{
    std::string text = tag.empty() ? std::string(message) : engine::Format("[{0}] {1}", tag, message);
    return exception ? engine::Format("{0}\n{1}", text, exception->what()) : text;
}

} // namespace sdk
