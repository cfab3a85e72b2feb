#include "engine/graphics/RenderScale.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace Zuvo
{

namespace
{

constexpr float Step = 0.1f;

// As shares of what a frame may take
constexpr double Late = 1.25;
constexpr double InTime = 1.1;
constexpr double Busy = 0.85;        ///< Once the main thread works for more than this, it is the one that makes frames late.
constexpr double NoGain = 0.03;

constexpr double Unhurried = 1.0 / 25;    ///< A frame that may take longer is in time at any size, and says nothing of the usual rate.

constexpr double JudgedEvery = 0.5;    // seconds
constexpr size_t FewestFrames = 5;     ///< The middle one of fewer may be one that built a world.
constexpr double Patience = 5.0, MostPatience = 80.0;

double Doubled(double patience)
{
    return std::min(patience * 2.0, MostPatience);
}

}

float RenderScale::Next(const Frame& last, float most)
{
    if (_most != most)
    {
        *this = {};
        _most = most;
    }
    if (last.Due > Unhurried)
        return Scale();
    _took.push_back(last.Worked > last.Seconds * Busy ? 1.0 : last.Seconds / last.Due);
    _seconds += last.Seconds;
    if (_seconds >= JudgedEvery && _took.size() >= FewestFrames)
    {
        const auto middle = _took.begin() + static_cast<std::ptrdiff_t>(_took.size() / 2);
        std::nth_element(_took.begin(), middle, _took.end());
        Judge(*middle, std::exchange(_seconds, 0.0));
        _took.clear();
    }
    return Scale();
}

float RenderScale::Scale() const
{
    return std::max(_most - Step * static_cast<float>(_steps), std::min(Least, _most));
}

void RenderScale::Judge(double took, double seconds)
{
    _rest -= seconds;
    _inTime = took <= InTime ? _inTime + seconds : 0.0;

    if (std::exchange(_isNew, false) && _last == Change::Smaller)
    {
        // A screen that shows fewer frames than are wanted, for one, is no faster with a smaller picture.
        if (std::abs(took - _tookBefore) < _tookBefore * NoGain)
        {
            Make(Change::Larger, took);
            _last = Change::None;
            _rest = std::exchange(_nextRest, Doubled(_nextRest));
            return;
        }
        _nextRest = Patience;
    }

    if (took > Late && _rest <= 0.0 && Scale() > Least)
    {
        if (_last == Change::Larger)
            _largerAfter = Doubled(_largerAfter);
        Make(Change::Smaller, took);
    }
    else if (_steps > 0 && _inTime >= _largerAfter)
    {
        if (_last == Change::Larger)
            _largerAfter = Patience;
        Make(Change::Larger, took);
    }
}

void RenderScale::Make(Change change, double took)
{
    _steps += change == Change::Smaller ? 1 : -1;
    _last = change;
    _isNew = true;
    _tookBefore = took;
    _inTime = 0.0;
}

}
