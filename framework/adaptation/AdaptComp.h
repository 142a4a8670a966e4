#pragma once

#include "framework/core/Names.h"

namespace game
{

// Its node draws back from the edges of the screen, where notch and bars are.
class AdaptComp : public Component
{
public:
    enum class AdaptType { Up, Down, All, None };

    void Adapt(float top, float bottom, float left, float right); // canvas units

private:
    const AdaptType _type = Setting("type", AdaptType::Up); // which edges follow
    const bool _adaptPad = Setting("adaptPad", false);      // the sides, too
};

} // namespace game
