#pragma once

#include <exception>
#include <functional>
#include <memory>
#include <string>

namespace game
{

// Where the game's messages go.
class ILogger
{
public:
    virtual ~ILogger() = default;
    virtual void Log(const std::string& msg) = 0;
    virtual void Warning(const std::string& msg) = 0;
    virtual void Error(const std::string& msg) = 0;
    virtual void Exception(const std::exception& exception) = 0;
};

// To the engine's log, unchanged.
class DefaultLogger : public ILogger
{
public:
    void Log(const std::string& msg) override;
    void Warning(const std::string& msg) override;
    void Error(const std::string& msg) override;
    void Exception(const std::exception& exception) override;
};

// The game's log, usable from any thread and at any time. It tells no secrets; see WithoutSecrets.
namespace LogKit
{

void I(const std::string& msg);
void W(const std::string& msg);
void E(const std::string& msg);
void Exception(const std::exception& exception);

// For one step of several: an exception in it is logged, and the next step runs all the same.
void Guard(const std::function<void()>& step);

// None brings back the default one. Before other threads are started.
void SetLogger(std::shared_ptr<ILogger> logger);
ILogger& Logger();

} // namespace LogKit

} // namespace game
