/*
 * Keeps the score, the records and the praise of the running game. A move is counted in RecordMove
 * and displayed separately by ShowRemoveTileScoreUI, which gets the returned praise tier. AddScore
 * does both at once and also takes negative values, as for an undo.
 */
#include "framework/App.h"
#include "game/flow/GameLogic.h"
#include "game/player/EventDefines.h"
#include "game/player/ModeTopData.h"
#include <algorithm>

// The part of GameLogic that counts points.
namespace game
{

using namespace EventDefines;

int GameLogic::RecordMove(const MoveResult& result)
{
    UndoRecord undo = result.undo;
    // Kept with the move so that UseUndo can subtract the same number of points.
    undo.undoScore = result.length;
    InGameData->Score += result.length;
    InGameData->UndoHistory.push_back(std::move(undo));
    CheckTopScore();
    App::Event->DispatchEvent(OnUndoChange);
    Style().ProcessRemoval(result.tile);
    if (result.length <= InGameData->TopRemoveTileScore)
        return 0;
    InGameData->TopRemoveTileScore = result.length;

    // Integer division gives one tier per 5 points, up to 3: a length of 4 gives 0, 12 gives 2,
    // and 15 or more gives 3.
    int praise = std::min(result.length / 5, 3);
    // Each tier is praised once: after a 7 (tier 1), a 9 is a new best but returns 0, while a 10
    // reaches tier 2.
    if (praise <= InGameData->CongratulationCount)
        return 0;
    return InGameData->CongratulationCount = praise;
}

void GameLogic::ShowRemoveTileScoreUI(int score, int praise, Vec2 position)
{
    if (!InGameData)
        return;
    App::Event->DispatchEvent(OnScoreShow, score, position);
    App::Event->DispatchEvent(OnScoreChange, InGameData->Score);
    ShowTopScore();
    if (praise && !Style().IsTutorial())
        App::Event->DispatchEvent(OnNewCongratulation, praise, position);
}

void GameLogic::AddScore(int score)
{
    if (!InGameData)
        return;
    InGameData->Score += score;
    CheckTopScore();
    App::Event->DispatchEvent(OnScoreChange, InGameData->Score);
    ShowTopScore();
}

ModeTopData* GameLogic::TopData() const
{
    // Style() needs a game, hence the test.
    return InGameData ? Style().TopData(InGameData->Mode) : nullptr;
}

void GameLogic::CheckTopScore()
{
    if (ModeTopData* top = TopData())
        InGameData->SetBreakRecordType(top->CheckIsTopScore(InGameData->Score));
}

void GameLogic::ShowTopScore()
{
    const ModeTopData* top = TopData();
    if (!top)
        return;
    EModeScoreType type = InGameData->GetBreakRecordType();
    if (top->ScoreOf(type) == 0) // no record was broken, or its period has ended since, e.g. at midnight
        type = top->NextRecordToBeat();
    App::Event->DispatchEvent(OnTopScoreChange, type, top->ScoreOf(type));
}

} // namespace game
