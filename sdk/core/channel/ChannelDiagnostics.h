#pragma once

#include <chrono>
#include <mutex>
#include <optional>
#include <string>

namespace sdk
{

// Complains when the thread of the channel hangs, once in a while. For any thread.
class ChannelDiagnostics
{
public:
    using Time = std::chrono::steady_clock::time_point;
    static constexpr std::chrono::seconds StallThreshold{10}, ReportInterval{30};

    void BeginDispatch(Time now);
    void NoteDispatching(const std::string& method); // what the present work is about
    void EndDispatch();

    bool ReportStallIfAny(Time now); // true: it has complained

private:
    std::mutex _mutex;
    std::optional<Time> _begun, _lastReport;
    std::string _method;
};

} // namespace sdk
