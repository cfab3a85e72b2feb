// One step of a mission: time, weather, fire, fog, bodies, lines in the water, crops, and whether it is over.

#include <algorithm>
#include <cmath>

#include "games/survival/logic/camp/SurvivalCamp.h"
#include "games/survival/logic/mission/SurvivalMission.h"

namespace Zuvo::Games::Survival::Logic
{

using Kind = MissionEventKind;

void SurvivalMission::Tick(float dt, int zombiesAlive)
{
    if (dt <= 0 || Outcome != MissionOutcome::Running)
        return;
    _hordeAlive = zombiesAlive;
    Started = true;
    const DayPhase before = _lastReading.Phase;
    Clock.Advance(dt);
    const ClockReading now = _lastReading = Clock.Read();

    if (now.Phase != before)
        OnPhaseChanged(now);
    BurnFire(now, dt);
    RunOutages();
    Fog.Update(Clock.Elapsed, dt);
    CapFogDuringCrisis();
    for (auto& [id, s] : Survivors)
    {
        s.ReviveCooldown = std::max(0.0f, s.ReviveCooldown - dt);
        s.Vitals.Tick(dt, s.Sprinting && s.Vitals.CanSprint(), ClassPerks::HungerFactor(s.Kit));
    }
    for (auto& [id, s] : Survivors)
        TickLine(s);
    GrowPlots(dt);
    CheckEnd(dt, now);
}

void SurvivalMission::OnPhaseChanged(const ClockReading& now)
{
    Events.Raise({.Kind = Kind::PhaseChanged, .Cycle = now.Cycle, .Phase = now.Phase});
    if (Config.Weather && (now.Phase == DayPhase::Day || now.Phase == DayPhase::Dusk))
        SetWeather(
            _forcedWeather.value_or(WeatherPlan::For(_weatherSeed, now.Cycle, now.Phase == DayPhase::Dusk, Config.Camp)));

    if (now.Phase == DayPhase::Dawn)
        OnDawn(now.Cycle);
    if (now.Phase == DayPhase::Night)
        for (Trap& trap : Traps)
            trap.Armed = true;
    if (now.Phase == DayPhase::Day && now.Cycle > Config.FirstCycle)
        OnNewDay(now.Cycle);
}

void SurvivalMission::SetWeather(WeatherKind weather)
{
    if (weather != Weather)
    {
        Weather = weather;
        Events.Raise({.Kind = Kind::WeatherChanged, .Cycle = Now().Cycle, .Weather = weather});
    }
    if (WeatherPlan::IsWet(Weather))
        WaterAll();
}

void SurvivalMission::ForceWeather(WeatherKind weather)
{
    _forcedWeather = weather;
    SetWeather(weather);
}

void SurvivalMission::WaterAll()
{
    for (FarmPlot& plot : Plots)
        if (plot.Built && plot.CanBeWatered())
        {
            plot.Watered = true;
            ++PlotsVersion;
        }
}

void SurvivalMission::OnDawn(int cycle)
{
    for (auto& [id, s] : Survivors)
    {
        if (!Config.Camp || s.CycleActiveSeconds >= SurvivalCamp::MinActivePerNight)
        {
            s.NightsSurvived = std::min(Config.Cycles, s.NightsSurvived + 1);
            CountDeed(s, Deed::NightsSurvived, 1);
        }
        s.CycleActiveSeconds = 0;
        s.Vitals.RespawnAtDawn();
    }
    for (auto& [id, s] : _departed)
    {
        s.CycleActiveSeconds = 0;
        s.Vitals.RespawnAtDawn();
    }
    if (!Config.Camp || CampNightsDone >= cycle)
        return;
    ScoutNights = std::min(SurvivalCamp::MaxScoutNights, ScoutNights + RescuedCount());
    CampNightsDone = cycle;
    Events.Raise({.Kind = Kind::CampNightSurvived, .Cycle = cycle});
}

void SurvivalMission::OnNewDay(int cycle)
{
    const bool refill = Config.Camp && ResourceField::IsChestMorning(cycle);
    Resources.OnNewDay(Config.Camp, refill);
    if (Config.Camp)
        LitterGround(refill, {}, false);
    LastCheckpoint = CreateCheckpoint();
}

void SurvivalMission::BurnFire(const ClockReading& now, float dt)
{
    Fire.WeatherFactor = WeatherPlan::BurnFactor(Weather, Fire.Level);
    const FireTick burned = Fire.Tick(now, dt);
    if (burned == FireTick::Low)
        Events.Raise({.Kind = Kind::FireLow});
    if (burned == FireTick::WentOut)
    {
        _fireWasOut = true;
        Events.Raise({.Kind = Kind::FireOut});
    }
}

/// A gust never comes on top of thick fog and a full horde: it waits, and at last stays away.
void SurvivalMission::RunOutages()
{
    for (size_t i = 0; i < _firedOutages.size(); ++i)
    {
        const OutageEvent& outage = Config.OutageSchedule[i];
        const double late = Clock.Elapsed - (MissionClock::PhaseStart(Config, outage.Cycle, outage.Phase) + outage.StartOffset);
        if (_firedOutages[i] || late < 0)
            continue;
        const bool crisis = Fog.State == FogState::HeavyFog && _hordeAlive >= HordePeak();
        _firedOutages[i] = !crisis || late >= OutagePatience;
        if (!crisis && Fire.Lit())
        {
            Fire.Gust(outage.Cycle);
            Events.Raise({.Kind = Kind::Gust});
        }
    }
}

/// Nor does thick fog stay over a dead fire and a full horde.
void SurvivalMission::CapFogDuringCrisis()
{
    if (Fire.Lit())
        Fog.ClearForce();
    else if (Fog.Target == FogLevel::Heavy && _hordeAlive >= HordePeak())
        Fog.Force(FogLevel::Light);
}

void SurvivalMission::TickLine(Survivor& s)
{
    if (!s.Line)
        return;
    FishingLine& line = *s.Line;
    const RodGrade rod = Fishing::RodOn(s.Inventory);
    if (!s.Vitals.CanAct() || rod == RodGrade::None)
        return StopFishing(s);

    if (line.Biting && Clock.Elapsed > line.WindowEnd + Fishing::MaxLagAllowance)
    {
        line.Biting = false;
        ++line.Missed;
        line.BiteAt = Clock.Elapsed + Fishing::BiteWait(Random, line.Kind, rod, line.WaitFactor);
        Events.Raise({.Kind = Kind::FishGotAway, .SurvivorId = s.Id, .Pond = line.Pond});
    }
    else if (!line.Biting && Clock.Elapsed >= line.BiteAt)
    {
        line.Biting = true;
        line.WindowEnd = Clock.Elapsed + Fishing::WindowFor(line.Missed, line.WindowFactor);
        Events.Raise({.Kind = Kind::FishBite, .SurvivorId = s.Id, .Pond = line.Pond});
    }
}

void SurvivalMission::GrowPlots(float dt)
{
    constexpr float Steps = 20;    ///< that players see a crop grow in
    for (FarmPlot& plot : Plots)
    {
        if (!plot.Built || plot.Crop == CropKind::None || plot.Ripe())
            continue;
        const float before = plot.Growth;
        plot.Growth = std::min(1.0f, before + Farming::GrowthPerSecond(plot.Crop, plot.Watered, plot.Boost) * dt);
        PlotsVersion += static_cast<int>(plot.Growth * Steps) != static_cast<int>(before * Steps);
        if (plot.Ripe())
            Events.Raise({.Kind = Kind::CropRipe, .Plot = plot.Id, .Crop = plot.Crop});
    }
}

void SurvivalMission::CheckEnd(float dt, const ClockReading& now)
{
    if (now.Phase == DayPhase::Finished)
    {
        const bool won = Config.Camp || Radio.Transmitted;
        return won ? Finish(MissionOutcome::Victory, DefeatReason::None)
                   : Finish(MissionOutcome::Defeat, DefeatReason::NoSignal);
    }
    const auto down = [](const auto& it) { return it.second.Vitals.State != LifeState::Alive; };
    const bool wiped = !Survivors.empty() && std::all_of(Survivors.begin(), Survivors.end(), down);
    _wipeTimer = wiped ? _wipeTimer + dt : 0;
    if (_wipeTimer >= WipeSeconds)
        Finish(MissionOutcome::Defeat, DefeatReason::Overrun);
}

}
