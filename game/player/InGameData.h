#pragma once

#include "framework/core/UsingEngine.h"
#include "game/player/GameTypes.h"
#include "game/rules/GridSaveData.h"
#include <map>
#include <memory>

namespace game
{

// Whether a game has broken the record of a period. Saved as the list [isBroken, isCelebrated].
struct RecordEffect
{
    bool isBroken = false;
    bool isCelebrated = false;
};

void Read(const Data& data, RecordEffect& effect);
void Write(Data& data, const RecordEffect& effect);

// State of the running game, without its board. Saved as JSON, so that it survives an app restart.
struct InGameData
{
    ENumGameStyle GameStyle = ENumGameStyle::Guide;
    ENumGameMode Mode = ENumGameMode::Continue;
    EStartPath StartPath = EStartPath::Play;
    int Stage = 1;
    int Score = 0;
    int ReplayCount = 0; // retries of the current Journey level

    std::map<EModeScoreType, RecordEffect> BreakEffectRecorded{
        {EModeScoreType::Daily, {}},  {EModeScoreType::Weekly, {}},  {EModeScoreType::Monthly, {}},
        {EModeScoreType::Yearly, {}}, {EModeScoreType::AllTime, {}},
    };

    // Source of the level, for analytics. A saved Journey game with an old ConfigVersion is discarded.
    std::string StageName, ConfigVersion, StagePoolName;

    int CongratulationCount = 0; // highest praise tier shown in this stage
    int TopRemoveTileScore = 0;  // highest score of one move in this stage
    int PreStageScore = 0;       // score before this stage; after CalculateStageEnd, the score earned in it
    int DurationSeconds = 0;     // seconds played in this Classic game or Journey level
    int OnceDurationSeconds = 0; // seconds played since the stage was started or restored
    std::vector<UndoRecord> UndoHistory; // oldest move first
    int PaidCoins = 0;                   // reward of a lost Classic game; not saved

    void ResetStageData();
    void ResetAllData();
    void CalculateStageStart();
    void CalculateStageEnd();
    void CalculateDuration(); // called once per second of play

    void SetBreakRecordType(EModeScoreType type);
    bool CheckBreakRecordEffectRecorded(EModeScoreType type); // true once per broken record: celebrate it
    EModeScoreType GetBreakRecordType() const;                // the longest period whose record was broken

    static std::shared_ptr<InGameData>& Running(); // the current game; nullptr outside a game

    // Saved in LocalStorage under `key`. RestoreData logs damaged data, and salvages it if possible.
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
