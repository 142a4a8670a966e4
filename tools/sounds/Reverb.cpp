#include "Sound.h"
#include <cmath>

// One delay line of the reverb.
struct DelayLine
{
    Tone buffer;         // ring buffer: each new sample overwrites the one just read
    double feedback;     // gain
    double filtered = 0; // state of the low-pass filter
};

// A feedback delay network: the outputs of all 16 delay lines are mixed and fed back into each.
Sound Reverb(const Sound& sound, double seconds)
{
    std::vector<DelayLine> lines;
    for (int samples : {661, 787, 919, 1061, 1193, 1321, 1453, 1607, 1777, 1931, 2111, 2297, 2503, 2719, 2953,
                        3217}) // primes, to avoid common resonances
        lines.push_back({Tone(samples), std::pow(0.001, samples / (seconds * SamplesPerSecond))});

    Sound reverb = sound;
    reverb.left.resize(sound.left.size() + size_t(seconds * SamplesPerSecond));
    reverb.right.resize(reverb.left.size());
    for (size_t at = 0; at < reverb.left.size(); ++at)
    {
        double all = 0;
        for (DelayLine& line : lines)
            all += line.buffer[at % line.buffer.size()];

        float* channels[] = {&reverb.left[at], &reverb.right[at]};
        double output[] = {0, 0};
        for (size_t i = 0; i < lines.size(); ++i)
        {
            DelayLine& line = lines[i];
            float& sample = line.buffer[at % line.buffer.size()];
            output[i % 2] += i & 2 ? sample : -sample;
            line.filtered += 0.4 * (line.feedback * (sample - all * 2 / lines.size()) - line.filtered);
            sample = *channels[i % 2] + line.filtered;
        }
        *channels[0] = output[0] / 3;
        *channels[1] = output[1] / 3;
    }
    return reverb;
}
