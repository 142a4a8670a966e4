/*
 * Turns each event or user property into one colored line with the time, keeps the newest
 * MaxDebugRecordCount lines and passes each new one to the listeners of `added`.
 */
#include "game/player/reports/StatisticsRecords.h"

#include "engine/tasks/Clock.h"
#include "engine/values/Format.h"

namespace game
{

void StatisticsRecords::AddEvent(const std::string& name, const std::string& parameters)
{
    Add("<color=#FF00A6>[Event]</color>:", name, parameters);
}

void StatisticsRecords::AddUserProperty(const std::string& name, const std::string& value)
{
    Add("<color=#FFC600>[UserProperty]</color>:", name, value);
}

void StatisticsRecords::Add(const std::string& kind, const std::string& name, const std::string& detail)
{
    const long long now = Clock::UnixMs();
    // Adding 1000 and cutting off the first digit keeps leading zeros: 7 ms becomes 1007, then
    // "007".
    const std::string time =
        Clock::FormatDate("%H:%M:%S.", Clock::Local(now)) + ToText(1000 + now % 1000).substr(1);
    _records.push_back(Format("[{0}] {1} <color=#00FF2A>{2}</color> | {3}", time, kind, name, detail));
    if (_records.size() > MaxDebugRecordCount)
        _records.pop_front();
    added(_records.back());
}

} // namespace game
