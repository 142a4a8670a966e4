/*
 * Fills a square with random rectangles, frees some of them again, and checks that no two ever
 * overlap or leave the square.
 */
#include "drawing/AtlasPacker.h"
#include <gtest/gtest.h>
#include <random>

namespace engine
{

static constexpr int Side = 256;

// Keeps the requested height beside the place, since Overlap needs it.
struct Allocation
{
    AtlasPacker::Place place;
    int height;
};

static bool Overlap(const Allocation& a, const Allocation& b)
{
    // Rectangles that only touch don't overlap: one from 0 to 10 and one starting at 10 fail the
    // test 10 < 10.
    return a.place.x < b.place.x + b.place.width && b.place.x < a.place.x + a.place.width &&
           a.place.y < b.place.y + b.height && b.place.y < a.place.y + a.height;
}

TEST(AtlasPackerTest, PlacesNeverOverlapAndAreReused)
{
    // The fixed seed repeats the same sequence in each run.
    std::mt19937 chance(1);
    AtlasPacker packer(Side, Side);
    std::vector<Allocation> allocations;
    int refused = 0;
    for (int i = 0; i < 5000; ++i)
    {
        if (chance() % 5 < 2 && !allocations.empty())
        {
            // Moves the chosen one to the end, where it is removed without shifting the others.
            std::swap(allocations[chance() % allocations.size()], allocations.back());
            packer.Free(allocations.back().place);
            allocations.pop_back();
            continue;
        }
        int width = 1 + int(chance() % 60), height = 1 + int(chance() % 40);
        auto place = packer.Allocate(width, height);
        if (!place)
        {
            ++refused;
            continue;
        }
        Allocation allocation{*place, height};
        EXPECT_LE(place->x + width, Side);
        EXPECT_LE(place->y + height, Side);
        for (const Allocation& other : allocations)
            ASSERT_FALSE(Overlap(allocation, other)) << "after " << i;
        allocations.push_back(allocation);
    }
    // Proves that the square was really full at times.
    EXPECT_GT(refused, 0);
    for (const Allocation& allocation : allocations)
        packer.Free(allocation.place);
    // Fits only if all freed places have merged into one.
    EXPECT_TRUE(packer.Allocate(Side, Side));
}

} // namespace engine
