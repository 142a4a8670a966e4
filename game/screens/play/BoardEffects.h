#pragma once

#include "game/board/Tile.h"

namespace game
{

// Visual effects above the board: floating scores, praise, the line between a pair, hammer strikes.
class BoardEffects : public Component
{
public:
    BoardEffects();

private:
    Task ShowScore(int score, Vec2 position);
    Task Praise(int tier, Vec2 position);
    Task Connect(Ref<Tile> one, Ref<Tile> other, float seconds, float pullbackSeconds);
    void BurstPair(Vec2 one, Vec2 other);
    Task Burst(Vec2 world);
    Task ShowDirection(Vec2 world, TileDirection direction);
    void StrikeTiles(const std::vector<Ref<Tile>>& removed, const std::vector<Ref<Tile>>& reduced);
    Task Strike(Vec2 world);

    Vec2 FromBoard(Vec2 position) const { return node.ToLocal(_tilesContainer->ToWorld(position)); }
    float UpperEdge() const; // the board's upper edge, in coordinates of this node

    const Ref<Node> _board = Child("img_board_bg");
    const Ref<Node> _tilesContainer = Child("obj_tiles_container");
    const Ref<Node> _floatScore = Child("txt_float_score"); // hidden template for the floating scores
    const Ref<Node> _praise = Child("obj_congratulation");
    const Ref<Node> _connection = Child("img_connect");
    const Ref<Node> _arrow = Child("obj_arrow");
    const Ref<Node> _hammerStrike = Child("obj_hammer_strike"); // hidden template for the hammer strikes
    Task _connecting;
};

} // namespace game
