#pragma once

#include <functional>
#include <limits>

#include "games/scp/logic/anomalies/Anomaly.h"
#include "platform/logic/Flat.h"

// How anomalies find players and doors. Sight and sound run flat: heights only say which part of a body is meant.
namespace Zuvo::Games::Scp::Logic
{

/// The nearest player of whom `fits(player, metres away)` is true, or null. The first of two who are equally near, or the
/// last with `std::less_equal`.
template <class Fits, class Nearer = std::less<>>
SitePlayer* Nearest(SiteMatch& m, const Vec3& from, const Fits& fits, Nearer nearer = {})
{
    SitePlayer* nearest = nullptr;
    float best = std::numeric_limits<float>::max();
    for (SitePlayer& p : m.Players)
        if (const float away = Platform::Logic::Flat::DistanceXZ(p.Position, from); nearer(away, best) && fits(p, away))
        {
            nearest = &p;
            best = away;
        }
    return nearest;
}

/// One of the players of whom `fits(player)` is true, each as likely as the others; or null.
template <class Fits>
SitePlayer* SomePlayer(SiteMatch& m, const Fits& fits)
{
    SitePlayer* some = nullptr;
    int met = 0;
    for (SitePlayer& p : m.Players)
        if (fits(p) && m.Rng().Range(0, ++met) == 0)
            some = &p;
    return some;
}

/// The first player, as they joined, who can be taken from there; or null.
SitePlayer* FirstInReach(SiteMatch& m, const Vec3& from, float reach);

/// Whether a player can be made out: closer than `darkSight`, or by light.
bool MadeOut(const SiteMatch& m, const SitePlayer& p, float away, float darkSight);

/// Whether the player's nose points at it, seen from above. So close that it can't be missed, it always does.
bool LooksAt(const SitePlayer& p, const Vec3& at, float halfAngle);

/// In the room where players start.
bool InSpawnRoom(const SiteMap& map, const Vec3& p);

/// How far off a noise is heard, in shares of its radius.
struct Hearing
{
    float Open = 1.0f;    ///< with nothing in between
    float Muffled = 1.0f;
    bool PlayersOnly = true;    ///< deaf to doors, machines and its own kind
};

struct AnyNoise
{
    bool operator()(const Noise&) const { return true; }
};

/// The nearest noise of this step that the ear catches, or null. `clear` tells which doors let sound pass unmuffled.
template <class Fits = AnyNoise>
const Noise* Hear(const SiteMatch& m, const Vec3& ear, const Hearing& hearing, DoorTest clear, const Fits& fits = {})
{
    const Noise* nearest = nullptr;
    float best = std::numeric_limits<float>::max();
    for (const Noise& noise : m.Noises)
    {
        const float away = Platform::Logic::Flat::DistanceXZ(noise.At, ear);
        if (away >= best || away > hearing.Open * noise.Radius || (hearing.PlayersOnly && noise.Player.empty()) || !fits(noise))
            continue;
        if (away > hearing.Muffled * noise.Radius && !m.Map.ClearLine(ear, noise.At + Up, clear))
            continue;
        nearest = &noise;
        best = away;
    }
    return nearest;
}

/// The doors that an anomaly gets through by its own means: all but gates and locked ones.
struct UnlockedDoors
{
    const SiteMatch& Match;
    bool operator()(int door) const { return !Match.Map.Doors[door].Gate && Match.Doors[door] != DoorState::Locked; }
};

/// Those among them that don't lead into the room where players start, unless one is in there.
struct OutsideDoors
{
    const SiteMatch& Match;
    bool Inside = false;

    OutsideDoors(const SiteMatch& m, const Vec3& from) : Match(m), Inside(InSpawnRoom(m.Map, from)) {}
    bool operator()(int door) const
    {
        const SiteDoor& d = Match.Map.Doors[door];
        return UnlockedDoors{Match}(door) && (Inside || (d.CellA != Match.Map.SpawnCell && d.CellB != Match.Map.SpawnCell));
    }
};

inline constexpr auto NoDoors = [](int) { return false; };

/// The first shut door within reach in the direction of a way's next point, or null. Gates never are.
const SiteDoor* DoorAhead(const SiteMatch& m, const Vec3& from, const Vec3& next, float reach, bool alsoLocked = false);

}
