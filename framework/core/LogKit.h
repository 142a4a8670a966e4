#pragma once

#include <exception>
#include <functional>
#include <memory>
#include <string>

namespace game
{

// Log backend, installed with LogKit::SetLogger.
class ILogger
{
public:
    virtual ~ILogger() = default;
    virtual void Log(const std::string& msg) = 0;
    virtual void Warning(const std::string& msg) = 0;
    virtual void Error(const std::string& msg) = 0;
    virtual void Exception(const std::exception& exception) = 0;
};

// The default backend: forwards all messages to engine::Log.
class DefaultLogger : public ILogger
{
public:
    void Log(const std::string& msg) override;
    void Warning(const std::string& msg) override;
    void Error(const std::string& msg) override;
    void Exception(const std::exception& exception) override;
};

// Logging for the game: I = info, W = warning, E = error. Thread-safe. Passwords, tokens and keys are
// masked, see sdk::RedactSecrets.
namespace LogKit
{

void I(const std::string& msg);
void W(const std::string& msg);
void E(const std::string& msg);
void Exception(const std::exception& exception);

// Calls `step` and logs an exception that it throws, so that the code after it still runs.
void Guard(const std::function<void()>& step);

// nullptr restores DefaultLogger. Not thread-safe: call it before other threads are started.
void SetLogger(std::shared_ptr<ILogger> logger);
ILogger& Logger();

} // namespace LogKit

} // namespace game
