#pragma once

#include "sdk/core/log/Logger.h"

// Like Logger, but without a delegate warnings go to the engine's log.
namespace sdk::FallbackLog
{

void W(std::string_view message, std::string_view tag = {}, const std::exception* exception = nullptr);

// Returns "[tag] message", with the exception's text on a line of its own.
std::string Format(std::string_view message, std::string_view tag, const std::exception* exception);

} // namespace sdk::FallbackLog
