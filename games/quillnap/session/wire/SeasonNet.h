#pragma once

#include "games/quillnap/logic/events/ButterflyBloom.h"
#include "games/quillnap/logic/events/PumpkinCollection.h"
#include "games/quillnap/logic/events/PumpkinHead.h"
#include "games/quillnap/logic/events/ShootingStars.h"
#include "games/quillnap/session/wire/Units.h"

// What comes and goes with nights and seasons: pumpkin heads, pumpkins, butterflies, stars.
namespace Zuvo::Games::Quillnap
{

/// A pumpkin head. It travels as its move, from where to where and when, so clients see it walk and jump without news.
struct MonsterNet
{
    static constexpr float HeadHeight = 1.5f;
    static constexpr float AmbleSlack = 0.15f;    ///< metres that clients may be off

    int16_t X = 0, Z = 0;      ///< decimetres
    int16_t ToX = 0, ToZ = 0;
    int16_t YawDeg = 0;
    uint8_t State = 0;
    uint8_t Hp = 0;            ///< of 255
    uint8_t Biome = 0;
    uint32_t Target = 0;       ///< player it is after
    double At = 0.0;           ///< a walk began; anything else ends

    static MonsterNet Of(const Logic::PumpkinHead& head, uint64_t target, double now);
    /// Whether clients that know the old record still see the head where it is.
    static bool Keeps(const MonsterNet& old, const MonsterNet& fresh, double now);

    Logic::HeadState StateKind() const { return Wire::KindOf<Logic::HeadState>(State, 6); }
    bool Alive() const { return StateKind() >= Logic::HeadState::Amble && StateKind() <= Logic::HeadState::Recover; }
    bool Down() const { return StateKind() == Logic::HeadState::Down; }
    bool Telegraphing() const { return StateKind() == Logic::HeadState::Telegraph; }
    bool Lunging() const { return StateKind() == Logic::HeadState::Lunge; }
    float Yaw() const { return YawDeg; }
    float HpShare() const { return static_cast<float>(Hp) / 255.0f; }
    Vec3 Landing() const { return Wire::FromDm(ToX, ToZ); }
    double SecondsToLunge(double serverTime) const { return Telegraphing() ? Wire::SecondsUntil(At, serverTime) : 0.0; }
    double SecondsToLand(double serverTime) const { return Lunging() ? Wire::SecondsUntil(At, serverTime) : 0.0; }
    Vec3 PositionAt(double serverTime) const;
    /// Where to shoot.
    Vec3 AimAt(double serverTime) const { return PositionAt(serverTime) + Up * HeadHeight; }

    bool operator==(const MonsterNet&) const = default;
};
static_assert(sizeof(MonsterNet) == 32);

struct PumpkinNet
{
    int32_t Xcm = 0, Zcm = 0;
    uint8_t Biome = 0;
    uint8_t Taken = 0;

    static PumpkinNet Of(const Logic::Pumpkin& pumpkin);

    Vec3 Position() const { return Wire::FromCm(Xcm, Zcm); }
    bool Here() const { return Taken == 0; }

    bool operator==(const PumpkinNet&) const = default;
};
static_assert(sizeof(PumpkinNet) == 12);

struct ButterflyNet
{
    int32_t Xcm = 0, Zcm = 0;    ///< the middle of its circle
    float Phase = 0.0f;          ///< radians
    int8_t Way = 0;              ///< +1 or -1
    uint8_t Biome = 0;
    uint8_t Caught = 0;

    static ButterflyNet Of(const Logic::Butterfly& butterfly);
    /// As the rules know it.
    Logic::Butterfly ToLogic(int index) const;

    bool Here() const { return Caught == 0; }
    Vec3 Spot() const { return Wire::FromCm(Xcm, Zcm); }
    /// `since`: seconds after the bloom began.
    Vec3 PositionAt(double since) const { return ToLogic(0).PositionAt(since); }

    bool operator==(const ButterflyNet&) const = default;
};
static_assert(sizeof(ButterflyNet) == 16);

struct StarNet
{
    int32_t Xcm = 0, Zcm = 0;
    double LandsAt = 0.0;
    uint8_t Biome = 0;
    uint8_t Taken = 0;

    static StarNet Of(const Logic::ShootingStar& star);

    Vec3 Position() const { return Wire::FromCm(Xcm, Zcm); }
    double FallsAt() const { return LandsAt - Logic::ShootingStars::FallSeconds; }
    double GoneAt() const { return LandsAt + Logic::ShootingStars::LieSeconds; }
    Logic::StarState StateAt(double serverTime) const;
    bool Lying(double serverTime) const { return StateAt(serverTime) == Logic::StarState::Lying; }
    /// How much of its fall is done.
    float FallShare(double serverTime) const
    {
        return Clamp01(static_cast<float>((serverTime - FallsAt()) / Logic::ShootingStars::FallSeconds));
    }
    double SecondsLeft(double serverTime) const { return Lying(serverTime) ? GoneAt() - serverTime : 0.0; }

    bool operator==(const StarNet&) const = default;
};
static_assert(sizeof(StarNet) == 24);

}
