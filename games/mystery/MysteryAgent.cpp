/*
 * Connects one player's networked object to the mystery game: it lists the agent so that it can be
 * found by seat, sets the movement rules and takes the player's wishes to the runner. Those wishes
 * pass through Ask, the runner decides, and the owner is told the outcome. Work is the one wish
 * that takes time: OnBeginWork starts it, ServerTick counts it up and StopWork clears it, whether
 * finished or broken off.
 */
#include "games/mystery/MysteryAgent.h"

#include <algorithm>

#include "games/mystery/MysteryClient.h"
#include "games/mystery/MysteryRunner.h"
#include "games/mystery/controls/MysteryLocalControls.h"
#include "games/mystery/logic/StationMap.h"

namespace Zuvo::Games::Mystery
{

using namespace Platform;

namespace
{

/// Nobody jumps in a station, and at the table the living sit still.
class MysteryMotorRules final : public IMotorRules
{
public:
    explicit MysteryMotorRules(const MysteryAgent& agent) : _agent(agent) {}

    float MoveSpeed(bool wantsSprint) override { return !CanMove() ? 0.0f : wantsSprint ? 5.8f : 4.2f; }
    bool CanJump() override { return false; }
    float JumpVelocity() override { return 0.0f; }
    float Gravity() override { return -20.0f; }

private:
    // The server asks the runner by seat, a client asks its own MysteryClient. Where that one
    // doesn't exist, movement is free.
    bool CanMove() const
    {
        if (!_agent.IsServer())
        {
            const MysteryClient* client = MysteryClient::Instance();
            return !client || client->CanMove();
        }
        const MysteryRunner* runner = MysteryRunner::Instance();
        return !runner || runner->ServerCanMove(_agent.Seat);
    }

    const MysteryAgent& _agent;
};

}

MysteryAgent* MysteryAgent::Find(int seat)
{
    const auto found = std::ranges::find_if(_all, [seat](const MysteryAgent* agent) { return agent->Seat == seat; });
    return found == _all.end() ? nullptr : *found;
}

MysteryAgent* MysteryAgent::Local()
{
    const NetPlayer* player = NetPlayer::Local();
    return player ? player->Owner().Get<MysteryAgent>() : nullptr;
}

void MysteryAgent::Created()
{
    _motor = Owner().Get<PredictedMotor>();
    _player = Owner().Get<NetPlayer>();
}

void MysteryAgent::Spawned()
{
    if (std::ranges::find(_all, this) == _all.end())
        _all.push_back(this);
    // Both sides get the rules, so this comes before the server returns. They hold a reference to
    // this agent and must not be used after it is gone.
    _motor->SetRules(std::make_shared<MysteryMotorRules>(*this));
    if (IsServer())
        return;
    if (IsOwner())
        ActivateLocalPlayer();
    if (MysteryClient* client = MysteryClient::Instance())
        client->ApplyLook(*this);
}

void MysteryAgent::GainedOwnership()
{
    ActivateLocalPlayer();
}

void MysteryAgent::ActivateLocalPlayer()
{
    if (MysteryLocalControls* controls = Owner().Get<MysteryLocalControls>())
        controls->Activate(*this);
}

void MysteryAgent::Despawned()
{
    std::erase(_all, this);
}

void MysteryAgent::OnResult(MysteryAction action, MysteryResult result)
{
    if (MysteryClient* client = MysteryClient::Instance())
        client->ActionResult.Raise(action, result);
}

// Null means either that _requests turned the call down or that there is no runner; callers drop
// the wish without an answer in both cases.
MysteryRunner* MysteryAgent::Ask()
{
    return _requests.Take(Clock::Real()) ? MysteryRunner::Instance() : nullptr;
}

// Work, on the server: who holds on long enough at one spot gets it done

void MysteryAgent::OnBeginWork(uint8_t spot)
{
    const auto& spots = StationMap::Current().Spots;
    MysteryRunner* const session = Ask();
    if (!session || spot >= spots.size())
        return;
    // A refusal leaves work that is already under way as it was.
    if (!session->ServerMayWork(*this, spots[spot]))
        return ResultRpc.ToOwner(MysteryAction::Work, MysteryResult::NotAllowed);
    _workSpot = spot;
    _workTime = 0.0f;
    // Stored one higher, so that 0 can mean no work: spot 4 becomes 5. The private _workSpot uses
    // -1 for that.
    WorkSpot = static_cast<uint8_t>(spot + 1);
    WorkProgress = 0.0f;
}

void MysteryAgent::StopWork()
{
    _workSpot = -1;
    _workTime = 0.0f;
    WorkSpot = 0;
    WorkProgress = 0.0f;
}

void MysteryAgent::ServerTick(float dt)
{
    if (_workSpot < 0)
        return;
    MysteryRunner& runner = *MysteryRunner::Instance();
    const Spot& spot = StationMap::Current().Spots[static_cast<size_t>(_workSpot)];
    // Asked again on each tick of work; once it is refused, the time so far is lost.
    if (!runner.ServerMayWork(*this, spot))
        return StopWork();
    _workTime += dt;
    const float seconds = runner.WorkSeconds(spot);
    // Work that takes no time counts as full, which also avoids dividing by zero.
    WorkProgress = seconds > 0.0f ? Clamp01(_workTime / seconds) : 1.0f;
    // The small margin absorbs rounding in the summed ticks: 2.99995 of 3 seconds is enough.
    if (_workTime + 0.0001f < seconds)
        return;
    // Completed before StopWork, which resets the time passed here.
    const MysteryResult result = runner.ServerCompleteWork(*this, spot, _workTime);
    StopWork();
    ResultRpc.ToOwner(spot.Kind == SpotKind::Bell ? MysteryAction::Emergency : MysteryAction::Work, result);
}

// Other wishes, on the server

void MysteryAgent::OnFreeze(uint8_t targetSeat)
{
    if (MysteryRunner* session = Ask())
        ResultRpc.ToOwner(MysteryAction::Freeze, session->ServerFreeze(*this, targetSeat));
}

void MysteryAgent::OnReport(uint8_t victimSeat)
{
    if (MysteryRunner* session = Ask())
        ResultRpc.ToOwner(MysteryAction::Report, session->ServerReport(*this, victimSeat));
}

void MysteryAgent::OnSabotage(SabotageKind kind)
{
    if (MysteryRunner* session = Ask())
        ResultRpc.ToOwner(MysteryAction::Sabotage, session->ServerSabotage(*this, kind));
}

void MysteryAgent::OnVote(int16_t target)
{
    if (MysteryRunner* session = Ask())
        ResultRpc.ToOwner(MysteryAction::Vote, session->ServerVote(*this, target));
}

void MysteryAgent::OnChat(ChatChannel channel, const ChatLine& text)
{
    MysteryRunner* const session = Ask();
    // A missing session counts as Ok, so that a dropped line stays silent like one that went
    // through.
    const MysteryResult result = session ? session->ServerChat(*this, channel, text.View()) : MysteryResult::Ok;
    if (result != MysteryResult::Ok)
        ResultRpc.ToOwner(MysteryAction::Chat, result);
}

}
