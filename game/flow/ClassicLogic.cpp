/*
 * Runs the classic modes: it selects and builds the board of a stage, and records progress, scores
 * and coins when a stage is cleared or a game is lost. GenerateStage obtains the level data and
 * lets ChooseLevel pick from the fixed sequence or, if that offers nothing, from a difficulty
 * pool. The choice depends on two numbers in local storage for each mode, the highest cleared
 * stage and the stage of the last loss. ProcessStageClear and ProcessCareerOver write them, so
 * what happens in one game shapes the levels of the next.
 */
#include "game/flow/ClassicLogic.h"

#include "engine/values/Random.h"
#include "framework/App.h"
#include "framework/core/LogKit.h"
#include "framework/storage/LocalStorageKit.h"
#include "framework/ui/UIKit.h"
#include "game/board/ConfigManager.h"
#include "game/board/TileGenerator.h"
#include "game/flow/GameLogic.h"
#include "game/flow/JourneyLogic.h"
#include "game/player/CoinLogic.h"
#include "game/player/EventDefines.h"
#include "game/player/PlayerData.h"
#include "game/player/PrefsDefines.h"
#include "game/player/RemoteConfigManager.h"
#include "game/player/reports/StatisticsManager.h"
#include "game/screens/play/CareerView.h"
#include "game/screens/play/ClassicTopScoreView.h"
#include "game/screens/play/GameSceneView.h"
#include "game/screens/play/StageResultView.h"
#include <cmath>

namespace game
{
namespace
{

std::string DeathKey(ENumGameMode mode)
{
    return Format(PrefsDefines::ClassicLastDeathStage, mode);
}

std::string AlternatingPool(int stage)
{
    const bool isOdd = stage % 2;
    const char* pool = isOdd ? "easy" : "hard";
    LogKit::I(Format("[ClassicLogic] Alternating logic: stage={0} is {1}, using {2}PoolLevels", stage,
                     isOdd ? "odd" : "even", pool));
    return pool;
}

std::string MixedPool(int stage)
{
    // Cycles through four positions from stage 3 on: stages 3, 4 and 5 are easy, 6 is normal, and
    // 7 begins the next cycle. The caller handles stages 1 and 2 itself; for them the remainder
    // would be negative.
    const int position = (stage - 3) % 4 + 1;
    const char* pool = position == 4 ? "normal" : "easy";
    LogKit::I(
        Format("[ClassicLogic] Alternating mixed pool: stage={0}, cycle position={1}/4, using {2}PoolLevels",
               stage, position, pool));
    return pool;
}

// Adaptive difficulty. Until the first loss (`lastDeath` 0), all levels are hard. Then they come mostly from
// the easier pools up to about the stage of the last loss; after it, easy and hard ones alternate.
std::string PoolNameOf(int lastDeath, int stage)
{
    if (lastDeath <= 0)
        return "hard";
    // After a loss at stage 2, stages 1 to 3 are easy, 4 is hard, 5 easy, and so on.
    if (lastDeath <= 3)
        return stage <= 3 ? "easy" : AlternatingPool(stage);
    // After a loss at stage 5, stages 1 and 2 are normal, 3 and 4 easy. From 5 on they alternate,
    // beginning with easy because 5 is odd.
    if (lastDeath <= 8)
        return stage <= 2 ? "normal" : stage < lastDeath ? "easy" : AlternatingPool(stage);
    if (stage <= 2)
        return stage == 2 ? "hard" : "easy";
    // After a loss at stage 12, stages 3 to 11 follow the mixed cycle, with normal levels at 6 and
    // 10. Stage 12 is hard, 13 easy.
    return stage < lastDeath ? MixedPool(stage) : AlternatingPool(stage);
}

const std::vector<ClassicLevelData>& LevelsOf(const ClassicModeData& data, const std::string& poolName)
{
    // Any name other than "easy" and "normal" gives the hard pool. The result refers into `data`,
    // so it is valid only as long as `data` is.
    return poolName == "easy"     ? data.easyPoolLevels
           : poolName == "normal" ? data.normalPoolLevels
                                  : data.hardPoolLevels;
}

// The levels among which one is chosen at random.
struct Candidates
{
    std::string poolName;
    std::string source; // for the log; empty: the pool name is logged
    // Pointers into the ClassicModeData that was searched; they don't keep it alive.
    std::vector<const ClassicLevelData*> levels = {};
};

// The levels for this stage in the fixed sequence. Empty once the whole sequence was cleared.
Candidates FindInSequence(const ClassicModeData& data, ENumGameMode mode, int stage)
{
    Candidates candidates{"seq", "seqLevels（固定关卡库）"};
    int lastStage = 0;
    for (const ClassicLevelData& level : data.seqLevels)
    {
        // Several levels may have the same `lv`; all of them become candidates for that stage.
        lastStage = std::max(lastStage, level.levelInfo->lv);
        if (level.levelInfo->lv == stage)
            candidates.levels.push_back(&level);
    }
    // Looks at the highest stage ever cleared, not at the current one. If the sequence ends at 20
    // and stage 20 was cleared once, even stage 1 of a new game comes from the pools.
    if (PlayerData::ClearedStage(mode) >= lastStage)
        return {};
    // A gap in the sequence isn't fatal: the empty list makes ChooseLevel turn to the pools.
    if (candidates.levels.empty())
        LogKit::W(Format("Classic Seq Levels Not Exist! mode:{0} stage:{1}", mode, stage - 1));
    return candidates;
}

// The levels of a difficulty pool. The hard pool replaces an empty one.
Candidates FindInPools(const ClassicModeData& data, ENumGameMode mode, int stage, int lastDeath)
{
    Candidates candidates{PoolNameOf(lastDeath, stage), lastDeath <= 0 ? "hardPoolLevels（首次进入库）" : ""};
    // Without a recorded loss the pool is already the hard one, so there is nothing to fall back
    // to.
    if (lastDeath > 0 && LevelsOf(data, candidates.poolName).empty())
    {
        LogKit::W(Format("[ClassicLogic] Difficulty pool is empty, fallback to hardPool. mode={0}, "
                         "lastDeath={1}, currentStage={2}",
                         mode, lastDeath, stage));
        candidates = {"hard", "hardPoolLevels（降级库）"};
    }
    for (const ClassicLevelData& level : LevelsOf(data, candidates.poolName))
        candidates.levels.push_back(&level);
    return candidates;
}

std::optional<ClassicStageSelection> ChooseLevel(std::shared_ptr<const ClassicModeData> data,
                                                 ENumGameMode mode, int stage)
{
    if (!data)
    {
        LogKit::E("Classic CurrentData is null!");
        return {};
    }
    // The default 0 means that no loss has been recorded in this mode, which PoolNameOf answers
    // with the hard pool.
    const int lastDeath = App::LocalStorage->GetData(DeathKey(mode), 0);
    Candidates candidates = FindInSequence(*data, mode, stage);
    if (candidates.levels.empty())
        candidates = FindInPools(*data, mode, stage, lastDeath);
    const auto& [poolName, source, levels] = candidates;
    if (levels.empty())
    {
        LogKit::E(Format("Classic hardPoolLevels is empty! mode={0}", mode));
        return {};
    }
    const int index = Random::Int(0, int(levels.size()));
    LogKit::I(
        source.empty()
            ? Format("[ClassicLogic] 从 {0} 中选择关卡, mode={1}, lastDeath={2}, currentStage={3}, "
                     "selectedIndex={4}",
                     poolName, mode, lastDeath, stage, index)
            : Format("[ClassicLogic] 从 {0}中选择关卡, mode={1}, stage={2}, poolSize={3}, selectedIndex={4}",
                     source, mode, stage, levels.size(), index));
    // The selection holds `data` as well, because the level is only a pointer into it.
    return ClassicStageSelection{data, levels[index], poolName};
}

} // namespace

ClassicLogic::ClassicLogic()
{
    LogKit::I("ClassicLogic Init...");
}

Future<std::optional<ClassicStageSelection>> ClassicLogic::GetStageData(ENumGameMode mode, int stage)
{
    const auto data = co_await ClassicLevelCatalogLogic::EnsureClassicDataAsync(mode);
    ClassicLevelCatalogLogic::TryRefreshRemoteLevelCatalog(); // checks for newer levels, for later stages
    co_return ChooseLevel(data, mode, stage);
}

void ClassicLogic::ProcessClassicDeathStage(ENumGameMode mode, int stage)
{
    // ChooseLevel reads this number for later stages. A new loss overwrites it, even with a lower
    // stage, so the difficulty follows the latest result and not the best one.
    App::LocalStorage->SetData(DeathKey(mode), stage);
    App::LocalStorage->Save();
    LogKit::I(Format("[ClassicLogic] Record death stage: mode={0}, stage={1}", mode, stage));
}

int ClassicLogic::CalculateEndlessReward(int baseReward, float growthNumber, int passedStage)
{
    if (baseReward <= 0 || passedStage <= 0)
        return 0;
    // Grows with the logarithm of the stage. With a base of 10 and a growth of 0.5, stage 1 gives
    // 10, as log2(1) is 0, and stage 4 gives (2 * 0.5 + 1) * 10 = 20.
    float reward = (float(std::log2(passedStage)) * growthNumber + 1) * float(baseReward);
    // NaN, infinity and anything up to 1 become 1, so a strange growth number in the config still
    // pays something. The upper limit keeps the conversion to int in range.
    return reward > 1 && std::isfinite(reward) ? int(std::nearbyint(std::min(reward, 1e9f))) : 1;
}

int ClassicLogic::CalculateEndlessReward(const InGameData& game)
{
    const RemoteEndlessRewardConfig& config = RemoteConfigManager::Instance().endlessReward;
    // Other modes have the base 0, which makes the reward of each stage, and so the sum, 0.
    int base = game.Mode == ENumGameMode::Hard     ? config.hard
               : game.Mode == ENumGameMode::Normal ? config.normal
               : game.Mode == ENumGameMode::Easy   ? config.easy
                                                   : 0;
    constexpr int MaxStage = 10'000, MaxReward = 1'000'000'000; // beyond any real game
    // The sum needs the wider type: 10,000 stages of up to 1e9 each don't fit into an int. With a
    // base of 10, a growth of 0.5 and a game at stage 4, it is 10 + 15 + 18 + 20 = 63.
    long long reward = 0;
    for (int stage = 1; stage <= std::min(game.Stage, MaxStage); ++stage)
        reward += CalculateEndlessReward(base, config.growth_number, stage);
    return int(std::min<long long>(reward, MaxReward));
}

// ---- Start of a stage

// nullopt if there is no level, or if it can't be cleared.
static std::optional<TileGenerator::Stage> StageOf(ENumGameMode mode,
                                                   const std::optional<ClassicStageSelection>& chosen)
{
    const ModeConfig* config = ConfigManager::Instance().GetModeConfig(mode);
    if (!config || !chosen)
        return {};
    const GridConfig& grid = config->gridConfig;
    const TileStyle& style = ConfigManager::Instance().CurrentTileStyle();
    // Initial tiles in the mode's config take the place of the chosen level's tiles. Even then a
    // level must have been chosen, as its name, pool and data version go into the result.
    std::optional<Board> board = config->initialTiles.empty()
                                     ? TileGenerator::GenerateTiles(*chosen->level, grid, style)
                                     : TileGenerator::GenerateTiles(*config);
    if (!board || board->CheckLeftCount() == 0 || board->HasUnpairedTile())
        return {};
    return TileGenerator::Stage{
        grid, *board, mode, chosen->level->levelInfo->name, chosen->poolName, chosen->data->ver};
}

// If the level can't be used, a shipped level replaces it, or else a built-in spare one.
Future<std::optional<TileGenerator::Stage>> ClassicLogic::GenerateStage(InGameData game) const
{
    // `game` is passed by value because this coroutine can be suspended; a reference might outlive
    // the caller's object.
    if (auto stage = StageOf(game.Mode, co_await GetStageData(game.Mode, game.Stage)))
        co_return stage;
    LogKit::E(Format("[TileGenerator] GenerateTiles失败：获取关卡数据失败 stage:{0}", game.Stage));
    const auto shipped = co_await ClassicLevelCatalogLogic::LoadShippedClassicDataAsync(game.Mode);
    // The same selection runs again on the shipped data, with the same stage and last loss, so the
    // difficulty rules still apply.
    if (auto stage = StageOf(game.Mode, ChooseLevel(shipped, game.Mode, game.Stage)))
        co_return stage;
    co_return TileGenerator::FallbackStage(game.Mode);
}

// Shows the top score to beat at the start of a new game.
float ClassicLogic::ShowStageIntro(const InGameData& game) const
{
    const ModeTopData* top = TopData(game.Mode);
    // Returns 0 without opening the view unless stage 1 of a new game begins and there is a score
    // to beat.
    if (!top || top->allTimeTopScore == 0 || game.StartPath != EStartPath::Play || game.Stage != 1 ||
        StatisticsManager::BPlay() == 0)
        return 0;
    EModeScoreType type = top->NextRecordToBeat();
    App::UI->OpenAsync<ClassicTopScoreView>({.type = type, .score = top->ScoreOf(type)});
    return 0.1f;
}

bool ClassicLogic::ShowUnlock()
{
    return JourneyLogic::CheckShowUnlock();
}

// ---- The running game

std::optional<GameStyleLogic::SaveKeys> ClassicLogic::Keys() const
{
    return SaveKeys{PrefsDefines::InGameData, PrefsDefines::GridData};
}

bool ClassicLogic::HasMode(ENumGameMode mode) const
{
    return mode == ENumGameMode::Easy || mode == ENumGameMode::Normal || mode == ENumGameMode::Hard;
}

ModeTopData* ClassicLogic::TopData(ENumGameMode mode) const
{
    return PlayerData::Instance().GetModeTopData(mode);
}

static void ProcessClassicClearStage(ENumGameMode mode, int stage)
{
    // The stored stage only ever rises. Clearing stage 3 after stage 8 was once reached leaves 8,
    // on which FindInSequence relies.
    if (PlayerData::ClearedStage(mode) >= stage)
        return;
    App::LocalStorage->SetData(Format(PrefsDefines::ClassicClearedStage, mode), stage);
    App::LocalStorage->Save();
}

// Deletes the saved board: a player who quits before the next stage has started gets a new one.
static void SaveNextStage(InGameData game)
{
    // `game` is a copy, so the running game of the caller keeps its stage number; only the saved
    // state moves on.
    ++game.Stage;
    App::LocalStorage->DeleteKey(PrefsDefines::GridData);
    game.SaveData(PrefsDefines::InGameData);
}

void ClassicLogic::ProcessStageClear(InGameData& game)
{
    float multiplier = ConfigManager::Instance().GetModeConfig(game.Mode)->modeScoreMultiplier;
    // The clamp keeps the conversion to int in range. Halves are rounded to the even number by
    // default: stage 7 with a multiplier of 1.5 gives 10.5 and scores 10.
    int score = int(std::nearbyint(std::clamp(float(game.Stage) * multiplier, 0.f, 1e6f)));
    // Has to come before UpdateLevelMode, which is given the cleared stages as they are stored.
    ProcessClassicClearStage(game.Mode, game.Stage);
    PlayerData::Instance().GetModeTopData(game.Mode)->CheckOnceCareerTopStage(game.Stage);
    StatisticsManager::UpdateBLevel();
    StatisticsManager::UpdateLevelMode(PlayerData::ClearedStage(ENumGameMode::Easy),
                                       PlayerData::ClearedStage(ENumGameMode::Normal),
                                       PlayerData::ClearedStage(ENumGameMode::Hard));
    GameLogic::Instance().AddScore(score);
    JourneyLogic::UpdateJourneyUnlock();
    GameLogic::Instance().CountStageClear(game);
    App::UI->OpenAsync<StageResultView>(
        {.score = score, .label = App::UI->GetUI<GameSceneView>()->StageLabel()});
    // Comes last, so that changes which the calls above make to `game` are part of what is saved.
    SaveNextStage(game);
}

void ClassicLogic::ProcessCareerOver(InGameData& game)
{
    // The loss is stored before the player is offered to go on, so it doesn't wait for the answer.
    ProcessClassicDeathStage(game.Mode, game.Stage);
    GameLogic::Instance().OfferRelive(game);
}

// New records are shown in CareerArchievementView, all other results in CareerResultView.
static bool HasBrokenRecord(const InGameData& game)
{
    return game.GetBreakRecordType() != EModeScoreType::None;
}

void ClassicLogic::ProcessCareerLost(InGameData& game)
{
    // The coins are booked under the name of the view that ProcessCareerFail opens. Both methods
    // ask HasBrokenRecord, and a change to one choice has to be made in the other.
    const char* scene = HasBrokenRecord(game) ? "CareerArchievementView" : "CareerResultView";
    game.PaidCoins = CalculateEndlessReward(game);
    // The event is sent only if there was a reward and CoinLogic accepted it.
    if (game.PaidCoins > 0 && CoinLogic::TryAddCoin(game.PaidCoins, scene, "endless_finish", ""))
        App::Event->DispatchEvent(EventDefines::OnCoinFlyChange, game.PaidCoins);
}

void ClassicLogic::ProcessCareerFail(InGameData& game)
{
    if (HasBrokenRecord(game))
        App::UI->OpenAsync<CareerArchievementView>();
    else
        App::UI->OpenAsync<CareerResultView>();
}

} // namespace game
