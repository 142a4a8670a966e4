#include "game/flow/player/ModeTopData.h"

#include "engine/assets/Data.h"
#include "engine/core/Format.h"
#include "engine/core/Texts.h"
#include "engine/host/Device.h"
#include "engine/host/Files.h"
#include "engine/host/Writer.h"
#include "framework/core/LogKit.h"
#include "framework/utility/Time.h"
#include "sdk/core/values/Hash.h"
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

// Weeks begin on Monday; the first of a year is the one with its 4th of January. Days before it count to
// the last week of the year before.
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

Period PeriodIn(const std::string& marker)
{
    Period period;
    if (std::sscanf(marker.c_str(), "%d|%d", &period.number, &period.year) == 1)
        std::swap(period.number, period.year);
    return period;
}

// The day is marked by its midnight in ticks since the year 1; the others by their numbers.
struct Markers
{
    std::string day = ToText((Midnight() + UnixStart) * TicksInSecond);
    std::tm date = Utility::Time::Now();
    Period week{WeekOf(date), YearOf(date)}, month{date.tm_mon + 1, YearOf(date)}, year{0, YearOf(date)};
};

// None when the marker makes no sense. A time that lies ahead is not over: then the clock was wrong.
std::optional<bool> IsOver(const std::string& marker, const Period& now)
{
    Period last = PeriodIn(marker);
    if (MarkerOf(last) != marker)
        return {};
    return std::tie(last.year, last.number) < std::tie(now.year, now.number);
}

// The first days of January may count to the last week of the old year, but carry the new one. The month
// tells them from the end of December.
std::optional<bool> IsWeekOver(const std::string& marker, const std::string& month, const Markers& now)
{
    auto inOrder = [](Period week, int month) {
        return Period{week.number > 51 && month == 1 ? 0 : week.number, week.year};
    };
    Period last = PeriodIn(marker);
    if (MarkerOf(last) != marker)
        return {};
    return IsOver(MarkerOf(inOrder(last, PeriodIn(month).number)), inOrder(now.week, now.month.number));
}

// By its noon, so that a flight or a clock that is set right costs no best of the day.
std::optional<bool> IsDayOver(const std::string& marker)
{
    const std::optional<long long> ticks = NumberIn<long long>(marker);
    if (!ticks)
        return {};
    long long noon = *ticks / TicksInSecond - UnixStart + DaySeconds / 2;
    return noon < Midnight();
}

} // namespace

// An id may hold anything, and so is no part of the path as it is.
static std::string PrefixOf(const std::string& playerID)
{
    return playerID.empty() ? "" : sdk::HashOf(playerID, 64) + "_";
}

ModeTopData::ModeTopData(ENumGameMode mode, const std::string& playerID)
    : _file(ThisDevice().dataFolder + "/" + PrefixOf(playerID) + ToText(mode) + "ModeTopData.json")
{
    LogKit::Guard([this] { LoadFromJson(); });
    for (TopData* data : {&daily, &weekly, &monthly, &yearly})
    {
        data->topScore = std::max(data->topScore, 0);
        allTimeTopScore = std::max(allTimeTopScore, data->topScore);
    }
    CheckReset();
}

// Reads all that makes sense in a damaged file, and keeps the file, too.
void ModeTopData::LoadFromJson()
{
    if (!Files::Exists(_file))
        return LogKit::I("[ModeTopData] 文件不存在: " + _file);
    std::string text = Files::Read(_file).value_or("{}");
    JsonResult result = FromJson(text, *this);
    if (result.error.empty())
        return LogKit::I("[ModeTopData] 数据已从文件加载: " + _file);
    for (size_t end = text.rfind(','); !result && end != text.npos && end > 0; end = text.rfind(',', end - 1))
        if (FromJson(text.substr(0, end) + "}", *this))
            break;
    LogKit::E("[ModeTopData] 加载数据失败: " + result.error + ", kept as " + Files::SetAside(_file));
    SaveToJson(); // else the next start would find nothing
}

// A marker changes only with its best: the clock may be wrong just now.
void ModeTopData::CheckReset()
{
    auto renew = [](TopData& data, std::optional<bool> isOver, const std::string& marker) {
        if (isOver == false)
            return;
        if (isOver)
            data.topScore = 0;
        data.lastResetTime = marker;
    };
    const Markers now;
    renew(daily, IsDayOver(daily.lastResetTime), now.day);
    renew(weekly, IsWeekOver(weekly.lastResetTime, monthly.lastResetTime, now), MarkerOf(now.week));
    renew(monthly, IsOver(monthly.lastResetTime, now.month), MarkerOf(now.month));
    renew(yearly, IsOver(yearly.lastResetTime, now.year), MarkerOf(now.year));
}

int ModeTopData::ScoreOf(EModeScoreType type) const
{
    int best = 0;
    for (auto [time, score] : {std::pair{EModeScoreType::Daily, daily.topScore},
                               {EModeScoreType::Weekly, weekly.topScore},
                               {EModeScoreType::Monthly, monthly.topScore},
                               {EModeScoreType::Yearly, yearly.topScore},
                               {EModeScoreType::AllTime, allTimeTopScore}})
        if (time <= type)
            best = std::max(best, score);
    return best;
}

EModeScoreType ModeTopData::CheckIsTopScore(int score)
{
    using enum EModeScoreType;
    EModeScoreType longest = None;
    for (EModeScoreType type : {Daily, Weekly, Monthly, Yearly, AllTime})
        if (score > ScoreOf(type))
            longest = type;

    const Markers now;
    bool isNew = score > allTimeTopScore;
    allTimeTopScore = std::max(allTimeTopScore, score);
    for (auto [data, marker] : {std::pair{&daily, now.day},
                                {&weekly, MarkerOf(now.week)},
                                {&monthly, MarkerOf(now.month)},
                                {&yearly, MarkerOf(now.year)}})
        if (score > data->topScore)
        {
            *data = {score, marker};
            isNew = true;
        }
    if (isNew)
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

EModeScoreType ModeTopData::TypeToBeat(EModeScoreType shortest) const
{
    using enum EModeScoreType;
    EModeScoreType nearest = None;
    for (EModeScoreType type : {AllTime, Yearly, Monthly, Weekly, Daily})
        if (type >= shortest && ScoreOf(type) > 0 && (nearest == None || ScoreOf(type) < ScoreOf(nearest)))
            nearest = type;
    return nearest;
}

// Written before the game itself, which is saved after the frame.
void ModeTopData::SaveToJson()
{
    Writer::Instance().Write(_file, ToJson(*this, true));
    if (!Writer::Instance().HasFailed(_file)) // which is logged there
        LogKit::I("[ModeTopData] 数据已保存到: " + _file);
}

void ModeTopData::DeleteSaveFile()
{
    Writer::Instance().Finish();
    try
    {
        Files::Remove(_file);
        LogKit::I("[ModeTopData] 文件已删除: " + _file);
    }
    catch (const std::exception& error)
    {
        LogKit::E(std::string("[ModeTopData] 删除文件失败: ") + error.what());
    }
    daily = weekly = monthly = yearly = {};
    allTimeTopScore = onceCareerTopStage = 0;
    CheckReset();
}

} // namespace game
