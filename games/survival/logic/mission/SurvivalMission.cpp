/*
 * Sets a mission up, keeps its roster, ends it and answers questions about its present state. The
 * constructor builds the parts from one configuration and seed, then either restores a camp or
 * lays out a fresh start. Survivors move between the present and the departed without losing their
 * state, and the fire is told the team's size after each move. Questions about the time use the
 * reading of the last step, not the running clock.
 */
#include "games/survival/logic/mission/SurvivalMission.h"

#include <algorithm>
#include <cmath>

#include "games/survival/logic/camp/SurvivalCamp.h"
#include "games/survival/logic/creatures/CultRaids.h"
#include "games/survival/logic/items/ItemRules.h"
#include "games/survival/logic/mission/DifficultyRules.h"

namespace Zuvo::Games::Survival::Logic
{

using Kind = MissionEventKind;

// The parts are built from the member Config, because the parameter has been moved from by then.
// Config and Random are declared before the parts that use them and so are ready in time.
SurvivalMission::SurvivalMission(SurvivalConfig config, std::span<const NodeSpec> nodes, std::span<const Vec3> barricadeSockets,
                                 uint64_t seed, const CampSave* camp, std::vector<GroundSpot> ground)
    : Config(std::move(config)), Random(seed), Clock(Config), Fog(Config), Fire(Config),
      Resources(nodes, Random, !Config.Camp, Config.AllChests, seed,
                Config.Camp ? ResourceField::EpochAt(Config.FirstCycle) : 0),
      Ponds(PondPlan::For(seed)), _weatherSeed(seed), _firedOutages(Config.OutageSchedule.size()),
      _groundSpots(std::move(ground)), _spotIds(_groundSpots.size())
{
    Radio.Required = Config.RadioPartsRequired;
    // Reads the fire's level at each call, so the bounds follow the fire. It holds this mission's
    // address, which copying would leave pointing at the wrong one.
    Ground.Clamp = [this](const Vec3& p) { return ForestLayout::Inside(p, Fire.Level, 1); };
    for (const Vec3& place : barricadeSockets)
        Sockets.push_back({.Id = static_cast<int>(Sockets.size()) + 1, .Position = place});

    for (int i = 0; i < ScoutPlan::Count; ++i)
        Scouts[i].Index = i;
    if (Config.Scouts)
        for (const ScoutDen& den : ScoutPlan::For(seed))
        {
            Dens.push_back(den);
            Scouts[den.Scout].Unlocked = !den.Locked;
        }

    if (Config.Camp)
        RestoreCamp(camp ? *camp : SurvivalCamp::NewCamp());
    else
    {
        if (Config.FireStartLevel > 1)
            Fire.Restore(Config.FireStartLevel, Config.FireStartFill);
        SurvivalCamp::ApplyLevel(Config, Fire.Level);
        Stock.Add(ItemId::Wood, 4);
        Stock.Add(ItemId::Food, 2);
        LitterGround(true, {}, true);
    }
    // Has to follow the restoring above, so that it describes the fire the mission really starts
    // with.
    _fireWasOut = !Fire.Lit();
    LayKeepsakes();
    // Gives Now() a valid answer before the first step.
    _lastReading = Clock.Read();
}

// Roster

Survivor& SurvivalMission::AddSurvivor(const std::string& userId, ClassKit kit, bool bot)
{
    // Looks among those present, then among the departed, and only then makes a new survivor; a
    // user therefore never gets a second body or a second start kit by rejoining.
    if (Survivor* here = FindByUser(userId))
    {
        here->Connected = true;
        return *here;
    }
    const auto departed = std::find_if(_departed.begin(), _departed.end(), [&](const auto& it) { return it.second.UserId == userId; });
    if (departed != _departed.end())
    {
        // Moving the map node keeps the id, the belongings and the survivor's address, with
        // nothing copied.
        Survivor& back = Survivors.insert(_departed.extract(departed)).position->second;
        back.Connected = true;
        Fire.SetTeam(TeamSize());
        return back;
    }

    // Ids are never used again, so a departed survivor can return under the old one without a
    // clash. They start at 1, as 0 means nobody in events.
    const int id = _nextSurvivorId++;
    Survivor& s = Survivors.try_emplace(id, id, userId, kit, bot, Config).first->second;
    const auto kept = std::find_if(_kits.begin(), _kits.end(), [&](const CampKit& it) { return it.UserId == userId; });
    // Bots get no kept sack or axe. For players these go in before the start kit, which then takes
    // only the room that is left.
    if (kept != _kits.end() && !bot)
    {
        s.Inventory.UpgradeSack(kept->Sack);
        if (kept->Axe > 0)
            s.Inventory.TryAdd(kept->Axe == 1 ? ItemId::GoodAxe : ItemId::StrongAxe, 1);
    }
    for (const ItemStack& stack : Classes::StartKit(s.Kit))
        s.Inventory.TryAdd(stack.Item, std::min(stack.Count, s.Inventory.SpaceFor(stack.Item)));
    Fire.SetTeam(TeamSize());
    return s;
}

void SurvivalMission::RemoveSurvivor(int id)
{
    const auto found = Survivors.find(id);
    if (found == Survivors.end())
        return;
    Survivor& s = found->second;
    // Without them nobody else could repair the radio.
    for (ItemId part : ItemRules::RadioParts)
        if (s.Inventory.TryRemove(part, s.Inventory.Count(part)))
            Resources.PutBack(part);
    // The kit must be kept while the survivor still has it at hand, before the move to the
    // departed.
    if (Config.Camp)
        KeepKit(s);
    StopFishing(s);
    s.Connected = s.Sprinting = false;
    _departed.insert(Survivors.extract(found));
    // An empty camp still counts as a team of one.
    Fire.SetTeam(std::max(1, TeamSize()));
}

Survivor* SurvivalMission::FindByUser(std::string_view userId)
{
    const auto found =
        std::find_if(Survivors.begin(), Survivors.end(), [&](const auto& it) { return it.second.UserId == userId; });
    return found == Survivors.end() ? nullptr : &found->second;
}

void SurvivalMission::CountDeed(Survivor& s, Deed deed, int n)
{
    const ClassSpec* spec = Classes::Get(s.Kit.Id);
    if (!spec || n < 1)
        return;
    // Totals rise only for the deeds that the survivor's class names; other deeds leave both as
    // they are.
    s.DeedA += spec->DeedA == deed ? n : 0;
    s.DeedB += spec->DeedB == deed ? n : 0;
}

void SurvivalMission::MarkActive(Survivor& s, float dt)
{
    if (!Started || Outcome != MissionOutcome::Running)
        return;
    s.ActiveSeconds += dt;
    s.CycleActiveSeconds += dt;
}

std::vector<SurvivorResult> SurvivalMission::Results() const
{
    std::vector<SurvivorResult> results;
    const auto add = [&](const Survivor& s, bool completed) {
        results.push_back({s.UserId, completed, s.ActiveSeconds, s.NightsSurvived, s.Gems, s.Kit, s.DeedA, s.DeedB, s.IsBot});
    };
    // Only those present at a victory have completed the mission. Whoever left earlier is still
    // listed, but as not completed.
    for (const auto& [id, s] : Survivors)
        add(s, Outcome == MissionOutcome::Victory);
    for (const auto& [id, s] : _departed)
        add(s, false);
    return results;
}

void SurvivalMission::AwardGems(int amount, GemReason why)
{
    if (amount < 1)
        return;
    for (auto& [id, s] : Survivors)
    {
        // Someone with 14 gems gets 1 of an award of 5, and at 15 nothing. The check above also
        // keeps the clamp's upper bound from falling below 0.
        const int given = std::clamp(GemsPerSession - s.Gems, 0, amount);
        s.Gems += given;
        GemsAwarded += given;
    }
    // Carries the amount offered to each, even where the limit gave less; GemsAwarded has what was
    // really given.
    Events.Raise({.Kind = Kind::GemsAwarded, .Count = amount, .Source = why});
}

// End

void SurvivalMission::Finish(MissionOutcome outcome, DefeatReason reason)
{
    // The first outcome stands, and later calls raise no second event.
    if (Outcome != MissionOutcome::Running)
        return;
    // Set before the event is raised, so that listeners already see the mission as ended.
    Outcome = outcome;
    Defeat = reason;
    Events.Raise({.Kind = outcome == MissionOutcome::Victory ? Kind::Victory : Kind::Defeat, .Reason = reason});
}

void SurvivalMission::EndDayNow()
{
    const ClockReading now = Clock.Read();
    // The extra hundredth carries the clock over the boundary instead of onto it. Now() still says
    // day until the next step reads the clock.
    if (now.Phase == DayPhase::Day && now.PhaseRemaining > 0)
        Clock.Advance(now.PhaseRemaining + 0.01);
}

// What is true now

bool SurvivalMission::RaidTonight() const
{
    return Config.Raids && CultRaids::IsRaidNight(Now().Cycle, Config.Camp, Config.Difficulty);
}

ZombieStrength SurvivalMission::ZombieStrengthNow() const
{
    if (!Config.Camp)
        return {};
    return DifficultyRules::Scale(SurvivalCamp::Strength(std::max(Config.FirstCycle, Now().Cycle)), Config.Difficulty);
}

int SurvivalMission::HordePeak() const
{
    // Four fifths of the night's horde, rounded up: 8 zombies give 6.4 and so 7. An empty team
    // counts as one player, and the answer is at least 1.
    const int horde = Config.NightZombieCount(std::max(1, TeamSize()), std::max(1, Now().Cycle));
    return std::max(1, static_cast<int>(std::ceil(static_cast<float>(horde) * 0.8f)));
}

int SurvivalMission::RescuedCount() const
{
    return static_cast<int>(
        std::count_if(Scouts.begin(), Scouts.end(), [](const Scout& scout) { return scout.State == ScoutState::Rescued; }));
}

const ScoutDen* SurvivalMission::DenOf(int scout) const
{
    const auto found = std::find_if(Dens.begin(), Dens.end(), [&](const ScoutDen& den) { return den.Scout == scout; });
    return found == Dens.end() ? nullptr : &*found;
}

bool SurvivalMission::DenBeyondWall(int scout) const
{
    // A scout without a den counts as not beyond the wall.
    const ScoutDen* den = DenOf(scout);
    return den && BeyondWall(den->Center);
}

bool SurvivalMission::BeyondWall(const Vec3& p) const
{
    // The 5 cm of slack keeps somebody standing right at the wall from counting as outside. Once
    // the wall is down, nowhere is beyond it.
    return !ForestLayout::WallDown(Fire.Level) &&
           DistanceXZ(p, ForestLayout::CampCenter) > ForestLayout::FogWall(Fire.Level) + 0.05f;
}

const PondSpec* SurvivalMission::PondById(int id) const
{
    const auto found = std::find_if(Ponds.begin(), Ponds.end(), [&](const PondSpec& pond) { return pond.Id == id; });
    return found == Ponds.end() ? nullptr : &*found;
}

}
