#include "framework/core/LogKit.h"

#include "engine/host/Log.h"
#include "sdk/core/log/Secrets.h"
#include <stdexcept>

namespace game
{

void DefaultLogger::Log(const std::string& msg)
{
    engine::Log::Info(msg);
}
void DefaultLogger::Warning(const std::string& msg)
{
    engine::Log::Warning(msg);
}
void DefaultLogger::Error(const std::string& msg)
{
    engine::Log::Error(msg);
}
void DefaultLogger::Exception(const std::exception& exception)
{
    engine::Log::Exception(exception.what());
}

static std::shared_ptr<ILogger>& Installed()
{
    static std::shared_ptr<ILogger> logger = std::make_shared<DefaultLogger>();
    return logger;
}

void LogKit::I(const std::string& msg)
{
    Logger().Log(sdk::RedactSecrets(msg));
}
void LogKit::W(const std::string& msg)
{
    Logger().Warning(sdk::RedactSecrets(msg));
}
void LogKit::E(const std::string& msg)
{
    Logger().Error(sdk::RedactSecrets(msg));
}
void LogKit::Exception(const std::exception& exception)
{
    Logger().Exception(std::runtime_error(sdk::RedactSecrets(exception.what())));
}

void LogKit::Guard(const std::function<void()>& step)
{
    try
    {
        step();
    }
    catch (const std::exception& error)
    {
        Exception(error);
    }
}

void LogKit::SetLogger(std::shared_ptr<ILogger> logger)
{
    Installed() = logger ? std::move(logger) : std::make_shared<DefaultLogger>();
}

ILogger& LogKit::Logger()
{
    return *Installed();
}

} // namespace game
