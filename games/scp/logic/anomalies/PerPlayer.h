#pragma once

#include <vector>

#include "games/scp/logic/match/SitePlayer.h"

namespace Zuvo::Games::Scp::Logic
{

/// What an anomaly remembers of each player; the same fresh value for everybody it hasn't met.
template <class T>
class PerPlayer
{
public:
    PerPlayer() = default;
    explicit PerPlayer(const T& fresh) : _fresh(fresh) {}

    T& operator[](const SitePlayer& p)
    {
        const auto number = static_cast<size_t>(p.Number);
        if (number >= _values.size())
            _values.resize(number + 1, _fresh);
        return _values[number];
    }
    void Forget() { _values.clear(); }

private:
    T _fresh{};
    std::vector<T> _values;    ///< by player number
};

}
