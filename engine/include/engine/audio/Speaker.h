#pragma once

namespace engine
{

// Opens the loudspeaker for as long as it lives; make it before the first sound. Without it, or on a machine
// without a loudspeaker, sounds take their time in silence.
class Speaker
{
public:
    Speaker();
    ~Speaker();
    Speaker(const Speaker&) = delete;

private:
    unsigned _device;
};

} // namespace engine
