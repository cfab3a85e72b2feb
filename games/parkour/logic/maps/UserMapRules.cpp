/*
 * Decides whether a map may be played and names the first rule it breaks. `Check` goes from the
 * version, name and size of the list to each part in turn, and counts starts, finishes and ground
 * only when all parts are sound on their own. `FaultOf` and its helpers return a code, or an empty
 * text for no fault. `Starter` builds the course for a new level.
 */
#include "games/parkour/logic/maps/UserMapRules.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "base/Text.h"

namespace Zuvo::Games::Parkour::Logic
{

namespace
{

using namespace UserMapRules;

bool InVolume(float x, float y, float z)
{
    return InRange(x, MinX, MaxX) && InRange(y, MinY, MaxY) && InRange(z, MinZ, MaxZ);
}

bool AreOnGrid(float a, float b, float c)
{
    return OnGrid(a) && OnGrid(b) && OnGrid(c);
}

std::string_view FaultOfBox(const MapPart& part)
{
    if (!InRange(part.W, MinSize, MaxSize) || !InRange(part.D, MinSize, MaxSize) || !InRange(part.H, MinHeight, MaxHeight) ||
        !AreOnGrid(part.W, part.D, part.H))
        return "bad_size";
    return part.R < 0 || part.R > 3 ? "bad_rotation" : "";
}

std::string_view FaultOfMover(const MapPart& part)
{
    const double way = std::sqrt(double(part.Dx * part.Dx + part.Dy * part.Dy + part.Dz * part.Dz));
    // Written as a negated range so that NaN, for which every comparison is false, counts as a
    // fault.
    if (!(way >= Grid && way <= MaxMoverDistance) || !AreOnGrid(part.Dx, part.Dy, part.Dz))
        return "bad_path";
    if (!InRange(part.Period, MinPeriod, MaxPeriod))
        return "bad_timing";
    // This is the peak speed of a sine swing over `way` and back in one period, π times the
    // average one way divided by two. A way of 12 in 4 seconds gives 9.4 and is too fast; in 5
    // seconds it gives 7.5 and passes.
    if (way * std::numbers::pi / part.Period > MaxMoverSpeed)
        return "too_fast";
    // The place itself was checked in `FaultOf`; this checks the far end.
    return InVolume(part.X + part.Dx, part.Y + part.Dy, part.Z + part.Dz) ? "" : "out_of_bounds";
}

std::string_view FaultOf(const MapPart& part)
{
    // Comes first, because the kind decides which of the later rules apply.
    if (std::find(PartKind::All.begin(), PartKind::All.end(), part.T) == PartKind::All.end())
        return "unknown_part";
    if (!InVolume(part.X, part.Y, part.Z))
        return "out_of_bounds";
    if (!AreOnGrid(part.X, part.Y, part.Z))
        return "off_grid";
    if (PartKind::IsSolid(part.T))
        if (const std::string_view fault = FaultOfBox(part); !fault.empty())
            return fault;
    if (part.T == PartKind::Mover)
        return FaultOfMover(part);
    if (part.T == PartKind::Blinker && (!InRange(part.Period, MinBlinkPeriod, MaxBlinkPeriod) || !InRange(part.On, MinOn, MaxOn)))
        return "bad_timing";
    if (part.T == PartKind::Sweeper && (!InRange(part.Len, MinArm, MaxArm) || !InRange(std::abs(part.Speed), MinTurn, MaxTurn)))
        return "bad_sweeper";
    return "";
}

}

bool UserMapRules::OnGrid(float v)
{
    // Measured in grid steps: 10.5 is 21 steps and passes, 10.25 is 20.5 and fails. The small
    // tolerance absorbs float errors.
    const double steps = v / Grid;
    return std::abs(steps - std::nearbyint(steps)) < 0.0001;
}

std::optional<UserMapRules::Problem> UserMapRules::Check(const UserMap& map)
{
    if (map.V != Version)
        return Problem{"bad_version"};
    // Spaces around the name don't count towards its length, but they stay in the map.
    if (const size_t length = Utf16Length(Trim(map.Name)); length < MinNameLength || length > MaxNameLength)
        return Problem{"bad_name"};
    if (map.Parts.empty() || map.Parts.size() > MaxParts)
        return Problem{"part_count"};
    for (int i = 0; const MapPart& part : map.Parts)
    {
        if (const std::string_view fault = FaultOf(part); !fault.empty())
            return Problem{fault, i};
        ++i;
    }

    const auto count = [&](std::string_view kind)
    { return std::count_if(map.Parts.begin(), map.Parts.end(), [kind](const MapPart& part) { return part.T == kind; }); };
    if (count(PartKind::Spawn) != 1)
        return Problem{"needs_one_start"};
    if (count(PartKind::Finish) != 1)
        return Problem{"needs_one_finish"};
    if (count(PartKind::Checkpoint) > MaxCheckpoints)
        return Problem{"too_many_checkpoints"};
    // Sweepers are left out, since they are nothing to stand on.
    if (count(PartKind::Platform) + count(PartKind::Mover) + count(PartKind::Blinker) == 0)
        return Problem{"no_ground"};
    return std::nullopt;
}

// Decks centred at 10 and 1 high have their tops at 10.5, where the markers stand. Along z they
// cover -4 to 4, 4 to 24 and 26 to 34, so the one gap is 2 metres, before the finish pad.
UserMap UserMapRules::Starter(std::string name)
{
    const auto deck = [](float z, float w, float d)
    { return MapPart{.T = std::string(PartKind::Platform), .Y = 10, .Z = z, .W = w, .H = 1, .D = d}; };
    const auto marker = [](std::string_view kind, float z) { return MapPart{.T = std::string(kind), .Y = 10.5f, .Z = z}; };
    return {Version, std::move(name),
            {deck(0, 10, 8), marker(PartKind::Spawn, -1),          // a pad to start on,
             deck(14, 4, 20), marker(PartKind::Checkpoint, 14),    // a walkway,
             deck(30, 10, 8), marker(PartKind::Finish, 31)}};      // a pad to finish on
}

}
