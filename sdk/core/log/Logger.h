#pragma once

#include "sdk/core/log/Log.h"

// Log interface for code that talks to the native side and may run before Log::Init. Other code uses Log.
// Messages go to all delegates; without one they are lost. Thread-safe.
namespace sdk::Logger
{

using LogDelegate = std::function<void(LogLevel level, std::string_view message, std::string_view tag,
                                       const std::exception* exception)>;

void Create(); // see Log::Create
void AddLogDelegate(LogDelegate delegate);
bool IsValid(); // whether there is a delegate

void Write(LogLevel level, std::string_view message, std::string_view tag = {},
           const std::exception* exception = nullptr);

inline void D(std::string_view message, std::string_view tag = {}, const std::exception* exception = nullptr)
{
    Write(LogLevel::Debug, message, tag, exception);
}
inline void I(std::string_view message, std::string_view tag = {}, const std::exception* exception = nullptr)
{
    Write(LogLevel::Info, message, tag, exception);
}
inline void W(std::string_view message, std::string_view tag = {}, const std::exception* exception = nullptr)
{
    Write(LogLevel::Warning, message, tag, exception);
}
inline void E(std::string_view message, std::string_view tag = {}, const std::exception* exception = nullptr)
{
    Write(LogLevel::Error, message, tag, exception);
}

} // namespace sdk::Logger
