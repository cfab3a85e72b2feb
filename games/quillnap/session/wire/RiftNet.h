#pragma once

#include <array>
#include <cstddef>

#include "games/quillnap/logic/events/RiftRules.h"
#include "games/quillnap/session/wire/Units.h"

namespace Zuvo::Games::Quillnap
{

using Logic::RiftBoss;
using Logic::RiftStage;

/// A strike of the boss that players can still dodge.
struct TelegraphNet
{
    uint8_t On = 0;
    uint8_t Kind = 0;
    int16_t X = 0, Z = 0;    ///< decimetres
    uint8_t RadiusDm = 0;
    double HitAt = 0.0;
    uint64_t Target = 0;    ///< player it was aimed at

    bool Active() const { return On != 0; }
    Logic::TelegraphKind Strike() const { return static_cast<Logic::TelegraphKind>(Kind); }
    Vec3 Middle() const { return Wire::FromDm(X, Z); }
    float Radius() const { return static_cast<float>(RadiusDm) / 10.0f; }
    double SecondsLeft(double serverTime) const { return Active() ? Wire::SecondsUntil(HitAt, serverTime) : 0.0; }
    bool Covers(const Vec3& p) const;

    bool operator==(const TelegraphNet&) const = default;
};
static_assert(sizeof(TelegraphNet) == 24);

/// The mech's beam: announced, then sweeping.
struct BeamNet
{
    uint8_t On = 0;
    int8_t Turn = 0;         ///< degrees it sweeps, to either side
    int16_t X = 0, Z = 0;    ///< decimetres
    int16_t YawDeci = 0;     ///< tenths of a degree, where it begins
    uint16_t LengthDm = 0;
    uint8_t WidthCm = 0;
    double HitAt = 0.0;     ///< the sweep begins
    double Until = 0.0;
    uint64_t Target = 0;    ///< player it was aimed at

    bool Active() const { return On != 0; }
    Vec3 Middle() const { return Wire::FromDm(X, Z); }
    float Length() const { return static_cast<float>(LengthDm) / 10.0f; }
    float Width() const { return static_cast<float>(WidthCm) / 100.0f; }
    float Yaw() const { return static_cast<float>(YawDeci) / 10.0f; }
    /// As the rules know it.
    Logic::Telegraph AsTelegraph() const;
    bool Firing(double serverTime) const { return Active() && HitAt <= serverTime && serverTime <= Until; }
    double SecondsLeft(double serverTime) const { return Active() ? Wire::SecondsUntil(HitAt, serverTime) : 0.0; }
    float YawAt(double serverTime) const;
    /// Whether it is still going to pass a point.
    bool Threatens(const Vec3& p, double serverTime, float margin) const;

    bool operator==(const BeamNet&) const = default;
};
static_assert(sizeof(BeamNet) == 40);

/// The rift and its boss, whose nine parts are numbered as in `RiftRules`.
struct RiftNet
{
    static constexpr uint8_t NoArena = 255;
    static constexpr int PartCount = Logic::RiftFight::PartCount;

    uint8_t Arena = NoArena;    ///< biome that it opens in
    uint8_t Stage = 0;
    uint8_t Phase = 0;
    uint8_t Fighters = 0;
    uint16_t Number = 0;
    int16_t X = 0, Z = 0;     ///< decimetres
    int16_t YawDeg = 0;
    uint64_t Quarry = 0;      ///< player the boss is after
    double WarnedAt = 0.0;
    double RisesAt = 0.0;
    double FightFrom = 0.0;
    double EndsBy = 0.0;
    double ClosedAt = 0.0;    ///< won or failed
    std::array<uint8_t, PartCount> Hp{};    ///< of 255
    TelegraphNet T0, T1;
    uint8_t Boss = 0;
    TelegraphNet T2;
    BeamNet Beam;

    bool Present() const { return Arena != NoArena; }
    bool Open() const { return Present() && Stage != 0; }
    RiftStage StageKind() const { return static_cast<RiftStage>(Stage); }
    bool Warning() const { return Is(RiftStage::Warning); }
    bool Fighting() const { return Is(RiftStage::Fight); }
    bool Won() const { return Is(RiftStage::Won); }
    bool Failed() const { return Is(RiftStage::Failed); }
    /// The boss can be seen.
    bool Standing() const { return Present() && StageKind() >= RiftStage::Rising && StageKind() <= RiftStage::Failed; }
    /// Before its end.
    bool BodyUp(double time) const { return Open() && StageKind() <= RiftStage::Fight && time >= RisesAt; }
    double SecondsLeft(double serverTime) const;

    // The boss
    RiftBoss BossKind() const { return Wire::KindOf<RiftBoss>(Boss, 2); }
    bool Mech() const { return BossKind() == RiftBoss::Mech; }
    float BossHeight() const { return Logic::BossRules::Height(BossKind()); }
    Vec3 Position() const { return Wire::FromDm(X, Z); }
    float Yaw() const { return YawDeg; }

    // Where it fights
    /// An empty one without a rift.
    Logic::RiftArena ArenaSpec() const;
    Vec3 ArenaCentre() const { return ArenaSpec().Centre; }
    float ArenaRadius() const { return ArenaSpec().Radius; }
    bool InArena(const Vec3& p, float margin) const { return Open() && ArenaSpec().Contains(p, margin); }

    // Its parts
    bool HasPart(int part) const;
    uint8_t HpOf(int part) const { return part >= 0 && part < PartCount ? Hp[part] : 0; }
    void SetHp(int part, uint8_t hp)
    {
        if (part >= 0 && part < PartCount)
            Hp[part] = hp;
    }
    float HpShare(int part) const { return static_cast<float>(HpOf(part)) / 255.0f; }
    /// Whether it can be hit now.
    bool PartOpen(int part) const { return Fighting() && IsOf(part, Phase) && HpOf(part) > 0; }
    /// Parts left in this phase.
    int PartsLeft() const;
    int PartsOf(int phase) const;
    /// Health of all parts of this phase together.
    float PhaseShare() const;
    Vec3 PartPoint(int part, double serverTime) const;
    float PartHeightOf(int part) const;

    // Its strikes
    TelegraphNet Telegraph(int i) const { return i == 0 ? T0 : i == 1 ? T1 : i == 2 ? T2 : TelegraphNet{}; }
    bool Threatens(const Vec3& p) const { return T0.Covers(p) || T1.Covers(p) || T2.Covers(p); }
    /// By the beam as well.
    bool Threatens(const Vec3& p, double serverTime, float margin) const
    {
        return Threatens(p) || Beam.Threatens(p, serverTime, margin);
    }

    bool operator==(const RiftNet&) const = default;

private:
    bool Is(RiftStage stage) const { return Present() && StageKind() == stage; }
    bool IsOf(int part, int phase) const { return HasPart(part) && Logic::RiftRules::PhaseOf(part) == phase; }
};
static_assert(sizeof(RiftNet) == 200 && offsetof(RiftNet, Boss) == 128 && offsetof(RiftNet, Beam) == 160);

}
