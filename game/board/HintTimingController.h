#pragma once

#include "game/board/GameManager.h"

namespace game
{

// Shows hints when the player is idle: a beginner gets one free hint, and the tutorial demonstrates each of
// its moves. A touch ends the current hint.
class HintTimingController : public Component
{
private:
    void OnFrame(float seconds) override;
    bool IsPlayerIdle() const; // the board accepts input; no touch, no popup

    float GuideHintIntervalOf(const GuideData& step) const;
    void ShowFreeHint();

    const float _guideHintIntervalSeconds = Setting("guideHintIntervalSeconds", 3.0f);
    const float _firstForceGuideHintIntervalSeconds = Setting("firstForceGuideHintIntervalSeconds", 0.5f);
    const float _forceGuideHintIntervalSeconds = Setting("forceGuideHintIntervalSeconds", 0.1f);
    const float _freeHintIntervalSeconds = Setting("freeHintIntervalSeconds", 10.0f);
    float _idleSeconds = 0;
    bool _wasIdle = false;
};

} // namespace game
