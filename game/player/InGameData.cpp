/*
 * Holds the state of one game: scores, durations, undo history and broken records, with its saving
 * and restoring as JSON. CalculateStageStart and CalculateStageEnd frame a stage, and
 * CalculateDuration counts the seconds between them. RestoreData accepts a save only if it parses
 * and its numbers are in range, and otherwise tries to rescue its first fields.
 */
#include "game/player/InGameData.h"

#include "engine/tree/Service.h"
#include "framework/App.h"
#include "framework/core/LogKit.h"
#include "framework/storage/LocalStorageKit.h"
#include <algorithm>
#include <array>
#include <stdexcept>
#include <utility>

namespace game
{

void Read(const Data& data, RecordEffect& effect)
{
    std::vector<bool> saved;
    engine::Read(data, saved);
    if (saved.size() != 2)
        throw std::invalid_argument("not two truth values");
    effect.isBroken = saved[0];
    // If [false, true] were kept, a record broken later would count as celebrated already, and
    // CheckBreakRecordEffectRecorded would never return true for it.
    effect.isCelebrated = saved[0] && saved[1]; // old saves may contain [false, true]
}

void Write(Data& data, const RecordEffect& effect)
{
    engine::Write(data, std::vector<bool>{effect.isBroken, effect.isCelebrated});
}

// Returns a reference to the pointer itself, so that callers can replace the running game or clear
// it. Test it for null before use.
std::shared_ptr<InGameData>& InGameData::Running()
{
    struct CurrentGame
    {
        std::shared_ptr<InGameData> game;
    };
    return engine::The<CurrentGame>().game;
}

void InGameData::ResetStageData()
{
    CongratulationCount = TopRemoveTileScore = 0;
    UndoHistory.clear();
}

void InGameData::ResetAllData()
{
    ResetStageData();
    PreStageScore = Score = ReplayCount = DurationSeconds = OnceDurationSeconds = 0;
}

void InGameData::CalculateStageStart()
{
    OnceDurationSeconds = 0;
    PreStageScore = Score;
}

void InGameData::CalculateStageEnd()
{
    // PreStageScore changes its meaning here, from the total before the stage to the stage's own
    // points: 500 at the start and 620 now give 120. A second call without a new start would turn
    // that into 500.
    PreStageScore = Score - PreStageScore;
}

void InGameData::CalculateDuration()
{
    ++DurationSeconds;
    ++OnceDurationSeconds;
}

void InGameData::SetBreakRecordType(EModeScoreType type)
{
    auto effect = BreakEffectRecorded.find(type);
    // Types without an entry are ignored, not added.
    if (effect != BreakEffectRecorded.end())
        effect->second.isBroken = true;
}

bool InGameData::CheckBreakRecordEffectRecorded(EModeScoreType type)
{
    auto effect = BreakEffectRecorded.find(type);
    // True once per broken record. The exchange comes last, so asking before the record is broken
    // doesn't use up the celebration.
    return effect != BreakEffectRecorded.end() && effect->second.isBroken &&
           !std::exchange(effect->second.isCelebrated, true);
}

EModeScoreType InGameData::GetBreakRecordType() const
{
    EModeScoreType longest = EModeScoreType::None;
    for (const auto& [type, effect] : BreakEffectRecorded)
        if (effect.isBroken)
            longest = type;
    return longest;
}

void InGameData::SaveData(const std::string& key) const
{
    App::LocalStorage->SetData(key, ToJson(*this, true));
    App::LocalStorage->Save();
}

static bool IsValidSave(const InGameData& game)
{
    constexpr int MaxCount = 1'000'000'000; // leaves headroom to avoid overflow
    auto isCount = [](long long count) { return count >= 0 && count <= MaxCount; };
    // A tile id may be -1, hence the shift by one. It is done in long long, so the largest int
    // can't overflow.
    for (const UndoRecord& undo : game.UndoHistory)
        if (!isCount(undo.undoScore) || !isCount(undo.normalTileId + 1LL) ||
            !isCount(undo.specialTileId + 1LL))
            return false;
    const int stageScore = game.PreStageScore; // negative if more was undone than earned since a restore
    return game.Stage >= 1 && stageScore >= -MaxCount && stageScore <= MaxCount &&
           std::ranges::all_of(std::array{game.Stage, game.Score, game.ReplayCount, game.CongratulationCount,
                                          game.TopRemoveTileScore, game.DurationSeconds,
                                          game.OnceDurationSeconds},
                               isCount);
}

// Salvages a damaged save: keeps the fields before BreakEffectRecorded, which include mode, stage and score.
static std::string SalvageFields(const std::string& text)
{
    // Cuts {"Stage":3,"Score":50,"BreakEffectRecorded":... to {"Stage":3,"Score":50}. If the name
    // is missing, only the part from the last comma on is dropped.
    std::string start = text.substr(0, text.find("\"BreakEffectRecorded\""));
    return start.substr(0, start.rfind(',')) + "}";
}

std::optional<InGameData> InGameData::RestoreData(const std::string& key)
{
    std::string text = App::LocalStorage->GetData(key, "");
    if (text.empty())
        return {};
    InGameData game;
    if (FromJson(text, game).error.empty() && IsValidSave(game))
        return game;
    LogKit::E("InGameData RestoreData Error!! error:" + text);
    // The failed parse may have filled some fields, so the second attempt starts from a fresh
    // object.
    game = {};
    bool isKnown = FromJson(SalvageFields(text), game).error.empty() && IsValidSave(game);
    // A Guide game is restored only from an intact save, not from a salvaged one.
    return isKnown && game.GameStyle != ENumGameStyle::Guide ? std::optional(game) : std::nullopt;
}

void InGameData::DeleteData(const std::string& key)
{
    if (!App::LocalStorage->HasKey(key))
        return;
    App::LocalStorage->DeleteKey(key);
    App::LocalStorage->Save();
    LogKit::I("[GridSystem] 已删除保存数据，键名：" + key);
}

} // namespace game
