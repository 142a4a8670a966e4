#include "game/player/InGameData.h"

#include "engine/tree/Service.h"
#include "framework/App.h"
#include "framework/core/LogKit.h"
#include "framework/storage/LocalStorageKit.h"
#include <algorithm>
#include <array>

namespace game
{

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
    PreStageScore = Score - PreStageScore;
}

void InGameData::CalculateDuration()
{
    ++DurationSeconds;
    ++OnceDurationSeconds;
}

static const std::vector<bool> NothingToBreak{false, true}; // {broken, celebrated}: no record to break

void InGameData::SetBreakRecordType(EModeScoreType type)
{
    auto effect = BreakEffectRecorded.find(type);
    if (effect != BreakEffectRecorded.end() && effect->second != NothingToBreak)
        effect->second[0] = true;
}

void InGameData::MarkNoRecord(EModeScoreType type)
{
    BreakEffectRecorded[type] = NothingToBreak;
}

bool InGameData::CheckBreakRecordEffectRecorded(EModeScoreType type)
{
    auto effect = BreakEffectRecorded.find(type);
    if (effect == BreakEffectRecorded.end() || !effect->second[0] || effect->second[1])
        return false;
    return effect->second[1] = true;
}

EModeScoreType InGameData::ShortestPeriodWithRecord() const
{
    for (const auto& [type, effect] : BreakEffectRecorded)
        if (effect != NothingToBreak)
            return type;
    return EModeScoreType::None;
}

EModeScoreType InGameData::GetBreakRecordType() const
{
    EModeScoreType longest = EModeScoreType::None;
    for (const auto& [type, effect] : BreakEffectRecorded)
        if (effect[0])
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
    for (const auto& [type, effect] : game.BreakEffectRecorded)
        if (effect.size() != 2)
            return false;
    for (const UndoRecord& undo : game.UndoHistory)
        if (!isCount(undo.undoScore) || !isCount(undo.normalTileId + 1LL) ||
            !isCount(undo.specialTileId + 1LL))
            return false;
    return game.Stage >= 1 &&
           std::ranges::all_of(std::array{game.Stage, game.Score, game.ReplayCount, game.CongratulationCount,
                                          game.TopRemoveTileScore, game.PreStageScore, game.DurationSeconds,
                                          game.OnceDurationSeconds},
                               isCount);
}

// Salvages a damaged save: keeps the fields before BreakEffectRecorded, which include mode, stage and score.
static std::string SalvageFields(const std::string& text)
{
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
    game = {};
    bool isKnown = FromJson(SalvageFields(text), game).error.empty() && IsValidSave(game);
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
