#pragma once

namespace Zuvo::Games::Mystery::Logic
{

/// Grave things need two taps: the first asks, the second does it. Times are seconds of any clock.
class TapConfirm
{
public:
    static constexpr double Window = 2.0;    ///< Seconds for which the first tap waits for the second.

    /// True for the second tap on the same thing.
    bool Tap(int id, double now)
    {
        if (id >= 0 && id == _asked && now <= _until)
        {
            Clear();
            return true;
        }
        _asked = id;
        _until = now + Window;
        return false;
    }
    void Clear() { _asked = -1; }

private:
    int _asked = -1;
    double _until = 0.0;
};

/// One tap on a spot keeps the player at work there, without a finger on the button: until they move or turn to something else, or
/// the server says that they no longer work.
class WorkLatch
{
public:
    static constexpr double TakenWithin = 1.5;    ///< Seconds the server has to confirm.
    static constexpr float Moved = 0.1f;          ///< A stick pushed further breaks it.

    void Start(int spot, double now)
    {
        _spot = spot;
        _taken = false;
        _since = now;
    }
    void Clear()
    {
        _spot = -1;
        _taken = false;
    }
    int Spot() const { return _spot; }

    /// Asked each frame. The focus is −1 for none; the server's spot is a number more than the spot's, 0 for none.
    bool Holds(int focus, float move, int serverSpot, double now)
    {
        if (_spot < 0)
            return false;
        if (move <= Moved && focus == _spot)
        {
            const bool isConfirmed = serverSpot == _spot + 1;
            _taken |= isConfirmed;
            if (isConfirmed || (!_taken && now - _since <= TakenWithin))
                return true;
        }
        Clear();
        return false;
    }

private:
    int _spot = -1;
    bool _taken = false;
    double _since = 0.0;
};

}
