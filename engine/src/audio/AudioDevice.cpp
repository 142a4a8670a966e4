#include "engine/audio/AudioDevice.h"

#include "audio/Mixer.h"
#include "engine/core/Log.h"
#include <SDL2/SDL.h>
#include <utility>

namespace engine
{

static void Fill(void*, Uint8* stereo, int bytes)
{
    TheMixer().Mix(reinterpret_cast<float*>(stereo), bytes / int(2 * sizeof(float)));
}

static SDL_AudioDeviceID Open()
{
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0)
        return 0;
    // Opening a device when there is none makes some system libraries print long error messages.
    if (SDL_GetNumAudioDevices(false) == 0)
        return SDL_SetError("this machine has no sound device"), 0;
    SDL_AudioSpec wanted{};
    wanted.freq = PlayingSound::Rate;
    wanted.format = AUDIO_F32SYS;
    wanted.channels = 2;
    wanted.samples = 512; // buffer of 12 ms
    wanted.callback = Fill;
    return SDL_OpenAudioDevice(nullptr, false, &wanted, nullptr, 0);
}

AudioDevice::AudioDevice() : _device(Open())
{
    TheMixer().isHeard = _device != 0;
    if (_device)
    {
        SDL_PauseAudioDevice(_device, false);
        TheMixer().speaker = [this](bool isNeeded) {
            if (isNeeded == bool(_device))
                return;
            if (_device)
                SDL_CloseAudioDevice(std::exchange(_device, 0));
            else if ((_device = Open()))
                SDL_PauseAudioDevice(_device, false);
            TheMixer().isHeard = _device != 0;
        };
    }
    else
        Log::Info(std::string("Sounds are not heard: ") + SDL_GetError());
}

AudioDevice::~AudioDevice()
{
    TheMixer().speaker = nullptr;
    if (_device)
        SDL_CloseAudioDevice(_device);
    TheMixer().isHeard = false;
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

} // namespace engine
