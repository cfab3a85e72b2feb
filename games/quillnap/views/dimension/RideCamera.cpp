#include "games/quillnap/views/EggViews.h"
#include "games/quillnap/views/dimension/ExpressRide.h"
#include "platform/core/ThirdPersonCamera.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform;

namespace
{

constexpr float FromAhead = 145;    // degrees

/// Keeps riders of the phantom express in sight. On the way out the engine pushes: behind them the camera would see nothing else, so
/// it looks back at them from ahead. It turns with the train, and players may still look around.
class RideCamera final : public EggView
{
public:
    using EggView::EggView;

    void Draw(const Moment& now) override
    {
        const Camera* eye = Camera::Main();
        ThirdPersonCamera* camera = eye ? eye->Owner().Get<ThirdPersonCamera>() : nullptr;
        if (!camera || !now.Me || !now.Me->OnTrain() || !Room.HasBegun())
            return _last.reset();
        const double clock = Room.TrainElapsed();
        const Ride ride{HeadingOf(ExpressRide::SeatAt(now.Me->TrainSeat, clock).Turn * Forward), TrainSchedule::Homeward(clock)};
        if (!_last || _last->Homeward != ride.Homeward)
            camera->TurnTo(ride.Heading + (ride.Homeward ? 0 : FromAhead));
        else if (ride.Heading != _last->Heading)
            camera->TurnTo(camera->Yaw() + ride.Heading - _last->Heading);
        _last = ride;
    }

private:
    struct Ride
    {
        float Heading;
        bool Homeward;
    };
    std::optional<Ride> _last;    // in the last frame
};

const bool Joined = EggViews::Join<RideCamera>();

}

}
