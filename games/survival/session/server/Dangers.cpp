/*
 * Steps the nightwalker and the lightning and turns their events into damage, noise and messages
 * for the players. Both work on their own state: the walker gets a fresh picture of the survivors
 * each step, and the lightning asks for a target through PickTarget. The walker's quarry is
 * remembered from one step to the next, because a take is charged to the quarry of the step
 * before.
 */
#include "games/survival/session/server/Dangers.h"

#include "games/survival/forest/SurvivalLayout.h"
#include "games/survival/logic/mission/DifficultyRules.h"
#include "games/survival/session/SurvivalRunner.h"
#include "games/survival/session/SurvivorAgent.h"
#include "games/survival/session/server/SurvivalRoom.h"

namespace Zuvo::Games::Survival
{

namespace
{

constexpr float StrikeNoise = 30;
constexpr float OutOfLight = 2;    ///< Metres beyond the fire's light that lightning keeps away.

}

Dangers::Dangers(SurvivalRoom& room) : _room(room), _walker(room.Seed), _lightning(room.Seed)
{
    _walker.HuntDelayFactor = DifficultyRules::HuntDelay(room.Sim.Config.Difficulty);
}

/// The tutorial has no nightwalker.
void Dangers::Tick(float dt)
{
    if (!_room.Runner.IsTutorial())
        StepWalker(dt);
    if (_room.Sim.Config.Weather)
        StepLightning(dt);
}

void Dangers::StepWalker(float dt)
{
    SurvivalMission& mission = _room.Sim;
    // Rebuilt each step in a list that is kept between steps. The dead are in it too, marked as
    // such.
    _sights.clear();
    for (const SurvivorAgent* s : _room.Runner.Agents())
        _sights.push_back({s->Survivor().Id, s->Position(), s->IsAlive(), s->Survivor().HasLitLantern, s->Motor()->Facing()});

    const ClockReading& now = mission.Now();
    const bool dark = now.Phase == DayPhase::Dusk || now.Phase == DayPhase::Night;
    // Without raids the walker is told night 0 however long the session lasts; a negative cycle
    // also counts as 0.
    const int night = mission.Config.Raids ? std::max(0, now.Cycle) : 0;
    switch (_walker.Tick(dt, dark, SurvivalLayout::FogWall(mission.FireLevel()), mission.Fire.Lit(), _sights, night, mission.Fire.LightRadius()))
    {
    case WalkerEvent::Took:
        // Uses the quarry from before this tick, as the walker may already have let go of it. The
        // victim may also have left the session, and then nobody is hurt.
        if (const SurvivorAgent* victim = _room.Runner.AgentBySurvivor(_quarry))
            mission.DamageSurvivor(victim->Survivor(), _walker.LastTake);
        _room.Tell(FeedbackKind::WalkerTook, _quarry);
        break;
    case WalkerEvent::Repelled: _room.Tell(FeedbackKind::WalkerRepelled); break;
    case WalkerEvent::HuntStarted: _room.Tell(FeedbackKind::WalkerHunts, _walker.Quarry); break;
    case WalkerEvent::Frozen:
    case WalkerEvent::None: break;
    }
    // Has to follow the switch, which still needs the old value.
    _quarry = _walker.Quarry;
    _room.Runner.Walker = {Cm(_walker.Position.x), Cm(_walker.Position.z), YawByte(_walker.Yaw), _walker.State, static_cast<int16_t>(_walker.Quarry)};
}

void Dangers::StepLightning(float dt)
{
    SurvivalMission& mission = _room.Sim;
    const LightningEvent event = _lightning.Tick(dt, mission.Weather == WeatherKind::Storm, [this] { return PickTarget(); });
    if (event == LightningEvent::None)
        return;
    // Clients hear of the event before a strike as well; the flag tells them which it is. Noise
    // and damage follow only a strike.
    _room.Runner.LightningRpc.ToAll(_lightning.At, event == LightningEvent::Struck);
    if (event != LightningEvent::Struck)
        return;
    _room.AddNoise(_lightning.At, StrikeNoise);
    // Whoever stands within the radius is hit, not just the one aimed at, and the fire's light
    // doesn't matter here. A roof does.
    for (const SurvivorAgent* s : _room.Runner.Agents())
        if (s->Survivor().Vitals.CanAct() && DistanceXZ(s->Position(), _lightning.At) <= Lightning::Radius &&
            !SurvivalRunner::IsIndoors(s->Position()))
        {
            mission.DamageSurvivor(s->Survivor(), Lightning::Damage);
            ++_hits;
        }
}

/// Somebody in the open, out of the fire's light.
std::optional<Vec3> Dangers::PickTarget()
{
    SurvivalMission& mission = _room.Sim;
    std::vector<Vec3> places;
    for (const SurvivorAgent* s : _room.Runner.Agents())
        if (s->IsAlive() && DistanceXZ(s->Position(), SurvivalLayout::Fire) > mission.Fire.LightRadius() + OutOfLight &&
            !SurvivalRunner::IsIndoors(s->Position()))
            places.push_back(s->Position());
    // With nobody in the open there is no target.
    if (places.empty())
        return std::nullopt;
    // Relies on an upper bound that is itself left out: three places give index 0, 1 or 2.
    return places[static_cast<size_t>(mission.Random.Range(0, static_cast<int>(places.size())))];
}

}
