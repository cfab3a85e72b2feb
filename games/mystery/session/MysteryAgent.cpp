#include "games/mystery/session/MysteryAgent.h"

#include <algorithm>

#include "games/mystery/session/MysteryClient.h"
#include "games/mystery/session/MysteryRunner.h"
#include "games/mystery/session/server/MysteryRoom.h"

namespace Zuvo::Games::Mystery
{

using namespace Platform;

namespace
{

/// On the server, while there is a match.
MysteryRoom* ServerRoom()
{
    const MysteryRunner* runner = MysteryRunner::Instance();
    return runner ? runner->Room() : nullptr;
}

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
    bool CanMove() const
    {
        if (!_agent.IsServer())
        {
            const MysteryClient* client = MysteryClient::Instance();
            return !client || client->CanMove();
        }
        const MysteryRoom* room = ServerRoom();
        return !room || room->CanMove(_agent.Seat);
    }

    const MysteryAgent& _agent;
};

}

MysteryAgent* MysteryAgent::Find(int seat)
{
    const auto found = std::ranges::find_if(All(), [seat](const MysteryAgent* agent) { return agent->Seat == seat; });
    return found == All().end() ? nullptr : *found;
}

void MysteryAgent::Spawned()
{
    WorldList<MysteryAgent>::Add(*this);
    _motor->SetRules(std::make_shared<MysteryMotorRules>(*this));
    if (IsServer())
        return;
    if (MysteryClient* client = MysteryClient::Instance())
        client->ApplyLook(*this);
}

void MysteryAgent::Despawned()
{
    WorldList<MysteryAgent>::Remove(*this);
}

void MysteryAgent::OnResult(MysteryAction action, MysteryResult result)
{
    if (MysteryClient* client = MysteryClient::Instance())
        client->ActionResult.Raise(action, result);
}

// Wishes, on the server

MysteryRoom* MysteryAgent::Ask()
{
    return _requests.Take(Clock::Real()) ? ServerRoom() : nullptr;
}

void MysteryAgent::OnBeginWork(uint8_t spot)
{
    if (MysteryRoom* room = Ask())
        room->BeginWork(*this, spot);
}

void MysteryAgent::OnEndWork()
{
    if (MysteryRoom* room = ServerRoom())
        room->StopWork(*this);
}

void MysteryAgent::OnFreeze(uint8_t targetSeat)
{
    if (MysteryRoom* room = Ask())
        ResultRpc.ToOwner(MysteryAction::Freeze, room->Freeze(*this, targetSeat));
}

void MysteryAgent::OnReport(uint8_t victimSeat)
{
    if (MysteryRoom* room = Ask())
        ResultRpc.ToOwner(MysteryAction::Report, room->Report(*this, victimSeat));
}

void MysteryAgent::OnSabotage(SabotageKind kind)
{
    if (MysteryRoom* room = Ask())
        ResultRpc.ToOwner(MysteryAction::Sabotage, room->Sabotage(*this, kind));
}

void MysteryAgent::OnVote(int16_t target)
{
    if (MysteryRoom* room = Ask())
        ResultRpc.ToOwner(MysteryAction::Vote, room->Vote(*this, target));
}

void MysteryAgent::OnChat(ChatChannel channel, const ChatLine& text)
{
    MysteryRoom* const room = Ask();
    const MysteryResult result = room ? room->Chat(*this, channel, text.View()) : MysteryResult::Ok;
    if (result != MysteryResult::Ok)
        ResultRpc.ToOwner(MysteryAction::Chat, result);
}

}
