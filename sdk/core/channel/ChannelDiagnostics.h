#pragma once

#include <chrono>
#include <mutex>
#include <optional>
#include <string>

namespace sdk
{

// Logs an error if the dispatch of a channel message blocks for too long. Thread-safe.
class ChannelDiagnostics
{
public:
    using Time = std::chrono::steady_clock::time_point;
    static constexpr std::chrono::seconds StallThreshold{10}, ReportInterval{30};

    void BeginDispatch(const std::string& method, Time now);
    void EndDispatch(Time now); // also logs a stall that nobody has reported yet

    bool ReportStallIfAny(Time now); // true if it has logged a stall

private:
    std::mutex _mutex;
    std::optional<Time> _dispatchStart, _lastReport;
    std::string _method;
};

} // namespace sdk
