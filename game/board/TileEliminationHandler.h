#pragma once

#include "game/board/GameManager.h"
#include "game/board/Tile.h"

namespace game
{

// Carries out the player's moves. The rules change the board at once, and so it is saved; this shows the
// change, while the player may already go on.
class TileEliminationHandler : public Component
{
public:
    void Play(Move move); // nothing happens when the rules don't allow it
    void Hammer(int id);

private:
    void ShowSlide(const Move& move);
    Task PlayRemoval(Outcome outcome);
    Task FlyTogether(Ref<Tile> one, Ref<Tile> other);
    Task PlayHammer(HammerOutcome outcome);
    Task ProcessMagicMove(std::vector<Outcome::Step> steps);

    void ShowUncovered(const std::vector<Piece>& pieces);

    // What follows a move, once it has been shown. Presses don't count until then, except with PlayerGoesOn.
    enum class EFollow { PlayerGoesOn, BoardMoves, StageClear, GameOver };
    EFollow HoldBoard(bool isMoving);
    void ProcessStageEnd(EFollow follow);

    GameManager& Game() const { return *node.Get<GameManager>(); }
};

} // namespace game
