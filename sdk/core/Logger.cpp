/*
 * Hands each message of the kits to the delegates that have been added, on the calling thread and
 * in the order of their adding. Without delegates a message is dropped, not stored, so one sent
 * before the first AddLogDelegate is lost.
 */
#include "sdk/core/Logger.h"

#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "engine/core/Service.h"
#include <mutex>

namespace sdk
{

namespace
{

// The list is never changed, only replaced, so that logging takes no lock.
struct Delegates
{
    using List = std::vector<Logger::LogDelegate>;

    // Needed only among callers of AddLogDelegate: two that copied the same list would each store
    // it with just their own addition, and one would be lost.
    std::mutex adding;
    std::atomic<std::shared_ptr<const List>> all = std::make_shared<const List>();
};

void Send(LogLevel level, std::string_view message, std::string_view tag, const std::exception* exception)
{
    // Keeps this list alive to the end of the loop, even if a longer one replaces it meanwhile.
    std::shared_ptr<const Delegates::List> all = engine::The<Delegates>().all;
    for (const Logger::LogDelegate& takesMessage : *all)
        try
        {
            takesMessage(level, message, tag, exception);
        }
        catch (const std::exception& error)
        {
            // Goes straight to the engine's log, as Logger::W would call the failing delegate
            // again.
            engine::Log::Warning(
                engine::Format("[Logger] log delegate threw and was skipped: {0}", error.what()));
        }
}

} // namespace

void Logger::AddLogDelegate(LogDelegate takesMessages)
{
    Delegates& delegates = engine::The<Delegates>();
    std::scoped_lock lock(delegates.adding);
    Delegates::List longer = *delegates.all.load();
    longer.push_back(std::move(takesMessages));
    delegates.all = std::make_shared<const Delegates::List>(std::move(longer));
}

bool Logger::IsValid()
{
    return !engine::The<Delegates>().all.load()->empty();
}

void Logger::D(std::string_view message, std::string_view tag, const std::exception* exception)
{
    Send(LogLevel::Debug, message, tag, exception);
}
void Logger::I(std::string_view message, std::string_view tag, const std::exception* exception)
{
    Send(LogLevel::Info, message, tag, exception);
}
void Logger::W(std::string_view message, std::string_view tag, const std::exception* exception)
{
    Send(LogLevel::Warning, message, tag, exception);
}
void Logger::E(std::string_view message, std::string_view tag, const std::exception* exception)
{
    Send(LogLevel::Error, message, tag, exception);
}

} // namespace sdk
