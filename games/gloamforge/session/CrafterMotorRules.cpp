#include "games/gloamforge/session/CrafterMotorRules.h"

#include <algorithm>

#include "games/gloamforge/logic/stage/shared/Bodies.h"
#include "games/gloamforge/session/CraftAgent.h"
#include "games/gloamforge/session/CraftRunner.h"

namespace Zuvo::Games::Gloamforge
{

float CrafterMotorRules::MoveSpeed(bool wantsSprint)
{
    if (_agent.Down || _stepTime < _agent.HoldUntil)
        return 0.0f;
    float speed = wantsSprint ? Sprint : Walk;
    if (_stepTime < _agent.FloatUntil)
        speed *= FloatWalk;
    const IslandBlocks* island = _agent.Runner() ? _agent.Runner()->Island() : nullptr;
    return island && island->Built() ? speed * Logic::Bodies::GroundSpeedAt(island->World(), _agent.Owner().Position(), true) : speed;
}

bool CrafterMotorRules::CanJump()
{
    return !_agent.Down;
}

float CrafterMotorRules::NextVerticalVelocity(float vy, bool, double serverTime, float)
{
    if (_agent.Down && _agent.Owner().Position().y < LyingDepth)
        return 0.0f;
    if (!_agent.Down && serverTime < _agent.FloatUntil)
        return FloatRise;
    return std::max(vy, serverTime < _agent.FloatUntil + FloatDownSeconds ? -FloatDown : -FallMost);
}

}
