#pragma once

#include "framework/core/UsingEngine.h"
#include "game/player/GameTypes.h"
#include <string>

namespace game
{

// The top score of one period. lastResetTime tells which day, week, month or year that is.
struct TopData
{
    int topScore = 0;
    std::string lastResetTime;

    void Fields(auto& field) { field("topScore", topScore), field("lastResetTime", lastResetTime); }
};

// A player's top scores in one Classic mode, saved in a file of their own.
class ModeTopData
{
public:
    // Loads the saved scores of that player and resets those of past periods.
    explicit ModeTopData(ENumGameMode mode, const std::string& playerID = "");

    TopData daily, weekly, monthly, yearly;
    int allTimeTopScore = 0;
    int onceCareerTopStage = 0; // the highest stage cleared in any game

    int ScoreOf(EModeScoreType type) const; // the top score of that period; None: 0

    // Saves the score if it is a new record. Returns the longest period whose record it beats, or None.
    EModeScoreType CheckIsTopScore(int score);
    void CheckOnceCareerTopStage(int stage);
    void RetrySave(); // writes the file again if the last write failed, as on a full disk

    void CheckReset(); // resets the scores of periods that are over

    // The easiest record to beat: the period with the lowest top score above 0. AllTime if there are no scores.
    EModeScoreType NextRecordToBeat() const;
    void DeleteSaveFile(); // also resets all values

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
