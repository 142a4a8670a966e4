#pragma once

#include "sdk/core/Log.h"

// How the native kits log. They know nobody: their messages go to whoever takes them, or nowhere. Any thread.
namespace sdk::Logger
{

using LogDelegate = std::function<void(LogLevel level, std::string_view message, std::string_view tag,
                                       const std::exception* exception)>;

void AddLogDelegate(LogDelegate takesMessages);
bool IsValid(); // is there anybody who takes them?

void D(std::string_view message, std::string_view tag = {}, const std::exception* exception = nullptr);
void I(std::string_view message, std::string_view tag = {}, const std::exception* exception = nullptr);
void W(std::string_view message, std::string_view tag = {}, const std::exception* exception = nullptr);
void E(std::string_view message, std::string_view tag = {}, const std::exception* exception = nullptr);

} // namespace sdk::Logger
