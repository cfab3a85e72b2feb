#include <algorithm>
#include <cmath>
#include <limits>

#include "games/scp/logic/anomalies/Anomaly.h"
#include "games/scp/logic/match/SiteMatch.h"
#include "platform/logic/Flat.h"

// What happens to players, and what comes into the site during a match.
namespace Zuvo::Games::Scp::Logic
{

using Platform::Logic::Flat::DistanceXZ;

namespace
{

int IdOf(const Anomaly* a)
{
    return a != nullptr ? a->Id : 0;
}

}

void SiteMatch::Take(SitePlayer& p, Anomaly* by)
{
    if (by != nullptr && by->Host != nullptr)
    {
        if (CanTake(p))
            by->Host->Intercept(*this, p, *by);
        return;
    }
    if (p.Invulnerable)
    {
        KeepUnharmed(p);
        return;
    }
    if (!CanTake(p) && !(p.InPocket && p.Alive()))    // the pocket keeps whoever it takes
        return;

    DropFuses(p);
    p.Down = true;
    ++p.TimesTaken;
    p.Flashlight = p.InPocket = p.Spraying = p.Nvg = p.Hidden = p.PhoneOff = p.Warned = false;
    p.HideSpot = -1;
    p.HideSeenBy = 0;
    p.Rest = 100.0f;
    p.ClearMeters();
    p.TrailFresh = true;

    const bool free = p.Bot && PeoplePlaying();    // bots don't cost people their lives
    p.RespawnIn = free || Lives > 0 ? RespawnSeconds : -1.0f;
    if (!free && Lives > 0)
        --Lives;
    Emit({.Kind = SiteEventKind::PlayerTaken, .Player = p.Id, .Value = Lives, .Anomaly = IdOf(by), .At = p.Position});
}

void SiteMatch::Infect(SitePlayer& p, Anomaly* by)
{
    if (!CanTake(p))
        return;
    p.Infection = p.Infected() ? std::max(1.0f, p.Infection - 12.0f) : Spec.InfectionSeconds;
    p.ImmuneUntil = Elapsed + 1.5f;
    Emit({.Kind = SiteEventKind::Infected,
          .Player = p.Id,
          .Value = static_cast<int>(std::ceil(p.Infection)),
          .Anomaly = IdOf(by),
          .At = p.Position});
}

void SiteMatch::Pull(SitePlayer& p, Anomaly* by)
{
    if (!CanTake(p) || !Map.HasPocket)
        return;
    DropFuses(p);
    p.Flashlight = false;
    p.InPocket = true;
    p.PocketExit = _rng.Range(0, static_cast<int>(Map.PocketExits.size()));
    p.PocketUntil = Elapsed + PocketSeconds;
    p.Position = Map.PocketCenter;
    ++p.TimesPulled;
    Emit({.Kind = SiteEventKind::PlayerPulled, .Player = p.Id, .Value = p.PocketExit, .Anomaly = IdOf(by), .At = p.Position});
}

/// One exit leads back; the others, and staying too long, are the end.
void SiteMatch::Pocket(SitePlayer& p)
{
    const auto exit = std::ranges::find_if(Map.PocketExits, [&](const Vec3& e) { return DistanceXZ(e, p.Position) <= 1.6f; });
    if (exit == Map.PocketExits.end())
    {
        if (Elapsed >= p.PocketUntil)
            Take(p, nullptr);
        return;
    }
    if (exit - Map.PocketExits.begin() != p.PocketExit)
    {
        Take(p, nullptr);
        return;
    }
    p.InPocket = false;
    p.ImmuneUntil = Elapsed + Immunity;
    p.Position = ReturnSpot();
    Emit({.Kind = SiteEventKind::PlayerReturned, .Player = p.Id, .At = p.Position});
}

/// A room far from every anomaly.
Vec3 SiteMatch::ReturnSpot()
{
    Vec3 best = Map.Spawns.front();
    float highest = std::numeric_limits<float>::lowest();
    for (const SiteCell& cell : Map.Cells)
    {
        if (cell.Kind == RoomKind::Corridor || cell.Kind == RoomKind::Exit)
            continue;
        float away = std::numeric_limits<float>::max();
        for (const auto& a : Anomalies)
            away = std::min(away, DistanceXZ(a->Position, cell.Center()));
        if (const float score = away + _rng.NextFloat() * 6.0f; score > highest)
        {
            highest = score;
            best = cell.Center();
        }
    }
    return best;
}

void SiteMatch::DropFuses(SitePlayer& p)
{
    const Vec3 floor = p.Fuses > 0 ? Map.NearestFloor(p.Position) : p.Position;
    for (int i = 0; i < p.Fuses; ++i)
        PlaceFuse(floor + Vec3(static_cast<float>(i % 2) * 0.35f - 0.17f, 0.0f, static_cast<float>(i / 2) * 0.35f - 0.17f));
    p.Fuses = 0;
    p.Inserting = 0.0f;
}

void SiteMatch::Fumble(SitePlayer& p)
{
    if (p.Fuses < 1)
        return;
    const float base = _rng.NextFloat() * 360.0f;
    const Vec3 knee(0.0f, 0.5f, 0.0f);
    for (int i = 0; i < p.Fuses; ++i)
    {
        Vec3 spot = Map.NearestFloor(p.Position);
        for (int j = 0; j < 8; ++j)
        {
            const Vec3 point =
                p.Position + HeadingVector(base + 97.0f * static_cast<float>(i) + 45.0f * static_cast<float>(j)) * 2.1f;
            if (!Map.OnFloor(point) || !ClearLine(p.Position + knee, point + knee))
                continue;
            spot = point;
            break;
        }
        PlaceFuse(spot);
    }
    p.Fuses = 0;
    p.Inserting = 0.0f;
}

void SiteMatch::Unhide(SitePlayer& p, bool forced)
{
    if (!p.Hidden)
        return;
    const bool known = p.HideSpot >= 0 && p.HideSpot < static_cast<int>(Map.HideSpots.size());
    const Vec3 at = known ? Map.HideSpots[p.HideSpot].Position : p.Position;
    p.Hidden = false;
    p.HideSeenBy = 0;
    p.HideSpot = -1;
    MakeNoise(at, 2.5f, p.Id);
    Emit({.Kind = SiteEventKind::Unhid, .Player = p.Id, .Value = forced ? 1 : 0, .At = at});
}

void SiteMatch::MakeNoise(const Vec3& at, float radius, std::string_view player)
{
    Noises.push_back({at, radius, player});
}

Anomaly& SiteMatch::Spawn(std::unique_ptr<Anomaly> a)
{
    a->Id = _nextAnomaly++;
    Emit({.Kind = SiteEventKind::Spawned, .Value = static_cast<int>(a->Kind), .Anomaly = a->Id, .At = a->Position});
    return *_spawned.emplace_back(std::move(a));
}

SiteItem& SiteMatch::Drop(ItemKind kind, const Vec3& at)
{
    return Items.emplace_back(SiteItem{_nextItem++, kind, {at.x, Map.HeightAt(at), at.z}, false});
}

SiteItem& SiteMatch::PlaceItem(ItemKind kind, const Vec3& at)
{
    SiteItem& item = Drop(kind, at);
    item.Seen = true;
    return item;
}

}
