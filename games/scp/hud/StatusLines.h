#pragma once

#include "games/scp/hud/ScpMoment.h"

/// The lines at the top left that say how the match stands. Empty ones aren't shown.
namespace Zuvo::Games::Scp::StatusLines
{

std::string Title(const ScpMoment& m);
/// Fuses, time and lives.
std::string Status(const ScpMoment& m);
/// What goes on besides: the power, and how things stand with the anomaly.
std::string Extras(const ScpMoment& m);
std::string Carried(const ScpMoment& m);
/// Why there is no map just now.
std::string MapFog(const ScpMoment& m);

// Parts that several anomalies need

/// How many of a kind there are, if any.
std::string Count(const ScpMoment& m, AnomalyKind kind, std::string_view key);
/// Seconds until that moment, unless it has passed.
std::string Left(const ScpMoment& m, double moment, std::string_view key);

}
