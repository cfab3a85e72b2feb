#include "games/quillnap/session/wire/EventLog.h"

#include <array>

#include <boost/describe/enum_to_string.hpp>
#include <fmt/format.h>
#include <fmt/ranges.h>

#include "games/quillnap/logic/events/BloodMoon.h"
#include "games/quillnap/logic/events/ChompyRules.h"
#include "games/quillnap/logic/events/EchoRules.h"
#include "games/quillnap/logic/room/EggSim.h"
#include "games/quillnap/session/wire/Units.h"
#include "platform/core/Log.h"

namespace Zuvo::Games::Quillnap
{

using namespace Logic;

namespace
{

std::string BiomeId(int biome)
{
    const BiomeSpec* spec = Spaces::Spec(biome);
    return spec ? std::string(spec->Id) : std::to_string(biome);
}

std::string_view BossName(RiftBoss boss) { return boss == RiftBoss::Mech ? "the Giant Mech" : "the Overlord"; }

std::string_view Ordinal(int n)
{
    constexpr std::string_view endings[] = {"th", "st", "nd", "rd"};
    const int last = n % 10;
    return endings[last >= 1 && last <= 3 && n % 100 / 10 != 1 ? last : 0];
}

std::string DronesByBiome(const DroneRaid& raid)
{
    std::array<int, ValleyLayout::BiomeCount> counts{};
    for (const Drone& drone : raid.Drones)
        if (const int biome = ValleyLayout::BiomeAt(drone.Position); biome >= 0)
            ++counts[biome];
    std::vector<std::string> parts;
    for (int biome = 0; biome < ValleyLayout::BiomeCount; ++biome)
        if (counts[biome] > 0)
            parts.push_back(fmt::format("{} {}", BiomeId(biome), counts[biome]));
    return parts.empty() ? "none" : fmt::format("{}", fmt::join(parts, ", "));
}

/// Where a gift egg went.
std::string GiftWhere(const SimEvent& e)
{
    if (e.Slot >= 0)
        return fmt::format("in slot {}", e.Slot);
    return e.Slot == -1 ? fmt::format("owed, no incubator free ({} owed now)", e.Level)
                        : fmt::format("a lab ticket held, eight gifts owed already ({} ticket(s))", e.Level);
}

std::string FightWon(const EggSim& room, const SimEvent& e)
{
    return fmt::format("{} won at {} (rift {}): {:.0f} s of fighting, {} participant(s) paid, {:.0f} damage; ", room.Rift.Mech() ? "mech" : "rift",
                       BiomeId(e.Biome), room.Rift.Number, room.Now - room.Rift.FightFrom, e.Level, e.Amount);
}

}

std::string EventLine(const EggSim& room, const SimEvent& e)
{
    using enum SimEventKind;
    using fmt::format;
    const RoomTotals& total = room.Totals;
    const std::string who = Platform::Log::Short(e.UserId);
    const Species* const known = SpeciesCatalog::At(e.Species);
    const std::string_view species = known ? known->Id : "";
    const int left = Wire::Round<int>(std::ceil(e.Amount - room.Now));    // where the amount is a room time
    const auto test = [](bool forced) { return forced ? " (a test's)" : ""; };
    switch (e.Kind)
    {
    // Eggs and gifts
    case RareEgg:
        return format("rare egg {} in nest {}.", species, e.Nest);
    case Reborn:
        return format("{} reborn ({}).", who, e.Level);
    case ChestOpened:
        return format("{} opened a Monster Chest: {} in slot {}.", who, species, e.Slot);
    case AltarOffered:
        return format("altar: {} offered three pets for a Rift Egg of {} (banner {}) in slot {}.", who, species, e.Level, e.Slot);
    case ShrineFused:
        return format("shrine: {} fused the Light Archon and the Shadow Burner into Aetheron (pet {}{}).", who, e.PetId,
                      e.First ? ", new in the index" : "");
    case RiftEggGiven:
        return format("{}'s rift mastery gave a Rift Egg{}.", who,
                      e.Slot < 0 ? " ticket (no incubator free)" : format(" of {} in slot {}", species, e.Slot));
    case DivineDrop:
        return format("mech: {}'s Divine drop ({}) {}.", who, species, GiftWhere(e));
    case LabOffered:
        return format("lab: {} offered three eggs for a Lab Egg of {} (banner {}, pity now {:.0f}{}) in slot {}.", who, species, e.Level, e.Amount,
                      e.First ? ", by pity" : "", e.Slot);
    case LabEggGiven:
        if (e.Item == 1)
            return format("{}'s Mech mastery gave the Whisk Eternal: {}.", who, GiftWhere(e));
        return format("{}'s Lab Egg{}.", who, e.Slot < 0 ? ": a lab ticket held (no incubator free)" : format(" ({}) in slot {}", species, e.Slot));
    case OwedGiftPlaced:
        return format("gift: {}'s owed {} went into slot {} ({} still owed).", who, species, e.Slot, e.Level);
    case StockSoldOut:
        return format("experiment 001 sold to {}: back in {:.0f} s.", who, std::ceil(e.Amount));

    // Blooms and the hill
    case BloomStarted:
        return format("Great Bloom {}: {} crystal(s) for {} s (biomes up to {}).", total.Blooms, e.Level, left, room.BestOpen());
    case BloomEnded:
        return format("Great Bloom over: {} crystal(s) left.", e.Level);
    case ButterfliesStarted:
        return format("butterfly bloom {}: {} butterfl{} for {} s (biomes up to {}{}).", total.ButterflyBlooms, e.Level, e.Level == 1 ? "y" : "ies",
                      left, room.BestOpen(), e.Item >= 0 ? format(", dawn {}", e.Item) : ", a test's");
    case ButterfliesEnded:
        return format("butterfly bloom over: {} left; room so far: {} caught, {} essence(s), {} pet(s) enchanted.", e.Level, total.ButterfliesCaught,
                      total.EssencesMade, total.PetsEnchanted);
    case HillForm:
        return format("hill is {} for night {}{}.", boost::describe::enum_to_string(static_cast<Logic::HillForm>(std::clamp(e.Item, 0, 2)), ""),
                      e.Level, test(room.Hill.Forced));

    // Bosses
    case RiftWarned:
        return format("rift {} at {}: warned ({}), rises in {} s (arena at {:.0f}, {:.0f}; {} person/people here).", e.Level, BiomeId(e.Biome),
                      BossName(room.Rift.Boss), left, room.Rift.Arena.Centre.x, room.Rift.Arena.Centre.z, room.PeopleHere);
    case RiftOpened:
        return format("rift {} at {}: {} rose with {} fighter(s) (hit points x{:g}).", room.Rift.Number, BiomeId(e.Biome), BossName(room.Rift.Boss),
                      e.Level, room.Rift.HpScale);
    case RiftPhase:
        return format("rift {} at {}: phase {} after {:.0f} s of fighting.", room.Rift.Number, BiomeId(e.Biome), e.Level,
                      room.Now - room.Rift.FightFrom);
    case RiftWon:
        return FightWon(room, e) + format("room so far: {} shot(s), {} hit(s), {} slam(s), {} sweep(s), {} stun(s).", total.SlingShots,
                                                          total.SlingHits, total.Slams, total.Sweeps, total.Stuns);
    case MechWon:
        return FightWon(room, e) + format("room so far: {} shot(s), {} hit(s), {} rocket(s), {} beam(s), {} stun(s).", total.SlingShots,
                                                          total.SlingHits, total.Rockets, total.Beams, total.Stuns);
    case RiftFailed: case MechFailed:
        return format("{} failed at {} (rift {}): it {} unbeaten in phase {} after {:.0f} damage from {} participant(s).",
                      room.Rift.Mech() ? "mech" : "rift", BiomeId(e.Biome), room.Rift.Number, room.Rift.Mech() ? "left" : "sank", room.Rift.Phase,
                      e.Amount, room.Rift.Damage.size());

    // Raids, vault, crates
    case RaidWarned:
        return format("raid {}: Dr. Whisk is over the plaza, the drones in {} s ({} person/people here).", e.Level, left, room.PeopleHere);
    case RaidStarted:
        return format("raid {}: {} drone(s) ({}) for {} s.", room.Raid.Number, e.Level, DronesByBiome(room.Raid), left);
    case RaidEnded:
        return format("raid over: {:.0f} drone(s) shot down, {} flew off; room so far: {} down, {} zap(s), {} Samples, {} drone part(s).", e.Amount,
                      e.Level, total.DronesDowned, total.Zaps, total.DroneSamples, total.DronePartsGiven);
    case LostPart:
        return format("vault: {} picked up lost part {} (mask {:.0f}).", who, e.Level, e.Amount);
    case VaultOpened:
        return format("vault: {} opened the Stolen Vault (the Whisk Blaster is their farm's).", who);
    case CrateOpened:
        return format("chompy: {} opened crate {} ({:.0f}/{}).", who, e.Level, e.Amount, ChompyRules::CrateCount);
    case ChompyEgg:
        return format("chompy: {}'s egg {}.", who, e.Slot < 0 ? "waits for a free incubator" : format("in slot {}", e.Slot));

    // Forest, stars, mounts, races
    case WispSeen:
        return format("wisp: it shows for {} at the temple's far edge.", who);
    case ForestOpened:
        return format("wisp: {} finished the trail: the Enchanted Forest is open to their farm.", who);
    case TreeBloomed:
        return format("tree: {}'s Enchanted Tree bloomed (the Butterfly Net is theirs, the shrine open).", who);
    case SecretEgg:
        return format("mushrooms: {} won the ring's game: the Secret Egg {}.", who, e.Slot < -1 ? "not given (nowhere for it)" : GiftWhere(e));
    case LuteFound:
        return format("lute: {} found the forest lute.", who);
    case StarsComing:
        return format("stars: {} tonight (night {}).", e.Level, room.Stars.Cycle);
    case MountMade:
        return format("mount: {} made {} (pet {}) a mount ({} now).", who, species, e.PetId, e.Level);
    case RaceCalled:
        return format("race {} called by {}: joining for {} s ({} person/people here).", e.Level, who, left, room.PeopleHere);
    case RaceStarted:
        return format("race {}: {} racer(s) off ({:.0f} m, {} s at most).", room.Race.Number, e.Level, RaceRules::CourseLength(room.Layout), left);
    case RaceFinished:
        return format("race {}: {} finished {}{} in {:.1f} s ({:.0f} Samples, {} token(s){}).", room.Race.Number, who, e.Level, Ordinal(e.Level),
                      e.Seconds, e.Amount, e.Item, e.First ? "" : "; the podium unpaid: fewer than two people");
    case RaceOver:
        return format("race {} over: {} finisher(s) of {}; room so far: {} race(s), {} nitro(s), {} unseat(s).", room.Race.Number, e.Level, e.Item,
                      total.Races, total.Nitros, total.Unseats);

    // Dimension
    case BloodMoonRose:
        return format("blood moon over night {}{}: it sets in {} s ({} person/people in the dimension).", e.Level,
                      test(room.Moon.Cycle == e.Level && !BloodMoon::ForCycle(room.Seed, e.Level)), left, room.Portals.PeopleBeyond);
    case PumpkinsStarted:
        return format("pumpkin collection {}: {} pumpkin(s) for {} s{} ({} in the dimension).", total.PumpkinCollections, e.Level, left,
                      test(e.Item < 0), room.Portals.PlayersBeyond);
    case PumpkinsEnded:
        return format("pumpkin collection over: {} left; room so far: {} taken, {} candy corn given.", e.Level, total.PumpkinsTaken,
                      total.CandyGiven);
    case TrainDeparted:
        return e.Item < 1 ? "" : format("train: left the {} with {} rider(s); arrives in {} s.",
                                        e.Level == TrainRules::HollowStation ? "Hollow Station" : "dimension's station", e.Item, left);
    case PumpkinEggBought:
        return format("pumpkin: {} bought the Halloween Dimension Egg ({}) into slot {}; {:.0f} candy corn left.", who, species, e.Slot, e.Amount);
    case MemoryFound:
        return format("echo: {} found memory {} ({}), {}/{}.", who, e.Level,
                      EchoRules::Memories[std::clamp(e.Level, 0, EchoRules::MemoryCount - 1)].Id, e.Item, EchoRules::MemoryCount);
    case EchoEgg:
        return format("echo: {}'s egg {}.", who, GiftWhere(e));
    case PortalStation:
        return format("hollow: {} took the way home to the dimension's station{} ({} so far).", who, e.First ? " carrying an egg" : "",
                      total.PortalsStation);
    default:
        return {};
    }
}

std::optional<PaidActivity> ActivityOf(const EggSim& room, const SimEvent& e, double secondsHere)
{
    const auto since = [&room](double start) { return start > 0.0 ? std::max(0.0, room.Now - start) : 0.0; };
    switch (e.Kind)
    {
    case SimEventKind::Hatched:
        return PaidActivity{e.Rarity > Rarity::Rare ? "hatch_epic" : "hatch", e.Seconds};
    case SimEventKind::Reborn:
        return PaidActivity{"rebirth", secondsHere};
    case SimEventKind::GatePassed:
        return PaidActivity{"biome", secondsHere};
    case SimEventKind::TokensWon:
        return PaidActivity{"rift", since(room.Rift.WarnedAt)};
    case SimEventKind::SamplesWon:
        return PaidActivity{"mech", since(room.Rift.WarnedAt)};
    case SimEventKind::RaceFinished:
    {
        const SimPlayer* racer = room.Find(e.UserId);
        if (!RaceRules::PaysActivity(e.Level, racer && racer->IsPerson, e.First))
            return std::nullopt;
        return PaidActivity{RaceRules::Activity, room.Race.Active() ? since(room.Race.CalledAt) : 0.0};
    }
    default:
        return std::nullopt;
    }
}

}
