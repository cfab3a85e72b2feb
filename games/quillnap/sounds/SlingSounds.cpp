/*
 * Plays the two halves of a slingshot's or blaster's shot: the twang where it is fired and the hit
 * or splat when it lands, delayed by the flight. The player's own shots twang at once through the
 * LocalShots subscription, and the room's later event adds the landing. The shots of others come
 * from the event alone and are thinned out by distance and by time.
 */
#include "games/quillnap/session/LocalShots.h"
#include "games/quillnap/session/ThiefBody.h"
#include "games/quillnap/sounds/EggSounds.h"

namespace Zuvo::Games::Quillnap
{

namespace
{

constexpr float OthersCarry = 24, OthersPause = 0.15f;    // metres and seconds
constexpr Tone Twang{0.94f, 1.07f};

/// Slingshots and blasters. The player's own are heard as they fire, and land when the jam that is drawn lands.
class SlingSounds final : public EggSound
{
public:
    explicit SlingSounds(const Means& means) : EggSound(means)
    {
        // The handler captures this, so its subscription is kept in a member of the same object.
        _fired = LocalShots::Fired.Subscribe([this](const LocalShot& shot)
        {
            if (shot.Sounded)
                Out.Play({TwangOf(EggAgent::Local()), 0.7f, Twang});
        });
    }

    void OnEvent(const EggEvent& e, const Hearing& now) override
    {
        if (e.Kind != EggEventKind::SlingShot)
            return;
        Vec3 to = e.Point() + Up * (e.Hit() ? Room.Rift->PartHeightOf(e.Target()) : 0.05f);
        // The moving target's own point is preferred; the height above the event's point serves
        // only when there is none.
        if (e.Hit())
            to = Room.SlingTargetPoint(e.Target(), now.Now).value_or(to);
        const EggAgent* shooter = EggAgent::ById(e.Who());
        // A shooter who can't be found any more is given a place 2 m above the target, which keeps
        // the flight short.
        const Vec3 from = shooter ? ThiefBody::Hand(*shooter) : to + Up * 2.0f;
        const float flight = LocalShots::FlightSeconds(glm::distance(from, to));
        now.IsMe(e.Who()) ? Own(e, to, flight, now) : OfOthers(e, from, to, flight, now.Time);
    }

private:
    // The order of the tests matters: Farm is followed only for a player who exists and has a
    // plot.
    static std::string_view TwangOf(const EggAgent* me) { return me && me->PlotIndex() >= 0 && me->Farm->Blaster ? "blaster.shot" : "sling.twang"; }

    void Own(const EggEvent& e, const Vec3& to, float flight, const Hearing& now)
    {
        const std::optional<LocalShot> shown = LocalShots::Answered(Room.ClientEventCount);
        if (!shown || !shown->Sounded)
            Out.Play({TwangOf(now.Me), 0.7f, Twang});
        // What is left of the drawn flight. Fired at 10.0 with a flight of 0.5 and answered at
        // 10.2, the jam lands in 0.3 s; answered at 10.6, it lands at once.
        if (shown && shown->Part >= 0)
            flight = std::max(0.0f, static_cast<float>(shown->At + shown->Flight - Clock::Time()));
        const Vec3 at = Out.Pulled(to, Speaker::Close);
        Out.At(at, {e.Hit() ? "sling.hit" : "sling.splat", e.Hit() ? 0.85f : 0.7f, {0.96f, 1.04f}, flight});
        if (e.Splashed())
            Out.At(at, {"blaster.splash", 0.85f, {0.96f, 1.04f}, flight + 0.03f});
    }

    /// Eight players shoot all the time: never two in the same moment.
    void OfOthers(const EggEvent& e, const Vec3& from, const Vec3& to, float flight, float time)
    {
        if (Out.Distance(from) < OthersCarry && time >= _twangAt)
        {
            _twangAt = time + OthersPause;
            Out.Here(from, {"sling.twang", 0.45f, Twang});
        }
        if (Out.Distance(to) < OthersCarry && time >= _splatAt)
        {
            // The pause counts from the event, not from the landing, and has its own clock so that
            // a twang doesn't swallow a splat.
            _splatAt = time + OthersPause;
            Out.Here(to, {e.Splashed() ? "blaster.splash" : e.Hit() ? "sling.hit" : "sling.splat", e.Splashed() ? 0.6f : 0.5f, 1, flight});
        }
    }

    Subscription _fired;
    float _twangAt = 0, _splatAt = 0;
};

const bool Joined = EggSounds::Join<SlingSounds>();

}

}
