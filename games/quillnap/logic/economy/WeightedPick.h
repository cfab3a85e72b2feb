#pragma once

#include <iterator>

namespace Zuvo::Games::Quillnap::Logic
{

/// The slot that u in 0..1 falls on when each takes room by its weight; -1 when none has any.
template <typename Weights>
constexpr int PickWeighted(double u, const Weights& weights)
{
    double left = 0.0;
    for (double weight : weights)
        left += weight;
    left *= u;
    int last = -1, slot = 0;
    for (double weight : weights)
    {
        left -= weight;
        if (left < 0.0)
            return slot;
        if (weight > 0.0)
            last = slot;
        ++slot;
    }
    return last;
}

/// A slot's share of all weights; 0 outside the table.
template <typename Weights>
constexpr double ShareOf(int slot, const Weights& weights)
{
    if (slot < 0 || slot >= static_cast<int>(std::size(weights)))
        return 0.0;
    double sum = 0.0;
    for (double weight : weights)
        sum += weight;
    return sum > 0.0 ? weights[slot] / sum : 0.0;
}

}
