/*
 * Packs the train's stage, counts and riders into one record and answers seat and boarding
 * questions from it.
 */
#include "games/quillnap/session/wire/TrainNet.h"

namespace Zuvo::Games::Quillnap
{

using namespace Logic;

TrainNet TrainNet::Of(const PhantomExpress& train, double elapsed, double origin, const Wire::AgentOf& agentOf)
{
    TrainNet net;
    net.Stage = static_cast<uint8_t>(train.Stage);
    net.RiderCount = static_cast<uint8_t>(train.RiderCount());
    net.Round = TrainSchedule::Round(elapsed);
    net.Rides = train.Rides;
    net.Origin = origin;
    // Free seats keep rider 0 and a clear ticket bit; a ticket in seat 2 sets bit 2, which adds 4.
    for (int seat = 0; seat < Seats; ++seat)
        if (!train.Riders[seat].empty())
        {
            net.Riders[seat] = Wire::TargetOf(agentOf(train.Riders[seat]));
            net.Ticketed |= static_cast<uint8_t>(train.Ticketed[seat] << seat);
        }
    return net;
}

int TrainNet::BoardingStation() const
{
    switch (StageKind())
    {
    case TrainStage::Boarding:
        return TrainRules::DimensionStation;
    case TrainStage::AtHollow:
        return TrainRules::HollowStation;
    default:
        return -1;
    }
}

int TrainNet::SeatOf(uint64_t agent) const
{
    // A free seat holds 0, so without the test for agent 0 nobody would be found in the first
    // empty seat.
    const auto seat = std::ranges::find(Riders, agent);
    return agent == 0 || seat == Riders.end() ? -1 : static_cast<int>(seat - Riders.begin());
}

}
