/*
 * Opens the sound device with SDL and feeds it from the mixer. SDL calls FillBuffer from its own
 * thread, while the mixer can close and reopen the device through setDeviceOpen, which stays unset
 * if the first attempt fails.
 */
#include "engine/audio/AudioDevice.h"

#include "audio/Mixer.h"
#include "engine/host/Log.h"
#include <SDL2/SDL.h>
#include <utility>

namespace engine
{

static void FillBuffer(void*, Uint8* stereo, int bytes)
{
    // A frame is two floats, 8 bytes, so 4096 bytes are 512 frames.
    TheMixer().Mix(reinterpret_cast<float*>(stereo), bytes / int(2 * sizeof(float)));
}

static SDL_AudioDeviceID Open()
{
    // Opening a device when there is none makes some system libraries print long error messages.
    const int count = SDL_GetNumAudioDevices(false);
    if (count == 0)
        SDL_SetError("this machine has no sound device");
    if (count <= 0)
        return 0;
    SDL_AudioSpec wanted{};
    wanted.freq = PlayingSound::Rate;
    wanted.format = AUDIO_F32SYS;
    wanted.channels = 2;
    wanted.samples = 512; // buffer of 12 ms
    wanted.callback = FillBuffer;
    const SDL_AudioDeviceID device = SDL_OpenAudioDevice(nullptr, false, &wanted, nullptr, 0);
    if (device) // otherwise this would replace the error message
        SDL_PauseAudioDevice(device, false);
    return device;
}

AudioDevice::AudioDevice()
{
    SDL_InitSubSystem(SDL_INIT_AUDIO);
    if (SetOpen(true))
        TheMixer().setDeviceOpen = [this](bool isOpen) { return SetOpen(isOpen); };
    else
        Log::Info(std::string("Sounds are not heard: ") + SDL_GetError());
}

AudioDevice::~AudioDevice()
{
    // Cleared first, as the callback holds a pointer to this object.
    TheMixer().setDeviceOpen = nullptr;
    SetOpen(false);
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

bool AudioDevice::SetOpen(bool isOpen)
{
    constexpr unsigned long RetryAfter = 1000; // ms
    if (!isOpen && _device)
        SDL_CloseAudioDevice(std::exchange(_device, 0));
    // After a failed attempt, requests within the next second return false at once, without asking
    // the system again.
    if (isOpen && !_device && SDL_GetTicks64() >= _nextAttempt && !(_device = Open()))
        _nextAttempt = SDL_GetTicks64() + RetryAfter;
    return _device != 0;
}

} // namespace engine
