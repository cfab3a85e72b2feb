#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>

#include "games/quillnap/logic/map/DimensionLayout.h"
#include "platform/logic/SimRandom.h"

namespace Zuvo::Games::Quillnap::Logic
{

enum class HeadState : uint8_t { Gone, Amble, Telegraph, Lunge, Recover, Down };

/// Roams the dimension, notices a player, crouches and jumps. Times are room times.
struct PumpkinHead
{
    int Index = 0;
    int Biome = 0;
    HeadState State = HeadState::Gone;
    Vec3 Position{};
    float Yaw = 0.0f;
    double Hp = 0.0, MaxHp = 60.0;
    Vec3 Home{};      ///< where it came up
    Vec3 Wander{};    ///< where it walks to
    double WanderUntil = 0.0;
    double Until = 0.0;    ///< when it is done with what it does
    Vec3 LungeFrom{}, LungeTo{};
    std::string Target;
    double RespawnAt = 0.0;
    std::string DownedBy;

    bool Alive() const { return State >= HeadState::Amble && State <= HeadState::Recover; }
    /// In a lunge, the point it has come to.
    Vec3 PositionAt(double now) const;
};

namespace HeadRules
{
inline constexpr int Base = 4, PerPerson = 2, Max = 12, BloodMoonMax = 16, Slots = 16;
inline constexpr double Hp = 60;
inline constexpr float AmbleSpeed = 2.2f, WanderRadius = 14.0f;
inline constexpr double WanderSeconds = 8;
inline constexpr int WanderTries = 4;
inline constexpr float NoticeRange = 6.0f;
inline constexpr double TelegraphSeconds = 0.6, LungeSeconds = 0.35, RecoverSeconds = 2.5;
inline constexpr float LungeMax = 7.0f, HitRadius = 1.5f;
inline constexpr double StunSeconds = 1;
inline constexpr double ImmuneSeconds = 1.5;    ///< after the stun, or a group of heads would never let go
inline constexpr double RespawnSeconds = 30, RetrySeconds = 2;
inline constexpr int CandyMin = 5, CandyMax = 10;
inline constexpr float SpawnClearance = 15.0f, BandInset = 6.0f, RoadClearance = 10.0f, NestClearance = 4.0f, Body = 0.6f;
inline constexpr float PeopleFirst = 25.0f;    ///< a bot leaves heads to people this near to them

/// How many roam. `people` are those in the dimension, `anyone` counts bots too.
int CountFor(int people, bool anyone, bool bloodMoon);
int Candy(int roll, bool bloodMoon);

struct Spawn
{
    int Biome;
    Vec3 At;
};
/// A free spot far from every player, or none.
std::optional<Spawn> SpawnAt(const DimensionLayout& dimension, Platform::Logic::SimRandom& rng, int open,
                             std::span<const Vec3> players);
/// As near to the target as a jump reaches, inside the biome.
Vec3 LungeEnd(const Vec3& from, const Vec3& target, int biome);
/// The next place to walk to; where it stands when every way is blocked.
Vec3 WanderFrom(const DimensionLayout& dimension, Platform::Logic::SimRandom& rng, const Vec3& from, const Vec3& home,
                int biome);
}

}
