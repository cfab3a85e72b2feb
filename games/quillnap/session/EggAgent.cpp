#include "games/quillnap/session/EggAgent.h"

#include "games/quillnap/logic/economy/BoostRules.h"
#include "games/quillnap/session/EggRunner.h"
#include "games/quillnap/session/ThiefMotorRules.h"
#include "games/quillnap/session/server/EggRoom.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform;

namespace
{

constexpr double StickMemory = 0.3;          ///< Seconds without steps until the stick counts as let go.
constexpr double SnatchWaitsAtMost = 0.5;    ///< Seconds.
constexpr float PushedStick = 0.1f;

}

// Everybody in the room

EggAgent* EggAgent::Local()
{
    const auto found = std::ranges::find_if(All(), [](const EggAgent* a) { return a->IsClient() && a->IsOwner(); });
    return found == All().end() ? nullptr : *found;
}

EggAgent* EggAgent::ById(uint64_t networkObjectId)
{
    const auto found = std::ranges::find(All(), networkObjectId, &EggAgent::ObjectId);
    return networkObjectId == 0 || found == All().end() ? nullptr : *found;
}

EggAgent* EggAgent::ByOwner(uint64_t clientId)
{
    const auto found = std::ranges::find(All(), clientId, &EggAgent::OwnerClientId);
    return found == All().end() ? nullptr : *found;
}

// Life

void EggAgent::Spawned()
{
    WorldList<EggAgent>::Add(*this);
    _motor->SetRules(std::make_shared<ThiefMotorRules>(*this));
    if (IsServer())
        _listening.push_back(_motor->ServerStepped.Subscribe([this](const InputCmd& cmd, bool) { OnServerStepped(cmd); }));
    else
        ListenToServer();
}

void EggAgent::OwnerChanged(uint64_t, uint64_t)
{
    if (!IsServer())
        return ForgetGuesses();
    ServerSnatchNow();
    BoostSteps = {};
}

void EggAgent::Despawned()
{
    WorldList<EggAgent>::Remove(*this);
    _listening.clear();
    ForgetGuesses();
    _immuneUntil.clear();
    _waitingSnatch.reset();
}

void EggAgent::Destroyed()
{
    WorldList<EggAgent>::Remove(*this);
}

/// Steps that the owner has already shown were played with the old values: once more, then.
void EggAgent::ListenToServer()
{
    const auto replay = [this](const auto&, const auto&) { Replay(); };
    _listening.push_back(Knock.Changed.Subscribe(replay));
    _listening.push_back(StunnedUntil.Changed.Subscribe(replay));
    _listening.push_back(NitroUntil.Changed.Subscribe(replay));
    _listening.push_back(HoldUntil.Changed.Subscribe(replay));
    _listening.push_back(TrainSeat.Changed.Subscribe(replay));
    _listening.push_back(Mount.Changed.Subscribe([this](const MountNet& before, const MountNet& now)
    {
        if (before.IsRiding() != now.IsRiding() || before.Rarity != now.Rarity)
            Replay();
    }));
    _listening.push_back(Farm.Changed.Subscribe([this](const FarmNet& before, const FarmNet& now)
    {
        if (before.Forest != now.Forest)
            Replay();
    }));
    _listening.push_back(BoostUntil.Changed.Subscribe([this](double before, double now) { BoostUntilChanged(before, now); }));
    _listening.push_back(
        BoostSteps.Changed.Subscribe([this](const BoostStepsNet& before, const BoostStepsNet& now) { BoostStepsChanged(before, now); }));
    if (EggRunner* room = EggRunner::Instance())
        _listening.push_back(room->ClientEvent.Subscribe([this](const EggEvent& e) { OnRoomEvent(e); }));
}

void EggAgent::Replay()
{
    if (IsOwner())
        _motor->ReplayUnacknowledged();
}

void EggAgent::Update()
{
    if (!IsSpawned())
        return;
    if (!IsServer())
        DropOldGuesses();
    else if (_waitingSnatch && ServerTime() - _waitingSnatch->At > SnatchWaitsAtMost)
        ServerSnatchNow();
}

// Requests

void EggAgent::Interact(EggInteract kind, int arg)
{
    if (!IsSpawned() || !IsClient() || !IsOwner())
        return;
    const uint32_t seq = _motor->NextInputSeq();
    if (kind == EggInteract::Snatch)
        GuessSnatch(arg);
    InteractRpc(kind, arg, seq);
}

RequestDesk* EggAgent::Desk() const
{
    const EggRunner* runner = EggRunner::Instance();
    return runner && runner->Room() ? &runner->Room()->Desk : nullptr;
}

bool EggAgent::Spend()
{
    if (!_requests.Take(Clock::Real()))
        return false;
    _activeAt = InWorld().Time();
    return true;
}

void EggAgent::PassOn(EggRequest request, const RequestNumbers& with)
{
    if (RequestDesk* desk = Spend() ? Desk() : nullptr)
        desk->Serve(*this, request, with);
}

void EggAgent::OnInteract(EggInteract kind, int arg, uint32_t seq)
{
    if (RequestDesk* desk = Spend() ? Desk() : nullptr)
        desk->ServerInteract(*this, kind, arg, seq);
}

void EggAgent::OnBoost(double pressedAt, uint32_t fromSeq)
{
    if (Spend())
    {
        if (RequestDesk* desk = Desk())
            desk->ServerBoost(*this, pressedAt, fromSeq);
    }
    else if (Clock::Real() - _boostBusyToldAt >= BoostBusyPause)
    {
        // Whoever is shown a boost must hear that there is none.
        _boostBusyToldAt = Clock::Real();
        ServerResult(EggRequest::Boost, ActionResult::Busy);
    }
}

void EggAgent::ServerResult(EggRequest request, ActionResult result)
{
    if (IsSpawned() && OwnerClientId() != 0)
        ResultRpc.ToOwner(request, result);
}

void EggAgent::ServerMessage(EggMessage message, int value)
{
    if (IsSpawned() && OwnerClientId() != 0)
        MessageRpc.ToOwner(message, value);
}

void EggAgent::OnResult(EggRequest request, ActionResult result)
{
    if (result == FarmLoading)
        result = ActionResult::FarmLoading;
    LastRequest = request;
    LastResult = result;
    ++ResultCount;
    if (request == EggRequest::Boost)
        SettleBoost(result);
    else if (request == EggRequest::Snatch)
        SettleSnatch(result);
    ResultReceived.Raise(request, result);
}

void EggAgent::OnMessage(EggMessage message, int value)
{
    if (message == EggMessage::Paid || message == EggMessage::Capped)
        Earned += value;
    MessageReceived.Raise(message, value);
}

// The server's side of a player's steps

void EggAgent::OnServerStepped(const InputCmd& cmd)
{
    const Vec2 stick = cmd.Move();
    const Vec3 ahead = HeadingVector(cmd.YawDegrees());
    _serverMove = Vec2(ahead.x, ahead.z) * stick.y + Vec2(ahead.z, -ahead.x) * stick.x;
    _steppedAt = InWorld().Time();
    if (glm::length(stick) > PushedStick || Has(cmd.Buttons, InputButtons::Jump))
        _activeAt = _steppedAt;
    if (_waitingSnatch && cmd.Seq + 1 >= _waitingSnatch->Seq)
        ServerSnatchNow();
}

Vec2 EggAgent::ServerMoveInput() const
{
    return InWorld().Time() - _steppedAt < StickMemory ? _serverMove : Vec2(0.0f);
}

/// A boosted thief is far ahead of where the server has them: the reach is judged where they pressed.
bool EggAgent::ServerDeferSnatch(int arg, uint32_t seq)
{
    if (!IsServer() || seq == 0 || OwnerClientId() == 0)
        return false;
    ServerSnatchNow();
    const bool isAhead = _motor->LastPlayedSeq() + 1 < seq && seq <= _motor->LastInputSeq() + BoostRules::MaxLeadSteps + 1;
    if (!isAhead || !BoostedStep(seq, ServerTime()))
        return false;
    _waitingSnatch = {arg, seq, ServerTime()};
    return true;
}

void EggAgent::ServerSnatchNow()
{
    if (!_waitingSnatch)
        return;
    const WaitingSnatch snatch = *std::exchange(_waitingSnatch, std::nullopt);
    if (RequestDesk* desk = Desk())
        desk->ServerSnatch(*this, snatch.Arg, ServerTime() - snatch.At);
}

}
