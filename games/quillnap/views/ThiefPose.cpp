#include "engine/world/World.h"
#include "games/quillnap/session/EggRunner.h"
#include "games/quillnap/session/EggAgent.h"
#include "games/quillnap/views/dimension/ExpressRide.h"
#include "platform/scenery/Build.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform;

namespace
{

/// Tells a thief's figure what the room knows and the body doesn't: that it runs on a belt, lies stunned, rides.
class ThiefPose final : public Component
{
public:
    static constexpr float BeltSpeed = 6.2f;    ///< Metres a second.

    void LateUpdate() override
    {
        const EggAgent* me = Owner().Get<EggAgent>();
        AvatarAnimator* figure = me->Player()->Animator();
        const EggRunner* room = EggRunner::Instance();
        if (!figure || !room || !me->IsSpawned())
            return;
        if (me->OnTreadmill)
        {
            figure->Speed = BeltSpeed;
            figure->Sprinting = true;
        }
        figure->Downed = room->ServerNow() < me->StunnedUntil;
        figure->Sitting = me->Riding() || me->OnTrain();
        if (me->OnTrain() && room->HasBegun())
        {
            const ExpressRide::Place seat = ExpressRide::SeatAt(me->TrainSeat, room->TrainElapsed());
            me->Player()->Shown().SetPose(seat.At, seat.Turn);
        }
    }
    /// The camera follows the figure.
    int LateOrder() const override { return LateOrderCamera - 10; }
};

const bool Joined = Templates::Extend(std::string(EggRunner::PlayerTemplate), [](Object& player)
{
    if (!Build::Headless())
        player.Add<ThiefPose>();
});

}

}
