/*
 * Packs a drone into a small record from which its place at another time can be worked out.
 * `Keeps` compares a fresh record with the one clients hold, so a steady drift need not be sent
 * again. Position, ground point and zap test all go through `AngleNow`.
 */
#include "games/quillnap/session/wire/RaidNet.h"

#include "platform/logic/Flat.h"

namespace Zuvo::Games::Quillnap
{

using namespace Logic;

DroneNet DroneNet::Of(const Drone& drone, uint8_t hp, double now)
{
    DroneNet net;
    net.X = Wire::Dm(drone.Spot.x);
    net.Z = Wire::Dm(drone.Spot.z);
    net.HeightCm = std::max<int16_t>(0, Wire::Round<int16_t>(drone.Height * 100.0f));
    net.Hp = drone.Down() ? 0 : hp;
    net.State = static_cast<uint8_t>(drone.State);
    net.Way = drone.DriftWay < 0 ? -1 : 1;
    net.Biome = Wire::Fit<uint8_t>(drone.Biome);
    net.Angle = drone.DriftAngle;
    net.AngleAt = now;
    // Needs the `State` set above: a charging drone gives the zap it has announced, a hovering one
    // its next.
    net.ZapAt = drone.Down() ? 0.0 : net.Charging() ? drone.ZapAt : drone.NextZapAt;
    return net;
}

bool DroneNet::Keeps(const DroneNet& old, const DroneNet& fresh, double now)
{
    DroneNet moved = fresh;
    moved.Angle = old.Angle;
    moved.AngleAt = old.AngleAt;
    // `moved` has the old angle and time, so all else must match exactly while the drift may be
    // off by `DriftSlack`.
    return moved == old && std::abs(old.AngleNow(now) - double(fresh.Angle)) <= DriftSlack;
}

double DroneNet::AngleNow(double serverTime) const
{
    if (StateKind() != DroneState::Hover)
        return Angle;
    // Drift stops `ZapWarning` before the zap, even if clients still hold the record from before
    // the warning.
    const double until = ZapAt > 0.0 ? std::min(serverTime, ZapAt - DroneRules::ZapWarning) : serverTime;
    return Angle + (Way < 0 ? -1.0 : 1.0) * double(DroneRules::DriftSpeed) * Wire::SecondsUntil(until, AngleAt);
}

Vec3 DroneNet::PositionAt(double serverTime) const
{
    Drone drone;
    drone.Spot = Spot();
    drone.Height = Height();
    drone.DriftAngle = static_cast<float>(AngleNow(serverTime));
    return DroneRules::DriftPoint(drone);
}

Vec3 DroneNet::GroundAt(double serverTime) const { return Platform::Logic::Flat::OnGround(PositionAt(serverTime)); }

bool DroneNet::InZap(const Vec3& body, double serverTime) const
{
    return Flying() && Platform::Logic::Flat::DistanceXZ(body, PositionAt(serverTime)) <= DroneRules::ZapRadius;
}

}
