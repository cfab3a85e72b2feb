/*
 * Joins a player's object to the race. Created finds the motor, and Spawned gives it the parkour
 * rules and, on the server, reports real input. Race events go from Notify on the server to
 * OnNotify at the owner, and both ends remember the checkpoint. LateUpdate corrects how riders of
 * moving platforms are shown on clients.
 */
#include "games/parkour/RunnerAgent.h"

#include "games/parkour/ParkourRunner.h"
#include "games/parkour/logic/course/RunnerMoves.h"
#include "games/parkour/server/ParkourRoom.h"
#include "games/parkour/world/ParkourWorld.h"
#include "platform/net/player/NetPlayer.h"

namespace Zuvo::Games::Parkour
{

using namespace Platform;

namespace
{

class ParkourMotorRules final : public IMotorRules
{
public:
    explicit ParkourMotorRules(const Object& runner) : _runner(runner) {}

    /// Steps are played again later, and at another moment than the others': what moves stands where it stood then.
    void BeginStep(double time) override
    {
        const ParkourRunner* session = ParkourRunner::Instance();
        // Without a session or its world there is nothing to place, and the step goes on without
        // moving solids.
        if (session && session->CourseWorld())
            session->CourseWorld()->PlaceSolids(time, _runner.Position());
    }
    float MoveSpeed(bool wantsSprint) override { return wantsSprint ? RunnerMoves::SprintSpeed : RunnerMoves::Speed; }
    bool CanJump() override { return true; }
    float JumpVelocity() override { return RunnerMoves::JumpSpeed; }
    float Gravity() override { return -RunnerMoves::Gravity; }
    Vec3 ExternalDisplacement(const Vec3& position, double time, float dt) override
    {
        const ParkourRunner* session = ParkourRunner::Instance();
        if (!session || !session->Layout())
            return Zero;
        Vec3 moved = session->Layout()->Displacement(position, time, dt);
        moved.y = std::min(moved.y, 0.0f);    // a platform that rises lifts by itself
        return moved;
    }

private:
    const Object& _runner;
};

}

RunnerAgent* RunnerAgent::Local()
{
    const NetPlayer* player = NetPlayer::Local();
    return player ? player->Owner().Get<RunnerAgent>() : nullptr;
}

void RunnerAgent::Created()
{
    _motor = Owner().Get<PredictedMotor>();
}

void RunnerAgent::Spawned()
{
    _motor->SetRules(std::make_shared<ParkourMotorRules>(Owner()));
    if (IsServer())
        _stepped = _motor->ServerStepped.Subscribe([this](const InputCmd& cmd, bool)
        {
            // Empty commands are not reported, so merely being connected does not count as taking
            // part.
            if (cmd.MoveX != 0 || cmd.MoveY != 0 || cmd.Buttons != InputButtons::None)
                ParkourRunner::Instance()->Room()->NoteInput(Owner().Get<NetPlayer>()->UserIdString(), PredictedMotor::Step);
        });
}

void RunnerAgent::Remember(RunnerEventKind kind, int checkpoint)
{
    // Other events, such as a fall, leave the last checkpoint as it was.
    if (kind == RunnerEventKind::Checkpoint || kind == RunnerEventKind::ShortcutTaken)
        _checkpoint = checkpoint;
}

void RunnerAgent::Notify(RunnerEventKind kind, int checkpoint)
{
    Remember(kind, checkpoint);
    NotifyRpc.ToOwner(kind, checkpoint);
}

void RunnerAgent::OnNotify(RunnerEventKind kind, int checkpoint)
{
    // The owner's copy is set before the event is raised, so listeners already find the new
    // checkpoint.
    Remember(kind, checkpoint);
    if (ParkourRunner* session = ParkourRunner::Instance())
        session->LocalEvent.Raise(kind, checkpoint);
}

/// Others are seen a little late, but platforms are not. Who rides one is shown where it has carried them by now.
void RunnerAgent::LateUpdate()
{
    const ParkourRunner* session = ParkourRunner::Instance();
    if (!IsSpawned() || IsServer() || !_motor->Visual || !session || !session->CourseWorld() || !session->Layout())
        return;
    // For the owner both times are the same. Others are drawn at the motor's earlier render time,
    // and the platform has to be looked up at that time to find the one under them.
    const double now = session->CourseWorld()->ShownTime(), then = IsOwner() ? now : _motor->RenderTime();
    const MovingPlatform* platform = session->Layout()->RiddenAt(Owner().Position(), then);
    constexpr double moment = 0.05;    // seconds
    // Speed from the way covered in the last 0.05 seconds: 0.1 metres make 2 metres per second. It
    // is set for the owner too, hence before the return.
    Owner().Get<NetPlayer>()->Carried = platform ? (platform->At(now) - platform->At(now - moment)) / static_cast<float>(moment) : Zero;
    if (IsOwner())
        return;
    // A rider drawn 0.1 seconds late on a platform moving at 3 metres per second has to be shifted
    // by 0.3 metres. Approaching that value avoids a jump when someone steps on or off.
    _carried = Approach(_carried, platform ? platform->At(now) - platform->At(then) : Zero, 15.0f, Clock::Delta());
    _motor->Visual->SetPosition(_motor->Visual->Position() + _carried);
}

}
