/*
 * Times the dispatch that is running and logs an error once it has lasted 10 s, at most every 30 s
 * across all dispatches. A report at 12 s thus rules out the next one until 42 s.
 */
#include "sdk/core/channel/ChannelDiagnostics.h"

#include "engine/values/Format.h"
#include "sdk/core/log/Logger.h"

namespace sdk
{

void ChannelDiagnostics::BeginDispatch(const std::string& method, Time now)
{
    std::lock_guard lock(_mutex);
    _dispatchStart = now;
    _method = method;
}

void ChannelDiagnostics::EndDispatch(Time now)
{
    // Comes before the lock, as it locks the same non-recursive mutex, and before the reset, which
    // would erase the start time.
    ReportStallIfAny(now);
    std::lock_guard lock(_mutex);
    _dispatchStart = {};
}

bool ChannelDiagnostics::ReportStallIfAny(Time now)
{
    std::unique_lock lock(_mutex);
    if (!_dispatchStart || now - *_dispatchStart < StallThreshold ||
        (_lastReport && now - *_lastReport < ReportInterval))
        return false;
    _lastReport = now;
    const auto passed = std::chrono::duration_cast<std::chrono::milliseconds>(now - *_dispatchStart);
    const std::string method = _method.empty() ? "unknown" : _method;
    lock.unlock();
    Logger::E(engine::Format("context thread stalled {0}ms dispatching '{1}'. ", passed.count(), method) +
              "处理链上有人阻塞等待通道调用：通道线程要读取应答，在此阻塞即死锁。请检查该方法的处理链。");
    return true;
}

} // namespace sdk
