#pragma once

#include "games/quillnap/logic/events/DroneRaid.h"
#include "games/quillnap/session/wire/Units.h"

namespace Zuvo::Games::Quillnap
{

struct RaidNet
{
    uint8_t Stage = 0;
    uint8_t Count = 0;    ///< drones, once they are there
    uint8_t Downed = 0;
    uint16_t Number = 0;
    double WarnedAt = 0.0;
    double StartsAt = 0.0;
    double EndsAt = 0.0;

    Logic::RaidStage StageKind() const { return Wire::KindOf<Logic::RaidStage>(Stage, 3); }
    bool Active() const { return Stage != 0; }
    bool Warning() const { return StageKind() == Logic::RaidStage::Warning; }
    bool On() const { return StageKind() == Logic::RaidStage::On; }
    int Left() const { return std::max(0, Count - Downed); }
    double SecondsLeft(double serverTime) const
    {
        return Warning() ? Wire::SecondsUntil(StartsAt, serverTime) : On() ? Wire::SecondsUntil(EndsAt, serverTime) : 0.0;
    }
    static Vec3 WhiskAt() { return Logic::DroneRules::WhiskPosition; }

    bool operator==(const RaidNet&) const = default;
};
static_assert(sizeof(RaidNet) == 32);

/// A drone drifts on a circle. Its angle at one moment says where it is at any other, so it is rarely sent.
struct DroneNet
{
    static constexpr double DriftSlack = 0.02;    ///< radians that clients may be off

    int16_t X = 0, Z = 0;    ///< the circle's middle, decimetres
    int16_t HeightCm = 0;
    uint8_t Hp = 0;          ///< of 255
    uint8_t State = 0;
    int8_t Way = 0;          ///< +1 or -1
    uint8_t Biome = 0;
    float Angle = 0.0f;      ///< radians, at the next field's time
    double AngleAt = 0.0;
    double ZapAt = 0.0;      ///< its next one; 0 when down

    static DroneNet Of(const Logic::Drone& drone, uint8_t hp, double now);
    /// Whether clients that know the old record still see the drone where it is.
    static bool Keeps(const DroneNet& old, const DroneNet& fresh, double now);

    Logic::DroneState StateKind() const { return Wire::KindOf<Logic::DroneState>(State, 3); }
    bool Down() const { return StateKind() == Logic::DroneState::Down; }
    bool Flying() const { return !Down(); }
    bool Charging() const { return StateKind() == Logic::DroneState::Charging; }
    float HpShare() const { return static_cast<float>(Hp) / 255.0f; }
    Vec3 Spot() const { return Wire::FromDm(X, Z); }
    float Height() const { return static_cast<float>(HeightCm) / 100.0f; }
    /// It stands still from the warning of a zap on.
    double AngleNow(double serverTime) const;
    Vec3 PositionAt(double serverTime) const;
    Vec3 GroundAt(double serverTime) const;
    bool InZap(const Vec3& body, double serverTime) const;
    double ZapSecondsLeft(double serverTime) const { return Charging() ? Wire::SecondsUntil(ZapAt, serverTime) : 0.0; }

    bool operator==(const DroneNet&) const = default;
};
static_assert(sizeof(DroneNet) == 32);

}
