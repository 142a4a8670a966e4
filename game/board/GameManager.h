#pragma once

#include "framework/core/Names.h"
#include "game/board/BoardConfigs.h"
#include "game/board/props/PropConfig.h"
#include "game/board/rules/Board.h"
#include "game/flow/InGameData.h"

namespace game
{

class TileDragController;
class TileEliminationHandler;
class TileHighlightController;
class TileManager;

// The board of the open game screen. The rules decide (`board`); the parts beside it, on the same node, show it:
// TileManager its tiles, TileDragController what the finger does, TileEliminationHandler what becomes of it,
// TileHighlightController hints.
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

    // ---- Modes. In each, the board lies in the dark, and what can be chosen above it.
    bool IsMultipleSelectMode() const { return !_choice.empty(); }
    void EnterMultiSelectMode(std::vector<Move> moves); // several twins: the player picks one
    void ExitMultiSelectMode();                         // what had slid goes back
    const std::vector<Move>& Choice() const { return _choice; }

    bool IsHammerSelectMode() const { return _isHammerSelectMode; }
    void EnterHammerMode(bool mustStrike = false);
    void CancelHammerMode(); // the player thinks better of it, where he may
    void ExitHammerMode();

    bool IsHintStage() const { return _isHintStage; }
    void ShowHint(bool isFree); // a free one leaves the board light
    void StopHint();

    bool IsPropClickGuideStage() const { return _propClickGuideType != PropConfig::PropType::None; }
    void EnterPropClickGuideStage(PropConfig::PropType type);
    void ExitPropClickGuideStage();
    PropConfig::PropType PropClickGuideType() const { return _propClickGuideType; }

    bool IsInMask() const;

    // ---- What a move leads to
    bool isTileAction = false; // the board itself moves, or has come to its end: no press counts
    bool CanUseProps() const;
    bool CanShuffle() const;
    bool TryShuffle();
    std::string Save() const; // the text from which it can be restored

private:
    void OnStart() override;
    Task StartGameAsync(bool hasRestore);
    void Rest();
    bool TryRestoreBoard(const InGameData& game);
    Task DealIn();
    void ProcessAnimationEnd(const InGameData& game);
    void ShowScoreToBeat(const InGameData& game);
    void EnterMask();
    std::vector<int> EliminableTiles() const;

    Task _start;
    std::vector<Move> _choice;
    bool _isHammerSelectMode = false;
    bool _mustStrike = false;
    bool _isHintStage = false;
    PropConfig::PropType _propClickGuideType = PropConfig::PropType::None;
};

} // namespace game
