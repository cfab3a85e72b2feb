#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>

#include "base/Math.h"

namespace Zuvo::Games::Quillnap::Logic
{

enum class TrainStage : uint8_t { Idle, Boarding, Out, AtHollow, Back };

/// The ghost train's passengers.
struct PhantomExpress
{
    static constexpr int Seats = 8;

    std::array<std::string, Seats> Riders;    ///< user ids; empty for a free seat
    std::array<bool, Seats> Ticketed{};       ///< paid, and so paid back when they step out in time
    TrainStage Stage = TrainStage::Idle;
    int Cursor = 0;    ///< boundaries of the timetable dealt with
    int Rides = 0;     ///< that carried anybody

    int RiderCount() const;
    /// Where players can get in, or -1.
    int BoardingStation() const;
    /// -1 for players who do not ride.
    int SeatOf(std::string_view userId) const;
    /// The lowest, or -1.
    int FreeSeat() const;
};

/// The rails from the dimension's station to the hollow's, in metres along them.
namespace ExpressTrack
{
inline constexpr Vec3 Points[] = {{2240, 0, 45}, {2300, 0, 45}, {2410, 0, 65}, {2520, 0, 45}, {2578, 0, 45}};

extern const std::array<float, std::size(Points)> Along;    ///< how far along each point lies
extern const float Length;

int SegmentAt(float metres);
Vec3 PointAt(float metres);
Vec3 DirectionAt(float metres);
}

/// A round every four minutes: board, ride out, wait at the hollow, ride back. Takes the train's clock, which is elapsed room
/// time less the shift that a test may have given the room.
namespace TrainSchedule
{
inline constexpr double FirstAt = 60, Period = 240;
inline constexpr double BoardSeconds = 20, RideSeconds = 40, WaitSeconds = 20;
inline constexpr double OutAt = 20, HollowAt = 60, BackAt = 80, HomeAt = 120;    ///< into a round
inline constexpr double EaseSeconds = 5;    ///< to full speed, and to a stop
inline constexpr int BoundariesPerRound = 5;

/// Seconds into the round, or -1 before the first.
double Into(double t);
int Round(double t);
constexpr double BoardingAt(int k) { return FirstAt + Period * (k > 0 ? k : 0); }
TrainStage StageAt(double t);
TrainStage StageInto(double secondsIntoRound);

/// Boundaries are the moments when a stage begins, counted through all rounds: how many have passed, and when one comes.
int Boundaries(double t);
double BoundaryAt(int i);

double NextBoardingAt(double t);
double UntilDeparture(double t);
/// The round that a player who comes now can still ride with.
int RoundAhead(double t);
/// When that one is back.
double BackHomeAt(double t);
/// How long players can still get in, at either station.
double BoardingLeft(double t);

/// Metres of rail after this many seconds of a ride.
float RideMetres(double seconds);
float TrackAt(double t);
bool Homeward(double t);
Vec3 PositionAt(double t);
Vec3 ForwardAt(double t);
float YawAt(double t);
Vec3 SeatAt(int seat, double t);
}

namespace TrainRules
{
inline constexpr int Seats = PhantomExpress::Seats;
inline constexpr int TicketPrice = 40;    ///< candy
inline constexpr float BoardReach = 4.0f;
inline constexpr double HoldSeconds = 0.5;
inline constexpr int DimensionStation = 0, HollowStation = 1;
inline constexpr Vec3 DimensionDoor{2240.0f, 0.0f, 42.0f}, HollowDoor{2585.0f, 0.0f, 45.0f};

constexpr const Vec3& DoorOf(int station) { return station == HollowStation ? HollowDoor : DimensionDoor; }

struct SeatPlace
{
    float Side, Along;
};
/// From the train's middle.
SeatPlace SeatOffset(int seat);
Vec3 SetDownAt(int station, int seat);
constexpr float SetDownYaw(int station) { return station == HollowStation ? 90.0f : 270.0f; }
}

/// What a rider would miss, as flags.
enum class ExpressMiss : uint8_t { None = 0, Raid = 1, Bloom = 2 };
constexpr ExpressMiss operator|(ExpressMiss a, ExpressMiss b) { return static_cast<ExpressMiss>(uint8_t(a) | uint8_t(b)); }
constexpr bool operator&(ExpressMiss a, ExpressMiss b) { return (uint8_t(a) & uint8_t(b)) != 0; }

/// Tells players before they board. Takes elapsed room time.
namespace ExpressWarning
{
struct Overlap
{
    ExpressMiss Missed;
    double BackAt;
    double FirstAt;    ///< of what is missed; infinite for nothing
};
Overlap Misses(double elapsed, double trainShift);
/// The first moment between two times at which a recurring event is on; infinite for none.
double FirstOverlap(double from, double to, double first, double lasts, double every);
}

}
