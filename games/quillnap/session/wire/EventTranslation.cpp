/*
 * Turns a simulation event into a kind, two agents and three plain integers, and finds those
 * integers again by what they mean. `NumbersOf` serves both directions: `EggEvent::Of` keeps only
 * the values it returns, while `EggEvent::Get` keeps only the labels, which it gathers once by
 * running the same function on a blank event of each kind. A reader therefore asks for a label
 * such as `Purse` and need not know which of the three places holds it. Adding or moving a number
 * in a `case` changes writer and reader together.
 */
#include <array>

#include "games/quillnap/session/wire/EggEvent.h"

// What happened in the simulation, as clients hear of it.
namespace Zuvo::Games::Quillnap
{

using namespace Logic;

namespace
{

// A value with its label. Left as `{}`, it fills a place that the kind does not use, and the value
// there is 0.
struct Number
{
    EventValue Says{};
    int32_t Value = 0;
};
struct Numbers
{
    Number First, Second, Third;
};

/// The values of an event as the table below uses them.
struct Carried
{
    using Is = EventValue;

    // A reference, so a `Carried` must not outlive the event; `NumbersOf` keeps it only for the
    // length of one call.
    const SimEvent& Event;
    double Now;

    int32_t Amount() const { return Wire::Round<int32_t>(Event.Amount); }
    // Thousandths of `Event.Seconds`: 1.25 becomes 1250.
    int32_t Milliseconds() const { return Wire::Round<int32_t>(Event.Seconds * 1000.0); }

    // Reads `Event.Amount`, not `Event.Seconds`. Rounding up keeps a rest of 0.2 at 1, so 0 is
    // reached only when nothing is left.
    Number Seconds() const { return {Is::Seconds, Wire::Round<int32_t>(std::ceil(Event.Amount))}; }
    /// Whole seconds until the room time in `Amount`.
    Number Left() const { return {Is::Seconds, Wire::Round<int32_t>(std::ceil(Event.Amount - Now))}; }
    // Both coordinates have to share one integer, as an event has room for only three.
    Number Point() const { return {Is::Point, EggEvent::PackPoint(Event.Point)}; }
    Number Biome() const { return {Is::Biome, Event.Biome}; }
    Number Plot() const { return {Is::Plot, Event.Plot}; }
    Number Pet() const { return {Is::Pet, Event.PetId}; }
    Number Item() const { return {Is::Item, Event.Item}; }

    // Plot and slot in one number: plot 2, slot 3 gives 19. It is unambiguous only for slots 0 to
    // 7, since slot 8 of plot 2 would equal slot 0 of plot 3, both 24.
    int32_t Slot() const { return Event.Plot * 8 + Event.Slot; }
    // Needs a real plot and slot. Plot 1 with slot -1 would give 7, which reads as slot 7 of plot
    // 0; kinds that can lack an incubator use one of the two variants below.
    Number Incubator() const { return {Is::Incubator, Slot()}; }
    Number IncubatorOrNone() const { return {Is::Incubator, Event.Plot < 0 || Event.Slot < 0 ? -1 : Slot()}; }
    /// -1: owed until an incubator is free; less: no place for it at all.
    Number GiftIncubator() const { return {Is::Incubator, Event.Slot < 0 ? Event.Slot : Slot()}; }

    Number Species() const { return {Is::Species, Event.Species}; }
    /// The species with more beside it; -1 for none.
    Number SpeciesWith(int b2, int b3 = 0) const
    {
        // A missing species skips the packing, so that readers can test for plain -1 whatever the
        // extra parts hold.
        return {Is::Species, Event.Species < 0 ? -1 : EggEvent::Pack(Event.Species, b2, b3)};
    }
};

/// This table writes the numbers and, by what they say, tells the readers of `EggEvent` where to find them. So what a number says
/// may depend on nothing but the event's kind.
Numbers NumbersOf(const SimEvent& e, double now)
{
    using enum SimEventKind;
    using Is = EventValue;
    // `Get` also brings blank events through here, so each branch has to cope with default values,
    // not only with those its kind normally carries.
    const Carried of{e, now};
    const int mutation = static_cast<int>(e.Mutation);
    switch (e.Kind)
    {
    // Eggs and farms
    case Grabbed: case RareEgg:
        return {of.Species(), {Is::Nest, e.Nest}};
    case Caught: case Snatched:
        return {of.Species(), of.Biome()};
    case FarmAlarm: case Deposited: case Returned: case Stolen: case FlewHome:
        return {of.Species(), of.Incubator()};
    case ChestOpened: case LuminousUsed:
        // `Level` has no fixed meaning: here it is a count owned, in the next case a banner. The
        // label beside it is what tells readers.
        return {of.Species(), of.Incubator(), {Is::Owned, e.Level}};
    case AltarOffered:
        return {of.Species(), of.Incubator(), {Is::Banner, e.Level}};
    case ParasiteFound:
        // The same three labels as for an opened chest, but in another order. `Get` searches by
        // label, so either order works.
        return {of.Species(), {Is::Owned, e.Level}, of.Incubator()};
    case TreeEgg:
        return {of.Species(), {Is::Progress, e.Level}, of.IncubatorOrNone()};
    case RiftEggGiven:
        return {of.Species(), of.IncubatorOrNone(), {Is::Waiting, e.Level}};
    case ChompyEgg:
        return {of.Species(), of.IncubatorOrNone()};
    case PumpkinEggBought:
        return {of.Species(), of.IncubatorOrNone(), {Is::Purse, of.Amount()}};
    case IncubatorsFull:
        return {of.Species()};
    case ExperimentBought:
        // The purse is in `Level` here, while for a bought pumpkin egg it is in `Amount`.
        return {of.Species(), of.Item(), {Is::Purse, e.Level}};
    case Locked:
        return {of.Plot(), {Is::Level, e.Level}};

    // Pets
    case Hatched:
        return {of.SpeciesWith(mutation, e.First), of.Pet(), {Is::EggKind, e.Level}};
    case ShrineFused:
        return {of.SpeciesWith(mutation, e.First), of.Pet()};
    case Fused:
        // `Level` takes the second part and the mutation the third. In the two cases above the
        // mutation is second, so whoever unpacks the species must look at the kind first.
        return {of.SpeciesWith(e.Level, mutation), of.Pet()};
    case PetEnchanted:
        // The clamp holds the third part to seven bits: -1 becomes 0 and 200 becomes 127.
        return {of.SpeciesWith(mutation, std::clamp(e.Item, 0, 127)), of.Pet(), {Is::Owned, e.Level}};
    case Sold: case Dismounted:
        return {of.Species(), of.Pet()};
    case MountMade:
        return {of.Species(), of.Pet(), {Is::Owned, e.Level}};
    case Mounted:
        return {of.Species(), of.Pet(), {Is::PetRarity, static_cast<int>(e.Rarity)}};
    case Unseated:
        return {of.Species(), {Is::UnseatCause, e.Level}, of.Pet()};

    // Gifts, which may have to wait for an incubator
    case DivineDrop: case SecretEgg:
        // Packed although nothing is added, which also turns any negative species into -1; plain
        // `Species()` would pass it on unchanged.
        return {of.SpeciesWith(0), of.GiftIncubator(), {Is::Waiting, e.Level}};
    case EchoEgg:
        return {of.Species(), of.GiftIncubator(), {Is::Waiting, e.Level}};
    case LabEggGiven:
        // The second part is held to one byte, so an item of 300 goes out as 255.
        return {of.SpeciesWith(std::clamp(e.Item, 0, 255), e.First), of.GiftIncubator(), {Is::Waiting, e.Level}};
    case OwedGiftPlaced:
        return {of.SpeciesWith(0), of.IncubatorOrNone(), {Is::Waiting, e.Level}};
    case LabOffered:
        return {of.SpeciesWith(0, e.First), of.IncubatorOrNone(), {Is::Progress, of.Amount()}};

    // Shops
    case NotEnoughMoney: case BoosterOff:
        return {of.Item()};
    case Bought:
        return {of.Item(), {Is::Level, e.Level}};
    case NotEnoughCrystals: case NotEnoughTokens: case NotEnoughSamples: case NotEnoughCandy:
        return {of.Item(), {Is::Price, of.Amount()}};
    case BossBought:
        return {of.Item(), {Is::Price, of.Amount()}, {Is::Purse, e.Level}};
    case BoosterOn:
        return {of.Item(), of.Seconds(), {Is::Owned, e.Level}};
    case StockSoldOut:
        return {of.Item(), of.Seconds()};
    case TicketBought:
        // `Level` and `Amount` are already taken by the count and the price, so the purse comes in
        // `Item`.
        return {{Is::Owned, e.Level}, {Is::Price, of.Amount()}, {Is::Purse, e.Item}};

    // Guardians and bosses
    case Trapped: case GatePassed: case Alerted: case ChaseOver:
        return {{}, of.Biome()};
    case RiftWarned:
        // `Amount` is a moment in room time here, not a duration: with 130.0 and a `now` of 99.5,
        // 30.5 seconds remain and 31 is written.
        return {of.Biome(), {Is::Number, e.Level}, of.Left()};
    case RiftOpened:
        return {of.Biome(), {Is::Count, e.Level}, of.Left()};
    case RiftPhase:
        return {of.Biome(), {Is::Phase, e.Level}};
    case PartBroken:
        return {of.Biome(), {Is::Which, e.Level}, of.Point()};
    case Slammed:
        return {of.Biome(), {Is::Strike, e.Level}, of.Point()};
    case RiftWon: case MechWon:
        return {of.Biome(), {Is::Count, e.Level}, {Is::Damage, of.Amount()}};
    case RiftFailed: case MechFailed:
        // The empty second place keeps the damage third, where the won fights have it.
        return {of.Biome(), {}, {Is::Damage, of.Amount()}};
    case TokensWon: case SamplesWon:
        // The share comes in `Seconds` and leaves in thousandths, so 0.25 is written as 250.
        return {{Is::Purse, e.Level}, {Is::Earned, of.Amount()}, {Is::Share, of.Milliseconds()}};
    case MasteryUp:
        return {{Is::Level, e.Level}, {Is::Progress, of.Amount()}};
    case MechPoint:
        return {{Is::Owned, e.Level}, {Is::Milestone, e.Item}};
    case PityTop:
        return {{Is::Banner, e.Level}, {Is::Progress, of.Amount()}};
    case HillForm:
        return {{Is::HillForm, e.Item}, {Is::Number, e.Level}, of.Biome()};

    // Something begins or ends for everybody
    case BloomStarted: case RaidStarted:
        return {{Is::Count, e.Level}, of.Left()};
    case ButterfliesStarted: case PumpkinsStarted:
        return {{Is::Count, e.Level}, of.Left(), {Is::Number, e.Item}};
    case BloomEnded: case ButterfliesEnded: case PumpkinsEnded: case StarsComing: case RaceJoined:
        return {{Is::Count, e.Level}};
    case RaidWarned: case BloodMoonRose:
        return {{Is::Number, e.Level}, of.Left()};
    case BloodMoonSet:
        return {{Is::Number, e.Level}};
    case RaidEnded:
        return {{Is::Count, e.Level}, {Is::Downed, of.Amount()}};

    // What players find, take and collect
    case Reborn:
        return {{Is::Level, e.Level}};
    case DronePart:
        return {{Is::Owned, e.Level}};
    case CharmOn:
        return {{Is::Owned, e.Level}, of.Seconds()};
    case FrogFed: case EssenceMade:
        return {{Is::Owned, e.Level}, {Is::Purse, of.Amount()}};
    case CrystalTaken:
        return {{Is::Which, e.Level}, {Is::Owned, of.Amount()}, of.Biome()};
    case ButterflyCaught: case StarTaken:
        return {{Is::Which, e.Level}, {Is::Owned, of.Amount()}, of.Point()};
    case DroneDown:
        return {{Is::Which, e.Level}, {Is::Earned, of.Amount()}, of.Point()};
    case LostPart:
        return {{Is::Which, e.Level}, {Is::FoundBits, of.Amount()}, of.Point()};
    case MemoryFound:
        return {{Is::Which, e.Level}, {Is::FoundBits, of.Amount()}, {Is::Progress, e.Item}};
    case CrateOpened:
        return {{Is::Which, e.Level}, {Is::Progress, of.Amount()}, of.Point()};
    case Zapped: case StarLanded: case HeadLunge:
        return {{Is::Which, e.Level}, of.Biome(), of.Point()};

    // Forest
    case WispSeen: case WispMoved: case WispBack:
        return {{Is::Progress, e.Level}, of.Biome(), of.Point()};
    case ForestOpened:
        return {of.Biome(), of.Plot(), of.Point()};
    case TreeBloomed:
        return {{}, of.Plot(), of.Point()};
    case LutePlayed:
        return {{Is::Count, e.Level}, of.Left(), of.Point()};
    case MushroomStarted: case MushroomWon:
        return {{Is::Progress, e.Level}, {}, of.Point()};
    case MushroomShow:
        return {{Is::Progress, e.Level}, {Is::Count, e.Item}};
    case MushroomStep:
        return {{Is::Which, e.Item}, {Is::Progress, e.Level}};
    case MushroomRound:
        return {{Is::Progress, e.Level}, {Is::OutOf, e.Item}};
    case MushroomMistake:
        // `Which` and `Progress` stand the other way round than in a mushroom step; only their
        // labels tell them apart.
        return {{Is::Progress, e.Level}, {Is::Which, e.Item}, of.Left()};

    // Race
    case RaceCalled:
        return {{Is::Number, e.Level}, of.Left(), of.Point()};
    case RaceStarted:
        return {{Is::Count, e.Level}, of.Left(), of.Point()};
    case RaceRing: case Nitro:
        return {{Is::Which, e.Level}, {}, of.Point()};
    case RaceFinished:
        return {{Is::Place, e.Level}, {Is::Earned, of.Amount()}, {Is::Tokens, e.Item}};
    case RaceLeft:
        return {{Is::RaceOut, e.Level}};
    case RaceOver:
        return {{Is::Count, e.Level}, {Is::OutOf, e.Item}, of.Left()};

    // Train and portals
    case TrainBoarding:
        return {{Is::Station, e.Level}, of.Left()};
    case TrainDeparted:
        return {{Is::Station, e.Level}, {Is::Count, e.Item}, of.Left()};
    case TrainArrived:
        return {{Is::Station, e.Level}, {Is::Count, e.Item}};
    case Boarded:
        return {{Is::Station, e.Level}, {Is::Seat, EggEvent::PackSeat(e.Slot, e.First)}, {Is::Owned, e.Item}};
    case LeftTrain:
        return {{Is::Station, e.Level}, {Is::Seat, EggEvent::PackSeat(e.Slot, e.First)}, of.Point()};
    case PortalHome: case PortalStation:
        // `First` decides whether species and biome count. Without it both are -1, so that a
        // leftover 0 is not taken for the first species or biome. The labels stay the same either
        // way, because `Get` learns them from a blank event.
        return {{Is::Species, e.First ? e.Species : -1}, {Is::Biome, e.First ? e.Biome : -1}, of.Point()};
    case PortalRefused:
        return {{Is::Refusal, e.Level}, {}, of.Point()};
    case VaultOpened: case LuteFound: case PortalIn:
        return {{}, {}, of.Point()};

    // Several values in one number
    case SlingShot:
        // The target counts only with `First` set; otherwise it is -1, whatever `Level` holds.
        return {{Is::Target, e.First ? e.Level : -1}, {Is::Shot, EggEvent::PackShot(of.Amount(), e.Item)}, of.Point()};
    case CandyEarned:
        // The clamp comes before the cast, so an `Item` of 7 is packed as source 2 and a negative
        // one as source 0.
        return {{Is::Purse, e.Level}, {Is::Earned, of.Amount()},
                {Is::Candy, EggEvent::PackCandy(static_cast<CandySource>(std::clamp(e.Item, 0, 2)), e.Biome)}};
    case HeadStunned:
        return {{Is::Which, e.Level}, {Is::Riding, e.First}, of.Point()};
    case HeadDown:
        // The candy fills the low 16 bits and `First` is bit 16: 300 with the flag set gives 65536
        // + 300 = 65836. Rounding to 16 bits keeps the candy out of the flag.
        return {{Is::Which, e.Level}, {Is::HeadCandy, Wire::Round<uint16_t>(e.Amount) | int32_t(e.First) << 16}, of.Point()};
    case PumpkinTaken:
        return {{Is::Pumpkin, EggEvent::PackPumpkin(e.Level, e.Item)}, {Is::Purse, of.Amount()}, of.Point()};

    // Listed so that they carry no numbers at all; without this case they would fall through to
    // the species below.
    case TrapPlaced: case CharmOff:
        return {};
    }
    // Kinds without a case carry their species alone. Byte values that name no kind end here too
    // when `Get` fills its table.
    return {of.Species()};
}

}

EggEvent EggEvent::Of(const SimEvent& event, double now, const Wire::AgentOf& agentOf)
{
    // The labels are dropped here; only the values go into the event.
    const auto [first, second, third] = NumbersOf(event, now);
    // For rift kinds this field holds `Item` as one byte instead of a second player, so a reader
    // has to check `OfRift` before taking it for an agent.
    const uint64_t other = OfRift(event.Kind) ? Wire::Fit<uint8_t>(event.Item) : agentOf(event.OtherUserId);
    return {event.Kind, agentOf(event.UserId), other, first.Value, second.Value, third.Value};
}

// Gives `none` if this kind has no such number: `Purse` on `Bought` gives `none`, on `BossBought`
// the third value. A stored -1 is returned as it is, so it looks the same as a `none` of -1.
int32_t EggEvent::Get(EventValue value, int32_t none) const
{
    // Built on the first call and shared by all later ones; the language makes that first run safe
    // across threads.
    static const auto places = []
    {
        std::array<Numbers, 256> all;
        // One entry for each value a byte can have, so the lookup below needs no range check. The
        // time of 0 affects only values, and those are never read from this table.
        for (size_t kind = 0; kind < all.size(); ++kind)
            all[kind] = NumbersOf({.Kind = static_cast<EggEventKind>(kind)}, 0);
        return all;
    }();
    const auto& [first, second, third] = places[static_cast<uint8_t>(Kind)];
    // The earliest matching place wins, so a label used twice in one kind would hide the later
    // number.
    return first.Says == value ? _first : second.Says == value ? _second : third.Says == value ? _third : none;
}

// A kind that is not listed, a newly added one included, counts as not personal, and the compiler
// will not point it out because of the `default`.
bool EggEvent::IsPersonal(EggEventKind kind)
{
    using enum SimEventKind;
    switch (kind)
    {
    case IncubatorsFull: case NotEnoughMoney: case Bought: case Sold: case NotEnoughCrystals: case TokensWon: case MasteryUp:
    case LuminousUsed: case CharmOn: case CharmOff: case BossBought: case NotEnoughTokens: case RiftEggGiven: case DronePart:
    case LostPart: case CrateOpened: case ChompyEgg: case PityTop: case SamplesWon: case MechPoint: case DivineDrop:
    case BoosterOn: case BoosterOff: case ExperimentBought: case NotEnoughSamples: case LabEggGiven: case OwedGiftPlaced:
    case WispSeen: case WispMoved: case WispBack: case ForestOpened: case TreeEgg: case TreeBloomed: case EssenceMade:
    case MushroomStarted: case MushroomShow: case MushroomStep: case MushroomRound: case MushroomMistake: case MushroomWon:
    case SecretEgg: case LuteFound: case MountMade: case PortalRefused: case TicketBought: case NotEnoughCandy:
    case MemoryFound: case EchoEgg: case CandyEarned:
        return true;
    default:
        return false;
    }
}

}
