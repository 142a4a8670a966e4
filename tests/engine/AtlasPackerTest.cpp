#include "drawing/AtlasPacker.h"
#include <gtest/gtest.h>
#include <random>

namespace engine
{

static constexpr int Side = 256;

struct Guest
{
    AtlasPacker::Place place;
    int height;
};

static bool Overlap(const Guest& a, const Guest& b)
{
    return a.place.x < b.place.x + b.place.width && b.place.x < a.place.x + a.place.width &&
           a.place.y < b.place.y + b.height && b.place.y < a.place.y + a.height;
}

TEST(AtlasPackerTest, NoTwoEverOverlapAndRoomComesBack)
{
    std::mt19937 chance(1);
    AtlasPacker shelves(Side, Side);
    std::vector<Guest> guests;
    int refused = 0;
    for (int i = 0; i < 5000; ++i)
    {
        if (chance() % 5 < 2 && !guests.empty())
        {
            std::swap(guests[chance() % guests.size()], guests.back());
            shelves.GiveBack(guests.back().place);
            guests.pop_back();
            continue;
        }
        int width = 1 + int(chance() % 60), height = 1 + int(chance() % 40);
        auto place = shelves.Take(width, height);
        if (!place)
        {
            ++refused;
            continue;
        }
        Guest guest{*place, height};
        EXPECT_LE(place->x + width, Side);
        EXPECT_LE(place->y + height, Side);
        for (const Guest& other : guests)
            ASSERT_FALSE(Overlap(guest, other)) << "after " << i;
        guests.push_back(guest);
    }
    EXPECT_GT(refused, 0);
    for (const Guest& guest : guests)
        shelves.GiveBack(guest.place);
    EXPECT_TRUE(shelves.Take(Side, Side));
}

} // namespace engine
