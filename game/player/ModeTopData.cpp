#include "game/player/ModeTopData.h"

#include "engine/assets/Data.h"
#include "engine/host/Device.h"
#include "engine/host/FileWriter.h"
#include "engine/host/Files.h"
#include "engine/values/Format.h"
#include "engine/values/Texts.h"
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
constexpr long long UnixStart = 62'135'596'800; // 1970-01-01, in seconds since the start of year 1

int YearOf(const std::tm& date)
{
    return date.tm_year + 1900;
}

// Week number as in ISO 8601: weeks start on Monday, week 1 contains January 4, and days before it belong to
// the last week of the previous year. Unlike there, late December never belongs to the next year.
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

// The start of the current day in local time, in Unix seconds.
long long Midnight()
{
    std::tm now = Utility::Time::Now();
    return Utility::Time::GetTimestamp() - now.tm_hour * 3600 - now.tm_min * 60 - now.tm_sec;
}

// A week or month, or a whole year.
struct Period
{
    int year = 0, number = 0; // of the week or month; 0: the whole year

    auto operator<=>(const Period&) const = default;
};

std::string MarkerOf(const Period& period)
{
    return (period.number ? ToText(period.number) + "|" : "") + ToText(period.year);
}

// Reads what it can of an invalid marker.
Period ParsePeriod(const std::string& marker)
{
    Period period;
    if (std::sscanf(marker.c_str(), "%d|%d", &period.number, &period.year) == 1)
        std::swap(period.number, period.year);
    return period;
}

// The markers of the current periods, as saved in TopData::lastResetTime. The day is its midnight in ticks
// (100 ns) since the start of year 1; the others are "number|year" or "year".
struct Markers
{
    std::string day = ToText((Midnight() + UnixStart) * TicksInSecond);
    std::tm date = Utility::Time::Now();
    Period week{YearOf(date), WeekOf(date)}, month{YearOf(date), date.tm_mon + 1}, year{YearOf(date)};
};

// std::nullopt: the marker is invalid. A period in the future isn't over: the clock was wrong then.
std::optional<bool> IsOver(const std::string& marker, const Period& now)
{
    const Period last = ParsePeriod(marker);
    return MarkerOf(last) == marker ? std::optional(last < now) : std::nullopt;
}

// Early January may be in week 52 or 53, but is saved with the new year. The month tells it from December.
std::optional<bool> IsWeekOver(const std::string& marker, const std::string& month, const Markers& now)
{
    auto inOrder = [](Period week, int month) {
        return Period{week.year, week.number > 51 && month == 1 ? 0 : week.number};
    };
    const Period last = ParsePeriod(marker);
    if (MarkerOf(last) != marker)
        return {};
    return inOrder(last, ParsePeriod(month).number) < inOrder(now.week, now.month.number);
}

// Compares noon, not midnight, so that a new time zone or a corrected clock keeps the daily score.
std::optional<bool> IsDayOver(const std::string& marker)
{
    const std::optional<long long> ticks = ParseNumber<long long>(marker);
    if (!ticks)
        return {};
    long long noon = *ticks / TicksInSecond - UnixStart + DaySeconds / 2;
    return noon < Midnight();
}

} // namespace

// The player id may contain any characters, so the file name contains its hash.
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

// Reads as many fields as possible from a damaged file. The damaged file is kept under another name; so is
// anything else in its place, such as a file without scores or a folder.
void ModeTopData::LoadFromJson()
{
    if (!Files::Exists(_file))
        return LogKit::I("[ModeTopData] 文件不存在: " + _file);
    std::string text = Files::Read(_file).value_or("");
    JsonResult result = FromJson(text, *this);
    if (result.error.empty() && text.find("\"allTimeTopScore\"") == text.npos)
        result.error = "it has no scores";
    if (result.error.empty())
        return LogKit::I("[ModeTopData] 数据已从文件加载: " + _file);
    for (size_t end = text.rfind(','); !result && end != text.npos && end > 0; end = text.rfind(',', end - 1))
        if (FromJson(text.substr(0, end) + "}", *this))
            break;
    LogKit::E("[ModeTopData] 加载数据失败: " + result.error + ", kept as " + Files::BackUp(_file));
    SaveToJson(); // replaces the damaged file
}

// Resets the scores of past periods. Markers in the future stay: the clock may be wrong now.
void ModeTopData::CheckReset()
{
    auto resetIfOver = [](TopData& data, std::optional<bool> isOver, const std::string& marker) {
        if (isOver == false)
            return;
        if (isOver)
            data.topScore = 0;
        data.lastResetTime = marker;
    };
    const Markers now;
    resetIfOver(daily, IsDayOver(daily.lastResetTime), now.day);
    resetIfOver(weekly, IsWeekOver(weekly.lastResetTime, monthly.lastResetTime, now), MarkerOf(now.week));
    resetIfOver(monthly, IsOver(monthly.lastResetTime, now.month), MarkerOf(now.month));
    resetIfOver(yearly, IsOver(yearly.lastResetTime, now.year), MarkerOf(now.year));
}

int ModeTopData::ScoreOf(EModeScoreType type) const
{
    using enum EModeScoreType;
    return type == Daily     ? daily.topScore
           : type == Weekly  ? weekly.topScore
           : type == Monthly ? monthly.topScore
           : type == Yearly  ? yearly.topScore
           : type == AllTime ? allTimeTopScore
                             : 0;
}

EModeScoreType ModeTopData::CheckIsTopScore(int score)
{
    using enum EModeScoreType;
    EModeScoreType longest = None;
    const Markers now;
    for (auto [type, data, marker] : {std::tuple{Daily, &daily, now.day},
                                      {Weekly, &weekly, MarkerOf(now.week)},
                                      {Monthly, &monthly, MarkerOf(now.month)},
                                      {Yearly, &yearly, MarkerOf(now.year)}})
        if (score > data->topScore)
        {
            *data = {score, marker};
            longest = type;
        }
    if (score > allTimeTopScore)
    {
        allTimeTopScore = score;
        longest = AllTime;
    }
    if (longest == None)
        RetrySave();
    else
        SaveToJson();
    return longest;
}

void ModeTopData::CheckOnceCareerTopStage(int stage)
{
    if (stage <= onceCareerTopStage)
        return;
    onceCareerTopStage = stage;
    SaveToJson(); // it may unlock the next mode
}

EModeScoreType ModeTopData::NextRecordToBeat() const
{
    using enum EModeScoreType;
    EModeScoreType nearest = AllTime;
    for (EModeScoreType type : {Yearly, Monthly, Weekly, Daily})
        if (ScoreOf(type) > 0 && ScoreOf(type) < ScoreOf(nearest))
            nearest = type;
    return nearest;
}

// Queued for writing before the saved game, which LocalStorage writes at the end of the frame.
void ModeTopData::SaveToJson()
{
    FileWriter::Instance().Write(_file, ToJson(*this, true));
    if (!FileWriter::Instance().HasFailed(_file)) // failures are logged by FileWriter
        LogKit::I("[ModeTopData] 数据已保存到: " + _file);
}

void ModeTopData::RetrySave()
{
    if (FileWriter::Instance().HasFailed(_file))
        SaveToJson();
}

void ModeTopData::DeleteSaveFile()
{
    FileWriter::Instance().Finish();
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
