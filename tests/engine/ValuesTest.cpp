/*
 * Pins down the results of random numbers, eases, curves and splines. No engine fixture is needed,
 * but the random generator is shared, so its tests seed it first. Exact comparisons guard values
 * that must not change, and the others allow for rounding.
 */
#include "engine/values/Curve.h"
#include "engine/values/Ease.h"
#include "engine/values/Random.h"
#include "engine/values/Vec2.h"
#include <algorithm>
#include <climits>
#include <cmath>
#include <gtest/gtest.h>
#include <map>

namespace engine
{

TEST(ValuesTest, SameSeedGivesTheSameNumbers)
{
    Random::Seed(7);
    // Int and Float draw in turn from one sequence, so an additional draw would shift the numbers
    // that follow.
    std::pair<int, float> known[]{{4, 1.81871223f}, {77, 2.55177736f}, {42, 7.82578278f}, {71, 3.64467907f}};
    for (auto [number, part] : known)
    {
        EXPECT_EQ(Random::Int(-3, 100), number);
        EXPECT_EQ(Random::Float(0, 8), part);
    }
}

TEST(ValuesTest, RandomIntsAreUniform)
{
    Random::Seed(1);
    std::map<int, int> times;
    for (int i = 0; i < 60000; ++i)
        ++times[Random::Int(1, 7)];
    ASSERT_EQ(times.size(), 6);
    for (auto [number, count] : times)
        EXPECT_NEAR(count, 10000, 400) << number;
    // An empty range gives its bound. The range in the next line is wider than an int can hold.
    EXPECT_EQ(Random::Int(5, 5), 5);
    EXPECT_LT(Random::Int(INT_MIN, INT_MAX), INT_MAX);
}

TEST(ValuesTest, EasesGoFromZeroToOne)
{
    std::vector<Ease> eases{Linear, InQuad,  OutQuad,   InOutQuad, InCubic, OutCubic,
                            InSine, OutSine, InOutSine, InBack,    OutBack, Overshoot(3)};
    for (size_t i = 0; i < eases.size(); ++i)
    {
        EXPECT_NEAR(eases[i](0), 0, 1e-6f) << i;
        EXPECT_NEAR(eases[i](1), 1, 1e-6f) << i;
    }
    EXPECT_NEAR(InBack(0.42f), -0.1f, 0.001f); // overshoots backwards by 10 %
}

TEST(ValuesTest, CurveInterpolatesItsKeys)
{
    Curve curve{.keys = {{.time = 1, .value = 10}, {.time = 3, .value = 20}, {.time = 4, .value = 0}}};
    EXPECT_EQ(curve(0), 10);
    EXPECT_EQ(curve(1), 10);
    EXPECT_NEAR(curve(2), 15, 0.001f);
    // Here t = (1.5 - 1) / (3 - 1) = 0.25, so the eased part is 0.1875 - 0.03125 = 0.15625.
    EXPECT_NEAR(curve(1.5f), 10 + 10 * 0.15625f, 0.001f); // 3t^2 - 2t^3
    EXPECT_EQ(curve(9), 0);

    curve.after = Curve::WrapMode::Loop;
    // The keys span 1 to 4, so looping takes time 5 back to 2. PingPong runs backwards instead:
    // 5.5 becomes 4 - 1.5 = 2.5.
    EXPECT_NEAR(curve(4 + 1), curve(2), 0.001f);
    curve.after = Curve::WrapMode::PingPong;
    EXPECT_NEAR(curve(4 + 1.5f), curve(2.5f), 0.001f);
    // An infinite slope makes a step: the value stays at 10 until the next key at time 3.
    curve.keys[0].slopeOut = INFINITY;
    EXPECT_EQ(curve(2.9f), 10);
    EXPECT_EQ(Curve()(5), 0);

    // Both slopes match the straight line from 0 to 2, so uneven weights must not bend it.
    Curve line{.keys = {{.slopeOut = 2, .weightOut = 0.9f},
                        {.time = 1, .value = 2, .slopeIn = 2, .weightIn = 0.5f}}};
    EXPECT_NEAR(line(0.3f), 0.6f, 0.001f);
}

TEST(ValuesTest, SplineHasConstantSpeed)
{
    // The legs are 100 and 1000 long. Giving both the same share of time would make the steps very
    // uneven.
    std::vector<Vec2> points{{0, 0}, {100, 0}, {100, 1000}};
    EXPECT_EQ(PointOnSpline(points, 0), points[0]);
    EXPECT_NEAR(Length(PointOnSpline(points, 1) - points[2]), 0, 0.01f);
    std::vector<float> steps;
    for (int i = 1; i <= 50; ++i)
        steps.push_back(Length(PointOnSpline(points, i / 50.f) - PointOnSpline(points, (i - 1) / 50.f)));
    auto [least, most] = std::ranges::minmax(steps);
    EXPECT_GT(least, 0.8f * most);
    EXPECT_EQ(PointOnSpline({}, 0.5f), (Vec2{}));
    EXPECT_EQ(PointOnSpline({{3, 4}}, 0.5f), (Vec2{3, 4}));
    // A path without length must not lead to a division by zero.
    EXPECT_EQ(PointOnSpline({{3, 4}, {3, 4}}, 0.5f), (Vec2{3, 4}));
}

} // namespace engine
