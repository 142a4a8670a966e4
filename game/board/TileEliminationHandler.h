#pragma once

#include "game/board/GameManager.h"
#include "game/board/Tile.h"

namespace game
{

// Executes the player's moves: updates and saves the board at once, then animates the change. Usually the
// player can make the next move during the animation.
class TileEliminationHandler : public Component
{
public:
    void Play(Move move); // removes nothing if the move is illegal
    void Hammer(int id);

private:
    void ShowSlide(const Move& move);
    Task PlayRemoval(MoveResult outcome);
    Task FlyTogether(Ref<Tile> one, Ref<Tile> other);
    Task PlayHammer(HammerResult outcome);
    Task ProcessMagicMove(std::vector<MoveResult::Step> steps);

    void ShowUncovered(const std::vector<Piece>& pieces);

    // What happens after the animation of a move. Until then touches are ignored, except with PlayerGoesOn.
    enum class EAfterMove { Nothing, EnableInput, StageClear, GameOver };
    EAfterMove CheckBoard(bool isMoving);
    void ProcessStageEnd(EAfterMove follow);

    GameManager& Game() const { return *node.Get<GameManager>(); }
};

} // namespace game
