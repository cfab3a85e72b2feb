/*
 * Converts a trained stat into running speed on a logarithmic curve with a cap, and back again.
 */
#include "games/quillnap/logic/economy/SpeedCurve.h"

#include <algorithm>
#include <cmath>

namespace Zuvo::Games::Quillnap::Logic::SpeedCurve
{

float MetresPerSecond(double speedStat)
{
    // Written as a negation so that NaN lands here too, along with zero and negative stats.
    if (!(speedStat > 0.0))
        return static_cast<float>(Base);
    // Adding 1 makes a stat of 0 give exactly `Base`. A stat of 900 gives log10(10) = 1, so 7 +
    // 2.6 = 9.6; an infinite stat ends at the cap of 34.
    const double speed = std::min(MaxMetresPerSecond, Base + PerDecade * std::log10(speedStat / StatScale + 1.0));
    // Rounds to whole millimetres a second, so `StatFor` gives back the stat only approximately.
    return static_cast<float>(std::nearbyint(speed * 1000.0) / 1000.0);
}

double StatFor(double metresPerSecond)
{
    // Speeds up to `Base` need no training, and NaN gives 0 as well.
    if (!(metresPerSecond > Base))
        return 0.0;
    // Solves the curve for the stat: 9.6 gives 10 to the power of 1, less 1, times 100 = 900.
    // Faster speeds than the cap count as the cap, so the result stays finite.
    return (std::pow(10.0, (std::min(metresPerSecond, MaxMetresPerSecond) - Base) / PerDecade) - 1.0) * StatScale;
}

}
