/*
 * Plans the stars of each night, marks them as landed when their time comes, gives them to players
 * who pass over them, and spends one to turn a pet into a mount. A plan replaces the whole of
 * `All`, so stars left from the night before go with it. Landing and picking up only set flags on
 * an entry, which stays in the list until the next plan.
 */
#include "games/quillnap/logic/room/features/StarFeature.h"

#include "games/quillnap/logic/events/EggClock.h"
#include "games/quillnap/logic/farm/FarmRules.h"
#include "games/quillnap/logic/map/Cm.h"
#include "games/quillnap/logic/room/EggSim.h"

namespace Zuvo::Games::Quillnap::Logic
{

using enum ActionResult;

void StarFeature::Tick()
{
    // A late step catches up cycle by cycle. Each Plan clears the one before, so after a long gap
    // the stars of the latest night remain.
    for (; Room.Now >= NextAt; NextAt += EggClock::CycleSeconds)
        Plan(NextAt);
    for (ShootingStar& star : All)
    {
        if (star.Landed || star.Taken || star.LandsAt > Room.Now)
            continue;
        star.Landed = true;
        Room.Emit<SimEventKind::StarLanded>({.Star = star.Index, .At = star.Biome, .Spot = star.Position});
    }
}

void StarFeature::Plan(double nightStart)
{
    All.clear();
    Cycle = EggClock::Cycle(nightStart - Room.RoomStart);
    // `Cycle` is set even in an empty room, so that night counts as planned, and a player who
    // joins later in it gets no stars from it.
    if (Room.Players.empty())
        return;
    All = ShootingStars::Plan(Layout, _rng, Room.BestOpen(), nightStart);
    ++Room.Totals.StarNights;
    Tell();
}

void StarFeature::Tell()
{
    const int placed = static_cast<int>(All.size());
    Room.Totals.StarsPlaced += placed;
    Room.Emit<SimEventKind::StarsComing>({.Stars = placed});
}

void StarFeature::PickUp()
{
    if (All.empty())
        return;
    for (SimPlayer& p : Room.Players)
    {
        if (p.Away || p.Loading)
            continue;
        const Vec3 from = SweptFrom(p, FastSweepMax);
        for (ShootingStar& star : All)
        {
            if (!star.Lying(Room.Now) || SegmentDistance(from, p.Position, star.Position) > ShootingStars::PickupReach)
                continue;
            // A star passed over here stays untaken, so a later step can still give it to the same
            // player.
            if (Room.GivesWay(p) && star.LeftForPeople(Room.Now))
                continue;
            star.Taken = true;
            star.TakenBy = p.UserId;
            FarmRules::Add(p.Farm.Items.Stars, 1);
            p.Dirty = true;
            ++Room.Totals.StarsTaken;
            Room.Emit<SimEventKind::StarTaken>(p.UserId, {.Star = star.Index, .Stars = p.Farm.Items.Stars, .Spot = star.Position});
        }
    }
}

ActionResult StarFeature::Use(SimPlayer& p, int petId)
{
    FarmState& farm = p.Farm;
    if (!p.AtHome())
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
    // One pet leaves the list below, so with a single pet the farm would be left with none.
    if (farm.Pets.size() < 2)
        return LastPet;
    // RemovePet changes the list that `pet` points into, so the record is copied first and `pet`
    // is not used after it.
    PetRecord mount = *pet;
    FarmFeature::RemovePet(farm, petId);
    if (std::exchange(mount.Eq, false))
        FarmFeature::FillPen(farm);
    farm.Mounts.push_back(std::move(mount));
    --farm.Items.Stars;
    p.Recount();
    p.Dirty = true;
    ++Room.Totals.MountsMade;
    Room.Emit<SimEventKind::MountMade>(p.UserId, {.Animal = species->Index, .Id = petId, .Mounts = farm.MountCount()});
    return Ok;
}

bool StarFeature::DebugNow()
{
    if (!Room.Started || Room.Players.empty())
        return false;
    All = ShootingStars::Plan(Layout, _rng, Room.BestOpen(), Room.Now);
    // Replaces the landing times of the plan: index 0 lands after FallSeconds, index 3 six seconds
    // later. `NextAt` is left alone, so the next regular night still replaces these stars.
    for (ShootingStar& star : All)
        star.LandsAt = Room.Now + ShootingStars::FallSeconds + 2.0 * star.Index;
    Tell();
    return !All.empty();
}

}
