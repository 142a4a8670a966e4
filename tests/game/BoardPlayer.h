#pragma once

#include "GamePlayer.h"
#include "game/board/GameManager.h"

namespace game
{

// Plays Classic by touch input, or the tutorial with Knows::Nothing.
class BoardPlayer : public GamePlayer
{
public:
    explicit BoardPlayer(Knows what = Knows::HowToPlay) : GamePlayer(what)
    {
        if (what == Knows::HowToPlay)
            Begin();
    }

    void Begin();   // starts a new game, or continues the saved one
    void Restart(); // restarts the program and continues the game

    void WaitForBoard(); // until the board accepts touches
    bool FinishMove();   // waits until the last move is over; false: it has ended the stage

    void ClearStage(); // plays the stage to its end and waits for the next

    bool ClosePopup();  // closes a popup that has opened after the deal-in; false: there is none
    void FollowGuide(); // closes these popups, and uses the new prop if a guide asks for it
    void Play(const Move& move);
    void TapCell(Cell cell);
    static Vec2 WorldOf(Cell cell); // its center on the screen

    static std::vector<Move> AllMovesOf(const Board& board);
    std::vector<Move> AllMoves() const { return AllMovesOf(TheBoard()); }
    Move AnyMove() const { return TheBoard().FindMoves(1).at(0); }
    Move GoodMove() const; // the move that leaves the most other moves

    // Checks that the rules' board, the tiles on the screen and the saved board are the same.
    void ExpectConsistentBoard() const;

    const Board& TheBoard() const { return GameManager::Instance->board; }
};

void ShowBoard(const Board& board); // replaces the board of the running game

} // namespace game
