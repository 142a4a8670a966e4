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
    static constexpr float StrikeSeconds = 0.4f; // from the start of a hammer's strike until it hits

    void Play(Move move); // removes nothing if the move is illegal
    void Hammer(int id);

private:
    void ShowSlide(const Move& move);
    Task PlayRemoval(MoveResult result);
    Task FlyTogether(Ref<Tile> one, Ref<Tile> other);
    Task PlayHammer(HammerResult result);
    Task ProcessMagicMove(std::vector<MoveResult::Step> steps);

    void ShowUncovered(const std::vector<Piece>& pieces);

    // What to do after the animation of a move. CheckBoard disables input until then, except for Nothing.
    enum class EAfterMove { Nothing, EnableInput, StageClear, GameOver };
    EAfterMove CheckBoard(bool isMoving); // isMoving: the animation moves tiles that stay on the board
    void ProcessStageEnd(EAfterMove next);

    GameManager& Game() const { return *node.Get<GameManager>(); }
};

} // namespace game
