#pragma once

namespace engine
{

// The loudspeaker, as long as it lives; it comes before the first sound. Without one, or where the machine has
// none, sounds take their time and nobody hears them.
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
