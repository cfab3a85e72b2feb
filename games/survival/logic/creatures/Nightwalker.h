#pragma once

#include <optional>
#include <span>

#include "games/survival/logic/creatures/CreatureStates.h"
#include "games/survival/logic/creatures/Steering.h"

namespace Zuvo::Games::Survival::Logic
{

enum class WalkerEvent : uint8_t { None, HuntStarted, Frozen, Repelled, Took };

/// What it sees of a survivor.
struct WalkerSight
{
    int Id = 0;
    Vec3 Position = Zero;
    bool Alive = false;
    bool Lit = false;    ///< carries a lantern that shines
    float Facing = 0;    ///< degrees
};

/// Stands in the fog at the camp's edge and watches. From the second night on it hunts whoever is alone out there. Whoever
/// comes close or shines a light at it sends it away. Metres, seconds, metres a second.
class Nightwalker
{
public:
    static constexpr float ShyRange = 12;      ///< Nearer survivors send it away ...
    static constexpr float LightRange = 16;    ///< ... and those with a light from farther off.
    static constexpr float WallOffset = 2.5f;
    static constexpr float DriftSpeed = 1.9052559f;
    static constexpr float LeaveSpeed = 3.2f, LeaveDistance = 7;
    static constexpr int FirstHuntNight = 2;
    static constexpr float HuntSpeedFirst = 4.4f, HuntSpeedLast = 5.4f;    ///< on that night, and 28 nights on
    static constexpr float TakeDamageFirst = 60, TakeDamageLast = 85;
    static constexpr float TakeRange = 1.3f;
    static constexpr float AloneRange = 6;       ///< With nobody else this near, a survivor is alone.
    static constexpr float HuntLimit = 60;       ///< After this long it gives up ...
    static constexpr float LightWait = 4;        ///< ... and after this long at the edge of the fire's light.
    static constexpr float LanternReach = 14;    ///< Light holds it from here ...
    static constexpr float HoldAngle = 45;       ///< ... when its bearer faces it within this angle ...
    static constexpr float HoldToFlee = 2.5f;    ///< ... and drives it off after this long in all.

    explicit Nightwalker(uint64_t seed);

    NightwalkerState State = NightwalkerState::Gone;
    Vec3 Position = Zero;
    float Yaw = 0;                ///< degrees
    int Quarry = 0;               ///< survivor, or 0
    float HuntDelayFactor = 1;    ///< of the camp's difficulty
    int Scared = 0, Hunts = 0, Takes = 0;
    float LastTake = 0;    ///< damage to whoever it took last

    /// The wall's and the light's radius are the fire's; night 0 never hunts.
    WalkerEvent Tick(float dt, bool dark, float wall, bool fireLit, std::span<const WalkerSight> survivors, int night,
                     float light);

    static float HuntSpeed(int night) { return HuntSpeedFirst + (HuntSpeedLast - HuntSpeedFirst) * Grown(night); }
    static float TakeDamage(int night) { return TakeDamageFirst + (TakeDamageLast - TakeDamageFirst) * Grown(night); }

private:
    using Survivors = std::span<const WalkerSight>;

    static float Grown(int night) { return Clamp01(static_cast<float>(night - FirstHuntNight) / 28.0f); }
    float HuntDelay(int night);
    bool Disturbed(Survivors survivors) const;
    bool HeldByLight(Survivors survivors) const;
    static int Loneliest(Survivors survivors, bool fireLit, float light);
    static std::optional<Vec3> Farthest(Survivors survivors);

    void Appear(float ring, Survivors survivors, int night);
    WalkerEvent Watch(float dt, float ring, bool fireLit, Survivors survivors, int night, float light);
    void Leave(float dt);
    WalkerEvent Hunt(float dt, bool fireLit, Survivors survivors, int night, float light);
    void Run(float dt, const Vec3& to, bool fireLit, int night, float light);
    void Face(const Vec3& target);
    void Flee(bool scared);

    SimRandom _rng;
    float _angle;            ///< on its ring, radians: 0 along +x, growing toward +z
    float _goneFor;          ///< until it shows up
    float _leaveLeft = 0;    ///< metres
    float _watched = 0;
    float _huntAt = 0;    ///< of watching
    float _held = 0;      ///< in light, during this hunt
    float _hunted = 0;
    float _waited = 0;    ///< at the fire's light
    float _restAfterTake = 0;
};

}
