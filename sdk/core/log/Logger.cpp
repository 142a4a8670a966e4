#include "sdk/core/log/Logger.h"

#include "engine/host/Log.h"
#include "engine/tree/Service.h"
#include "engine/values/Format.h"
#include <mutex>

namespace sdk
{

using Delegates = std::vector<Logger::LogDelegate>;

namespace
{
// The list of delegates is copied on write, so logging needs no lock.
struct Sinks
{
    std::mutex writeMutex;
    std::atomic<std::shared_ptr<const Delegates>> all = std::make_shared<const Delegates>();
};
} // namespace

void Logger::Create()
{
    engine::The<Sinks>();
}

void Logger::AddLogDelegate(LogDelegate delegate)
{
    Sinks& sinks = engine::The<Sinks>();
    std::scoped_lock lock(sinks.writeMutex);
    auto extended = std::make_shared<Delegates>(*sinks.all.load());
    extended->push_back(std::move(delegate));
    sinks.all = std::move(extended);
}

bool Logger::IsValid()
{
    return !engine::The<Sinks>().all.load()->empty();
}

void Logger::Write(LogLevel level, std::string_view message, std::string_view tag,
                   const std::exception* exception)
{
    std::shared_ptr<const Delegates> all = engine::The<Sinks>().all;
    for (const LogDelegate& delegate : *all)
        try
        {
            delegate(level, message, tag, exception);
        }
        catch (const std::exception& error)
        {
            engine::Log::Warning(
                engine::Format("[Logger] log delegate threw and was skipped: {0}", error.what()));
        }
}

} // namespace sdk
