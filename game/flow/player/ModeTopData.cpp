#include "game/flow/player/ModeTopData.h"

#include "engine/assets/Data.h"
#include "engine/core/Format.h"
#include "engine/host/Device.h"
#include "engine/host/Files.h"
#include "framework/core/LogKit.h"
#include "framework/utility/Time.h"
#include <charconv>
#include <cstdio>
#include <tuple>

namespace game
{
namespace
{

constexpr long long TicksInSecond = 10'000'000, DaySeconds = 86'400;
constexpr long long UnixStart = 62'135'596'800; // seconds since the year 1

int YearOf(const std::tm& date)
{
    return date.tm_year + 1900;
}

// Weeks begin on Monday; the first of a year is the one with its 4th of January. Days before it count to the last
// week of the year before.
int WeekOf(const std::tm& date)
{
    int weekday = (date.tm_wday + 6) % 7;
    int week = (date.tm_yday - weekday + 10) / 7;
    if (week > 0)
        return week;
    std::tm lastDay =
        Utility::Time::GetDateTime(Utility::Time::GetTimestamp(date) - (date.tm_yday + 1) * DaySeconds);
    return WeekOf(lastDay);
}

// When today began where the player is, in Unix seconds.
long long Midnight()
{
    std::tm now = Utility::Time::Now();
    return Utility::Time::GetTimestamp() - now.tm_hour * 3600 - now.tm_min * 60 - now.tm_sec;
}

// A week or a month, and its year; without a number the whole year.
struct Period
{
    int number = 0, year = 0;
};

std::string MarkerOf(const Period& period)
{
    return (period.number ? ToText(period.number) + "|" : "") + ToText(period.year);
}

// One that lies ahead is not over: then the clock was wrong. Nor is what makes no sense.
bool IsOver(const std::string& marker, const Period& now)
{
    Period last;
    if (std::sscanf(marker.c_str(), "%d|%d", &last.number, &last.year) == 1)
        std::swap(last.number, last.year);
    if (MarkerOf(last) != marker)
        return false;
    // The first days of January may count to the last week of the old year.
    bool wasNewYear = last.year == now.year && last.number > 51 && now.number < 27;
    return wasNewYear || std::tie(last.year, last.number) < std::tie(now.year, now.number);
}

// Whose noon lies on a day before today. Who has flown somewhere since, or had a wrong clock, loses nothing.
bool IsDayOver(const std::string& marker)
{
    long long ticks = 0;
    auto [end, error] = std::from_chars(marker.data(), marker.data() + marker.size(), ticks);
    if (error != std::errc() || end != marker.data() + marker.size())
        return false;
    long long noon = ticks / TicksInSecond - UnixStart + DaySeconds / 2;
    return noon < Midnight();
}

} // namespace

ModeTopData::ModeTopData(ENumGameMode mode)
    : _file(ThisDevice().dataFolder + "/" + ToText(mode) + "ModeTopData.json")
{
    LogKit::Guard([this] { LoadFromJson(); });
    for (TopData* data : {&daily, &weekly, &monthly, &yearly})
    {
        data->topScore = std::max(data->topScore, 0);
        allTimeTopScore = std::max(allTimeTopScore, data->topScore);
    }
    CheckReset();
}

// What a text that was cut short begins with is still good.
void ModeTopData::LoadFromJson()
{
    std::string text = Files::Read(_file).value_or("{}");
    JsonResult result = FromJson(text, *this);
    if (result)
        return;
    for (size_t end = text.rfind(','); end != text.npos && end > 0; end = text.rfind(',', end - 1))
        if (FromJson(text.substr(0, end) + "}", *this))
            break;
    LogKit::E("[ModeTopData] 加载数据失败: " + result.error + ", kept as " + Files::SetAside(_file));
}

void ModeTopData::CheckReset()
{
    auto renew = [](TopData& data, bool isOver, const std::string& marker) {
        if (isOver)
            data.topScore = 0;
        data.lastResetTime = marker;
    };
    renew(daily, IsDayOver(daily.lastResetTime), ToText((Midnight() + UnixStart) * TicksInSecond));

    std::tm date = Utility::Time::GetDateTime(Utility::Time::GetTimestamp());
    auto renewIfOver = [&](TopData& data, const Period& now) {
        renew(data, IsOver(data.lastResetTime, now), MarkerOf(now));
    };
    renewIfOver(weekly, {WeekOf(date), YearOf(date)});
    renewIfOver(monthly, {date.tm_mon + 1, YearOf(date)});
    renewIfOver(yearly, {0, YearOf(date)});
}

int ModeTopData::ScoreOf(EModeScoreType type) const
{
    switch (type)
    {
    case EModeScoreType::Daily:
        return daily.topScore;
    case EModeScoreType::Weekly:
        return weekly.topScore;
    case EModeScoreType::Monthly:
        return monthly.topScore;
    case EModeScoreType::Yearly:
        return yearly.topScore;
    default:
        return allTimeTopScore;
    }
}

EModeScoreType ModeTopData::CheckIsTopScore(int score)
{
    EModeScoreType longest = EModeScoreType::None;
    auto beat = [&](int& best, EModeScoreType type) {
        if (score <= best)
            return;
        best = score;
        longest = type;
    };
    beat(daily.topScore, EModeScoreType::Daily);
    beat(weekly.topScore, EModeScoreType::Weekly);
    beat(monthly.topScore, EModeScoreType::Monthly);
    beat(yearly.topScore, EModeScoreType::Yearly);
    beat(allTimeTopScore, EModeScoreType::AllTime);
    if (longest != EModeScoreType::None)
        SaveToJson();
    return longest;
}

void ModeTopData::CheckOnceCareerTopStage(int stage)
{
    if (stage <= onceCareerTopStage)
        return;
    onceCareerTopStage = stage;
    SaveToJson(); // it may open the next mode
}

EModeScoreType ModeTopData::TypeToBeat() const
{
    using enum EModeScoreType;
    EModeScoreType nearest = AllTime;
    for (EModeScoreType type : {Yearly, Monthly, Weekly, Daily})
        if (ScoreOf(type) > 0 && ScoreOf(type) < ScoreOf(nearest))
            nearest = type;
    return nearest;
}

void ModeTopData::SaveToJson()
{
    _writer->Write(_file, ToJson(*this, true));
}

void ModeTopData::DeleteSaveFile()
{
    _writer->Finish();
    LogKit::Guard([this] { Files::Remove(_file); });
    daily = weekly = monthly = yearly = {};
    allTimeTopScore = onceCareerTopStage = 0;
    CheckReset();
}

} // namespace game
