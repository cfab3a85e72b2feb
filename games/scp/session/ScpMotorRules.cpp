/*
 * Turns the agent's replicated status and the ground under it into speed, jumping and displacement
 * for the motor. Each hindrance is a factor of its own, so they multiply, and `Still` overrides
 * them all with a speed of 0.
 */
#include "games/scp/session/ScpMotorRules.h"

#include "games/scp/logic/anomalies/AnomalyTraits.h"
#include "games/scp/session/ScpAgent.h"
#include "games/scp/session/ScpRunner.h"

namespace Zuvo::Games::Scp
{

bool ScpMotorRules::Still() const
{
    const ScpPlayerNet& p = _agent.Status;
    return p.Down() || p.Escaped() || p.Paralyzed() || p.Hidden() || p.Frozen();
}

float ScpMotorRules::ColdSpeed(int cold)
{
    // Full speed up to a cold of 50, then a straight fall: 75 gives 0.825, and 100 or more gives
    // 0.65.
    return 1.0f - 0.35f * Clamp01(static_cast<float>(cold - ColdStiff) / 50.0f);
}

float ScpMotorRules::MoveSpeed(bool wantsSprint)
{
    if (Still())
        return 0.0f;
    const ScpPlayerNet& p = _agent.Status;
    // Being tired turns a sprint into a walk. Someone stung who walks on sticky stairs, otherwise
    // unhindered, makes 3.9 * 0.55 * 0.55, about 1.18.
    return (wantsSprint && !p.Tired() ? Sprint : Walk) * PotlingTraits::SpeedWith(p.Clung) * (p.Stung() ? StickySpeed : 1.0f) *
           ColdSpeed(p.Cold) * GroundSpeed();
}

float ScpMotorRules::GroundSpeed() const
{
    const ScpRunner* session = _agent.Session();
    const SiteMap* map = session ? session->Map() : nullptr;
    if (!map)
        return 1.0f;
    const Vec3 position = _agent.Owner().Position();
    if (map->Forest())
        return map->OnTrail(position) ? 1.0f : WoodsTraits::BrushSpeed;
    // The index stays -1 outside a stairwell, so `Stairs` is only read on maps that have one.
    const int tile = map->Stairwell() ? map->TileIndexAt(position) : -1;
    return tile >= 0 && map->Stairs->Sticky[static_cast<size_t>(tile)] ? StickySpeed : 1.0f;
}

float ScpMotorRules::NextVerticalVelocity(float vy, bool, double, float)
{
    return _agent.Status->Down() ? 0.0f : vy;
}

Vec3 ScpMotorRules::ExternalDisplacement(const Vec3& position, double, float dt)
{
    const ScpRunner* session = _agent.Session();
    if (!session || !session->Map() || !session->Map()->Stairwell())
        return Zero;
    const float above = position.y - session->Map()->HeightAt(position);
    // Presses down only close to the floor, which keeps feet on descending steps; a jump leaves
    // the band at 0.35 and is then free of it.
    return above > -0.3f && above < 0.35f ? -Up * (StairPress * dt) : Zero;
}

}
