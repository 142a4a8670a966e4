/*
 * Opens the default audio device through SDL, whose audio thread then calls Fill for each buffer
 * and so pulls the sound out of the mixer. Without a device the game goes on, and `isHeard` tells
 * the mixer so.
 */
#include "engine/audio/Speaker.h"

#include "audio/Mixer.h"
#include "engine/core/Log.h"
#include <SDL2/SDL.h>

namespace engine
{

static void Fill(void*, Uint8* stereo, int bytes)
{
    // A stereo frame has two floats, 8 bytes, so 4096 bytes are 512 frames.
    TheMixer().Mix(reinterpret_cast<float*>(stereo), bytes / int(2 * sizeof(float)));
}

Speaker::Speaker()
{
    SDL_AudioSpec wanted{};
    wanted.freq = Sounding::Rate;
    wanted.format = AUDIO_F32SYS;
    wanted.channels = 2;
    wanted.samples = 512; // 12 ms
    wanted.callback = Fill;
    // With 0 as the allowed changes, SDL converts for other hardware, so Fill can rely on the
    // wanted format.
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) == 0)
        _device = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
    TheMixer().isHeard = _device != 0;
    // SDL opens devices paused.
    if (_device)
        SDL_PauseAudioDevice(_device, 0);
    else
        Log::Info(std::string("There is no sound: ") + SDL_GetError());
}

Speaker::~Speaker()
{
    if (_device)
        SDL_CloseAudioDevice(_device);
    TheMixer().isHeard = false;
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

} // namespace engine
