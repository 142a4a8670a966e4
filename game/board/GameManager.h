#pragma once

#include "framework/core/Names.h"
#include "game/board/BoardConfigs.h"
#include "game/board/rules/Board.h"
#include "game/flow/InGameData.h"
#include "game/flow/player/PropConfig.h"

namespace game
{

class TileDragController;
class TileEliminationHandler;
class TileHighlightController;
class TileManager;

// In each mode but None the board is dark, except for the tiles that can be chosen.
enum class EBoardMode {
    None,
    Choice,   // of one among several twins
    Hammer,   // of the tile that it strikes
    Hint,     // a move is shown
    PropGuide // a new prop wants to be tried
};

// The board of the open game screen. The rules decide (`board`); the parts beside it, on the same node, show
// it: TileManager has its tiles, TileDragController handles the finger, TileEliminationHandler shows the
// moves, TileHighlightController gives hints.
class GameManager : public Component
{
public:
    GameManager();

    static inline Ref<GameManager> Instance; // gone with the screen

    Board board;
    GridConfig gridConfig; // its shape

    TileManager& Tiles() const;
    TileDragController& Drag() const;
    TileEliminationHandler& Elimination() const;
    TileHighlightController& Highlight() const;

    // ---- Modes
    EBoardMode Mode() const { return _mode; }
    bool IsInMask() const { return _mode != EBoardMode::None; }

    bool IsMultipleSelectMode() const { return _mode == EBoardMode::Choice; }
    void EnterMultiSelectMode(std::vector<Move> moves);
    void ExitMultiSelectMode(); // tiles that had slid go back
    const std::vector<Move>& Choice() const { return _choice; }

    bool IsHammerSelectMode() const { return _mode == EBoardMode::Hammer; }
    void EnterHammerMode(bool mustStrike = false);
    void CancelHammerMode(); // nothing happens when the player must strike
    void ExitHammerMode();

    bool IsHintStage() const { return _mode == EBoardMode::Hint; }
    void ShowHint(bool isFree); // a free one leaves the board light
    void StopHint();

    bool IsPropClickGuideStage() const { return _mode == EBoardMode::PropGuide; }
    void EnterPropClickGuideStage(PropConfig::PropType type);
    void ExitPropClickGuideStage();
    PropConfig::PropType PropClickGuideType() const { return _guidedProp; }

    // ---- What a move leads to
    bool isTileAction = false; // the board itself moves, or has come to its end: no press counts
    bool CanUseProps() const;
    bool CanShuffle() const;
    bool TryShuffle();
    std::string Save() const; // the text from which it can be restored
    void DebugClearTiles();   // as if the player had taken all of them

private:
    void OnStart() override;
    Task StartGameAsync(bool hasRestore);
    void EndWithoutStage(const InGameData& game);
    void Rest();
    bool TryRestoreBoard(const InGameData& game);
    Task Begin(Task coming); // the player may touch the tiles once they have come
    void ProcessAnimationEnd(const InGameData& game);
    void Enter(EBoardMode mode);
    bool Leave(EBoardMode mode); // false: the board isn't in it
    std::vector<int> EliminableTiles() const;

    Task _start;
    EBoardMode _mode = EBoardMode::None;
    std::vector<Move> _choice;
    bool _mustStrike = false;
    PropConfig::PropType _guidedProp = PropConfig::PropType::None;
};

} // namespace game
