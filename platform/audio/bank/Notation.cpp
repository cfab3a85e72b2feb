#include "platform/audio/bank/Notation.h"

#include <algorithm>

namespace Zuvo::Platform::SoundBank
{

Sound Drone(double seconds, std::initializer_list<SteadyNote> notes)
{
    Sound s = Silence(seconds);
    for (const SteadyNote& note : notes)
        s.Mix(Tone(note.Wave, seconds, note.Hz, note.Amp));
    return s;
}

Sound Rising(Sound s)
{
    return Swelling(std::move(s), [](double part) { return part; });
}

Sound Decaying(Sound s, double seconds)
{
    return Shaped(std::move(s), [=](double t) { return exp(-t / seconds); });
}

Sound Reversed(Sound s)
{
    std::ranges::reverse(s.Samples);
    return s;
}

Sound Driven(Sound s, double drive)
{
    for (float& sample : s.Samples)
        sample = std::tanh(static_cast<float>(drive) * sample);
    return s;
}

std::vector<std::pair<int, double>> Numbered(std::span<const double> values)
{
    std::vector<std::pair<int, double>> numbered;
    for (const double value : values)
        numbered.emplace_back(static_cast<int>(numbered.size()), value);
    return numbered;
}

std::vector<std::pair<int, double>> Numbered(std::initializer_list<double> values)
{
    return Numbered(std::span(values.begin(), values.size()));
}

}
