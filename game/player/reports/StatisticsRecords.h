#pragma once

#include "framework/core/Singleton.h"
#include <deque>

namespace game
{

// The latest analytics events and user properties, for StatisticsDebugView. A record is the text to display,
// with color tags: "[18:30:00.250] [Event]: level_end | level=3".
class StatisticsRecords : public Singleton<StatisticsRecords>
{
public:
    static constexpr size_t MaxDebugRecordCount = 100;

    void AddEvent(const std::string& name, const std::string& parameters);
    void AddUserProperty(const std::string& name, const std::string& value);

    const std::deque<std::string>& All() const { return _records; } // the oldest first
    Signal<const std::string&> added;

private:
    void Add(const std::string& kind, const std::string& name, const std::string& detail);

    std::deque<std::string> _records;
};

} // namespace game
