#pragma once

/// How fast a trained player runs. The stat grows without end, the legs do not: every tenfold adds the same few metres.
namespace Zuvo::Games::Quillnap::Logic::SpeedCurve
{

inline constexpr double Base = 7.0;        ///< metres a second of an untrained player
inline constexpr double PerDecade = 2.6;
inline constexpr double StatScale = 100.0;
inline constexpr double MaxMetresPerSecond = 34.0;

float MetresPerSecond(double speedStat);
/// The stat that runs this fast.
double StatFor(double metresPerSecond);

}
