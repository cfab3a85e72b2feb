#pragma once

#include <optional>

namespace Zuvo::Games::Quillnap
{

/// What a line, pin or button was last drawn from. Comparing a few numbers is cheap, building a text is not: ask first, and
/// draw only when something has changed.
///
///     EggShown<std::tuple<int, bool>> _money;
///     if (_money.Changed({whole, isFull})) ...
///
/// Round fractions before they come in here, or a line is drawn anew all the time.
template <typename T>
class EggShown
{
public:
    bool Changed(const T& now)
    {
        if (_last == now)
            return false;
        _last = now;
        return true;
    }
    /// The next one counts as changed, whatever it is.
    void Reset() { _last.reset(); }

private:
    std::optional<T> _last;
};

}
