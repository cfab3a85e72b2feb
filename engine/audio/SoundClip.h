#pragma once

#include <memory>
#include <string>
#include <vector>

namespace Zuvo
{

/// A sound made in code, on one channel. Samples may exceed ±1: only the finished mix is clamped.
struct SoundClip
{
    std::string Name;
    int Rate = 22050;    ///< Samples a second.
    std::vector<float> Samples;

    double Seconds() const { return static_cast<double>(Samples.size()) / Rate; }
};

/// A cache keeps a clip for as long as it likes; what plays it keeps it until it is done.
using SoundClipPtr = std::shared_ptr<const SoundClip>;

}
