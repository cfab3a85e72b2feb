#pragma once

#include <set>

#include "base/Event.h"

namespace Zuvo::Games::Mystery
{

/// Seats whose lines this player doesn't want to read. The lines are kept, and come back.
class MutedSeats
{
public:
    bool Has(int seat) const { return _seats.contains(seat); }
    void Toggle(int seat)
    {
        if (!_seats.erase(seat))
            _seats.insert(seat);
        Changed.Raise();
    }
    Event<> Changed;

private:
    std::set<int> _seats;
};

}
