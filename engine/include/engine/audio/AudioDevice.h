#pragma once

namespace engine
{

// The audio output device, open for the lifetime of this object. Create it before the first sound is loaded.
// Without it, or on a machine without a sound device, sounds are silent but take their usual time.
class AudioDevice
{
public:
    AudioDevice();
    ~AudioDevice();
    AudioDevice(const AudioDevice&) = delete;

private:
    unsigned _device;
};

} // namespace engine
