#pragma once

#include "games/gloamforge/logic/world/Cell.h"

namespace Zuvo::Games::Gloamforge::Logic
{

struct CraftPlayer;

/// The numbers travel.
enum class ProjectileKind : uint8_t { Arrow, Fireball, FireBolt, Orb, Eye };

/// Something on its way through the air.
struct Projectile
{
    int Id = 0;    ///< 1 to 65535, then again
    ProjectileKind Kind = ProjectileKind::Arrow;
    Vec3 Position{}, Velocity{};
    CraftPlayer* Owner = nullptr;    ///< The player who shot it or struck it back; then it meets creatures. All others meet players.
    int Shooter = 0;                 ///< the creature that shot it
    float Damage = 0.0f;
    float Age = 0.0f;
    float Loosed = 0.0f;    ///< the stage's time when it was made

    // Orbs follow a player and tell phones when they turn.
    CraftPlayer* Quarry = nullptr;
    Vec3 Sent{};    ///< the heading that phones know
    float SteerIn = 0.0f;

    Cell Aimed;    ///< what an eye was thrown at

    bool ByPlayer() const { return Owner != nullptr; }
};

/// How projectiles fly: the phones' copies by the same steps.
namespace Flight
{

inline constexpr float Gravity = 9.8f;

constexpr bool Falls(ProjectileKind k) { return k == ProjectileKind::Arrow || k == ProjectileKind::Eye; }

void Fly(Vec3& position, Vec3& velocity, float seconds, ProjectileKind kind = ProjectileKind::Arrow);
/// How something that falls must start to get there: the lower of the two ways, or up at 45° when it is out of reach.
Vec3 AimVelocity(const Vec3& from, const Vec3& to, float speed);

}

}
