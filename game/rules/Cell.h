#pragma once

namespace game
{

// Grid coordinates on a board, from 0: x is the column from the left, y the row from the top.
struct Cell
{
    int x = 0, y = 0;

    friend constexpr Cell operator+(Cell a, Cell b) { return {a.x + b.x, a.y + b.y}; }
    friend constexpr Cell operator-(Cell a, Cell b) { return {a.x - b.x, a.y - b.y}; }
    friend constexpr Cell operator*(Cell a, int k) { return {a.x * k, a.y * k}; }
    friend constexpr Cell& operator+=(Cell& a, Cell b) { return a = a + b; }
    friend constexpr bool operator==(Cell, Cell) = default;

    void Fields(auto& field) { field("x", x), field("y", y); }
};

enum class TileDirection { None, Up, Down, Left, Right, LeftUp, RightUp, LeftDown, RightDown };

// Offset from a cell to its neighbor in that direction.
constexpr Cell OffsetOf(TileDirection towards)
{
    constexpr Cell steps[] = {{0, 0}, {0, -1}, {0, 1}, {-1, 0}, {1, 0}, {-1, -1}, {1, -1}, {-1, 1}, {1, 1}};
    return steps[int(towards)];
}

} // namespace game
