#include "Effects.h"
#include "Music.h"

// Writes the files into Music/ and Sound/ in the working directory.
int main()
{
    for (const auto& [name, sound] : Effects())
        sound.Save("Sound/" + name + ".ogg", 0.6);
    Music().Save("Music/main_bgm.ogg", 0.45);
}
