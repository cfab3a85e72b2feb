#pragma once

#include <array>

#include "games/quillnap/logic/events/PhantomExpress.h"
#include "games/quillnap/session/wire/Units.h"

namespace Zuvo::Games::Quillnap
{

/// The ghost train. Its timetable says where it is; only its riders are sent.
struct TrainNet
{
    static constexpr int Seats = Logic::PhantomExpress::Seats;

    uint8_t Stage = 0;
    uint8_t RiderCount = 0;
    uint8_t Ticketed = 0;                    ///< one bit for each seat
    int32_t Round = 0;                       ///< -1 before the first
    int32_t Rides = 0;                       ///< so far, with anybody aboard
    std::array<uint32_t, Seats> Riders{};    ///< players; 0 for a free seat
    double Origin = 0.0;                     ///< room time at which the timetable begins

    static TrainNet Of(const Logic::PhantomExpress& train, double elapsed, double origin, const Wire::AgentOf& agentOf);

    Logic::TrainStage StageKind() const { return Wire::KindOf<Logic::TrainStage>(Stage, 5); }
    bool Boarding() const { return BoardingStation() >= 0; }
    /// Where players can get in, or -1.
    int BoardingStation() const;
    bool Moving() const { return StageKind() == Logic::TrainStage::Out || StageKind() == Logic::TrainStage::Back; }

    uint64_t Rider(int seat) const { return seat >= 0 && seat < Seats ? Riders[seat] : 0; }
    /// -1 for players who don't ride.
    int SeatOf(uint64_t agent) const;
    bool Aboard(uint64_t agent) const { return SeatOf(agent) >= 0; }
    bool TicketedSeat(int seat) const { return seat >= 0 && seat < Seats && (Ticketed >> seat & 1) != 0; }

    // By the timetable
    double Elapsed(double serverTime) const { return serverTime - Origin; }
    Logic::TrainStage StageAt(double serverTime) const { return Logic::TrainSchedule::StageAt(Elapsed(serverTime)); }
    float TrackAt(double serverTime) const { return Logic::TrainSchedule::TrackAt(Elapsed(serverTime)); }
    Vec3 PositionAt(double serverTime) const { return Logic::TrainSchedule::PositionAt(Elapsed(serverTime)); }
    float YawAt(double serverTime) const { return Logic::TrainSchedule::YawAt(Elapsed(serverTime)); }
    Vec3 SeatAt(int seat, double serverTime) const { return Logic::TrainSchedule::SeatAt(seat, Elapsed(serverTime)); }
    double SecondsToDeparture(double serverTime) const { return Logic::TrainSchedule::UntilDeparture(Elapsed(serverTime)); }
    double BoardingLeft(double serverTime) const { return Logic::TrainSchedule::BoardingLeft(Elapsed(serverTime)); }
    double NextBoardingAt(double serverTime) const
    {
        return Origin + Logic::TrainSchedule::NextBoardingAt(Elapsed(serverTime));
    }

    bool operator==(const TrainNet&) const = default;
};
static_assert(sizeof(TrainNet) == 56);

}
