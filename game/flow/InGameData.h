#pragma once

#include "framework/core/Names.h"
#include "game/board/rules/GridSaveData.h"
#include "game/flow/GameTypes.h"
#include <map>

namespace game
{

// One running game, as it is kept between two starts of the program.
struct InGameData
{
    ENumGameStyle GameStyle = ENumGameStyle::Guide;
    ENumGameMode Mode = ENumGameMode::Continue;
    EStartPath StartPath = EStartPath::Play;
    int Stage = 1;
    int Score = 0;
    int ReplayCount = 0; // of the present Journey level

    // Whether this game has broken the best score of that time, and whether the player was told. Told without
    // broken: there was none to break.
    std::map<EModeScoreType, std::vector<bool>> BreakEffectRecorded{
        {EModeScoreType::Daily, {false, false}},   {EModeScoreType::Weekly, {false, false}},
        {EModeScoreType::Monthly, {false, false}}, {EModeScoreType::Yearly, {false, false}},
        {EModeScoreType::AllTime, {false, false}},
    };

    // Where the stage came from.
    std::string StageName, ConfigVersion, StagePoolName;

    int CongratulationCount = 0; // the highest praise of this stage
    int TopRemoveTileScore = 0;  // of one move in this stage
    int PreStageScore = 0;       // the score before this stage; after it, the score of the stage
    int DurationSeconds = 0;     // played in this game, in this stage
    int OnceDurationSeconds = 0;
    std::vector<UndoRecord> UndoHistory; // the latest move last

    void ResetStageData();
    void ResetAllData();
    void CalculateStageStart();
    void CalculateStageEnd();
    void CalculateDuration(); // a second has passed

    void SetBreakRecordType(EModeScoreType type);
    void SetNothingToBreak(EModeScoreType type);              // from now on
    bool CheckBreakRecordEffectRecorded(EModeScoreType type); // true once for each that was broken
    EModeScoreType FirstToBreak() const;                      // the shortest time that has a best to break
    EModeScoreType GetBreakRecordType() const;                // the longest time whose best was broken

    // Under its key in the storage. What can't be read is logged and counts as none.
    void SaveData(const std::string& key) const;
    static std::optional<InGameData> RestoreData(const std::string& key);
    static void DeleteData(const std::string& key);

    void Fields(auto& field)
    {
        field("GameStyle", GameStyle), field("Mode", Mode), field("StartPath", StartPath),
            field("Stage", Stage);
        field("Score", Score), field("ReplayCount", ReplayCount);
        field("BreakEffectRecorded", BreakEffectRecorded), field("StageName", StageName);
        field("ConfigVersion", ConfigVersion), field("StagePoolName", StagePoolName);
        field("CongratulationCount", CongratulationCount), field("TopRemoveTileScore", TopRemoveTileScore);
        field("PreStageScore", PreStageScore), field("DurationSeconds", DurationSeconds);
        field("OnceDurationSeconds", OnceDurationSeconds), field("UndoHistory", UndoHistory);
    }
};

} // namespace game
