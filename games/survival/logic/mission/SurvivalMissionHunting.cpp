// Shots, and what killed creatures leave behind.

#include "games/survival/logic/mission/SurvivalMission.h"

namespace Zuvo::Games::Survival::Logic
{

using Kind = MissionEventKind;

ShotResult SurvivalMission::Shoot(Survivor& s, ItemId weapon, float keepChance)
{
    if (!s.Vitals.CanAct())
        return ShotResult::CannotAct;
    const ShotResult result = Ranged::Loose(s.Inventory, weapon, Random.NextFloat(), keepChance);
    ArrowsLoosed += result == ShotResult::Ok;
    return result;
}

void SurvivalMission::ArrowLanded(Survivor& s, bool hit, bool killed)
{
    ArrowHits += hit;
    if (!killed)
        return;
    ++ArrowKills;
    CountDeed(s, Deed::ArrowKills, 1);
}

void SurvivalMission::AnimalKilled(AnimalKind kind, const Vec3& at, int guards, bool carriesKey, int byId)
{
    ++AnimalsKilled;
    const auto killer = Survivors.find(byId);
    const ClassKit kit = killer == Survivors.end() ? ClassKit() : killer->second.Kit;
    const AnimalSpec& spec = AnimalSpec::Of(kind);
    const int meat = spec.Meat + ClassPerks::ExtraMeat(kit);
    const int pelts = Random.Chance(ClassPerks::ExtraPeltChance(kit)) ? 2 : 1;
    if (killer != Survivors.end())
        CountDeed(killer->second,
                  kind == AnimalKind::Bunny || kind == AnimalKind::Fox ? Deed::BunniesKilled : Deed::WolvesKilled, 1);

    // One key for each den, and none for an open one.
    const bool key = carriesKey && guards >= 0 && guards < ScoutPlan::Count && !Scouts[guards].Unlocked &&
                     !std::exchange(_keyDropped[guards], true);
    for (const ItemStack& stack : {ItemStack{ItemId::RawMeat, meat}, {spec.Pelt, pelts}, {ItemId::OldKey, key}})
        Ground.Scatter(at, stack.Item, stack.Count, Random, 0.4f, 1.2f);
    Events.Raise({.Kind = Kind::AnimalKilled, .SurvivorId = byId, .Scout = guards, .Animal = kind});
}

void SurvivalMission::RarezirureKilled(const Vec3& at, int byId)
{
    ++RareziruresKilled;
    for (ItemId item : {ItemId::Cloth, ItemId::Scrap})
        Ground.Scatter(at, item, 1, Random, 0.4f, 1.1f);
    Events.Raise({.Kind = Kind::RarezirureKilled, .SurvivorId = byId});
}

void SurvivalMission::RaidRepelled()
{
    Events.Raise({.Kind = Kind::RaidRepelled, .Count = ++RaidsRepelled});
    AwardGems(RaidGems, GemReason::Raid);
}

}
