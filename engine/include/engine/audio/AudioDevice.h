#pragma once

namespace engine
{

// The audio output device. Create it before the first sound is loaded. It is closed while nothing is audible.
// Without it, or on a machine without a sound device, sounds are silent but take their usual time.
class AudioDevice
{
public:
    AudioDevice();
    ~AudioDevice();
    AudioDevice(const AudioDevice&) = delete;

private:
    bool SetOpen(bool isOpen); // returns whether the device is open

    unsigned _device = 0;
    unsigned long _nextAttempt = 0; // to open it, in ms of SDL's clock
};

} // namespace engine
