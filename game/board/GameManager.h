#pragma once

#include "framework/core/UsingEngine.h"
#include "game/board/BoardConfigs.h"
#include "game/player/InGameData.h"
#include "game/player/PropConfig.h"
#include "game/rules/Board.h"

namespace game
{

class TileDragController;
class TileEliminationHandler;
class TileHighlightController;
class TileManager;

// Interaction mode. In all modes but None a mask dims the board, except for the tiles that can be selected.
enum class EBoardMode {
    None,
    MultiSelect, // the player selects one of several matching tiles
    Hammer,      // the player selects a tile for the hammer
    Hint,        // a hint is shown; free hints don't change the mode
    PropGuide    // the player is asked to try a new prop
};

// Starts stages and switches modes on the board of the open game screen. `board` has its state and rules;
// other components on the same node do the rest: TileManager manages the tile nodes, TileDragController
// turns touches into moves, TileEliminationHandler plays these on `board` and animates them, and
// TileHighlightController shows hints.
class GameManager : public Component
{
public:
    GameManager();

    static inline Ref<GameManager> Instance; // null while no game screen is open

    Board board;
    GridConfig gridConfig; // size and spacing of the board

    TileManager& Tiles() const;
    TileDragController& Drag() const;
    TileEliminationHandler& Elimination() const;
    TileHighlightController& Highlight() const;

    // ---- Modes
    EBoardMode Mode() const { return _mode; }
    bool IsInMask() const { return _mode != EBoardMode::None; }

    bool IsMultipleSelectMode() const { return _mode == EBoardMode::MultiSelect; }
    void EnterMultiSelectMode(std::vector<Move> moves);
    void ExitMultiSelectMode();   // slid tiles return to their cells
    void CancelMultiSelectMode(); // for touches that select no partner: the same, with a sound
    const std::vector<Move>& MultiSelectMoves() const { return _multiSelectMoves; }

    bool IsHammerSelectMode() const { return _mode == EBoardMode::Hammer; }
    // mustStrike: the player can't cancel. targets: ids of the only tiles to choose from; empty: all tiles.
    void EnterHammerMode(bool mustStrike = false, std::vector<int> targets = {});
    bool HasHammerTargets() const { return !_hammerTargets.empty(); }
    bool CanHammer(const Piece& piece) const;
    // False in the first half second with mustStrike: a double tap on a button must not strike a tile.
    bool IsHammerReady() const;
    void CancelHammerMode(); // no effect with mustStrike
    void ExitHammerMode();

    bool IsHintStage() const { return _mode == EBoardMode::Hint; }
    void ShowHint(bool isFree); // a free hint shows one move and doesn't dim the board
    void StopHint();
    // For touches beside the tiles. Keeps a paid hint for 0.8 seconds: a double tap must not end it.
    void CancelHint();

    bool IsPropClickGuideStage() const { return _mode == EBoardMode::PropGuide; }
    void EnterPropClickGuideStage(PropConfig::PropType type);
    void ExitPropClickGuideStage();
    PropConfig::PropType PropClickGuideType() const { return _guidedProp; }

    // ---- Moves and props
    bool isTileAction = false; // tiles move on their own, or the stage has ended: touches are ignored
    bool CanUseProps() const;
    bool CanShuffle() const;
    void Shuffle(Board shuffled); // after Board::Shuffle
    std::string Save() const;     // the board as JSON
    void DebugClearTiles();       // removes all tiles, as if the player had cleared the board

private:
    void OnStart() override;
    Task StartGameAsync(bool hasRestore);
    void AbortGame(const InGameData& game);
    void StopEverything();
    void ExitAllModes();
    bool TryRestoreBoard(const InGameData& game);
    Task DealIn(float pause);
    void ProcessAnimationEnd(const InGameData& game);
    void Enter(EBoardMode mode);
    bool Leave(EBoardMode mode); // false: another mode is active
    std::vector<int> EliminableTiles() const;

    Task _start;
    EBoardMode _mode = EBoardMode::None;
    double _modeStart = 0; // in Clock::Game() seconds
    std::vector<Move> _multiSelectMoves;
    bool _mustStrike = false;
    std::vector<int> _hammerTargets;
    PropConfig::PropType _guidedProp = PropConfig::PropType::None;
};

} // namespace game
