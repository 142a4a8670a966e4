#pragma once

#include "framework/core/Singleton.h"
#include "game/board/BoardConfigs.h"
#include "game/flow/GameStyleLogic.h"
#include "game/rules/Board.h"

namespace game
{

// The tutorial: on a fixed board, an animated hand shows one move after the other. Then Classic starts.
class GuideLogic : public Singleton<GuideLogic>, public GameStyleLogic
{
public:
    GuideLogic();

    bool IsGuideCompleted() const; // at least once
    bool IsGuideActive() const;    // the running game is the tutorial

    void StartGuide();
    void ForceStartGuide(ENumGameStyle gameStyle); // replay from the settings, then return to that style

    // ---- Steps; each is one pair
    const GuideData* CurrentGuideStepData() const; // nullptr: all done, or no tutorial is running
    std::optional<Move> CurrentMove() const;       // of the current step, as the animated hand shows it
    bool CheckCanMove(const Piece* piece) const;   // the tile of that move; without a slide, also its twin
    void ProcessGuideHint() const;                 // shows that move
    void CheckGuideStepComplete(const Piece& removed);

    // Called when the board is cleared or the tutorial is skipped. After `pause` seconds, the tutorial fades
    // out, and half a second later the next game or the menu opens.
    void CompleteGuide(float pause = 1);

    bool IsTutorial() const override { return true; }
    bool HasMode(ENumGameMode mode) const override { return mode == ENumGameMode::Guide; }
    Future<std::optional<TileGenerator::Stage>> GenerateStage(InGameData game) const override;
    void ProcessRemoval(const Piece& tile) override { CheckGuideStepComplete(tile); }
    void ProcessStageClear(InGameData&) override { CompleteGuide(); }
    void ProcessCareerOver(InGameData&) override { CompleteGuide(); }

private:
    void CreateGuideGame();
    Task ReOpenPlay(float pause);

    std::optional<ENumGameStyle> _fromGameStyle; // set only for a replay
    double _startTimeSeconds = 0;                // in Clock::Real() seconds
    Task _completion;
};

} // namespace game
