#pragma once

#include "sdk/core/log/Logger.h"

// For kits that may run before a logger is set: a warning is shown in any case.
namespace sdk::FallbackLog
{

void W(std::string_view message, std::string_view tag = {}, const std::exception* exception = nullptr);

// "[tag] message", with the exception in a line of its own.
std::string Format(std::string_view message, std::string_view tag, const std::exception* exception);

} // namespace sdk::FallbackLog
