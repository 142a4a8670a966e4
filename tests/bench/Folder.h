#pragma once

#include <filesystem>

// Where the tests of the game run, so that their player finds its assets.
inline void GoToTheGamesTests()
{
    std::filesystem::current_path(std::filesystem::path(PROGRAM).parent_path() / "../../tests/game");
}
