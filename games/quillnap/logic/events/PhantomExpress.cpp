/*
 * Seats the ghost train's riders and works out where the train is from the clock alone. A time
 * becomes a round and the seconds into it, those give a stage, the stage gives metres of rail, and
 * the metres give position, heading and seats. PhantomExpress::Stage is stored apart from this:
 * BoardingStation reads the stored value, while the TrainSchedule functions compute theirs.
 * ExpressWarning uses the same timetable to tell which events overlap a ride.
 */
#include "games/quillnap/logic/events/PhantomExpress.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "games/quillnap/logic/events/DroneRaid.h"
#include "games/quillnap/logic/events/GreatBloom.h"
#include "platform/logic/Flat.h"

namespace Zuvo::Games::Quillnap::Logic
{

int PhantomExpress::RiderCount() const
{
    return static_cast<int>(std::ranges::count_if(Riders, [](const std::string& rider) { return !rider.empty(); }));
}

int PhantomExpress::BoardingStation() const
{
    return Stage == TrainStage::Boarding   ? TrainRules::DimensionStation
           : Stage == TrainStage::AtHollow ? TrainRules::HollowStation
                                           : -1;
}

int PhantomExpress::SeatOf(std::string_view userId) const
{
    const auto seat = std::ranges::find(Riders, userId);
    // An empty id would match the entry of a free seat, so it is turned away whatever the search
    // found.
    return userId.empty() || seat == Riders.end() ? -1 : static_cast<int>(seat - Riders.begin());
}

int PhantomExpress::FreeSeat() const
{
    const auto seat = std::ranges::find(Riders, "");
    return seat == Riders.end() ? -1 : static_cast<int>(seat - Riders.begin());
}

namespace ExpressTrack
{

// Sums the flat distances between the points: 0, 60, about 171.8, 283.6 and 341.6 metres. It is
// filled at program start, so static initialisers elsewhere can't count on it, and Length has to
// stay below it.
const std::array<float, std::size(Points)> Along = [] {
    std::array<float, std::size(Points)> along{};
    for (size_t i = 1; i < along.size(); ++i)
        along[i] = along[i - 1] + Platform::Logic::Flat::DistanceXZ(Points[i - 1], Points[i]);
    return along;
}();
const float Length = Along.back();

int SegmentAt(float metres)
{
    constexpr int Last = static_cast<int>(std::size(Points)) - 2;
    int segment = 0;
    // Stops at the last segment for metres past the end and at the first for negative ones. A
    // distance right on a point belongs to the segment before it.
    while (segment < Last && metres > Along[segment + 1])
        ++segment;
    return segment;
}

Vec3 PointAt(float metres)
{
    const int k = SegmentAt(metres);
    // At 90 metres the segment is 1 and the fraction (90 - 60) / 111.8, about 0.27, which is near
    // x 2329.5, z 50.4.
    return Lerp(Points[k], Points[k + 1], InverseLerp(Along[k], Along[k + 1], metres));
}

Vec3 DirectionAt(float metres)
{
    const int k = SegmentAt(metres);
    return Platform::Logic::Flat::DirectionXZ(Points[k], Points[k + 1]);
}

}

namespace TrainSchedule
{

namespace
{
/// When each boundary comes, into its round.
constexpr double BoundaryTimes[BoundariesPerRound] = {0, OutAt, HollowAt, BackAt, HomeAt};
}

// Times that are not finite count as before the first round, which also keeps them away from the
// cast to int. At 310 the round is 1, with 10 seconds gone in it.
int Round(double t) { return std::isfinite(t) && t >= FirstAt ? static_cast<int>(std::floor((t - FirstAt) / Period)) : -1; }
double Into(double t) { return Round(t) < 0 ? -1.0 : std::fmod(t - FirstAt, Period); }
TrainStage StageAt(double t) { return StageInto(Into(t)); }

TrainStage StageInto(double u)
{
    // The train idles from its return until the next round. A boundary belongs to the stage that
    // it begins, so at 20 seconds the train is already out.
    if (u < 0.0 || u >= HomeAt)
        return TrainStage::Idle;
    return u < OutAt      ? TrainStage::Boarding
           : u < HollowAt ? TrainStage::Out
           : u < BackAt   ? TrainStage::AtHollow
                          : TrainStage::Back;
}

int Boundaries(double t)
{
    const int round = Round(t);
    if (round < 0)
        return 0;
    // At 130 the round is 0 with 70 seconds gone, so the boundaries at 0, 20 and 60 have passed:
    // 3. As BoundaryAt counts from zero, BoundaryAt(Boundaries(t)) is the next one to come.
    return BoundariesPerRound * round +
           static_cast<int>(std::ranges::count_if(BoundaryTimes, [u = Into(t)](double at) { return u >= at; }));
}

// Needs an index of at least 0, since the remainder picks the array entry.
double BoundaryAt(int i) { return BoardingAt(i / BoundariesPerRound) + BoundaryTimes[i % BoundariesPerRound]; }

// While boarding is open this is the current round's start, which already lies in the past: 60 at
// time 70, but 300 at time 85. UntilDeparture relies on that to get 60 + 20 - 70 = 10. Before the
// first round, BoardingAt raises the -1 to round 0.
double NextBoardingAt(double t) { return BoardingAt(Round(t) + (Into(t) >= OutAt ? 1 : 0)); }
double UntilDeparture(double t) { return std::max(0.0, NextBoardingAt(t) + BoardSeconds - std::max(0.0, t)); }
// Moves on only once the train is home, because a player can still get in at the hollow.
int RoundAhead(double t) { return std::max(0, Round(t) + (Into(t) >= HomeAt ? 1 : 0)); }
double BackHomeAt(double t) { return BoardingAt(RoundAhead(t)) + HomeAt; }

double BoardingLeft(double t)
{
    const TrainStage stage = StageAt(t);
    return stage == TrainStage::Boarding ? OutAt - Into(t) : stage == TrainStage::AtHollow ? BackAt - Into(t) : 0.0;
}

float RideMetres(double seconds)
{
    const double length = ExpressTrack::Length;
    if (seconds <= 0.0)
        return 0.0f;
    if (seconds >= RideSeconds)
        return ExpressTrack::Length;
    // Each easing covers half of what full speed would, so both together cost one EaseSeconds:
    // about 341.6 / 35 = 9.8 metres a second.
    const double cruise = length / (RideSeconds - EaseSeconds);
    const auto easing = [&](double s) { return cruise * s * s / (2.0 * EaseSeconds); };
    if (seconds < EaseSeconds)
        return static_cast<float>(easing(seconds));
    // The stop is the start mirrored: the distance still to go is what easing gives for the
    // seconds left.
    if (seconds > RideSeconds - EaseSeconds)
        return static_cast<float>(length - easing(RideSeconds - seconds));
    return static_cast<float>((seconds - EaseSeconds / 2.0) * cruise);
}

float TrackAt(double t)
{
    switch (StageAt(t))
    {
        case TrainStage::Out: return RideMetres(Into(t) - OutAt);
        case TrainStage::AtHollow: return ExpressTrack::Length;
        case TrainStage::Back: return ExpressTrack::Length - RideMetres(Into(t) - BackAt);
        default: return 0.0f;
    }
}

bool Homeward(double t)
{
    const TrainStage stage = StageAt(t);
    // The wait at the hollow counts too, so the train and its seats have turned round before it
    // leaves.
    return stage == TrainStage::AtHollow || stage == TrainStage::Back;
}

Vec3 PositionAt(double t) { return ExpressTrack::PointAt(TrackAt(t)); }

Vec3 ForwardAt(double t)
{
    const Vec3 along = ExpressTrack::DirectionAt(TrackAt(t));
    return Homeward(t) ? -along : along;
}

float YawAt(double t) { return HeadingOf(ForwardAt(t)); }

Vec3 SeatAt(int seat, double t)
{
    const Vec3 forward = ForwardAt(t), position = PositionAt(t);
    const auto [side, along] = TrainRules::SeatOffset(seat);
    // The sideways direction is (forward.z, -forward.x). At the first station, heading along x,
    // seat 0 with offsets -0.6 and -2.1 comes to x 2237.9, z 45.6.
    return {position.x + side * forward.z + along * forward.x, 0.0f, position.z - side * forward.x + along * forward.z};
}

}

TrainRules::SeatPlace TrainRules::SeatOffset(int seat)
{
    seat = std::clamp(seat, 0, Seats - 1);
    // Pairs of seats in four rows, centred on the train: -2.1, -0.7, 0.7 and 2.1 along it. The
    // integer division puts both seats of a pair in one row.
    return {seat % 2 == 0 ? -0.6f : 0.6f, static_cast<float>(seat / 2) * 1.4f - 2.1f};
}

Vec3 TrainRules::SetDownAt(int station, int seat)
{
    seat = std::clamp(seat, 0, Seats - 1);
    if (station == HollowStation)
        return {2589.0f + 2.0f * static_cast<float>(seat / 2), 0.0f, 44.0f + 2.0f * static_cast<float>(seat % 2)};
    // Four places wide and two deep, so seat 5 gets out at x 2236, z 40.5. Any station but the
    // hollow ends up here.
    return {2234.0f + 2.0f * static_cast<float>(seat % 4), 0.0f, 38.5f + 2.0f * static_cast<float>(seat / 4)};
}

double ExpressWarning::FirstOverlap(double from, double to, double first, double lasts, double every)
{
    // The first event that is not over yet
    const double k = std::max(0.0, std::floor((from - first - lasts) / every) + 1.0);
    const double start = first + k * every;
    // An event already under way counts from `from`. One starting at 45, lasting 90 and repeating
    // every 600 gives 100 when asked from 100; from 135 on it is over and the next start is 645.
    return from < to && start < to ? std::max(from, start) : std::numeric_limits<double>::infinity();
}

ExpressWarning::Overlap ExpressWarning::Misses(double elapsed, double trainShift)
{
    if (!std::isfinite(elapsed) || elapsed < 0.0)
        elapsed = 0.0;
    if (!std::isfinite(trainShift))
        trainShift = 0.0;
    // The timetable runs on the train's clock and the events on room time, so the shift comes off
    // before and goes back on after: elapsed 100 with shift 30 asks at 70, gets 180 and stores
    // 210.
    Overlap overlap{ExpressMiss::None, trainShift + TrainSchedule::BackHomeAt(elapsed - trainShift),
                    std::numeric_limits<double>::infinity()};
    const auto look = [&]<typename Rounds>(ExpressMiss what, Rounds) {
        const double at =
            FirstOverlap(elapsed, overlap.BackAt, Rounds::FirstSeconds, Rounds::LastsSeconds, Rounds::EverySeconds);
        // Catches the infinity that stands for no overlap as well.
        if (at >= overlap.BackAt)
            return;
        overlap.Missed = overlap.Missed | what;
        overlap.FirstAt = std::min(overlap.FirstAt, at);
    };
    look(ExpressMiss::Raid, RaidSchedule::Rounds());
    look(ExpressMiss::Bloom, GreatBloom());
    return overlap;
}

}
