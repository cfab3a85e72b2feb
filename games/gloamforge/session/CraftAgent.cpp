/*
 * Carries a player's requests to the server and the answers back. The owner numbers each request,
 * ties it to an input step, sends it at once and repeats recent ones with later steps; the server
 * collects them in _inbox and answers them as the matching steps are played. Break and Place also
 * show a guess right away, which OnResult withdraws on refusal. The same class runs on both ends,
 * so _budget and _inbox serve whichever role this copy has.
 */
#include "games/gloamforge/session/CraftAgent.h"

#include <algorithm>

#include "engine/world/World.h"
#include "games/gloamforge/session/CraftRunner.h"
#include "games/gloamforge/session/CrafterMotorRules.h"
#include "games/gloamforge/session/EditPrediction.h"

namespace Zuvo::Games::Gloamforge
{

using namespace Logic;
using namespace Platform;

// Without a runner the answer is a shared empty list, so callers can loop without a check.
const std::vector<CraftAgent*>& CraftAgent::All()
{
    static const std::vector<CraftAgent*> nobody;
    const CraftRunner* runner = CraftRunner::Instance();
    return runner ? runner->Agents() : nobody;
}

CraftAgent* CraftAgent::Local()
{
    const CraftRunner* runner = CraftRunner::Instance();
    return runner ? runner->LocalAgent() : nullptr;
}

void CraftAgent::Spawned()
{
    _runner = CraftRunner::In(InWorld());
    if (_runner)
        _runner->Add(*this);
    _motor->SetRules(std::make_shared<CrafterMotorRules>(*this));
    // Dropping old subscriptions first keeps a second spawn from handling a step twice.
    _listening.clear();
    if (IsServer())
        _listening.push_back(_motor->ServerStepped.Subscribe([this](const InputCmd& cmd, bool sprinting) { OnStep(cmd, sprinting); }));
    else
        _listening.push_back(HoldUntil.Changed.Subscribe([this](double, double)
        {
            // The hold affects how steps play out, so the owner replays those the server has not
            // confirmed yet.
            if (IsOwner())
                _motor->ReplayUnacknowledged();
        }));
}

// Numbering starts again for the new owner, so requests and repeats left from the previous one
// must go too.
void CraftAgent::OwnerChanged(uint64_t before, uint64_t now)
{
    NetComponent::OwnerChanged(before, now);
    _inbox.Clear();
    _asked = _sentAgainAt = 0;
    _recent = {};
}

void CraftAgent::Despawned()
{
    _listening.clear();
    if (_runner)
        _runner->Remove(*this);
}

void CraftAgent::Update()
{
    if (!IsSpawned())
        return;
    if (IsServer())
        RunRequests();
    else if (IsOwner())
        SendAgain();
}

// The player's own device

uint32_t CraftAgent::Send(Ask what, const Cell& cell, uint8_t thing, uint8_t count)
{
    // Step is the input about to be made, which lets the server answer at the same point in the
    // movement.
    const PlayerRequest request{.Number = ++_asked,
                                .Step = _motor->NextInputSeq(),
                                .What = what,
                                .Thing = thing,
                                .Count = count,
                                .X = CraftWire::Across(cell.X),
                                .Z = CraftWire::Across(cell.Z),
                                .Y = CraftWire::Up(cell.Y)};
    // The owner keeps count for MayDig; this does not hold the request back. The server takes from
    // its own budget in RunRequests.
    _budget.Take(Clock::Real());
    AskRpc(request);
    // When the batch is full the oldest request makes room and is no longer repeated.
    if (_recent.Requests.size() == RequestBatch::Most)
        _recent.Requests.erase(_recent.Requests.begin());
    _recent.Requests.push_back(request);
    return request.Number;
}

bool CraftAgent::MayDig() const
{
    constexpr float BothEndsAndSpare = 3.0f;
    return _budget.Left(Clock::Real()) >= BothEndsAndSpare;
}

/// With each new step, as often as steps travel themselves.
void CraftAgent::SendAgain()
{
    const uint32_t next = _motor->NextInputSeq();
    // Runs once per new step number, however many frames fall between two steps.
    if (_recent.Requests.empty() || std::exchange(_sentAgainAt, next) == next)
        return;
    // A request is repeated until its step lies more than InputBatch::Capacity behind the next
    // one.
    std::erase_if(_recent.Requests, [next](const PlayerRequest& request) { return request.Step + InputBatch::Capacity < next; });
    if (!_recent.Requests.empty())
        AskAgainRpc(_recent);
}

uint32_t CraftAgent::Break(const Cell& cell)
{
    // Sent first, because the guess is filed under the request's number and OnResult finds it
    // again by that.
    const uint32_t request = Send(Ask::Break, cell);
    EditPrediction::Break(*this, cell, request);
    return request;
}

uint32_t CraftAgent::Place(const Cell& cell, Item item)
{
    const uint32_t request = Send(Ask::Place, cell, static_cast<uint8_t>(item));
    EditPrediction::Place(*this, cell, Blocks::PlacedAs(item), request);
    return request;
}

void CraftAgent::OnResult(uint32_t request, ActionResult result)
{
    LastResult = result;
    // Counted as well as stored, so two equal results in a row can be told apart.
    ++ResultCount;
    if (result != ActionResult::Ok && _runner && _runner->Island() && _runner->Island()->Built())
        _runner->Guesses.Refused(_runner->Island()->World(), request);
    ResultReceived.Raise(result, request);
}

// The server

void CraftAgent::OnAsk(const PlayerRequest& request)
{
    // Tried at once, since the step it belongs to may already have been played.
    _inbox.Receive(request, InWorld().Time());
    RunRequests();
}

void CraftAgent::OnAskAgain(const RequestBatch& batch)
{
    for (const PlayerRequest& request : batch.Requests)
        _inbox.Receive(request, InWorld().Time());
    RunRequests();
}

/// Those that were made before the next step.
void CraftAgent::RunRequests()
{
    // Asks for what is due up to the step after the last one played, and stops when the inbox has
    // nothing more ready.
    while (const std::optional<PlayerRequest> request = _inbox.Next(_motor->LastPlayedSeq() + 1, InWorld().Time()))
    {
        // The request has left the inbox by now; over budget it is passed over and the loop goes
        // on to the next.
        if (!_runner || !_budget.Take(Clock::Real()))
            continue;
        _activeAt = InWorld().Time();
        _runner->ServerAnswer(*this, *request);
    }
}

// Yaw, sprint and step time are stored before the requests run, so answers are judged by the step
// just played.
void CraftAgent::OnStep(const InputCmd& cmd, bool sprinting)
{
    const double now = InWorld().Time();
    ServerYaw = cmd.YawDegrees();
    _sprinting = sprinting;
    _steppedAt = now;
    const SignsOfLife::Step signs = _signs.Observe(cmd, Owner().Position().y, _motor->State().Teleports);
    if (signs.Active)
        _activeAt = now;
    if (signs.Jumped && _runner)
        _runner->ServerJumped(*this);
    RunRequests();
}

void CraftAgent::OnLook(int8_t pitch)
{
    // A signed byte reaches from -128 to 127, so values beyond straight up or down are cut off.
    ServerPitch = std::clamp(static_cast<float>(pitch), -90.0f, 90.0f);
}

void CraftAgent::OnWorldReady(float builtSeconds, float meshedSeconds, bool serversIsland, uint64_t islandHash)
{
    if (_runner)
        _runner->ServerWorldReady(*this, builtSeconds, meshedSeconds, serversIsland, islandHash);
}

bool CraftAgent::ServerActive() const
{
    return InWorld().Time() - _activeAt < ActiveSeconds;
}

bool CraftAgent::ServerSprinting() const
{
    // Sprinting lapses if steps stop coming, or the last one would count forever.
    return _sprinting && InWorld().Time() - _steppedAt < SprintSeconds;
}

void CraftAgent::ServerResult(uint32_t request, ActionResult result)
{
    if (IsSpawned())
        ResultRpc.ToOwner(request, result);
}

// Sets the hold before teleporting, slightly above the ground. Without a facing the player keeps
// the present one.
void CraftAgent::ServerPut(const Vec3& feet, std::optional<float> facing)
{
    constexpr double HoldSeconds = 0.5;
    constexpr float AboveGround = 0.05f;
    HoldUntil = ServerTime() + HoldSeconds;
    _motor->ServerTeleport(feet + Up * AboveGround, facing.value_or(_motor->Facing()));
}

}
