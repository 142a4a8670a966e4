#pragma once

#include "framework/core/Singleton.h"
#include "game/board/BoardConfigs.h"
#include "game/board/rules/Piece.h"
#include "game/flow/GameStyleLogic.h"

namespace game
{

// A player's first game: on a board made for it, a hand shows one move after the other. Then Classic begins.
class GuideLogic : public Singleton<GuideLogic>, public GameStyleLogic
{
public:
    GuideLogic();

    bool IsGuideCompleted() const; // at least once
    bool IsGuideActive() const;    // it is being played

    void StartGuide();
    void ForceStartGuide(ENumGameStyle gameStyle); // once more, from the settings; leads back to that style

    // ---- Its steps, each of which is one pair
    const GuideData* CurrentGuideStepData() const; // none: it is over, or another game is played
    bool CheckCanMove(const Piece* piece) const;   // now; in other games always
    void ProcessGuideHint() const;                 // shows the move
    void CheckGuideStepComplete(const Piece& gone);

    // Cleared or skipped. Ends the tutorial's game after so many seconds of joy, and leads on.
    void CompleteGuide(float pause = 2);

    bool IsLesson() const override { return true; }
    bool HasMode(ENumGameMode mode) const override { return mode == ENumGameMode::Guide; }
    Later<std::optional<TileGenerator::Stage>> GenerateStage(InGameData game) const override;
    void ProcessRemoval(const Piece& tile) override { CheckGuideStepComplete(tile); }
    void ProcessStageClear() override { CompleteGuide(); }
    void ProcessCareerOver() override { CompleteGuide(); }

private:
    void CreateGuideGame();
    Task ReOpenPlay(float pause);

    std::optional<ENumGameStyle> _fromGameStyle; // only when it is played again
    long long _startTimeSeconds = 0;
    Task _leaving;
};

} // namespace game
