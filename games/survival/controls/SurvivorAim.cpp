#include "games/survival/controls/SurvivorAim.h"

#include "engine/world/World.h"
#include "games/survival/logic/mission/SurvivalTaps.h"
#include "games/survival/session/SurvivalRunner.h"
#include "platform/logic/Flat.h"

namespace Zuvo::Games::Survival
{

using namespace Platform;
using Platform::Logic::Flat::LengthXZ;

namespace
{

constexpr float Close = 0.5f;                              // metres
constexpr float TurnedWithin = 1;                          // degrees
constexpr double Timeout = 0.6, Settle = 0.1, Spare = 0.05;    // seconds
constexpr int TurnSteps = 4;                               // until the server has played a turn: a few always wait there

}

double SurvivorAim::Now() const { return World::Current().Time(); }

void SurvivorAim::Begin(SurvivorAgent& me, std::shared_ptr<TurnInput> turn)
{
    _plan.reset();
    _me = me;
    _turn = std::move(turn);
}

void SurvivorAim::Aim(Plan plan, const Vec3& way)
{
    plan.IsClose = LengthXZ(way) <= Close;
    plan.Since = Now();
    _plan = plan;
    _turn->Begin(plan.IsClose ? _me->Motor()->Facing() : SurvivalTaps::Bearing(way.x, way.z));
    if (IsLinedUp())
        Fire();
    else
        _turn->Now = TurnInput::Phase::Turning;
}

bool SurvivorAim::IsFacing(float facing) const
{
    constexpr float Tolerance[] = {30, 4, 10};    // degrees, by deed
    return _plan->IsClose || SurvivalTaps::Off(facing, _turn->Bearing) <= Tolerance[static_cast<size_t>(_plan->What)];
}

/// For the server, whose word counts, and on the screen.
bool SurvivorAim::IsLinedUp() const
{
    return IsFacing(_me->Motor()->State().Facing) && IsFacing(_me->Motor()->Facing());
}

void SurvivorAim::Update()
{
    if (!_plan)
        return;
    if (_plan->DoneAt)
    {
        if (Now() >= *_plan->DoneAt)
            Stop();
        return;
    }
    const float facing = _me->Motor()->Facing();
    if (_turn->Now == TurnInput::Phase::Turning && SurvivalTaps::Off(facing, _turn->Bearing) <= TurnedWithin)
        _turn->Now = TurnInput::Phase::Still;
    if (IsLinedUp() || (IsFacing(facing) && _turn->Steps >= TurnSteps) || Now() - _plan->Since >= Timeout)
        Fire();
}

void SurvivorAim::Fire()
{
    if (_plan->What == Deed::Shoot)
    {
        _shootAt = Now() + Ranged::Spec(_plan->Weapon).Cooldown + Spare;
        _me->UseItemRpc(_plan->Weapon);
    }
    else if (_plan->What == Deed::Strike)
    {
        _strikeAt = Now() + SurvivalRunner::Instance()->Config().StrikeCooldown + Spare;
        _me->StrikeRpc();
    }
    const bool turned = _turn->Now != TurnInput::Phase::Player;
    if (turned)
        _turn->Now = TurnInput::Phase::Still;
    _plan->DoneAt = Now() + (turned ? Settle : 0);
}

void SurvivorAim::ShootWithoutArrows(ItemId weapon)
{
    _shootAt = Now() + 1;
    _me->UseItemRpc(weapon);
}

void SurvivorAim::Stop()
{
    _plan.reset();
    if (_turn)
        _turn->Now = TurnInput::Phase::Player;
}

}
