#pragma once

#include "engine/tasks/Future.h"
#include "game/player/GameTypes.h"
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

// Interface for the rules of one game style, implemented by ClassicLogic, JourneyLogic and GuideLogic.
// GameLogic has the shared rules and selects the implementation, see GameLogic::LogicOf.
class GameStyleLogic
{
public:
    virtual ~GameStyleLogic() = default;

    virtual bool IsTutorial() const { return false; } // the tutorial: no praise, level analytics, props or ads

    // LocalStorage keys of the saved game and its board. std::nullopt: games of this style are not saved.
    struct SaveKeys
    {
        const char* game;
        const char* board;
    };
    virtual std::optional<SaveKeys> Keys() const { return {}; }
    virtual bool HasMode(ENumGameMode mode) const = 0;

    // The top scores of the mode. nullptr: this style has none.
    virtual ModeTopData* TopData(ENumGameMode) const { return nullptr; }

    // ---- Start of a stage
    // Builds the current stage of `game`. std::nullopt: its level can't be loaded.
    virtual engine::Future<std::optional<TileGenerator::Stage>> GenerateStage(InGameData game) const = 0;
    // Called before a new board starts, but not for a restored one.
    virtual void PrepareStage(InGameData& /*game*/) const {}
    // Shows an intro for the stage. Returns the seconds by which the tiles are delayed.
    virtual float ShowStageIntro(const InGameData& /*game*/) const { return 0; }

    // A result that was still pending when the app was closed; no move may be left on its board.
    virtual bool HasResult() const { return false; }
    virtual bool ShowResult() { return false; } // opens the result screen; false: the stage continues

    // Called when the tiles are in place. True: a popup was opened.
    virtual bool ShowUnlock() { return false; }       // announces a newly unlocked game style
    virtual bool ShowNewTileIntro() { return false; } // explains a tile type that is new to the player

    // ---- The running game
    virtual void ProcessRemoval(const Piece& /*tile*/) {} // a pair was removed
    virtual void ProcessStageClear(InGameData& game) = 0;
    virtual void ProcessReplay() {}                         // the player restarts the stage
    virtual void ProcessCareerOver(InGameData& game) = 0;   // no move is left
    virtual void ProcessCareerLost(InGameData& /*game*/) {} // the loss is final: settles rewards and counters
    virtual void ProcessCareerFail(InGameData& /*game*/) {} // opens the result screen of a lost game
};

} // namespace game
