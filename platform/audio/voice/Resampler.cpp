#include "platform/audio/voice/Resampler.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

namespace Zuvo::Platform
{

Resampler::Resampler(int fromRate, int toRate)
    : _fromRate(fromRate), _toRate(toRate), _step(static_cast<double>(fromRate) / toRate)
{
    if (fromRate < 1 || toRate < 1)
        throw std::out_of_range("A rate of no samples a second");
}

int Resampler::MaxOutput(int count) const
{
    return static_cast<int>(std::ceil((count + 1) / _step)) + 1;
}

int Resampler::Push(std::span<const int16_t> in, std::span<int16_t> out)
{
    if (in.empty())
        return 0;
    if (_fromRate == _toRate)
    {
        const size_t count = std::min(in.size(), out.size());
        std::ranges::copy(in.first(count), out.begin());
        return static_cast<int>(count);
    }
    if (!_primed)
    {
        _last = in[0];
        _pos = 0.0;
        _primed = true;
    }
    size_t written = 0;
    for (; _pos <= static_cast<double>(in.size()) && written < out.size(); _pos += _step)
    {
        const auto at = static_cast<size_t>(_pos);
        const int before = at == 0 ? _last : in[at - 1], after = in[std::min(at, in.size() - 1)];
        out[written++] = static_cast<int16_t>(std::nearbyint((_pos - static_cast<double>(at)) * (after - before) + before));
    }
    _last = in.back();
    _pos = std::max(0.0, _pos - static_cast<double>(in.size()));
    return static_cast<int>(written);
}

void Resampler::Reset()
{
    _pos = 0.0;
    _primed = false;
}

}
