#include "engine/core/Curve.h"
#include "engine/core/Vec2.h"
#include <algorithm>

namespace engine
{

float Curve::operator()(float time) const // straight here
{
    for (size_t i = 1; i < keys.size(); ++i)
        if (time < keys[i].time)
            return Mix(keys[i - 1].value, keys[i].value,
                       std::max(0.f, (time - keys[i - 1].time) / (keys[i].time - keys[i - 1].time)));
    return keys.back().value;
}

} // namespace engine
