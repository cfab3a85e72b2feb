#pragma once

#include "games/gloamforge/hud/CraftWords.h"

namespace Zuvo::Games::Gloamforge
{

/// How the last night ends: silence, one chime of the beacon, and a poem once the results are there.
class StageEnding
{
public:
    void Begin(double now);
    /// The poem comes by itself when the chime has rung.
    void WaitForPoem(double now);
    /// Each frame.
    void Update(const CraftWords& say, double now);
    bool IsHushed(double now) const { return now - _since < HushSeconds; }

    static void ShowPoem(const CraftWords& say);

private:
    static constexpr double ChimeAfter = 1.5, PoemAfter = 4.0, HushSeconds = 6.5, Once = 10.0;

    double _since = -100.0;
    bool _chimes = false, _poemWaits = false;
};

}
