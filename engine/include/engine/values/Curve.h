#pragma once

#include <vector>

namespace engine
{

// An animation curve: keyframes with smooth (Bezier) interpolation between them. Can be used as an Ease.
struct Curve
{
    enum class WrapMode { Clamp, Loop, PingPong }; // outside the keys: clamp, loop or ping-pong

    struct Key
    {
        float time = 0, value = 0;
        float slopeIn = 0, slopeOut = 0;   // tangents; infinite: holds the value until the next key
        float weightIn = 0, weightOut = 0; // tangent lengths, relative to the time between keys; 0: 1/3

        void Fields(auto& field)
        {
            field("time", time), field("value", value);
            field("slopeIn", slopeIn), field("slopeOut", slopeOut);
            field("weightIn", weightIn), field("weightOut", weightOut);
        }
    };

    std::vector<Key> keys;
    WrapMode before = WrapMode::Clamp, after = WrapMode::Clamp;

    float operator()(float time) const;

    void Fields(auto& field) { field("keys", keys), field("before", before), field("after", after); }
};

} // namespace engine
