#pragma once

#include <cstdint>

namespace Zuvo::Games::Survival::Logic
{

/// Travels.
enum class CultKind : uint8_t { None, Brute, Caster };

/// Metres, seconds, metres a second.
struct CultSpec
{
    CultKind Kind;
    float Health;
    float WalkSpeed, RunSpeed;
    float Damage;
    float AttackRange, AttackCooldown;
    float Sight;
    float Leash;    ///< of a guard, from its post
    // Casters throw orbs and keep their distance.
    float CastRange = 0, KeepAway = 0;
    float CastCooldown = 0;
    float OrbDamage = 0, OrbSpeed = 0;

    /// The brute's for anything that is no cultist.
    static const CultSpec& Of(CultKind kind);
};

inline constexpr CultSpec Brutes{CultKind::Brute, 90, 2.3f, 4.6f, 12, 1.7f, 1.4f, 15, 20};
inline constexpr CultSpec Casters{CultKind::Caster, 60, 2.3f, 4.4f, 5, 1.6f, 1.6f, 18, 22, 11, 6, 3.2f, 9, 10};

inline const CultSpec& CultSpec::Of(CultKind kind) { return kind == CultKind::Caster ? Casters : Brutes; }

}
