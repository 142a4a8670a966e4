#pragma once

#include "game/board/GameManager.h"

namespace game
{

// Watches whether the player is at a loss: a beginner who does nothing for a while gets one hint for free, and
// the tutorial shows each of its moves. A touch ends whatever hint is shown.
class HintTimingController : public Component
{
public:
    bool IsHintFresh() const { return _hintSeconds > 0 && _hintSeconds < 0.8f; }

private:
    void OnFrame(float seconds) override;
    bool IsPlayerFree() const; // to play, and undisturbed

    void ShowFreeHint();

    const float _guideHintIntervalSeconds = Setting("guideHintIntervalSeconds", 3.0f);
    const float _forceGuideHintIntervalSeconds = Setting("forceGuideHintIntervalSeconds", 0.5f);
    const float _freeHintIntervalSeconds = Setting("freeHintIntervalSeconds", 10.0f);
    float _idleSeconds = 0, _hintSeconds = 0;
    bool _wasFree = false;
};

} // namespace game
