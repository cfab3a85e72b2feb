#pragma once

#include "games/gloamforge/logic/rules/StageSpec.h"
#include "games/gloamforge/logic/world/VoxelGrid.h"

/// Whom players look at, where it matters: a stare angers a watcher, a look holds the Elder. Phones warn by the same rules.
namespace Zuvo::Games::Gloamforge::Logic::Gaze
{

inline constexpr float EyeHeight = 1.55f;    ///< of a player, metres above the feet

/// Where somebody looks from and to. Degrees; a positive pitch looks down.
struct Look
{
    Vec3 Eye{};
    float Yaw = 0.0f;
    float Pitch = 0.0f;
};

/// The cosine between a facing and an offset, both on the ground. The offset must have a length there.
float FacingCos(float yaw, const Vec3& offset);

inline constexpr float WatcherHead = 2.6f;    ///< metres above its feet
inline constexpr float StareFar = 32.0f;      ///< metres
inline constexpr float StareSeconds = 0.6f;   ///< A watcher that is stared at for longer gets angry.

/// How far a stare at a watcher counts: less on the far isles, in fog and by day. Without a stage the most.
float StareFarFor(const StageSpec* spec, float fog, bool dayWatcher);
/// On the far isles watchers stand everywhere, so there one must also look at their head's height.
bool StareUsesPitch(const StageSpec* spec);
bool LooksAt(const VoxelGrid& world, const Look& look, const Vec3& watcherFeet, float far = StareFar, bool usePitch = false);

/// How far a look holds the Elder, and how far it slows it.
float ElderHold(float fog);
float ElderSeen(float fog);
inline constexpr float ElderHead = 7.8f;    ///< metres above its feet
bool LooksAtElder(const VoxelGrid& world, const Look& look, const Vec3& elderFeet, float range);

}
