#pragma once

#include "engine/core/Later.h"
#include "game/flow/GameTypes.h"
#include <optional>

namespace game
{

struct InGameData;
struct Piece;
class ModeTopData;

namespace TileGenerator
{
struct Stage;
}

// The rules of one style of game: see ClassicLogic, JourneyLogic and GuideLogic. GameLogic has those that all
// share, and chooses the style.
class GameStyleLogic
{
public:
    virtual ~GameStyleLogic() = default;

    virtual bool IsLesson() const { return false; } // without points, reports, props and advertisements

    // Where a running game is kept between two starts of the program; none: it isn't.
    struct SaveKeys
    {
        const char* game;
        const char* board;
    };
    virtual std::optional<SaveKeys> Keys() const { return {}; }
    virtual bool HasMode(ENumGameMode mode) const = 0;

    virtual ModeTopData* TopData(ENumGameMode) const { return nullptr; } // the bests that a game may beat

    // ---- A stage begins
    // The one that this game has come to. None: it can't be had, which is logged.
    virtual engine::Later<std::optional<TileGenerator::Stage>> GenerateStage(InGameData game) const = 0;
    virtual void PrepareStage(InGameData& /*game*/) const {}               // on a new board
    virtual float Announce(const InGameData& /*game*/) const { return 0; } // gives how long the tiles wait

    // Of a stage that had ended when the game was left, so that there may be nothing to play.
    virtual bool HasResult() const { return false; }
    virtual bool ShowResult() { return false; } // false: the player plays on

    // Once the tiles lie there. True: there was something.
    virtual bool ShowUnlock() { return false; } // more of the game has opened
    virtual bool ShowNews() { return false; }   // the player doesn't know these tiles yet

    // ---- Of the running game
    virtual void ProcessRemoval(const Piece& /*tile*/) {} // a pair has gone
    virtual void ProcessStageClear() = 0;
    virtual void ProcessReplay() {}       // the player begins the stage anew
    virtual void ProcessCareerOver() = 0; // no move is left
    virtual void ProcessCareerLost() {}   // and nothing of it can be continued
    virtual void ProcessCareerFail() {}   // shows how it has ended
};

} // namespace game
