// The Mech: rockets at the fighters, and from the second phase on a beam that sweeps the arena. It pays samples and points,
// and every few points a gift.

#include "games/quillnap/logic/economy/Gifts.h"
#include "games/quillnap/logic/economy/SpeciesCatalog.h"
#include "games/quillnap/logic/events/MechRules.h"
#include "games/quillnap/logic/events/RiftRules.h"
#include "games/quillnap/logic/farm/FarmRules.h"
#include "games/quillnap/logic/room/EggSim.h"

namespace Zuvo::Games::Quillnap::Logic
{

void EggSim::StepMech(const SimPlayer* quarry)
{
    // Goes backwards so that erasing an entry does not make the loop skip another. New warnings
    // are added only after this loop, so they are first looked at on the next step.
    for (size_t i = Rift.Telegraphs.size(); i-- > 0;)
    {
        Telegraph& telegraph = Rift.Telegraphs[i];
        if (Now < telegraph.HitAt)
            continue;
        const Telegraph landed = telegraph;
        if (landed.Kind == TelegraphKind::Beam)
        {
            // Each step covers only the part of the sweep since the last one, so no angle is
            // missed between steps. For a beam from 10 to 14, steps at 10.1 and 10.2 cover 10 to
            // 10.1 and 10.1 to 10.2, and a step at 14.3 stops at 14.
            const double from = std::max(landed.HitAt, landed.SweptTo), to = std::min(Now, landed.Until);
            if (from <= to)
                BeamStrike(landed, from, to);
            telegraph.SweptTo = to;
        }
        else
            RocketStrike(landed);
        // A rocket ends at the moment it hits, so it goes in the same step. A beam stays until its
        // end, after its last stretch has been checked.
        if (landed.Until <= Now)
            Rift.Telegraphs.erase(Rift.Telegraphs.begin() + i);
    }
    // Moves on by the interval and not from Now, so a late step keeps the rhythm. With an interval
    // of 4, a barrage due at 20 and a step at 25, two are fired and the next is due at 28.
    for (; Now >= Rift.NextSlamAt; Rift.NextSlamAt += MechRules::RocketEvery)
        Barrage(quarry);
    for (; Rift.Phase >= 2 && Now >= Rift.NextSweepAt; Rift.NextSweepAt += MechRules::BeamEvery)
        Beam(quarry);
}

/// A rocket for each of three fighters; what is left over comes down around the first.
void EggSim::Barrage(const SimPlayer* quarry)
{
    // The starting angle for the rockets left over.
    const float turn = _mechRng.NextFloat() * 360.0f;
    _mechRng.NextFloat();  // drawn for every rocket: barrages must not depend on who is there
    _mechRng.NextFloat();

    _barrage.clear();
    // The quarry is included even without having taken part, but must be fighting in the arena
    // like the others. The list holds pointers into Players and is refilled for each barrage.
    for (const SimPlayer& p : Players)
        if (FightsInArena(p) && (&p == quarry || Rift.TookPart(p.UserId)))
            _barrage.push_back(&p);
    if (_barrage.empty())
        return;
    // The quarry sorts first because false comes before true, then the players nearest the Mech.
    // The user id settles equal distances, so the result does not depend on the order of Players.
    const auto order = [&](const SimPlayer* p) {
        return std::tuple(p != quarry, Flat::DistanceXZ(p->Position, Rift.Position), std::string_view(p->UserId));
    };
    std::sort(_barrage.begin(), _barrage.end(), [&](const SimPlayer* a, const SimPlayer* b) { return order(a) < order(b); });

    const int fighters = static_cast<int>(_barrage.size());
    for (int rocket = 0; rocket < MechRules::RocketsPerBarrage; ++rocket)
    {
        // Fighters beyond the number of rockets get none. With two fighters, rockets 0 and 1 go to
        // one each and rocket 2 goes back to the first.
        const SimPlayer& target = *_barrage[rocket < fighters ? rocket : 0];
        Vec3 middle = Flat::OnGround(target.Position);
        // Moved off the first fighter's spot so that it does not fall on top of rocket 0. With a
        // single fighter, the next two land at turn and at turn plus 120 degrees.
        if (rocket >= fighters)
            middle += MechRules::RocketSpread * RiftRules::Forward(turn + static_cast<float>(rocket - fighters) * 120.0f);
        const double hitAt = Now + MechRules::RocketWarning;
        Rift.Telegraphs.push_back({.Kind = TelegraphKind::Rocket,
                                   .Middle = middle,
                                   .Radius = MechRules::RocketRadius,
                                   .HitAt = hitAt,
                                   .Target = target.UserId,
                                   .Until = hitAt,
                                   .Id = Rift.NextTelegraphId++});
        ++Totals.Rockets;
    }
}

// Hits anyone present within the radius when it lands. The target named in the warning gets no
// special treatment and can step out in time.
void EggSim::RocketStrike(const Telegraph& rocket)
{
    for (SimPlayer& p : Players)
        if (!p.Away && Flat::DistanceXZ(p.Position, rocket.Middle) <= rocket.Radius)
            StrikeDown(p, rocket, MechRules::RocketStun, MechRules::RocketKnock);
}

/// It begins a little behind its target and sweeps over it.
void EggSim::Beam(const SimPlayer* quarry)
{
    // Drawn before the check for a quarry, so the random stream moves by the same amount whether
    // or not a beam is fired.
    const float way = _mechRng.NextFloat() < 0.5f ? 1.0f : -1.0f;
    if (!quarry)
        return;
    const double hitAt = Now + MechRules::BeamWarning;
    // The start is set back against the direction of turning. With a lead of 20 degrees and the
    // target at 90, the beam starts at 70 and turns up, or at 110 and turns down. SweptTo begins
    // at the hit time, so the first stretch StepMech checks starts there.
    Rift.Telegraphs.push_back({.Kind = TelegraphKind::Beam,
                               .Middle = Flat::OnGround(Rift.Position),
                               .Radius = MechRules::BeamLength(Rift.Arena),
                               .HitAt = hitAt,
                               .Target = quarry->UserId,
                               .Yaw = RiftRules::YawTo(Rift.Position, quarry->Position) - MechRules::BeamLead * way,
                               .Turn = MechRules::BeamTurn * way,
                               .Until = hitAt + MechRules::BeamSweepSeconds,
                               .Width = MechRules::BeamWidth,
                               .Id = Rift.NextTelegraphId++,
                               .SweptTo = hitAt});
    ++Totals.Beams;
}

// Called once per step for as long as the beam sweeps. The id kept on the player lets each beam
// strike them once, however many stretches pass over them.
void EggSim::BeamStrike(const Telegraph& beam, double from, double to)
{
    for (SimPlayer& p : Players)
    {
        if (p.Away || p.BeamHitId == beam.Id || !MechRules::BeamPasses(beam, p.Position, from, to))
            continue;
        p.BeamHitId = beam.Id;
        StrikeDown(p, beam, MechRules::BeamStun, 0.0f);
    }
}

void EggSim::PayMech(SimPlayer& p, const HeldPay& pay)
{
    FarmState& farm = p.Farm;
    FarmRules::Add(farm.Items.Samples, pay.Samples);
    Totals.MechSamples += pay.Samples;
    Emit(SimEventKind::SamplesWon, {.UserId = p.UserId,
                                    .Biome = pay.Biome,
                                    .Level = farm.Items.Samples,
                                    .Amount = static_cast<double>(pay.Samples),
                                    .Seconds = pay.Share});
    // The count is compared before and after because adding may leave it unchanged, and a
    // milestone must not be paid again for a point that was not gained.
    const int before = farm.MechPoints;
    FarmRules::Add(farm.MechPoints, 1);
    ++Totals.MechPointsGiven;
    const bool milestone = farm.MechPoints > before && MechRules::MilestoneIndex(farm.MechPoints) >= 0;
    // The point is told before its gift, and Item is -1 when there is no milestone.
    Emit(SimEventKind::MechPoint,
         {.UserId = p.UserId, .Level = farm.MechPoints, .Item = milestone ? farm.MechPoints : -1});
    if (milestone)
        GiveMilestone(p, MechRules::MilestoneIndex(farm.MechPoints));
    // Separate from the milestone, so one payment can bring both gifts.
    if (pay.Divine)
        GiveDivine(p);
    // Needed even though some gifts mark the player themselves: the samples, the point, the
    // boosters and the ticket from GiveLabEgg do not.
    p.Dirty = true;
}

// The boosters are added without an event of their own. Item is 1 for the fixed species and 0 for
// a rolled lab egg, which tells the two apart under the same event kind. An index outside the
// cases gives nothing.
void EggSim::GiveMilestone(SimPlayer& p, int milestone)
{
    FarmItems& items = p.Farm.Items;
    switch (milestone)
    {
    case 0: return FarmRules::Add(items.SpeedBoosts, MechRules::BoostersPerMilestone);
    case 1: return FarmRules::Add(items.LuckBoosts, MechRules::BoostersPerMilestone);
    case 2: return GiveLabEgg(p);
    case 3: return GiveGift(p, SpeciesCatalog::WhiskEternal, {.Item = 1}, SimEventKind::LabEggGiven);
    }
}

void EggSim::GiveDivine(SimPlayer& p)
{
    // Counted whichever form the gift takes, including a ticket.
    ++Totals.DivineDrops;
    GiveGift(p, SpeciesCatalog::StormGolem, {}, SimEventKind::DivineDrop);
}

/// When neither an incubator nor the owed eggs have room, a lab ticket takes the gift's place.
void EggSim::GiveGift(SimPlayer& p, const Species& species, SimEvent event, SimEventKind kind)
{
    const std::optional<int> slot = GiveSpecies(p, species);
    if (!slot)
    {
        FarmRules::Add(p.Farm.Items.LabTickets, 1);
        p.Dirty = true;
        ++Totals.GiftTickets;
    }
    // The event comes in by value, so fields the caller has filled in, such as Item, stay while
    // the rest are set here.
    event.UserId = p.UserId;
    event.Species = species.Index;
    event.Rarity = species.Rarity;
    event.Plot = p.Plot;
    event.Slot = slot.value_or(Gifts::TicketSlot);
    // Level means two things: the number of owed eggs when the gift joined them, otherwise the
    // stock of lab tickets, even if the egg went into an incubator.
    event.Level = event.Slot == Gifts::OwedSlot ? p.Farm.OwedCount() : p.Farm.Items.LabTickets;
    Emit(kind, event);
}

void EggSim::GiveLabEgg(SimPlayer& p)
{
    // Unlike GiveGift, this does not use the owed list. Without a free incubator a ticket is given
    // and no egg is rolled, so the pity counter stays as it was.
    if (const int slot = FreeSlot(p); slot >= 0)
        return PlaceLabEgg(p, slot);
    FarmRules::Add(p.Farm.Items.LabTickets, 1);
    Emit(SimEventKind::LabEggGiven,
         {.UserId = p.UserId, .Plot = p.Plot, .Slot = Gifts::TicketSlot, .Level = p.Farm.Items.LabTickets, .Item = 0});
}

// The slot must be free, as MakeEgg does not check it.
void EggSim::PlaceLabEgg(SimPlayer& p, int slot)
{
    const int biome = FarthestBiome(p.Farm);
    const LabEgg egg = MakeLabEgg(p, slot, biome);
    Emit(SimEventKind::LabEggGiven, {.UserId = p.UserId,
                                     .Species = egg.Species.Index,
                                     .Rarity = egg.Species.Rarity,
                                     .Plot = p.Plot,
                                     .Slot = slot,
                                     .Biome = biome,
                                     .Level = p.Farm.Items.LabTickets,
                                     .Item = 0,
                                     .First = egg.ByPity});
    // Told after the egg itself, and only for the egg that filled the counter.
    if (egg.Topped)
        TellPityTop(p);
}

}
