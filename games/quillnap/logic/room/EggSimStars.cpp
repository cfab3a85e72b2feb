// Shooting stars: planned at nightfall, picked up where they lie, and turned into mounts.

#include "games/quillnap/logic/events/EggClock.h"
#include "games/quillnap/logic/farm/FarmRules.h"
#include "games/quillnap/logic/map/Cm.h"
#include "games/quillnap/logic/room/EggSim.h"

namespace Zuvo::Games::Quillnap::Logic
{

using enum ActionResult;

// Plans the stars of each night, lets them land, and lets players gather and spend them. All of it
// turns on the list Stars: StepStars replaces it at nightfall and marks the landings, and
// PickUpStars gives a lying star to one player and marks it taken. The count then lives in the
// farm, where UseStar trades one star and a pet for a mount. After a long gap each missed night is
// planned in turn, and the last one stays.
void EggSim::StepStars()
{
    for (; Now >= NextStarsAt; NextStarsAt += EggClock::CycleSeconds)
        PlanStars(NextStarsAt);
    for (ShootingStar& star : Stars)
    {
        if (star.Landed || star.Taken || star.LandsAt > Now)
            continue;
        star.Landed = true;
        Emit(SimEventKind::StarLanded,
             {.Biome = star.Biome, .Level = star.Index, .Amount = star.GoneAt(), .Point = star.Position});
    }
}

void EggSim::PlanStars(double nightStart)
{
    // Cleared before the check for players, so last night's stars go even when the room is empty.
    Stars.clear();
    StarsCycle = EggClock::Cycle(nightStart - RoomStart);
    if (Players.empty())
        return;
    Stars = ShootingStars::Plan(Layout, _starRng, PeopleOpen(), nightStart);
    ++Totals.StarNights;
    TellStars(nightStart);
}

void EggSim::TellStars(double nightStart)
{
    const int placed = static_cast<int>(Stars.size());
    Totals.StarsPlaced += placed;
    Emit(SimEventKind::StarsComing, {.Level = placed, .Amount = nightStart});
}

/// Stars fall only where some person can go.
int EggSim::PeopleOpen() const
{
    if (PeopleHere == 0)
        return BestOpen();
    // Takes the farthest that any person has open, unlike RiftBiome, which takes the nearest, so
    // some stars may lie beyond the reach of others.
    int open = 0;
    for (const SimPlayer& p : Players)
        if (p.IsPerson)
            open = std::max(open, p.OpenTo());
    return open;
}

void EggSim::PickUpStars()
{
    if (Stars.empty())
        return;
    for (SimPlayer& p : Players)
    {
        if (p.Away || p.Loading)
            continue;
        // Reach is measured from the path walked, not just from its end, so a fast player doesn't
        // skip over a star between two ticks.
        const Vec3 from = SweptFrom(p, FastSweepMax);
        for (ShootingStar& star : Stars)
        {
            if (!star.Lying(Now) || SegmentDistance(from, p.Position, star.Position) > ShootingStars::PickupReach)
                continue;
            // Whoever has to give way passes over a star for as long as it is left for people.
            if (GivesWay(p) && star.LeftForPeople(Now))
                continue;
            // Marked at once, so when two players reach it in the same step, the earlier one in
            // Players gets it.
            star.Taken = true;
            star.TakenBy = p.UserId;
            FarmRules::Add(p.Farm.Items.Stars, 1);
            p.Dirty = true;
            ++Totals.StarsTaken;
            Emit(SimEventKind::StarTaken, {.UserId = p.UserId,
                                           .Biome = star.Biome,
                                           .Level = star.Index,
                                           .Amount = static_cast<double>(p.Farm.Items.Stars),
                                           .Point = star.Position});
        }
    }
}

ActionResult EggSim::UseStar(SimPlayer& p, int petId)
{
    FarmState& farm = p.Farm;
    // All refusals come before the first change, so a failed call costs neither star nor pet.
    if (!AtHome(p))
        return NotHere;
    if (p.Loading)
        return FarmLoading;
    if (farm.Items.Stars < 1)
        return NoStar;
    const PetRecord* pet = farm.Pet(petId);
    const Species* species = pet ? pet->Species() : nullptr;
    if (!species)
        return Unknown;
    if (farm.MountCount() >= FarmRules::MaxMounts)
        return MountsFull;
    if (farm.Pets.size() < 2)
        return LastPet;
    // Copied first, because pet points into the farm and must not be used once RemovePet has run.
    PetRecord mount = *pet;
    RemovePet(farm, petId);
    // An equipped pet leaves a gap in the pen, which FillPen sees to; the flag is cleared as the
    // pet becomes a mount.
    if (std::exchange(mount.Eq, false))
        FillPen(farm);
    farm.Mounts.push_back(std::move(mount));
    --farm.Items.Stars;
    p.Recount();
    p.Dirty = true;
    ++Totals.MountsMade;
    Emit(SimEventKind::MountMade, {.UserId = p.UserId,
                                   .Species = species->Index,
                                   .Rarity = species->Rarity,
                                   .Plot = p.Plot,
                                   .PetId = petId,
                                   .Level = farm.MountCount(),
                                   .Amount = static_cast<double>(farm.Items.Stars)});
    return Ok;
}

bool EggSim::DebugStarsNow()
{
    if (!Started || Players.empty())
        return false;
    Stars = ShootingStars::Plan(Layout, _starRng, PeopleOpen(), Now);
    for (ShootingStar& star : Stars)
        star.LandsAt = Now + ShootingStars::FallSeconds + 2.0 * star.Index;
    TellStars(Now);
    return !Stars.empty();
}

}
