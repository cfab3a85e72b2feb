/*
 * Ties a player to the session of their world and carries requests one way and results the other.
 * Spawning enters the agent in the runner's player list and gives the motor its rules; on the
 * server it also listens to the motor's steps, from which yaw, movement and last activity are
 * kept. Requests pass an allowance before the runner answers them. Leaving undoes the list entry
 * and the subscription.
 */
#include "games/scp/session/ScpAgent.h"

#include <algorithm>

#include "games/scp/logic/match/SiteRules.h"
#include "games/scp/session/ScpMotorRules.h"
#include "games/scp/session/ScpRunner.h"
#include "games/scp/site/SiteSolid.h"

namespace Zuvo::Games::Scp
{

using namespace Platform;

namespace
{

/// Whether a shut door will open to whoever comes near.
bool OpensByItself(const ScpRunner& session, int id)
{
    const auto holds = [id](const AnomalyNet& a) { return a.Kind == AnomalyKind::Doorman && a.Ref == id; };
    return session.State->Running() && !session.Map()->Doors[static_cast<size_t>(id)].Gate && std::ranges::none_of(session.Anomalies, holds);
}

}

void ScpAgent::Spawned()
{
    _session = ScpRunner::In(InWorld());
    // Searching first keeps the agent in the list once, even if it spawns again.
    if (_session && std::ranges::find(_session->_players, this) == _session->_players.end())
        _session->_players.push_back(this);
    _motor->SetRules(std::make_shared<ScpMotorRules>(*this));
    if (IsServer())
        _stepped = _motor->ServerStepped.Subscribe([this](const InputCmd& cmd, bool sprinting) { OnServerStepped(cmd, sprinting); });
}

void ScpAgent::Leave()
{
    // The subscribed lambda holds `this`, so it has to go before the agent does. Despawning and
    // destruction both come here; the second time there is nothing left to erase.
    _stepped.Reset();
    if (_session)
        std::erase(_session->_players, this);
}

void ScpAgent::Despawned()
{
    Leave();
}

void ScpAgent::Destroyed()
{
    Leave();
}

Vec3 ScpAgent::Feet() const
{
    return _player->Shown().Position();
}

void ScpAgent::Update()
{
    if (!IsSpawned() || IsServer())
        return;
    if (_motor->Visual)
        _motor->Visual->SetActive(!Status->Down() && !Status->Hidden());
    // Doors within reach are opened on the owner's own device, judged by the replicated anomalies
    // and the match state.
    if (IsOwner() && _session && _session->Map() && _session->Solid())
        _session->Solid()->OpenAhead(Owner().Position(), SiteRules::DoorReach, [this](int door) { return OpensByItself(*_session, door); });
}

// Requests

void ScpAgent::Ask(ScpRequest request, bool on)
{
    // A request beyond the allowance is dropped without a result, and doesn't count as activity.
    if (!_requests.Take(Clock::Real()) || !_session)
        return;
    LastActiveAt = InWorld().Time();
    _session->ServerAnswer(*this, request, on);
}

void ScpAgent::ServerResult(SiteResult result)
{
    if (IsSpawned())
        ResultRpc.ToOwner(result);
}

void ScpAgent::OnResult(SiteResult result)
{
    LastResult = result;
    ResultReceived.Raise(result);
}

// What the match has to know of the player's movement

void ScpAgent::OnServerStepped(const InputCmd& cmd, bool sprinting)
{
    const float yaw = cmd.YawDegrees();
    // The first step has no earlier yaw and adds nothing. Small turns add up: three steps of 1.5
    // degrees make 4.5, which passes `TurnNoticed` and starts the sum again at 0.
    _turned += _lastYaw ? std::abs(DeltaAngle(*_lastYaw, yaw)) : 0.0f;
    _lastYaw = yaw;
    const bool looksAround = _turned > TurnNoticed;
    if (looksAround)
        _turned = 0.0f;
    const Vec2 move = cmd.Move();
    ServerYaw = yaw;
    // Compares squared lengths: 0.01 stands for a move input longer than 0.1.
    ServerMoving = glm::dot(move, move) > 0.01f;
    ServerSprinting = sprinting;
    if (looksAround || ServerMoving)
        LastActiveAt = InWorld().Time();
}

}
