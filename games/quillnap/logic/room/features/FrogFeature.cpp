/*
 * Trades parasites for chests at the frog, and turns a chest into a monster egg in a free
 * incubator at home. Chests are kept in the farm's items, so feeding and opening can lie far
 * apart.
 */
#include "games/quillnap/logic/room/features/FrogFeature.h"

#include "games/quillnap/logic/economy/SpeciesCatalog.h"
#include "games/quillnap/logic/events/HungryFrog.h"
#include "games/quillnap/logic/farm/FarmRules.h"
#include "games/quillnap/logic/room/EggSim.h"

namespace Zuvo::Games::Quillnap::Logic
{

using enum ActionResult;

ActionResult FrogFeature::Feed(SimPlayer& p)
{
    FarmItems& items = p.Farm.Items;
    if (p.Stunned(Room.Now))
        return Stunned;
    if (!InReach(p.Position, HungryFrog::Position(), HungryFrog::Reach))
        return TooFar;
    if (items.Parasites < Economy::FrogFeed)
        return NoParasites;
    // Checked before paying, so a full store of chests costs no parasites.
    if (items.Chests >= FarmRules::MaxItems)
        return Max;
    items.Parasites -= Economy::FrogFeed;
    ++items.Chests;
    p.Dirty = true;
    ++Room.Totals.FrogFeeds;
    Room.Emit<SimEventKind::FrogFed>(p.UserId, {.Chests = items.Chests, .ParasitesLeft = items.Parasites});
    return Ok;
}

ActionResult FrogFeature::OpenChest(SimPlayer& p)
{
    FarmItems& items = p.Farm.Items;
    if (!p.AtHome())
        return NotHere;
    if (items.Chests < 1)
        return NoChest;
    // The slot is found before the roll, so a refusal uses up neither the chest nor a number from
    // the random stream.
    const int slot = Room.Incubators.FreeSlot(p);
    if (slot < 0)
        return NoIncubator;
    const Species& species = EggRolls::MonsterEgg(_rng);
    // The egg's biome never exceeds the player's best: a species of biome 5 with BestBiome 3 gives
    // 3. The inner max keeps the upper bound from dropping below 0, which std::clamp doesn't
    // allow.
    const int biome = std::clamp<int>(species.Biome, 0, std::max(0, p.Farm.BestBiome));
    Room.Incubators.Make(p, slot, species, EggKind::Monster, biome);
    --items.Chests;
    ++Room.Totals.ChestsOpened;
    Room.Emit<SimEventKind::ChestOpened>(p.UserId, {.Egg = species.Index, .At = {p.Plot, slot}, .Chests = items.Chests});
    return Ok;
}

const SimPlayer* FrogFeature::LooksAt() const
{
    const SimPlayer* nearest = nullptr;
    const auto distance = [](const SimPlayer& p) { return Flat::DistanceXZ(p.Position, HungryFrog::Position()); };
    // At equal distance the later player in the list wins, because of the <=.
    for (const SimPlayer& p : Room.Players)
        if (!p.Away && distance(p) <= HungryFrog::WatchRange && (!nearest || distance(p) <= distance(*nearest)))
            nearest = &p;
    return nearest;
}

}
