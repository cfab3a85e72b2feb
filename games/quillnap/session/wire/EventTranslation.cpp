#include <array>

#include "games/quillnap/session/wire/EggEvent.h"

// What happened in the simulation, as clients hear of it.
namespace Zuvo::Games::Quillnap
{

using namespace Logic;

namespace
{

struct Numbers
{
    int32_t C = 0, D = 0, E = 0;
};

/// The values of an event as the table below uses them.
struct Carried
{
    const SimEvent& Event;
    double Now;

    int32_t Amount() const { return Wire::Round<int32_t>(Event.Amount); }
    int32_t AmountUp() const { return Wire::Round<int32_t>(std::ceil(Event.Amount)); }
    /// Whole seconds until the room time in `Amount`.
    int32_t Left() const { return Wire::Round<int32_t>(std::ceil(Event.Amount - Now)); }
    int32_t Milliseconds() const { return Wire::Round<int32_t>(Event.Seconds * 1000.0); }
    int32_t Point() const { return EggEvent::PackPoint(Event.Point); }
    /// The incubator among those of all farms.
    int32_t Slot() const { return Event.Plot * 8 + Event.Slot; }
    int32_t SlotOrNone() const { return Event.Plot < 0 || Event.Slot < 0 ? -1 : Slot(); }
    /// -1: owed until an incubator is free; less: no place for it at all.
    int32_t GiftSlot() const { return Event.Slot < 0 ? Event.Slot : Slot(); }
    /// The species with more beside it; -1 for none.
    int32_t Species(int b2 = 0, int b3 = 0) const { return Event.Species < 0 ? -1 : EggEvent::Pack(Event.Species, b2, b3); }
};

Numbers NumbersOf(const SimEvent& e, double now)
{
    using enum SimEventKind;
    const Carried of{e, now};
    const int mutation = static_cast<int>(e.Mutation);
    switch (e.Kind)
    {
    // Eggs and farms
    case Grabbed: case RareEgg:
        return {e.Species, e.Nest};
    case Caught: case Snatched:
        return {e.Species, e.Biome};
    case FarmAlarm: case Deposited: case Returned: case Stolen: case FlewHome:
        return {e.Species, of.Slot()};
    case ChestOpened: case AltarOffered: case LuminousUsed:
        return {e.Species, of.Slot(), e.Level};
    case ParasiteFound:
        return {e.Species, e.Level, of.Slot()};
    case TreeEgg:
        return {e.Species, e.Level, of.SlotOrNone()};
    case RiftEggGiven:
        return {e.Species, of.SlotOrNone(), e.Level};
    case ChompyEgg:
        return {e.Species, of.SlotOrNone()};
    case PumpkinEggBought:
        return {e.Species, of.SlotOrNone(), of.Amount()};
    case IncubatorsFull:
        return {e.Species};
    case ExperimentBought:
        return {e.Species, e.Item, e.Level};
    case Locked:
        return {e.Plot, e.Level};

    // Pets
    case Hatched:
        return {of.Species(mutation, e.First), e.PetId, e.Level};
    case ShrineFused:
        return {of.Species(mutation, e.First), e.PetId};
    case Fused:
        return {of.Species(e.Level, mutation), e.PetId};
    case PetEnchanted:
        return {of.Species(mutation, std::clamp(e.Item, 0, 127)), e.PetId, e.Level};
    case Sold: case Dismounted:
        return {e.Species, e.PetId};
    case MountMade:
        return {e.Species, e.PetId, e.Level};
    case Mounted:
        return {e.Species, e.PetId, static_cast<int>(e.Rarity)};
    case Unseated:
        return {e.Species, e.Level, e.PetId};

    // Gifts, which may have to wait for an incubator
    case DivineDrop: case SecretEgg:
        return {of.Species(), of.GiftSlot(), e.Level};
    case EchoEgg:
        return {e.Species, of.GiftSlot(), e.Level};
    case LabEggGiven:
        return {of.Species(std::clamp(e.Item, 0, 255), e.First), of.GiftSlot(), e.Level};
    case OwedGiftPlaced:
        return {of.Species(), of.SlotOrNone(), e.Level};
    case LabOffered:
        return {of.Species(0, e.First), of.SlotOrNone(), of.Amount()};

    // Shops
    case NotEnoughMoney: case BoosterOff:
        return {e.Item};
    case Bought:
        return {e.Item, e.Level};
    case NotEnoughCrystals: case NotEnoughTokens: case NotEnoughSamples: case NotEnoughCandy:
        return {e.Item, of.Amount()};
    case BossBought:
        return {e.Item, of.Amount(), e.Level};
    case BoosterOn:
        return {e.Item, of.AmountUp(), e.Level};
    case StockSoldOut:
        return {e.Item, of.AmountUp()};

    // Of a biome
    case Trapped: case GatePassed: case Alerted: case ChaseOver:
        return {0, e.Biome};
    case RiftWarned: case RiftOpened:
        return {e.Biome, e.Level, of.Left()};
    case RiftPhase:
        return {e.Biome, e.Level};
    case PartBroken: case Slammed:
        return {e.Biome, e.Level, of.Point()};
    case RiftWon: case MechWon:
        return {e.Biome, e.Level, of.Amount()};
    case RiftFailed: case MechFailed:
        return {e.Biome, 0, of.Amount()};
    case ForestOpened:
        return {e.Biome, e.Plot, of.Point()};
    case TreeBloomed:
        return {0, e.Plot, of.Point()};

    // A number, and what goes with it
    case Reborn: case BloomEnded: case DronePart: case ButterfliesEnded: case StarsComing: case RaceJoined: case RaceLeft:
    case BloodMoonSet: case PumpkinsEnded:
        return {e.Level};
    case CharmOn:
        return {e.Level, of.AmountUp()};
    case FrogFed: case MasteryUp: case RaidEnded: case PityTop: case EssenceMade:
        return {e.Level, of.Amount()};
    case CrystalTaken:
        return {e.Level, of.Amount(), e.Biome};
    case TokensWon: case SamplesWon:
        return {e.Level, of.Amount(), of.Milliseconds()};
    case RaceFinished: case TicketBought: case MemoryFound:
        return {e.Level, of.Amount(), e.Item};
    case DroneDown: case LostPart: case CrateOpened: case ButterflyCaught: case StarTaken:
        return {e.Level, of.Amount(), of.Point()};
    case BloomStarted: case RaidWarned: case RaidStarted: case BloodMoonRose: case TrainBoarding:
        return {e.Level, of.Left()};
    case ButterfliesStarted: case PumpkinsStarted:
        return {e.Level, of.Left(), e.Item};
    case LutePlayed: case RaceCalled: case RaceStarted:
        return {e.Level, of.Left(), of.Point()};
    case MechPoint: case MushroomShow: case MushroomRound: case TrainArrived:
        return {e.Level, e.Item};
    case MushroomMistake: case RaceOver: case TrainDeparted:
        return {e.Level, e.Item, of.Left()};
    case MushroomStep:
        return {e.Item, e.Level};
    case HillForm:
        return {e.Item, e.Level, e.Biome};
    case Zapped: case WispSeen: case WispMoved: case WispBack: case StarLanded: case HeadLunge:
        return {e.Level, e.Biome, of.Point()};
    case MushroomStarted: case MushroomWon: case RaceRing: case Nitro: case PortalRefused:
        return {e.Level, 0, of.Point()};

    // A place alone
    case VaultOpened: case LuteFound: case PortalIn:
        return {0, 0, of.Point()};

    // Packed in a way of their own
    case SlingShot:
        return {e.First ? e.Level : -1, EggEvent::PackShot(of.Amount(), e.Item), of.Point()};
    case PortalHome: case PortalStation:
        return {e.First ? e.Species : -1, e.First ? e.Biome : -1, of.Point()};
    case CandyEarned:
        return {e.Level, of.Amount(), EggEvent::PackCandy(static_cast<CandySource>(std::clamp(e.Item, 0, 2)), e.Biome)};
    case HeadStunned:
        return {e.Level, e.First, of.Point()};
    case HeadDown:
        return {e.Level, Wire::Round<uint16_t>(e.Amount) | int32_t(e.First) << 16, of.Point()};
    case PumpkinTaken:
        return {EggEvent::PackPumpkin(e.Level, e.Item), of.Amount(), of.Point()};
    case Boarded:
        return {e.Level, EggEvent::PackSeat(e.Slot, e.First), e.Item};
    case LeftTrain:
        return {e.Level, EggEvent::PackSeat(e.Slot, e.First), of.Point()};

    case TrapPlaced: case CharmOff:
        return {};
    }
    return {e.Species};
}

}

EggEvent EggEvent::Of(const SimEvent& event, double now, const Wire::AgentOf& agentOf)
{
    const auto [c, d, e] = NumbersOf(event, now);
    const bool ofRift = event.Kind >= SimEventKind::RiftWarned && event.Kind <= SimEventKind::PartBroken;
    const uint64_t other = ofRift ? Wire::Fit<uint8_t>(event.Item) : agentOf(event.OtherUserId);
    return {event.Kind, agentOf(event.UserId), other, c, d, e};
}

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
