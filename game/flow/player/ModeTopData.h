#pragma once

#include "framework/core/Names.h"
#include "game/flow/GameTypes.h"
#include <string>

namespace game
{

// The best of one time, and which day, week, month or year it belongs to.
struct TopData
{
    int topScore = 0;
    std::string lastResetTime;

    void Fields(auto& field) { field("topScore", topScore), field("lastResetTime", lastResetTime); }
};

// A player's best in one mode of Classic, in a file of its own.
class ModeTopData
{
public:
    // As it was saved for that player, without bests that are out of date.
    explicit ModeTopData(ENumGameMode mode, const std::string& playerID = "");

    TopData daily, weekly, monthly, yearly;
    int allTimeTopScore = 0;
    int onceCareerTopStage = 0; // the highest stage of any game

    // That of a longer time is never below that of a shorter one, also where a week spans two months.
    int ScoreOf(EModeScoreType type) const;

    // The longest time whose best this score is, from now on; None when it beats nothing.
    EModeScoreType CheckIsTopScore(int score);
    void CheckOnceCareerTopStage(int stage);

    void CheckReset(); // drops bests that are out of date

    // The nearest aim, the smallest best of that or a longer time. None: there is none.
    EModeScoreType TypeToBeat(EModeScoreType shortest = EModeScoreType::Daily) const;
    void DeleteSaveFile(); // forgets everything

    void Fields(auto& field)
    {
        field("daily", daily), field("weekly", weekly), field("monthly", monthly), field("yearly", yearly);
        field("allTimeTopScore", allTimeTopScore), field("onceCareerTopStage", onceCareerTopStage);
    }

private:
    void LoadFromJson();
    void SaveToJson();

    std::string _file;
};

} // namespace game
