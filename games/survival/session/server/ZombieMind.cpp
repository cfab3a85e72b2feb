/*
 * Runs one zombie on the server as a loop of perceiving, deciding and acting. When the body grants
 * a thought, Think gathers what the zombie sees, hears and has in its way, lets the brain decide,
 * copies the new state to the agent and carries out the command. Blows from outside enter through
 * Hit, which changes the same brain between thoughts. In commands and perceptions an id of 0 means
 * nobody or nothing.
 */
#include "games/survival/session/server/ZombieMind.h"

#include "games/survival/forest/SurvivalWorldBuilder.h"
#include "games/survival/logic/creatures/ZombieSenses.h"
#include "games/survival/session/ZombieAgent.h"
#include "games/survival/session/server/Sight.h"
#include "games/survival/session/server/SurvivalRoom.h"
#include "platform/core/ZuvoLayers.h"

namespace Zuvo::Games::Survival
{

using namespace Platform;

namespace
{

constexpr Gait ZombieGait{.Radius = 0.35f, .Height = 1.8f, .AngularSpeed = 240, .Acceleration = 12, .StoppingDistance = 0.8f};
constexpr float BarricadeReach = 1.4f, HandHeight = 1;
constexpr float BlowMargin = 0.4f;    ///< Metres that the victim may have moved on.

}

ZombieMind::ZombieMind(SurvivalRoom& room, ZombieAgent& zombie, const ZombieBrain& brain)
    : _room(room), _zombie(zombie), _brain(brain), _body(zombie.Owner(), ZombieGait)
{
}

bool ZombieMind::Think(float dt)
{
    const std::optional<float> thought = _body.NextThought(dt);
    // Without a thought due, the brain is left alone and the answer depends on the body alone.
    if (!thought)
        return !_body.IsGone();
    const ZombieCommand command = _brain.Think(Perceive(), *thought);
    _zombie.State = _brain.State;
    Obey(command);
    if (_brain.State != ZombieState::Retreat)
        return true;
    // Adds the time of the thought, not dt, since calls without a thought return earlier. With
    // thoughts of 0.5 seconds, the 50th reaches 25 and still passes; the 51st makes 25.5 and ends
    // the zombie, unless it got home before.
    _retreating += *thought;
    return !_brain.ArrivedHome(_zombie.Place()) && _retreating <= RetreatSeconds;
}

/// Barricades hide nobody.
ZombiePerception ZombieMind::Perceive() const
{
    const SurvivalMission& mission = _room.Sim;
    const Vec3 place = _zombie.Place();
    const DayPhase phase = mission.Now().Phase;
    ZombiePerception p{.Position = place,
                       .CampLightOn = mission.Fire.Lit(),
                       .CampCenter = SurvivalLayout::Fire,
                       .CampLightRadius = mission.Fire.LightRadius(),
                       .BlockingBarricadeId = BarricadeAhead(),
                       .IsDawnOrDay = phase == DayPhase::Day || phase == DayPhase::Dawn};
    // Reads the camp light out of p, so p has to be filled that far before this is used. A
    // survivor who is Out gets a range of -1, which no distance can fall within.
    const auto sight = [&](const SurvivorAgent& agent)
    {
        const Logic::Survivor& s = agent.Survivor();
        return s.Vitals.State == LifeState::Out ? -1
                                                : ZombieSenses::SightRange(mission.Config, mission.Fog.Density, mission.Darkness(), s.HasLitLantern,
                                                                           ZombieBrain::InLight(p, agent.Position(), 0));
    };
    // Takes the barricade layer out of the solid ones, so that a barricade does not block the view
    // while other solid things do.
    const Eyes eyes{1.5f, 1.2f, ZuvoLayers::SolidMask() & ~Layers::Only(ZuvoLayers::Barricade())};
    if (const SurvivorAgent* prey = NearestSeen(_room.Runner, place, eyes, sight))
    {
        p.HasTarget = true;
        p.TargetId = prey->SurvivorId;
        p.TargetPosition = prey->Position();
    }
    // Keeps the nearest noise among those whose own radius reaches the zombie. One 10 metres off
    // with a radius of 20 is heard, while one 6 metres off with a radius of 5 is not, though it is
    // nearer.
    float nearest = std::numeric_limits<float>::max();
    for (const Noise& noise : _room.CurrentNoises())
        if (const float away = glm::distance(noise.Position, place); away <= noise.Radius && away < nearest)
        {
            nearest = away;
            p.HeardNoise = true;
            p.NoisePosition = noise.Position;
        }
    return p;
}

// Returns the socket of a barricade within 1.4 metres along the body's way, or 0 if there is no
// way or nothing is hit. The ray starts at hand height and also meets triggers.
int ZombieMind::BarricadeAhead() const
{
    const std::optional<Vec3> way = _body.Way();
    if (!way)
        return 0;
    const auto hit = Physics::In(_zombie.InWorld()).Ray(_zombie.Place() + Up * HandHeight, *way, BarricadeReach,
                                                        Layers::Only(ZuvoLayers::Barricade()), Triggers::Include);
    // What the ray hits may be a part below the barricade's object, hence the search through its
    // parents.
    const BarricadeView* barricade = hit ? hit->Target->Owner().GetInParents<BarricadeView>() : nullptr;
    return barricade ? barricade->SocketId : 0;
}

void ZombieMind::Obey(const ZombieCommand& command)
{
    if (command.AttackPlayerId != 0)
        Hurt(command.AttackPlayerId);
    if (command.AttackBarricadeId != 0)
    {
        _room.Sim.DamageBarricade(command.AttackBarricadeId, _room.Sim.Config.ZombieBarricadeDamage * _brain.DamageScale());
        _zombie.AttackFxRpc.ToAll();
    }
    _body.Obey(command);
}

void ZombieMind::Hurt(int survivorId)
{
    SurvivalMission& mission = _room.Sim;
    const SurvivorAgent* victim = _room.Runner.AgentBySurvivor(survivorId);
    // Measured again at the moment of the blow: with an attack range of 1.5, a victim up to 1.9
    // metres away is still hit. Otherwise there is neither damage nor effect.
    if (!victim || glm::distance(victim->Position(), _zombie.Place()) > mission.Config.ZombieAttackRange + BlowMargin)
        return;
    mission.DamageSurvivor(victim->Survivor(), mission.Config.ZombieAttackDamage * _brain.DamageScale());
    _zombie.AttackFxRpc.ToAll();
}

void ZombieMind::Hit(float damage, float stun)
{
    // Further blows on a dead zombie end here, so the body is told to die just once.
    if (IsDead())
        return;
    _brain.TakeDamage(damage, stun);
    // Copied at once, so that the agent shows the blow without waiting for the next thought.
    _zombie.Health01 = _brain.Health / _brain.MaxHealth();
    _zombie.State = _brain.State;
    if (IsDead())
        _body.Die();
}

}
