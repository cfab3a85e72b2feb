#pragma once

#include <array>
#include <cstdint>
#include <string>

#include "games/quillnap/texts/EggShown.h"

namespace Zuvo::Games::Quillnap
{

/// A text and the numbers that it depends on. Most of the time they are the same as before, and it isn't made anew.
class HudText
{
public:
    using Values = std::array<int64_t, 8>;

    template <typename Make>
    const std::string& Of(const Values& values, const Make& make)
    {
        if (_shown.Changed(values))
            _text = make();
        return _text;
    }
    const std::string& None()
    {
        _shown.Reset();
        _text.clear();
        return _text;
    }

private:
    EggShown<Values> _shown;
    std::string _text;
};

}
