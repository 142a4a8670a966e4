/*
 * Plays the box's animation in steps and spreads the rewards evenly around the centre.
 */
#include "game/screens/journey/GiftBoxAniView.h"

namespace game
{

float GiftBoxAniView::GetRewardEndPosition(size_t count, size_t index) const
{
    if (count < 2)
        return 0;
    // With a spacing of 293, two items end at -146.5 and 146.5. Three share a width of 512.75,
    // about 256 apart.
    float width = _spacing * (1 + 0.75f * float(count - 2));
    return width * (float(index) / float(count - 1) - 0.5f);
}

static Task Hop(Ref<UIPositionJsonPlayer> piece)
{
    piece->node.Show();
    piece->node.Play("hop");
    co_await piece->Play();
}

Task GiftBoxAniView::Open(Vec2 from, std::vector<Ref<UIPositionJsonPlayer>> pieces)
{
    constexpr float IntervalSeconds = 0.12f;
    _box->start = _box->PositionAt(from);
    co_await All(_box->Play(), node.Play("comes"));
    co_await node.Play("shakes");
    // Isn't awaited, so the pieces hop out while the box opens.
    node.Play("opens");
    std::vector<Task> hops;
    for (size_t i = 0; i < pieces.size(); ++i)
    {
        co_await Seconds(IntervalSeconds);
        pieces[i]->end.x = GetRewardEndPosition(pieces.size(), i);
        hops.push_back(Hop(pieces[i]));
    }
    co_await All(hops);
}

} // namespace game
