/*
 * Handles the props of a running game. A use first checks whether the board allows it, then
 * TryUseProp makes sure the player owns the prop, and ConsumeProp reports and deducts it along
 * with the effect. The hammer splits this in two: EnterHammerMode secures the prop, and UseHammer
 * consumes it once a tile is chosen. Undo, shuffle and hammer change the board, so they end by
 * saving the game. The free hint bypasses the prop count.
 */
#include "framework/App.h"
#include "framework/ui/UIKit.h"
#include "game/board/GameManager.h"
#include "game/board/TileEliminationHandler.h"
#include "game/board/TileHighlightController.h"
#include "game/board/TileManager.h"
#include "game/flow/DEZIroReduvav.h"
#include "game/flow/GameLogic.h"
#include "game/player/CoinLogic.h"
#include "game/player/EventDefines.h"
#include "game/player/PlayerData.h"
#include "game/player/reports/StatisticsManager.h"
#include "game/screens/coins/FreeCoinsView.h"
#include "game/screens/coins/GameBuyItemView.h"
#include "game/services/AudioManager.h"
#include "game/services/VibrationManager.h"

// The part of GameLogic that uses, buys and reports props.
namespace game
{

using namespace EventDefines;

bool GameLogic::IsOfferedForAd(const GameProp& prop)
{
    return prop.DailyFreeAdLeftCount() > 0 && DEZIroReduvav::Instance().CanShowRewardAd();
}

// Returns true if the caller can use the prop now. If the player has none, offers it for an ad or coins in
// GameBuyItemView if IsOfferedForAd, else buys it with coins, or opens FreeCoinsView if there are too few.
// After a purchase in GameBuyItemView, `use` is called and checks everything again: if the stage has ended
// meanwhile, the player keeps the prop.
bool GameLogic::TryUseProp(GameProp& prop, void (GameLogic::*use)(), bool isBan)
{
    // The lock is tested before the ban, so a locked prop shows its unlock tip even when there is
    // nothing to use it on. Both tests come before the purchase, so neither case costs coins.
    if (!prop.CheckUnlockCondition())
    {
        App::Event->DispatchEvent(OnUnlockTipsShow, prop.PropType());
        LogKit::I(Format("{0} prop is not unlocked yet.", prop.PropName()));
        return false;
    }
    if (isBan)
    {
        LogKit::I(Format("{0} prop click is banned.", prop.PropName()));
        return false;
    }
    // A pending free use from the guide counts as owning the prop, even with a count of 0.
    if (prop.HasGuideFreeUse() || prop.Count() > 0)
        return true;
    if (IsOfferedForAd(prop))
    {
        // The view outlives this call, so the caller gets false and must stop. `use` later runs
        // the public method from its start, not from the point where it stopped.
        App::UI->OpenAsync<GameBuyItemView>(
            {.prop = prop.PropType(), .bought = [this, use] { (this->*use)(); }});
        return false;
    }
    if (!CoinLogic::TryBuyPropWithCoin(prop.PropType(), "GameSceneView", false))
    {
        App::UI->OpenAsync<FreeCoinsView>({.subPath = prop.PropName(), .price = prop.CoinPrice()});
        return false;
    }
    prop.GameBuyAdd("GameSceneView");
    return true;
}

// Call it once per successful use, while a game is running, because the report reads InGameData.
void GameLogic::ConsumeProp(GameProp& prop)
{
    GameManager::Instance->ExitPropClickGuideStage();
    // Reported before Use, so the logged count is the one before this use.
    StatisticsManager::LogUserActionPropUse(*InGameData, prop.PropName(), prop.Count());
    // Reads and clears the flag in one step: one use is reported as "revive", and those after it
    // as "level" until the flag is set again.
    prop.Use(1, std::exchange(_isHammerRelive, false) ? "revive" : "level");
}

void GameLogic::UseHint()
{
    if (!GameManager::Instance || !GameManager::Instance->CanUseProps())
        return LogKit::I("Cannot use hint now.");
    GameProp& prop = PlayerData::Instance().HintProp;
    if (!TryUseProp(prop, &GameLogic::UseHint))
        return;
    AudioManager::PlaySoundByName("use_hint");
    VibrationManager::PlayUseHintVibration();
    ConsumeProp(prop);
    GameManager::Instance->ShowHint(false);
}

void GameLogic::UseUndo()
{
    const Ref<GameManager> manager = GameManager::Instance;
    if (!manager || !manager->CanUseProps())
        return LogKit::I("Cannot use undo now.");
    GameProp& prop = PlayerData::Instance().UndoProp;
    // An empty history is passed as the ban, so nothing is sold that could not be used, and back()
    // below has a record.
    if (!TryUseProp(prop, &GameLogic::UseUndo, InGameData->UndoHistory.empty()))
        return;
    // The record is moved out first, since pop_back destroys the element.
    UndoRecord record = std::move(InGameData->UndoHistory.back());
    InGameData->UndoHistory.pop_back();
    manager->StopHint();
    // Takes back exactly what RecordMove added: a move worth 6 points is undone with -6.
    // TopRemoveTileScore and CongratulationCount stay as they are, so repeating the same move
    // earns no second praise.
    AddScore(-record.undoScore);
    manager->board.Undo(record);
    // Must follow board.Undo, as it shows the board with the restored pieces.
    manager->Tiles().ShowBoardAfterUndo();
    LogKit::I(Format("Undo完成 - 恢复了{0}个方块", record.tilesToRestore.size()));
    VibrationManager::PlayUseHintVibration();
    ConsumeProp(prop);
    App::Event->DispatchEvent(OnUndoChange);
    // Saved last, so that the stored game has the reduced score and no longer holds the undone
    // record.
    SaveGameData();
}

void GameLogic::UseShuffle()
{
    const Ref<GameManager> manager = GameManager::Instance;
    if (!manager || !manager->CanShuffle())
        return LogKit::I("Cannot use shuffle now.");
    GameProp& prop = PlayerData::Instance().ShuffleProp;
    // Works on a copy: the live board stays unchanged if the shuffle fails or the player doesn't
    // get the prop. When the method runs again after a purchase, it makes a new shuffle.
    Board shuffled = manager->board;
    const Board::ShuffleResult result = shuffled.Shuffle();
    // A locked prop skips this branch, even after an error, so that TryUseProp can show the unlock
    // tip.
    if (prop.CheckUnlockCondition() && !result.error.empty()) // before the player pays for it
    {
        LogKit::W(result.error);
        LogKit::I("Shuffle generation was rejected.");
        manager->ExitPropClickGuideStage(); // its mask would keep blocking other input
        return manager->Tiles().Refuse(manager->board.Pieces());
    }
    if (!TryUseProp(prop, &GameLogic::UseShuffle))
        return;
    LogKit::I(Format("[Shuffle] Committed board with {0} designed direct pairs.", result.pairs));
    manager->Shuffle(std::move(shuffled));
    ConsumeProp(prop);
    SaveGameData();
}

void GameLogic::EnterHammerMode()
{
    const Ref<GameManager> manager = GameManager::Instance;
    // Tested before CanUseProps, so that the mode can be canceled even while props are not usable.
    if (manager && manager->IsHammerSelectMode())
        return manager->CancelHammerMode();
    if (!manager || !manager->CanUseProps())
        return LogKit::I("Cannot use hammer now.");
    // Only makes sure that a hammer is available. It is deducted in UseHammer, when a valid tile
    // has been chosen.
    if (!TryUseProp(PlayerData::Instance().HammerProp, &GameLogic::EnterHammerMode))
        return;
    // Must be read before the guide stage is left, or the hammer mode would not learn that it was
    // started from the guide.
    bool isGuided = manager->IsPropClickGuideStage();
    manager->ExitPropClickGuideStage();
    manager->EnterHammerMode(isGuided);
}

// A hammer use can't be undone, so it clears the undo history.
void GameLogic::UseHammer(int tileId)
{
    if (!IsGameActive || !GameManager::Instance)
        return LogKit::I("Cannot use hammer now.");
    GameManager& manager = *GameManager::Instance;
    const Piece* piece = manager.board.Find(tileId);
    // An unknown id and a tile that can't be hammered both leave the prop and the mode untouched,
    // so the player can choose again. Only a tile that exists can show the refusal.
    if (!piece || !manager.CanHammer(*piece))
    {
        LogKit::I("Invalid tile for hammer.");
        if (piece)
            manager.Tiles().Refuse({piece});
        return;
    }
    ConsumeProp(PlayerData::Instance().HammerProp);
    manager.ExitHammerMode();
    manager.Elimination().Hammer(tileId);
    // Cleared before the event and the save, so that listeners and the stored game both see an
    // empty history.
    InGameData->UndoHistory.clear();
    App::Event->DispatchEvent(OnUndoChange);
    SaveGameData();
}

bool GameLogic::IsFreeHintStage() const
{
    constexpr int MaxFreeHintPlays = 4;
    // InGameData is tested first because Style() dereferences it. The limit is inclusive: a count
    // of 4 still gets the hint, 5 does not.
    return InGameData && !Style().IsTutorial() && StatisticsManager::BPlay() <= MaxFreeHintPlays;
}

void GameLogic::UseFreeHint()
{
    // IsFreeHintStage also ensures that InGameData is set for the report below.
    if (!IsFreeHintStage() || !IsGameActive || !GameManager::Instance)
        return LogKit::I("Hinting! Cannot use free hint now.");
    StatisticsManager::LogUserActionFreeHint(*InGameData);
    GameManager::Instance->ShowHint(true);
}

bool GameLogic::CanEnterPropClickGuide(PropConfig::PropType type) const
{
    using enum PropConfig::PropType;
    const GameProp* prop = PlayerData::Instance().GetProp(type);
    if (!prop || !InGameData || !prop->HasGuideFreeUse() || !prop->CheckUnlockCondition())
        return false;
    const bool isJourney = InGameData->GameStyle == ENumGameStyle::Journey;
    // Undo is introduced only in Journey, and only once there is a move to take back.
    if (type == Undo)
        return isJourney && !InGameData->UndoHistory.empty();
    // Shuffle is introduced only outside Journey. Other types, such as the hint, pass here in
    // either case.
    return type != Shuffle || !isJourney;
}

bool GameLogic::TryEnterPropClickGuide(PropConfig::PropType type)
{
    if (!GameManager::Instance || !CanEnterPropClickGuide(type))
        return false;
    // The stage lasts until the prop is consumed, the hammer mode begins or a shuffle is rejected.
    GameManager::Instance->EnterPropClickGuideStage(type);
    return true;
}

} // namespace game
