#include "Effects.h"
#include "Music.h"
#include <filesystem>

// sounds FOLDER: writes Music/ and Sound/ there.
int main(int, char** arguments)
{
    std::filesystem::path folder = arguments[1];
    std::filesystem::create_directories(folder / "Music");
    std::filesystem::create_directories(folder / "Sound");
    for (const auto& [name, sound] : Effects())
        sound.Save(folder / "Sound" / (name + ".ogg"), 0.6);
    Music().Save(folder / "Music" / "main_bgm.ogg", 0.2);
}
