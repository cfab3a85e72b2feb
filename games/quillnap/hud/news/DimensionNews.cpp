#include "games/quillnap/hud/news/EggHudMessages.h"
#include "games/quillnap/logic/events/BloodMoon.h"
#include "games/quillnap/logic/events/GiantPumpkin.h"

// Beyond the portal: candy, pumpkin heads, the phantom express, and a lost dog's memories.
namespace Zuvo::Games::Quillnap
{

bool EggHudMessages::TellDimension(const EggNews& n)
{
    const EggEvent& e = n.E;
    const bool isBeyond = !n.M.InValley();
    switch (e.Kind)
    {
    case EggEventKind::PortalIn:
        if (n.ByMe && !std::exchange(_knowsPortal, true))
            Announce("quillnap.banner.dimension", {}, 10.0f);
        else if (n.ByMe)
            Say("quillnap.msg.portal_in", {}, 3.0f);
        return true;
    case EggEventKind::PortalHome:
        if (!n.ByMe)
            return true;
        if (const int candy = e.Species() < 0 ? 0 : CandyRules::PerEgg(e.Biome()); candy > 0)
            Say("quillnap.msg.portal_home_candy", {n.Species, candy}, 5.0f);
        else if (e.Species() >= 0)
            Say("quillnap.msg.portal_home_egg", {n.Species}, 4.0f);
        else
            Say("quillnap.msg.portal_home", {}, 3.0f);
        return true;
    case EggEventKind::PortalStation:
        if (n.ByMe && e.Species() >= 0)
            Say("quillnap.msg.portal_station_egg", {n.Species}, 5.0f);
        else if (n.ByMe)
            Say("quillnap.msg.portal_station", {}, 4.0f);
        return true;
    case EggEventKind::PortalRefused:
        Say(e.PortalWhy() == ActionResult::Racing ? "quillnap.msg.portal_racing" : "quillnap.msg.portal_carry", {}, 4.0f);
        return true;
    case EggEventKind::CandyEarned:
        if (e.CandyFrom() == CandySource::Egg)
            Say("quillnap.msg.candy_egg", {std::max(0, e.Earned()), Biome(e.CandyBiome()), std::max(0, e.Purse())}, 5.0f);
        return true;
    case EggEventKind::HeadStunned:
        if (n.ByMe)
            Warn(e.WasRiding() ? "quillnap.msg.head_stunned_rider" : "quillnap.msg.head_stunned", {}, 3.0f);
        return true;
    case EggEventKind::HeadDown:
        if (n.ByMe && e.UnderBloodMoon())
            Say("quillnap.msg.head_down_moon", {e.HeadCandy(), Times(BloodMoon::CandyFactor)}, 3.0f);
        else if (n.ByMe)
            Say("quillnap.msg.head_down", {e.HeadCandy()}, 3.0f);
        return true;
    case EggEventKind::BloodMoonRose:
        if (isBeyond)
            Announce("quillnap.banner.blood_moon", {Times(BloodMoon::CandyFactor), _w.Time(e.Seconds())}, 8.0f);
        else if (n.M.DimensionKnown())
            Say("quillnap.msg.blood_moon", {_w.Time(e.Seconds())}, 6.0f);
        return true;
    case EggEventKind::BloodMoonSet:
        if (isBeyond)
            Say("quillnap.msg.blood_moon_set", {}, 4.0f);
        return true;
    case EggEventKind::PumpkinsStarted:
        _pumpkins = 0;
        if (n.M.Space == EggSpace::Dimension)
            Announce("quillnap.banner.pumpkins", {std::max(0, e.Count()), _w.Time(e.Seconds()), PumpkinCollection::Candy}, 8.0f);
        else if (n.M.DimensionKnown())
            Say("quillnap.msg.pumpkins_started", {std::max(0, e.Count()), _w.Time(e.Seconds())}, 6.0f);
        return true;
    case EggEventKind::PumpkinsEnded:
        if (const int picked = std::exchange(_pumpkins, 0); picked > 0)
            Say("quillnap.msg.pumpkins_over", {picked, picked * PumpkinCollection::Candy}, 5.0f);
        else if (n.M.Space == EggSpace::Dimension)
            Say("quillnap.msg.pumpkins_over_none", {}, 4.0f);
        return true;
    case EggEventKind::PumpkinTaken:
        if (!n.ByMe)
            return true;
        _pumpkins = e.PumpkinCount();
        Say("quillnap.msg.pumpkin", {PumpkinCollection::Candy}, 3.0f);
        return true;
    case EggEventKind::MemoryFound: TellMemory(n); return true;
    default: return false;
    }
}

void EggHudMessages::TellMemory(const EggNews& n) const
{
    const int next = EchoRules::Next(n.E.FoundBits()), found = std::clamp(n.E.Progress(), 1, EchoRules::MemoryCount);
    const std::string title = T("quillnap.banner.memory_title", {EggHudFormat::MemoryName(_w.L, n.E.Which())});
    if (found == EchoRules::MemoryCount || next < 0)
        return Banner(title, T("quillnap.banner.memory_all", {EchoRules::MemoryCount}), 7.0f);
    Banner(title, T(found > 1 ? "quillnap.banner.memory" : "quillnap.banner.memory_first",
                    {found, EchoRules::MemoryCount, EggHudFormat::MemoryHint(_w.L, next, _w.Touch)}), 7.0f);
}

bool EggHudMessages::TellTrain(const EggNews& n)
{
    const EggEvent& e = n.E;
    const bool isHomeward = e.Station() == TrainRules::HollowStation;
    switch (e.Kind)
    {
    case EggEventKind::TicketBought: Say("quillnap.msg.ticket_bought", {std::max(0, e.Owned()), std::max(0, e.Purse())}, 5.0f); return true;
    case EggEventKind::NotEnoughCandy:
        Warn(e.Item() == 1 ? "quillnap.msg.no_candy_egg" : "quillnap.msg.no_candy_ticket", {std::max(0, e.Price()), std::max(0, n.M.Farm.Candy)});
        return true;
    case EggEventKind::TrainBoarding:
        if (!n.M.Me.OnTrain() && (isHomeward ? n.M.Space == EggSpace::Hollow : n.M.Space == EggSpace::Dimension && n.M.Farm.HasTicket()))
            Say(isHomeward ? "quillnap.msg.train_back_boarding" : "quillnap.msg.train_boarding", {_w.Time(e.Seconds())}, 5.0f);
        return true;
    case EggEventKind::TrainDeparted:
        if (n.M.Me.OnTrain())
            Say(isHomeward ? "quillnap.msg.train_left_hollow" : "quillnap.msg.train_left", {_w.Time(e.Seconds())}, 4.0f);
        return true;
    case EggEventKind::Boarded:
        if (n.ByMe && isHomeward)
            Say("quillnap.msg.boarded_back", {}, 4.0f);
        else if (n.ByMe)
            Say("quillnap.msg.boarded", {std::max(0, e.Owned())}, 4.0f);
        return true;
    case EggEventKind::LeftTrain:
        if (!n.ByMe)
            return true;
        if (e.TicketBack())
            Say("quillnap.msg.left_train_refund", {}, 4.0f);
        else if (!isHomeward)
            Say("quillnap.msg.left_train", {}, 3.0f);
        else
            Announce("quillnap.banner.hollow", {GiantPumpkin::Price, _w.Time(TrainSchedule::WaitSeconds)}, 8.0f);
        return true;
    case EggEventKind::PumpkinEggBought:
        if (n.ByMe && e.Incubator() >= 0)
            Announce("quillnap.banner.pumpkin_egg",
                     {n.Species, n.Rarity, n.Slot(), HatchTime(n, EggKind::Pumpkin), std::max(0, e.Purse())}, 8.0f);
        else if (const Logic::Species* egg = SpeciesCatalog::At(e.Species()); !n.ByMe && egg && egg->Rarity >= Rarity::Mythic)
            Say("quillnap.msg.pumpkin_egg_other", {_w.NameOf(e.Who()), n.Species, n.Rarity}, 5.0f);
        return true;
    default: return false;
    }
}

}
