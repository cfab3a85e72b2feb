#include "games/survival/session/ZombieAgent.h"

#include "games/survival/logic/creatures/ZombieSenses.h"
#include "games/survival/session/Sight.h"

namespace Zuvo::Games::Survival
{

using namespace Platform;

namespace
{

constexpr Gait ZombieGait{.Radius = 0.35f, .Height = 1.8f, .AngularSpeed = 240, .Acceleration = 12, .StoppingDistance = 0.8f};
constexpr float BarricadeAhead = 1.4f, HandHeight = 1;
constexpr float BlowMargin = 0.4f;    ///< Metres that the victim may have moved on.

}

void ZombieAgent::ServerInit(SurvivalRunner& session, const ZombieBrain& brain)
{
    _session = session;
    _brain.emplace(brain);
}

void ZombieAgent::Spawned()
{
    if (!_session)
        _session = SurvivalRunner::In(InWorld());
    _session->Enrol(*this);
    if (IsServer())
        _body.emplace(Owner(), ZombieGait);
}

void ZombieAgent::Despawned()
{
    if (_session)
        _session->Forget(*this);
}

bool ZombieAgent::ServerThink(float dt)
{
    const std::optional<float> thought = _body->NextThought(dt);
    if (!thought)
        return !_body->IsGone();
    const ZombieCommand command = _brain->Think(Perceive(), *thought);
    State = _brain->State;
    Obey(command);
    if (_brain->State != ZombieState::Retreat)
        return true;
    _retreating += *thought;
    return !_brain->ArrivedHome(Place()) && _retreating <= RetreatSeconds;
}

/// Barricades hide nobody.
ZombiePerception ZombieAgent::Perceive() const
{
    const SurvivalMission& mission = _session->Sim();
    const DayPhase phase = mission.Now().Phase;
    ZombiePerception p{.Position = Place(),
                       .CampLightOn = mission.Fire.Lit(),
                       .CampCenter = SurvivalLayout::Fire,
                       .CampLightRadius = mission.Fire.LightRadius(),
                       .BlockingBarricadeId = BarricadeAhead(),
                       .IsDawnOrDay = phase == DayPhase::Day || phase == DayPhase::Dawn};
    const auto sight = [&](const SurvivorAgent& agent)
    {
        const Logic::Survivor& s = agent.Survivor();
        return s.Vitals.State == LifeState::Out ? -1
                                                : ZombieSenses::SightRange(mission.Config, mission.Fog.Density, mission.Darkness(), s.HasLitLantern,
                                                                           ZombieBrain::InLight(p, agent.Position(), 0));
    };
    const Eyes eyes{1.5f, 1.2f, ZuvoLayers::SolidMask() & ~Layers::Only(ZuvoLayers::Barricade())};
    if (const SurvivorAgent* prey = NearestSeen(*_session, Place(), eyes, sight))
    {
        p.HasTarget = true;
        p.TargetId = prey->SurvivorId;
        p.TargetPosition = prey->Position();
    }
    float nearest = std::numeric_limits<float>::max();
    for (const Noise& noise : _session->CurrentNoises())
        if (const float away = glm::distance(noise.Position, Place()); away <= noise.Radius && away < nearest)
        {
            nearest = away;
            p.HeardNoise = true;
            p.NoisePosition = noise.Position;
        }
    return p;
}

int ZombieAgent::BarricadeAhead() const
{
    const std::optional<Vec3> way = _body->Way();
    if (!way)
        return 0;
    const auto hit = Physics::In(InWorld()).Ray(Place() + Up * HandHeight, *way, Survival::BarricadeAhead, Layers::Only(ZuvoLayers::Barricade()),
                                                Triggers::Include);
    const BarricadeView* barricade = hit ? hit->Target->Owner().GetInParents<BarricadeView>() : nullptr;
    return barricade ? barricade->SocketId : 0;
}

void ZombieAgent::Obey(const ZombieCommand& command)
{
    if (command.AttackPlayerId != 0)
        Hurt(command.AttackPlayerId);
    if (command.AttackBarricadeId != 0)
    {
        SurvivalMission& mission = _session->Sim();
        mission.DamageBarricade(command.AttackBarricadeId, mission.Config.ZombieBarricadeDamage * _brain->DamageScale());
        AttackFxRpc.ToAll();
    }
    _body->Obey(command);
}

void ZombieAgent::Hurt(int survivorId)
{
    SurvivalMission& mission = _session->Sim();
    const SurvivorAgent* victim = _session->AgentBySurvivor(survivorId);
    if (!victim || glm::distance(victim->Position(), Place()) > mission.Config.ZombieAttackRange + BlowMargin)
        return;
    mission.DamageSurvivor(victim->Survivor(), mission.Config.ZombieAttackDamage * _brain->DamageScale());
    AttackFxRpc.ToAll();
}

void ZombieAgent::ServerHit(float damage, float stun)
{
    if (_brain->IsDead())
        return;
    _brain->TakeDamage(damage, stun);
    Health01 = _brain->Health / _brain->MaxHealth();
    State = _brain->State;
    if (_brain->IsDead())
        _body->Die();
}

}
