#pragma once

#include "games/quillnap/bot/jobs/JobFamily.h"
#include "games/quillnap/logic/events/PhantomExpress.h"

namespace Zuvo::Games::Quillnap
{

/// A trip on the ghost train to the hollow, for the giant pumpkin's egg or the photo that a lost dog misses. Back by train, or on foot
/// through the hollow's portal when it has left.
class Express final : public JobFamily
{
public:
    explicit Express(EggBotBrain& brain) : JobFamily(brain) {}

    /// Aboard, or in the hollow: then there is nothing else to do.
    bool OnItsWay() const { return _view.OnTrain() || _view.Space == EggSpace::Hollow; }
    void GoOn();
    bool ExpressNow();
    bool ExpressStill() const;
    void ExpressAct();

    void OnTicket(ActionResult result);
    void OnBoard(ActionResult result);
    void OnPumpkinEgg(ActionResult result);

private:
    enum class Reason : uint8_t { None, PumpkinEgg, Photo, Test };
    enum class Place : uint8_t { None, Booth, Door, HollowDoor, Pumpkin };

    Reason WhyGo() const;
    bool WantsPumpkinEgg(bool ticketToo) const;
    bool WantsPhoto(bool isHere) const;
    /// Seconds that the bot would wait at the train's door; none when it can't get there.
    std::optional<double> NextBoarding() const;
    void Start(std::string why);
    /// True when it stands there.
    bool GoTo(Place place);
    void Board(int station);
    void ActInHollow();
    void WalkHome();
    /// There is time to go there, and then to the train.
    bool HasTimeFor(const Vec3& place, double seconds, double left) const;

    Place _place = Place::None;
    Vec3 _stand = Zero;
    bool _closer = false;                    ///< Goes closer to the door: from further off it was refused.
    bool _wasInHollow = false;
    std::optional<double> _onPhotoSince;
    // Not before these times
    double _tripAt = 0.0, _ticketAt = 0.0, _boardAt = 0.0, _pumpkinAt = 0.0, _photoAt = 0.0, _walkAt = 0.0;
};

}
