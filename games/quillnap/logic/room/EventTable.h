/*
 * Turns typed values into the plain numbers of an event. Each kind has a small struct whose
 * members say what its numbers mean, and `Is` converts a value by that meaning when it is built:
 * it rounds, scales or packs it into one int32. `Told` then walks the struct's members in order
 * and writes them to the event's `Numbers`, so a member's place in its line is its place in the
 * event. Names of members have no effect on what is written, but their order does.
 */
#pragma once

#include <boost/pfr/core.hpp>

#include "games/quillnap/logic/room/RoomEvent.h"

/// What each kind of event tells, besides whom it concerns. Phones read the numbers by their places, so an old kind keeps its members in
/// their order. There is room for three, and for a boss in the place of the second player.
///
/// A new kind takes its name in `SimEventKind`, its line here, and `Room.Emit` where it happens.
namespace Zuvo::Games::Quillnap::Logic::EventTable
{

/// A number that says what it is. Readers of the event ask for it by that meaning: `Is<Price> Cost` is `e.Price()` to them.
template <EventValue Meaning>
struct Is
{
    // Keeps the meaning readable from the type, so code that walks the members of a line can ask
    // each one what it says.
    static constexpr EventValue Says = Meaning;
    // A value nobody gave reads -1, which tells it apart from a real 0. Only the fillers with
    // `None` start at 0.
    int32_t Number = Meaning == EventValue::None ? 0 : -1;

    // Lets a line be built with fewer values than it has members; those left out keep their
    // starting number.
    Is() = default;
    // Not explicit, so plain numbers and enums can stand directly in the braces of a line. The
    // constraint keeps a Vec3 out of this constructor, which could not turn it into a double.
    template <typename T>
        requires(std::is_arithmetic_v<T> || std::is_enum_v<T>)
    Is(T number) : Number(Whole(static_cast<double>(number)))
    {
    }
    // A whole position goes into one number here. The constraint makes a position given for
    // another meaning fail to compile.
    Is(const Vec3& point)
        requires(Meaning == EventValue::Point)
        : Number(RoomEvent::PackPoint(point))
    {
    }
    /// A negative slot tells what became of an egg that found no incubator: see `Gifts`.
    Is(int plot, int slot)
        requires(Meaning == EventValue::Incubator)
        : Number(slot < 0 ? slot : plot * PlotSpec::IncubatorSpots + slot)
    {
    }
    /// With more to tell of that egg or pet.
    template <typename First, typename Second = int>
        requires(Meaning == EventValue::Species)
    Is(int species, First beside, Second more = {})
        : Number(species < 0 ? -1 : RoomEvent::Pack(species, static_cast<int>(beside), static_cast<int>(more)))
    {
    }

private:
    // Brings a number to int32 by its meaning, which is known at compile time. A plain count goes
    // through rounding alone.
    static int32_t Whole(double number)
    {
        // Seconds are rounded up, so 4.2 becomes 5 and a short wait of 0.2 shows as 1 and not as
        // 0. A share is told in thousandths: 0.25 becomes 250.
        if constexpr (Meaning == EventValue::Seconds)
            return Wire::Round<int32_t>(std::ceil(number));
        else
            return Wire::Round<int32_t>(Meaning == EventValue::Share ? number * 1000.0 : number);
    }
};

using enum EventValue;
using enum SimEventKind;

/// What goes with one kind: nothing, unless it has a line below.
template <SimEventKind>
struct Of
{
};

// clang-format off

// Eggs and thieves
template <> struct Of<Grabbed>        { Is<Species> Egg; Is<Nest> From; };
template <> struct Of<RareEgg>        { Is<Species> Egg; Is<Nest> At; };
// A guardian is named by its biome, here and in the three lines with a filler below.
template <> struct Of<Caught>         { Is<Species> Egg; Is<Biome> Guardian; };
template <> struct Of<Snatched>       { Is<Species> Egg; Is<Biome> From; };
// One number holds both farm and slot. If a farm had 10 spots, slot 3 of plot 2 would be 23. A
// negative slot is passed on as it is, whatever the plot.
template <> struct Of<FarmAlarm>      { Is<Species> Egg; Is<Incubator> At; };
template <> struct Of<Deposited>      { Is<Species> Egg; Is<Incubator> At; };
template <> struct Of<Returned>       { Is<Species> Egg; Is<Incubator> At; };
template <> struct Of<Stolen>         { Is<Species> Egg; Is<Incubator> At; };
template <> struct Of<FlewHome>       { Is<Species> Egg; Is<Incubator> At; };
template <> struct Of<IncubatorsFull> { Is<Species> Egg; };
// The filler keeps the biome in second place, where `Caught` has it too. Without it the guardian
// would move to the first number.
template <> struct Of<Trapped>        { Is<None> Unused; Is<Biome> Guardian; };
template <> struct Of<Alerted>        { Is<None> Unused; Is<Biome> Guardian; };
template <> struct Of<ChaseOver>      { Is<None> Unused; Is<Biome> Guardian; };

// Farm and pets. `Hatched` and `ShrineFused` tell the mutation besides the species, and whether the player has never had one;
// `Fused` the stars and the mutation, `PetEnchanted` the mutation now and before.
template <> struct Of<Hatched>        { Is<Species> Animal; Is<Pet> Id; Is<EggKind> From; };
template <> struct Of<ShrineFused>    { Is<Species> Animal; Is<Pet> Id; };
template <> struct Of<Fused>          { Is<Species> Animal; Is<Pet> Id; };
// The third number is the essences the player owns, so it must not be read as a price.
template <> struct Of<PetEnchanted>   { Is<Species> Animal; Is<Pet> Id; Is<Owned> Essences; };
template <> struct Of<Sold>           { Is<Species> Animal; Is<Pet> Id; };
template <> struct Of<Locked>         { Is<Plot> Farm; Is<Level> Lock; };
template <> struct Of<GatePassed>     { Is<None> Unused; Is<Biome> Reached; };
template <> struct Of<Reborn>         { Is<Level> Times; };

// Shops
template <> struct Of<Bought>            { Is<Item> Ware; Is<Level> Reached; };
// Price and purse are separate numbers: what it cost, and what is left after paying.
template <> struct Of<BossBought>        { Is<Item> Ware; Is<Price> Cost; Is<Purse> TokensLeft; };
template <> struct Of<ExperimentBought>  { Is<Species> Egg; Is<Item> Ware; Is<Purse> SamplesLeft; };
template <> struct Of<PumpkinEggBought>  { Is<Species> Egg; Is<Incubator> At; Is<Purse> CandyLeft; };
template <> struct Of<TicketBought>      { Is<Owned> Tickets; Is<Price> Cost; Is<Purse> CandyLeft; };
template <> struct Of<NotEnoughMoney>    { Is<Item> Ware; };
template <> struct Of<NotEnoughCrystals> { Is<Item> Ware; Is<Price> Cost; };
template <> struct Of<NotEnoughTokens>   { Is<Item> Ware; Is<Price> Cost; };
template <> struct Of<NotEnoughSamples>  { Is<Item> Ware; Is<Price> Cost; };
template <> struct Of<NotEnoughCandy>    { Is<Item> Ware; Is<Price> Cost; };
// Rounded up like all seconds, so a restock that is still a moment away does not read as 0.
template <> struct Of<StockSoldOut>      { Is<Item> Ware; Is<Seconds> UntilRestock; };

// Great bloom, frog, and what works for a while
template <> struct Of<BloomStarted>   { Is<Count> Crystals; Is<Seconds> Left; };
template <> struct Of<BloomEnded>     { Is<Count> CrystalsLeft; };
template <> struct Of<CrystalTaken>   { Is<Which> Crystal; Is<Owned> Crystals; Is<Biome> At; };
template <> struct Of<FrogFed>        { Is<Owned> Chests; Is<Purse> ParasitesLeft; };
template <> struct Of<ChestOpened>    { Is<Species> Egg; Is<Incubator> At; Is<Owned> Chests; };
// The incubator stands third here, not second as in the egg lines around it.
template <> struct Of<ParasiteFound>  { Is<Species> Animal; Is<Owned> Parasites; Is<Incubator> At; };
template <> struct Of<LuminousUsed>   { Is<Species> Egg; Is<Incubator> At; Is<Owned> Luminous; };
template <> struct Of<CharmOn>        { Is<Owned> Charms; Is<Seconds> Left; };
template <> struct Of<BoosterOn>      { Is<Item> Kind; Is<Seconds> Left; Is<Owned> Boosters; };
template <> struct Of<BoosterOff>     { Is<Item> Kind; };

// Eggs that quests and fights give. They may have to wait for an incubator. `LabEggGiven` tells besides the species whether it is
// the mech's last gift, and it and `LabOffered` whether the counter was full.
template <> struct Of<AltarOffered>   { Is<Species> Egg; Is<Incubator> At; Is<Banner> Drawn; };
template <> struct Of<LabOffered>     { Is<Species> Egg; Is<Incubator> At; Is<Progress> Pity; };
template <> struct Of<PityTop>        { Is<Banner> InForce; Is<Progress> Pity; };
// This line and the five after it have the same three members in the same places, so one reader
// can serve them all. A change to one of them breaks that.
template <> struct Of<RiftEggGiven>   { Is<Species> Egg; Is<Incubator> At; Is<Waiting> More; };
template <> struct Of<LabEggGiven>    { Is<Species> Egg; Is<Incubator> At; Is<Waiting> More; };
template <> struct Of<DivineDrop>     { Is<Species> Egg; Is<Incubator> At; Is<Waiting> More; };
template <> struct Of<SecretEgg>      { Is<Species> Egg; Is<Incubator> At; Is<Waiting> More; };
template <> struct Of<EchoEgg>        { Is<Species> Egg; Is<Incubator> At; Is<Waiting> More; };
template <> struct Of<OwedGiftPlaced> { Is<Species> Egg; Is<Incubator> At; Is<Waiting> More; };
// Has the first two places of the lines above, but no count of eggs that still wait.
template <> struct Of<ChompyEgg>      { Is<Species> Egg; Is<Incubator> At; };

// Bosses and what they pay
template <> struct Of<RiftWarned>     { Is<Biome> At; Is<Number> Rift; Is<Seconds> UntilRise; Is<Boss> Who; };
template <> struct Of<RiftOpened>     { Is<Biome> At; Is<Count> Fighters; Is<Seconds> Left; Is<Boss> Who; };
// The filler holds the third place open, so that the boss stays fourth as in the other lines that
// name one.
template <> struct Of<RiftPhase>      { Is<Biome> At; Is<Phase> Now; Is<None> Unused; Is<Boss> Who; };
// All four places are in use: a point is third in each line that has one, and a boss is fourth.
template <> struct Of<PartBroken>     { Is<Biome> At; Is<Which> Part; Is<Point> Spot; Is<Boss> Who; };
template <> struct Of<Slammed>        { Is<Biome> At; Is<Strike> By; Is<Point> Spot; };
template <> struct Of<RiftWon>        { Is<Biome> At; Is<Count> Paid; Is<Damage> Total; };
template <> struct Of<MechWon>        { Is<Biome> At; Is<Count> Paid; Is<Damage> Total; };
// Nobody is paid after a failure, so a filler stands where `RiftWon` has its count, and the damage
// stays third.
template <> struct Of<RiftFailed>     { Is<Biome> At; Is<None> Unused; Is<Damage> Total; };
template <> struct Of<MechFailed>     { Is<Biome> At; Is<None> Unused; Is<Damage> Total; };
// The purse comes first and what was won second. The share is in thousandths: an eighth of the
// damage is told as 125.
template <> struct Of<TokensWon>      { Is<Purse> Tokens; Is<Earned> Won; Is<Share> OfDamage; };
template <> struct Of<SamplesWon>     { Is<Purse> Samples; Is<Earned> Won; Is<Share> OfDamage; };
template <> struct Of<MasteryUp>      { Is<Level> Reached; Is<Progress> Wins; };
template <> struct Of<MechPoint>      { Is<Owned> Points; Is<Milestone> Reached; };
template <> struct Of<HillForm>       { Is<Hill> Form; Is<Number> Night; Is<Biome> At; };
// `Shot` is one of the meanings that hold several values in one number, so it has to be unpacked
// before use.
template <> struct Of<SlingShot>      { Is<Target> Hit; Is<Shot> Power; Is<Point> Spot; };

// Drone raids, vault, crates
template <> struct Of<RaidWarned>     { Is<Number> Raid; Is<Seconds> UntilStart; };
template <> struct Of<RaidStarted>    { Is<Count> Drones; Is<Seconds> Left; };
template <> struct Of<RaidEnded>      { Is<Count> DronesLeft; Is<Downed> Shot; };
template <> struct Of<DroneDown>      { Is<Which> Drone; Is<Earned> Samples; Is<Point> Spot; };
template <> struct Of<DronePart>      { Is<Owned> Parts; };
template <> struct Of<Zapped>         { Is<Which> Drone; Is<Biome> At; Is<Point> Spot; };
// `Found` is a set of bits, not a count: 3 means that parts 0 and 1 are found.
template <> struct Of<LostPart>       { Is<Which> Part; Is<FoundBits> Found; Is<Point> Spot; };
// Two fillers push the point to the third place. They need different names, as members of one
// struct.
template <> struct Of<VaultOpened>    { Is<None> Unused, Unused2; Is<Point> Spot; };
// Unlike the lost parts, the crates are told as progress, a number of crates and not a set of
// bits.
template <> struct Of<CrateOpened>    { Is<Which> Crate; Is<Progress> Opened; Is<Point> Spot; };

// Forest, butterflies, mushrooms, lute
template <> struct Of<TreeEgg>            { Is<Species> Egg; Is<Progress> Eggs; Is<Incubator> At; };
// The farm is told by its plot alone, while the point gives the exact spot.
template <> struct Of<TreeBloomed>        { Is<None> Unused; Is<Plot> Farm; Is<Point> Spot; };
// The three wisp lines share one form and differ only in their kind.
template <> struct Of<WispSeen>           { Is<Progress> Stage; Is<Biome> At; Is<Point> Spot; };
template <> struct Of<WispMoved>          { Is<Progress> Stage; Is<Biome> At; Is<Point> Spot; };
template <> struct Of<WispBack>           { Is<Progress> Stage; Is<Biome> At; Is<Point> Spot; };
template <> struct Of<ForestOpened>       { Is<Biome> At; Is<Plot> Farm; Is<Point> Spot; };
template <> struct Of<ButterfliesStarted> { Is<Count> Butterflies; Is<Seconds> Left; Is<Number> Dawn; };
template <> struct Of<ButterfliesEnded>   { Is<Count> ButterfliesLeft; };
template <> struct Of<ButterflyCaught>    { Is<Which> Butterfly; Is<Owned> Butterflies; Is<Point> Spot; };
template <> struct Of<EssenceMade>        { Is<Owned> Essences; Is<Purse> ButterfliesLeft; };
template <> struct Of<MushroomStarted>    { Is<Progress> Round; Is<None> Unused; Is<Point> Spot; };
template <> struct Of<MushroomShow>       { Is<Progress> Round; Is<Count> Steps; };
template <> struct Of<MushroomStep>       { Is<Which> Mushroom; Is<Progress> Steps; };
template <> struct Of<MushroomRound>      { Is<Progress> Round; Is<OutOf> Rounds; };
// The round stays first as in the other lines that tell it, with the wrong mushroom second and the
// wait third.
template <> struct Of<MushroomMistake>    { Is<Progress> Round; Is<Which> Mushroom; Is<Seconds> UntilRetry; };
template <> struct Of<MushroomWon>        { Is<Progress> Rounds; Is<None> Unused; Is<Point> Spot; };
template <> struct Of<LuteFound>          { Is<None> Unused, Unused2; Is<Point> Spot; };
template <> struct Of<LutePlayed>         { Is<Count> Lulled; Is<Seconds> Left; Is<Point> Spot; };

// Stars, mounts, race
template <> struct Of<StarsComing>    { Is<Count> Stars; };
template <> struct Of<StarLanded>     { Is<Which> Star; Is<Biome> At; Is<Point> Spot; };
template <> struct Of<StarTaken>      { Is<Which> Star; Is<Owned> Stars; Is<Point> Spot; };
template <> struct Of<MountMade>      { Is<Species> Animal; Is<Pet> Id; Is<Owned> Mounts; };
template <> struct Of<Mounted>        { Is<Species> Animal; Is<Pet> Id; Is<PetRarity> Worth; };
template <> struct Of<Dismounted>     { Is<Species> Animal; Is<Pet> Id; };
// The cause comes second, so the pet's id is third here, although it is second in the other lines
// that carry one.
template <> struct Of<Unseated>       { Is<Species> Animal; Is<UnseatCause> Why; Is<Pet> Id; };
template <> struct Of<RaceCalled>     { Is<Number> Race; Is<Seconds> UntilStart; Is<Point> Gate; };
template <> struct Of<RaceJoined>     { Is<Count> Racers; };
template <> struct Of<RaceStarted>    { Is<Count> Racers; Is<Seconds> Left; Is<Point> Start; };
template <> struct Of<RaceRing>       { Is<Which> Ring; Is<None> Unused; Is<Point> Spot; };
template <> struct Of<Nitro>          { Is<Which> Pad; Is<None> Unused; Is<Point> Spot; };
// Samples and tokens are both winnings, but have meanings of their own, so a reader can ask for
// each without knowing its place.
template <> struct Of<RaceFinished>   { Is<Place> Reached; Is<Earned> Samples; Is<Tokens> Won; };
template <> struct Of<RaceLeft>       { Is<RaceOut> Why; };
template <> struct Of<RaceOver>       { Is<Count> Finishers; Is<OutOf> Racers; Is<Seconds> UntilNext; };

// Dimension. Portals tell the egg in hand and where it is from.
template <> struct Of<PortalIn>        { Is<None> Unused, Unused2; Is<Point> Exit; };
// Egg and biome keep their -1 when no values are given for them, which is how a traveller with
// empty hands can be told.
template <> struct Of<PortalHome>      { Is<Species> Egg; Is<Biome> From; Is<Point> Exit; };
template <> struct Of<PortalStation>   { Is<Species> Egg; Is<Biome> From; Is<Point> Exit; };
template <> struct Of<PortalRefused>   { Is<Refusal> Why; Is<None> Unused; Is<Point> Portal; };
template <> struct Of<CandyEarned>     { Is<Purse> Has; Is<Earned> Won; Is<Candy> From; };
template <> struct Of<HeadLunge>       { Is<Which> Head; Is<Biome> At; Is<Point> Spot; };
// `Riding` holds several values in one number, as do `HeadCandy` in the next line and `Pumpkin`
// further down.
template <> struct Of<HeadStunned>     { Is<Which> Head; Is<Riding> WasRiding; Is<Point> Spot; };
template <> struct Of<HeadDown>        { Is<Which> Head; Is<HeadCandy> Won; Is<Point> Spot; };
template <> struct Of<BloodMoonRose>   { Is<Number> Night; Is<Seconds> UntilSet; };
template <> struct Of<BloodMoonSet>    { Is<Number> Night; };
template <> struct Of<PumpkinsStarted> { Is<Count> Pumpkins; Is<Seconds> Left; Is<Number> Collection; };
template <> struct Of<PumpkinsEnded>   { Is<Count> PumpkinsLeft; };
template <> struct Of<PumpkinTaken>    { Is<Pumpkin> Which; Is<Purse> CandyNow; Is<Point> Spot; };
template <> struct Of<TrainBoarding>   { Is<Station> At; Is<Seconds> Left; };
template <> struct Of<TrainDeparted>   { Is<Station> From; Is<Count> Riders; Is<Seconds> UntilArrival; };
template <> struct Of<TrainArrived>    { Is<Station> At; Is<Count> Riders; };
// `Seat` is a packed meaning as well, so it need not equal the bare seat index.
template <> struct Of<Boarded>         { Is<Station> At; Is<Seat> Taken; Is<Owned> Tickets; };
template <> struct Of<LeftTrain>       { Is<Station> At; Is<Seat> Free; Is<Point> Spot; };
// Tells the memory just found, the bits of those found so far, and the progress as a number.
template <> struct Of<MemoryFound>     { Is<Which> Memory; Is<FoundBits> Found; Is<Progress> Memories; };

// clang-format on

/// These are for the player alone whom they concern. Everybody hears of the others.
inline constexpr SimEventKind Personal[] = {
    IncubatorsFull, NotEnoughMoney, Bought, Sold, NotEnoughCrystals, TokensWon, MasteryUp, LuminousUsed, CharmOn, CharmOff, BossBought,
    NotEnoughTokens, RiftEggGiven, DronePart, LostPart, CrateOpened, ChompyEgg, PityTop, SamplesWon, MechPoint, DivineDrop, BoosterOn,
    BoosterOff, ExperimentBought, NotEnoughSamples, LabEggGiven, OwedGiftPlaced, WispSeen, WispMoved, WispBack, ForestOpened, TreeEgg,
    TreeBloomed, EssenceMade, MushroomStarted, MushroomShow, MushroomStep, MushroomRound, MushroomMistake, MushroomWon, SecretEgg, LuteFound,
    MountMade, PortalRefused, TicketBought, NotEnoughCandy, MemoryFound, EchoEgg, CandyEarned,
};

// The caller names the kind, as in Told<BloomEnded>({5}), since it cannot be deduced from braces.
// That choice fixes which values are accepted. A kind without a line of its own, such as
// `CharmOff`, takes no values, and the names of the players may be left out.
template <SimEventKind Kind>
SimEvent Told(const Of<Kind>& values = {}, std::string who = {}, std::string other = {})
{
    // The names are moved in, for they were taken by value and are not needed again.
    SimEvent event{{Kind}, std::move(who), std::move(other)};
    // Visits the members in the order they are declared, with i counting from 0. For
    // `BloomStarted` the crystals go to Numbers[0] and the seconds to Numbers[1]. Places without a
    // member keep what the event started with. The lines must stay plain aggregates, or boost::pfr
    // cannot walk them.
    boost::pfr::for_each_field(values, [&](const auto& value, size_t i) { event.Numbers[i] = value.Number; });
    return event;
}

}
