/*
 * Plans and makes the bot's jump to the next surface on its route. Hop works from where the bot is
 * now: it predicts the landing, derives a takeoff point from that, asks whether the jump would
 * hold, and then walks, waits or hands over to Jump. The predictions are const and take times on
 * the course's clock, while patience and reaction run on world time. The planned target, its mood
 * and its timers live in members across frames, so a new target has to reset them before they are
 * used.
 */
#include <fmt/format.h>

#include "games/parkour/bot/ParkourBotPilot.h"
#include "games/parkour/logic/course/RunnerMoves.h"
#include "platform/logic/Flat.h"

// How the bot jumps: where from, where to, and when.
namespace Zuvo::Games::Parkour
{

using namespace Platform::Logic::Flat;
using RunnerMoves::FlightTime;
using RunnerMoves::Gravity;
using RunnerMoves::JumpSpeed;
using RunnerMoves::SprintSpeed;

namespace
{

constexpr float Inset = Surfaces::Inset;
constexpr float MaxRise = 1.6f;
constexpr float LandMargin = 0.05f;      ///< Seconds around a landing on something that comes and goes.
constexpr float LeaveGrace = 0.08f;      ///< Seconds for which it still carries a bot that is about to jump off.
constexpr float HighStep = 0.5f;         ///< Above this a jump can meet the side instead of the top.
constexpr double LongestWait = 10.0;

/// The point of a box, `inset` from its edges, that is nearest to p; at that height.
Vec3 Nearest(const Surface& s, const Vec3& center, const Vec3& p, float inset, float y)
{
    // The floor of 0.05 keeps the clamp bounds in order on narrow boxes: 1 m wide with an inset of
    // 0.6 would otherwise give a half-width of -0.1, and std::clamp is undefined when low exceeds
    // high.
    const float x = std::max(0.05f, s.Size.x * 0.5f - inset), z = std::max(0.05f, s.Size.z * 0.5f - inset);
    return {std::clamp(p.x, center.x - x, center.x + x), y, std::clamp(p.z, center.z - z, center.z + z)};
}

/// Metres over the ground that a jump covers for sure.
float Covers(float flight)
{
    return SprintSpeed * flight * RunnerMoves::ReachShare;
}

}

/// How long it hesitates, and whether it will botch this one.
void ParkourBotPilot::DrawMood(const Surface& from, const Surface& to)
{
    const float clumsy = 1.0f - _skill;
    // Between two blinkers a hesitation would eat into the short time in which both can be used,
    // so only the chance of a mistake is drawn.
    if (from.Kind == SurfaceKind::Blinker && to.Kind == SurfaceKind::Blinker)
    {
        _reaction = 0.0f;
        _mistake = _random.NextFloat() < clumsy * 0.22f;
        return;
    }
    // At skill 0.2 clumsy is 0.8: a reaction between 0.48 and 3.2 s, and a mistake in 16% of
    // jumps, or 4.8% onto a deck. The number and order of draws matter, since the seeded sequence
    // makes a bot repeatable.
    _reaction = clumsy * (0.6f + 3.4f * _random.NextFloat());
    _mistake = _random.NextFloat() < clumsy * (to.Kind == SurfaceKind::Deck ? 0.06f : 0.2f);
}

void ParkourBotPilot::Hop(const Moment& m, int to, int after)
{
    const Surface &from = (*_surfaces)[_legs->Surface], &target = (*_surfaces)[to];
    const double t = m.Clock;
    // The mood is drawn once for a target. Drawn every frame, even a small chance of a mistake
    // would soon come true.
    if (std::exchange(_hopTo, to) != to)
    {
        _readySince.reset();
        _waitingSince.reset();
        DrawMood(from, target);
    }

    const Vec3 center = _surfaces->CenterAt(target, t);
    const float top = _surfaces->TopAt(target, t);
    // Surfaces that nearly touch, within 0.3 m both across and in height, are walked over, if the
    // target stays solid for the next 0.6 s.
    if (Gap(_surfaces->CenterAt(from, t), from.Size, center, target.Size) <= 0.3f && std::abs(top - _surfaces->TopAt(from, t)) <= 0.3f &&
        _surfaces->SolidFor(target, t, 0.6))
        return _legs->WalkTo(m.Hands, m.Position, Nearest(target, center, m.Position, Inset, top), t, 0.1f);

    // The landing comes first because the takeoff point is chosen to face it. Both are worked out
    // anew each frame, as either surface may be moving.
    const Landing landing = LandingPoint(target, after, m.Position, t);
    const Vec3 takeoff = TakeoffPoint(from, target, landing.Point, t);
    const bool isSafe = CanJump(target, after, m.Position, landing, t);
    const float distance = DistanceXZ(m.Position, takeoff);
    const std::string way = Describe(_legs->Surface) + " -> " + Describe(to);
    if (_mistake && target.Kind == SurfaceKind::Deck && distance > 1.1f && distance <= 1.8f)
    {
        Trace(fmt::format("early jump {} t={:.2f}", way, t));
        return Jump(m, landing);
    }
    // Close enough is 0.5 m from the takeoff point, or 1.5 m if a jump from right here would
    // already hold.
    if (distance > 0.5f && !(isSafe && distance <= 1.5f))
        return _legs->WalkTo(m.Hands, m.Position, takeoff, t, 0.2f);

    // After ten seconds at the edge the jump counts as a mistake, which lets it go ahead unsafe
    // instead of waiting forever.
    _mistake |= _waitingSince && m.Now - *_waitingSince > LongestWait;
    if (!isSafe && !_mistake)
        _readySince.reset();
    else
    {
        // The reaction runs from the first good frame of an unbroken row: ready at 20.0 with a
        // reaction of 0.8, it jumps at 20.8, but one unsafe frame between starts the count again.
        if (!_readySince)
            _readySince = m.Now;
        if (_mistake || m.Now - *_readySince >= _reaction)
        {
            Trace(fmt::format("jump {}{} t={:.2f} lands={:.2f} stand={:.2f}", way, isSafe ? "" : " (mistake)", t, t + landing.Flight, landing.Stand));
            return Jump(m, landing);
        }
    }
    // What is going to vanish underfoot leaves no choice
    if (!_surfaces->SolidFor(from, t - LeaveGrace + 0.02, 0.0) && DistanceXZ(m.Position, landing.Point) <= SprintSpeed * landing.Flight)
    {
        // Here the full sprint distance counts, not the cautious share that CanJump asks for:
        // falling is the alternative.
        Trace(fmt::format("forced {} t={:.2f} solidAtLanding={}", way, t, _surfaces->SolidFor(target, t + landing.Flight, 0.0)));
        return Jump(m, landing);
    }
    if (!_waitingSince)
        _waitingSince = m.Now;
    BotLegs::Steer(m.Hands, m.Position, takeoff, 0.12f);
    // Tells Unstick that standing still is intended.
    _waiting = true;
}

void ParkourBotPilot::Jump(const Moment& m, const Landing& landing)
{
    // From the next frame on Run steers to _landAt and judges the landing by _landTime. Clearing
    // _hopTo makes the next Hop draw a fresh mood, even for the same target.
    m.Hands.Jump = true;
    BotLegs::Steer(m.Hands, m.Position, landing.Point, 0.12f);
    _flying = true;
    _landAt = landing.Point;
    _landTime = m.Clock + landing.Flight;
    _hopTo = -1;
    _readySince.reset();
    _waitingSince.reset();
}

ParkourBotPilot::Landing ParkourBotPilot::LandingPoint(const Surface& on, int after, const Vec3& from, double t) const
{
    // Where it will be depends on the flight, and that on the height it will have
    Landing landing{from, 0.7f, 0.15f};
    // Three rounds bring flight and height into line: the first looks 0.7 s ahead, and each later
    // one uses the flight time that the previous height gave.
    for (int i = 0; i < 3; ++i)
    {
        const Vec3 center = _surfaces->CenterAt(on, t + landing.Flight);
        const float top = center.y + on.Size.y * 0.5f;
        landing.Flight = FlightTime(top - from.y);
        landing.Point = Nearest(on, center, from, Inset, top);
    }
    if (after < 0)
        return landing;

    // As far toward the next jump as this one reaches
    const double then = t + landing.Flight;
    const Surface& next = (*_surfaces)[after];
    const Vec3 onNext = Nearest(next, _surfaces->CenterAt(next, then), landing.Point, Inset, 0.0f);
    const Vec3 leave = Nearest(on, _surfaces->CenterAt(on, then), onNext, Inset, landing.Point.y);
    // Takes the largest share within reach. With the nearest point 3 m away, the leaving point 4 m
    // straight beyond it and a reach of 5 m, the shares give 7, 6 and 5 m, so half is taken. If
    // none fits, the nearest point stays.
    for (const float share : {1.0f, 0.75f, 0.5f, 0.25f})
        if (const Vec3 point = landing.Point + (leave - landing.Point) * share; DistanceXZ(from, point) <= Covers(landing.Flight))
        {
            landing.Point = point;
            break;
        }
    // What is left to run on the surface, plus 0.12 s to spare. CanJump demands that the surface
    // stays solid for this long.
    landing.Stand = DistanceXZ(landing.Point, leave) / SprintSpeed + 0.12f;
    return landing;
}

Vec3 ParkourBotPilot::TakeoffPoint(const Surface& from, const Surface& to, const Vec3& landing, double t) const
{
    const Vec3 center = _surfaces->CenterAt(from, t);
    const float top = _surfaces->TopAt(from, t), rise = landing.y - top;
    const Vec3 edge = Nearest(from, center, landing, Inset, top);
    if (rise <= HighStep)
        return edge;
    // A run-up, so that the jump is at its highest when it comes to the side
    const float toSide = DistanceXZ(edge, Nearest(to, _surfaces->CenterAt(to, t), edge, 0.0f, 0.0f)), toLanding = DistanceXZ(edge, landing);
    // The run-up is limited by the way to the peak and by reach. If the peak comes 4 m out, the
    // side is 1.5 m off, the jump covers 6 m and the landing is 4 m away, then min(2.5, 1.95)
    // gives 1.95 m.
    const float back = std::clamp(std::min(SprintSpeed * (JumpSpeed / Gravity) - toSide, Covers(FlightTime(rise)) - toLanding - 0.05f), 0.0f, 2.5f);
    // Without a distance to the landing there is no direction to back away in. Nearest keeps the
    // run-up from leading off the surface.
    return toLanding < 0.01f ? edge : Nearest(from, center, edge + DirectionXZ(landing, edge) * back, Inset, top);
}

bool ParkourBotPilot::CanJump(const Surface& to, int after, const Vec3& from, const Landing& landing, double t) const
{
    const double then = t + landing.Flight;
    const float rise = _surfaces->TopAt(to, then) - from.y;
    // Landing at 12.0 with a stand of 0.15, the target has to be solid from 11.95 to 12.15.
    if (rise > MaxRise || DistanceXZ(from, landing.Point) > Covers(landing.Flight) ||
        !_surfaces->SolidFor(to, then - LandMargin, landing.Stand + LandMargin))
        return false;
    if (after >= 0 && to.Kind == SurfaceKind::Blinker && !CanLeave(to, (*_surfaces)[after], then + landing.Stand))
        return false;
    if (rise > HighStep)
    {
        const Vec3 side = Nearest(to, _surfaces->CenterAt(to, then), from, 0.0f, 0.0f);
        const float seconds = DistanceXZ(from, side) / SprintSpeed;
        // On reaching the side, the feet may be at most 0.3 m below the top: a rise of 1.2 needs
        // 0.9 m by then. From beneath the target the time is 0 and so is the height, which fails
        // too.
        if (seconds < landing.Flight && seconds * JumpSpeed - Gravity * seconds * seconds / 2.0f < rise - 0.3f)
            return false;
    }
    return FlightShove(from, landing.Point, t, landing.Flight) <= 0.35f;
}

/// The next surface will be there before this one goes.
bool ParkourBotPilot::CanLeave(const Surface& from, const Surface& to, double since) const
{
    if (to.Kind != SurfaceKind::Blinker)
        return true;
    const float flight = FlightTime(_surfaces->TopAt(to, since) - _surfaces->TopAt(from, since));
    for (double t = since; t < since + 3.2; t += 0.02)
    {
        // Checked before the target, so a moment counts only while this surface, with its grace,
        // still carries the bot.
        if (!_surfaces->SolidFor(from, t - LeaveGrace, 0.0))
            return false;
        if (_surfaces->SolidFor(to, t + flight - LandMargin, 0.3))
            return true;
    }
    return false;
}

/// How far arms would carry it off its course, in metres.
float ParkourBotPilot::FlightShove(const Vec3& from, const Vec3& to, double t, float flight) const
{
    const int steps = std::max(4, static_cast<int>(std::ceil(flight * 30.0f)));
    const float dt = flight / static_cast<float>(steps), distance = DistanceXZ(from, to);
    const Vec3 way = DirectionXZ(from, to);
    float drift = 0.0f, worst = 0.0f;
    for (int i = 0; i < steps; ++i)
    {
        // Samples the middle of each step, about 30 a second: a flight of 0.75 s has 23.
        const float after = dt * (static_cast<float>(i) + 0.5f);
        Vec3 p = from + way * std::min(distance, after * SprintSpeed);
        p.y = from.y + after * JumpSpeed - Gravity * after * after / 2.0f;
        const Vec3 push = _legs->Push(p, t + after);
        // Only the sideways part counts. It keeps its sign, so opposite pushes cancel, but the
        // largest excursion is returned: 0.2 m out and back is still 0.2.
        drift += dt * (way.x * push.z - way.z * push.x);
        worst = std::max(worst, std::abs(drift));
    }
    return worst;
}

}
