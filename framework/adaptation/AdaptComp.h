#pragma once

#include "framework/core/UsingEngine.h"

namespace game
{

// Keeps its node inside the safe area, away from the notch and system bars. Called by SafeAreaSizer.
class AdaptComp : public Component
{
public:
    enum class AdaptType { Up, Down, All, None };

    // All in canvas units.
    void Adapt(float top, float bottom, float left, float right);
    void AdaptSides(float left, float right); // only with "adaptPad"

private:
    const AdaptType _type = Setting("type", AdaptType::Up);
    const bool _adaptPad = Setting("adaptPad", false); // also the left and right edges
};

} // namespace game
