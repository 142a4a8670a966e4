#pragma once

#include "GamePlayer.h"
#include "game/board/GameManager.h"

namespace game
{

// Plays Classic with a finger, or the tutorial when they know nothing.
class BoardPlayer : public GamePlayer
{
public:
    explicit BoardPlayer(Knows what = Knows::HowToPlay) : GamePlayer(what)
    {
        if (what == Knows::HowToPlay)
            Begin();
    }

    void Begin();   // a game, or goes on with the one that was left
    void Restart(); // the program, in the middle of the game

    void WaitForBoard(); // until it may be touched
    bool Finish();       // waits until the last move is over; false: the stage is, too

    void ClearStage(); // by good moves, and goes on to the next

    void FollowGuide(); // reads what is new, and tries the prop that the game points at
    void Play(const Move& move);
    void TapCell(Cell cell);

    static std::vector<Move> AllMovesOf(const Board& board);
    std::vector<Move> AllMoves() const { return AllMovesOf(TheBoard()); }
    Move AnyMove() const { return TheBoard().FindMoves(1).at(0); }
    Move GoodMove() const; // one after which most others are left

    // The rules, the tiles on the screen, and what is saved are the same board.
    void ExpectOneBoard() const;

    const Board& TheBoard() const { return GameManager::Instance->board; }
};

} // namespace game
