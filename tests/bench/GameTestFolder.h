#pragma once

#include <filesystem>

// Changes to the working directory of the game's tests, which GamePlayer needs to find the assets.
inline void EnterGameTestFolder()
{
    std::filesystem::current_path(std::filesystem::path(PROGRAM).parent_path() / "../../tests/game");
}
