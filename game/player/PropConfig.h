/*
 * Identifies props and coins by fixed numbers, with None as zero.
 */
#pragma once

namespace game::PropConfig
{

enum class PropType { None = 0, Hint = 101, Undo = 102, Hammer = 103, Shuffle = 104, Coin = 201 };

} // namespace game::PropConfig
