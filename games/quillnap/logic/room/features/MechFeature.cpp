/*
 * Runs the mech's attacks in the rift fight. Fight first settles the telegraphs whose time has
 * come, then starts new rocket barrages and, from phase 2 on, beams. Barrage and Beam only add
 * telegraphs with a hit time in the future; RocketStrike and BeamStrike hit players on a later
 * call, judged by where they stand then. The telegraphs and the times of the next attacks live in
 * Room.Rift.
 */
#include "games/quillnap/logic/room/features/MechFeature.h"

#include "games/quillnap/logic/events/MechRules.h"
#include "games/quillnap/logic/events/RiftRules.h"
#include "games/quillnap/logic/room/EggSim.h"

namespace Zuvo::Games::Quillnap::Logic
{

void MechFeature::Fight(const SimPlayer* quarry)
{
    // Goes backwards, so erasing an entry moves only those that were already handled.
    for (size_t i = Room.Rift.Telegraphs.size(); i-- > 0;)
    {
        Telegraph& telegraph = Room.Rift.Telegraphs[i];
        if (Room.Now < telegraph.HitAt)
            continue;
        const Telegraph landed = telegraph;
        if (landed.Kind == TelegraphKind::Beam)
        {
            // Each call covers the time since the last one, so the beam leaves no gaps between
            // ticks. For a beam from 10 to 13, calls at 10.4 and 10.9 cover 10 to 10.4 and 10.4 to
            // 10.9, and a call at 13.2 stops at 13.
            const double from = std::max(landed.HitAt, landed.SweptTo), to = std::min(Room.Now, landed.Until);
            if (from <= to)
                BeamStrike(landed, from, to);
            telegraph.SweptTo = to;
        }
        else
            RocketStrike(landed);
        // A rocket's Until equals its HitAt, so it goes right after its strike. A beam stays until
        // its sweep is over.
        if (landed.Until <= Room.Now)
            Room.Rift.Telegraphs.erase(Room.Rift.Telegraphs.begin() + i);
    }
    // The next time moves on by a fixed step, not from Now, so late ticks do not shift the rhythm.
    // If the time was 20, the step 4 and Now 25, two barrages start and the next is due at 28.
    for (; Room.Now >= Room.Rift.NextSlamAt; Room.Rift.NextSlamAt += MechRules::RocketEvery)
        Barrage(quarry);
    for (; Room.Rift.Phase >= 2 && Room.Now >= Room.Rift.NextSweepAt; Room.Rift.NextSweepAt += MechRules::BeamEvery)
        Beam(quarry);
}

/// A rocket for each of three fighters; what is left over comes down around the first.
void MechFeature::Barrage(const SimPlayer* quarry)
{
    const float turn = _rng.NextFloat() * 360.0f;
    _rng.NextFloat();    // drawn for every rocket: barrages must not depend on who is there
    _rng.NextFloat();

    _barrage.clear();
    for (const SimPlayer& p : Room.Players)
        if (Room.Rift.FightsInArena(p) && (&p == quarry || Room.Rift.TookPart(p.UserId)))
            _barrage.push_back(&p);
    if (_barrage.empty())
        return;
    const auto order = [&](const SimPlayer* p) {
        // False sorts before true, so the quarry comes first, then the others by distance from the
        // mech. The user id settles ties, which keeps the order the same whatever the order of the
        // players.
        return std::tuple(p != quarry, Flat::DistanceXZ(p->Position, Room.Rift.Position), std::string_view(p->UserId));
    };
    std::sort(_barrage.begin(), _barrage.end(), [&](const SimPlayer* a, const SimPlayer* b) { return order(a) < order(b); });

    const int fighters = static_cast<int>(_barrage.size());
    for (int rocket = 0; rocket < MechRules::RocketsPerBarrage; ++rocket)
    {
        // With two fighters, each gets a rocket and the third lands beside the first fighter at
        // the angle turn. With one fighter, two rockets land beside that player, at turn and turn
        // plus 120 degrees.
        const SimPlayer& target = *_barrage[rocket < fighters ? rocket : 0];
        Vec3 middle = Flat::OnGround(target.Position);
        if (rocket >= fighters)
            middle += MechRules::RocketSpread * RiftRules::Forward(turn + static_cast<float>(rocket - fighters) * 120.0f);
        const double hitAt = Room.Now + MechRules::RocketWarning;
        Room.Rift.Telegraphs.push_back({.Kind = TelegraphKind::Rocket,
                                        .Middle = middle,
                                        .Radius = MechRules::RocketRadius,
                                        .HitAt = hitAt,
                                        .Target = target.UserId,
                                        .Until = hitAt,
                                        .Id = Room.Rift.NextTelegraphId++});
        ++Room.Totals.Rockets;
    }
}

void MechFeature::RocketStrike(const Telegraph& rocket)
{
    // Everyone in the circle is hit, not only the player the rocket was aimed at.
    for (SimPlayer& p : Room.Players)
        if (!p.Away && Flat::DistanceXZ(p.Position, rocket.Middle) <= rocket.Radius)
            Room.Rift.StrikeDown(p, rocket, MechRules::RocketStun, MechRules::RocketKnock);
}

/// It begins a little behind its target and sweeps over it.
void MechFeature::Beam(const SimPlayer* quarry)
{
    // Drawn before the check for a quarry, so the random stream moves on equally with or without
    // one.
    const float way = _rng.NextFloat() < 0.5f ? 1.0f : -1.0f;
    if (!quarry)
        return;
    const double hitAt = Room.Now + MechRules::BeamWarning;
    // The aim is fixed now and does not follow the quarry. If the quarry is at yaw 90 and the lead
    // were 15, the beam starts at 75 for a way of 1 and at 105 for -1. Turn changes sign with it,
    // so both sweep towards the quarry.
    Room.Rift.Telegraphs.push_back({.Kind = TelegraphKind::Beam,
                                    .Middle = Flat::OnGround(Room.Rift.Position),
                                    .Radius = MechRules::BeamLength(Room.Rift.Arena),
                                    .HitAt = hitAt,
                                    .Target = quarry->UserId,
                                    .Yaw = RiftRules::YawTo(Room.Rift.Position, quarry->Position) - MechRules::BeamLead * way,
                                    .Turn = MechRules::BeamTurn * way,
                                    .Until = hitAt + MechRules::BeamSweepSeconds,
                                    .Width = MechRules::BeamWidth,
                                    .Id = Room.Rift.NextTelegraphId++,
                                    .SweptTo = hitAt});
    ++Room.Totals.Beams;
}

void MechFeature::BeamStrike(const Telegraph& beam, double from, double to)
{
    for (SimPlayer& p : Room.Players)
    {
        // The sweep is checked over many ticks, and the stored id lets one beam hit the same
        // player only once.
        if (p.Away || p.BeamHitId == beam.Id || !MechRules::BeamPasses(beam, p.Position, from, to))
            continue;
        p.BeamHitId = beam.Id;
        Room.Rift.StrikeDown(p, beam, MechRules::BeamStun, 0.0f);
    }
}

// Draws from the same stream as barrages and beams, so an extra call would change the attacks that
// follow.
bool MechFeature::DropsDivine() { return _rng.NextFloat() < MechRules::DivineChance; }

}
