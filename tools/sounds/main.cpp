#include "Effects.h"
#include "Music.h"

// Writes into Music/ and Sound/ where it is started.
int main()
{
    for (const auto& [name, sound] : Effects())
        sound.Save("Sound/" + name + ".ogg", 0.6);
    Music().Save("Music/main_bgm.ogg", 0.45);
}
