// What has happened in a room, in eight lines.

#include <boost/describe/enum_to_string.hpp>
#include <fmt/format.h>

#include "games/quillnap/session/server/EggRoom.h"
#include "platform/core/Log.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform;

void EggRoom::LogRoomLines(const std::string& head) const
{
    const RoomTotals& t = Sim.Totals;
    const FarmKeeper::Counts& farms = Farms.Totals;
    const auto line = []<typename... Args>(fmt::format_string<Args...> text, Args&&... args)
    { Log::Info("[quillnap] " + fmt::format(text, std::forward<Args>(args)...)); };

    line("{}: {} arrival(s); grabs {}, catches {}, snatches {}, thefts {}, farm eggs flown home {}, deposits {}, hatches {}, rare eggs {}, traps "
         "sprung {}; farms loaded {} ({} saved as an older version), temporary {}; saves {} ok, {} failed, {} taken elsewhere ({} away player(s) "
         "taken out), {} out of bounds; {} activity report(s) paid {} coin(s).",
         head, _joins, t.Grabs, t.Catches, t.Snatches, t.Thefts, t.FlownHome, t.Deposits, t.Hatches, t.RareEggs, t.TrapsSprung, farms.Loads,
         farms.Upgraded, farms.Temporary, farms.Saves, farms.SaveFailures, farms.Conflicts, _evicted, farms.RefusedSaves, Payments.PaidReports,
         Payments.PaidCoins);
    line("wave 2: Great Blooms {} ({} crystal(s) laid, {} picked up), infested eggs {}, parasites found {}, frog fed {}, chests opened {}, monster "
         "hatches {}, sakura hatches {}.",
         t.Blooms, t.CrystalsPlaced, t.CrystalsTaken, t.InfestedLaid, t.ParasitesFound, t.FrogFeeds, t.ChestsOpened, t.MonsterHatches,
         t.SakuraHatches);
    line("wave 3: rifts {} ({} won, {} failed), sling shots {} ({} hit), parts broken {}, slams {}, sweeps {}, stuns {}, tokens given {}, mastery "
         "rift eggs {}; altar offers {}, boss shop buys {}, rift eggs made {}, luminous hatches {}, fractured hatches {}, charms used {}, shrine "
         "fusions {}; hill forms {} (now {} for night {}).",
         t.Rifts, t.RiftsWon, t.RiftsFailed, t.SlingShots, t.SlingHits, t.PartsBroken, t.Slams, t.Sweeps, t.Stuns, t.TokensGiven, t.MasteryGifts,
         t.AltarOffers, t.BossBuys, t.RiftEggsMade, t.LuminousHatches, t.FracturedHatches, t.CharmsUsed, t.ShrineFusions, t.HillNights,
         boost::describe::enum_to_string(Sim.Hill.Form, "?"), Sim.Hill.Night);
    line("wave 4: raids {} ({} drone(s) out, {} shot down, {} zap(s), {} Samples, {} drone part(s)), lost parts found {}, vaults opened {}, blaster "
         "splashes {}, crates opened {}, chompy eggs {}; lab offers {} ({} lab egg(s), {} pity top(s)); mechs {} won, {} failed, rockets {}, beams "
         "{}, Samples {}, points {}, pays held {}, divine drops {}, gifts owed {} ({} placed later, {} as lab tickets); experiment buys {}, boosters "
         "used {}, extinct hatches {} ({} skeletal), scrambled hatches {}.",
         t.Raids, t.DronesOut, t.DronesDowned, t.Zaps, t.DroneSamples, t.DronePartsGiven, t.LostPartsFound, t.VaultsOpened, t.Splashes,
         t.CratesOpened, t.ChompyEggs, t.LabOffers, t.LabEggsMade, t.PityTops, t.MechsWon, t.MechsFailed, t.Rockets, t.Beams, t.MechSamples,
         t.MechPointsGiven, t.MechPaysHeld, t.DivineDrops, t.GiftsOwed, t.OwedPlaced, t.GiftTickets, t.ExperimentBuys, t.BoostersUsed,
         t.ExtinctHatches, t.SkeletalHatches, t.ScrambledHatches);
    line("wave 5a: wisp sightings {}, moves {}, backs {}, forests opened {}; tree eggs {}, trees bloomed {}; butterfly blooms {} ({} laid, {} "
         "caught), essences {}, pets enchanted {}; mushroom games {} ({} won, {} lost), secret eggs {}; lutes found {}, played {} ({} guardian(s) "
         "lulled); star nights {} ({} laid, {} taken), mounts made {}, rides {}, unseats {}; races {} ({} finish(es), {} out), nitros {}.",
         t.WispSightings, t.WispMoves, t.WispBacks, t.ForestsOpened, t.TreeEggs, t.TreesBloomed, t.ButterflyBlooms, t.ButterfliesPlaced,
         t.ButterfliesCaught, t.EssencesMade, t.PetsEnchanted, t.MushroomGames, t.MushroomWins, t.MushroomMistakes, t.SecretEggs, t.LutesFound,
         t.LutesPlayed, t.GuardiansLulled, t.StarNights, t.StarsPlaced, t.StarsTaken, t.MountsMade, t.MountRides, t.Unseats, t.Races,
         t.RaceFinishes, t.RaceOuts, t.Nitros);
    line("wave 5b: portals {} in, {} home, {} from the Hollow Station's way home, {} refused; candy corn given {}; pumpkin-heads risen {}, lunges "
         "{}, stuns {}, downed {}; blood moons {}; pumpkin collections {} ({} laid, {} taken); tickets sold {}, boardings {}, train rides {} (eggs "
         "dropped off it {}, timetable moved by QA {}); pumpkin eggs {}; memories found {}, echo eggs {}; spectral hatches {}, zombified hatches {}; "
         "moves of a body {} (ride corrections {}).",
         t.PortalsIn, t.PortalsHome, t.PortalsStation, t.PortalRefusals, t.CandyGiven, t.HeadsSpawned, t.HeadLunges, t.HeadStuns, t.HeadsDowned,
         t.BloodMoons, t.PumpkinCollections, t.PumpkinsPlaced, t.PumpkinsTaken, t.TicketsSold, t.Boardings, Sim.Train.Rides, t.TrainCarriesDropped,
         t.TrainShifts, t.PumpkinEggs, t.MemoriesFound, t.EchoEggs, t.SpectralHatches, t.ZombifiedHatches, _moves, _rideCorrections);

    int stalls = 0, stalled = 0;
    for (const GuardianBrain& guardian : Sim.Guardians)
    {
        stalls += guardian.SidesStalls;
        stalled += guardian.SidesStalls > 0;
    }
    line("wide world: chases stalled beside the sides' blockers {} time(s), by {} guardian(s).", stalls, stalled);
    line("boost: boosts {} ({} ended by an egg, {} by a race, {} by the train), {} refused ({} resting); {} boosted snatch(es) waited for the "
         "thief's inputs ({} taken, longest {:.0f} ms).",
         t.Boosts, t.BoostsEndedByEgg, t.BoostsEndedByRace, t.BoostsEndedByTrain, t.BoostsRefused, t.BoostsRefusedResting, Desk.SnatchesWaited,
         Desk.SnatchesWaitedTaken, Desk.SnatchWaitLongest * 1000);
}

}
