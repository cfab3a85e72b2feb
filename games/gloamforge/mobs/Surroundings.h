#pragma once

#include <array>

#include "base/Random.h"
#include "engine/graphics/Particles.h"
#include "games/gloamforge/blocks/CraftParticles.h"
#include "games/gloamforge/logic/stage/shared/Gaze.h"
#include "games/gloamforge/logic/world/StageWorld.h"
#include "games/gloamforge/mobs/CameraDip.h"
#include "games/gloamforge/mobs/ShimmerRings.h"

namespace Zuvo::Games::Gloamforge
{

inline float Uniform(float least, float most)
{
    return Random::Shared().Range(least, most);
}
/// Somewhere over these feet, between two heights.
inline Vec3 Scatter(const Vec3& feet, float wide, float low, float high)
{
    return feet + Vec3(Uniform(-wide, wide), Uniform(low, high), Uniform(-wide, wide));
}

/// What the creatures here know of the world in this frame: the time, who looks, where players are, what the ground is made of.
/// Everything is optional but the time, so that a creature can also stand on a plain floor.
class Surroundings
{
public:
    explicit Surroundings(Object& root) : Root(root), Rings(root) {}

    Object& Root;                     ///< All that is shown stands below it.
    double Now = 0.0;
    float Dt = 0.0f;
    bool Calm = false;                ///< The player wants less flashing and shaking.

    // The stage
    const Logic::StageSpec* Spec = nullptr;
    const Logic::StageWorld* Gen = nullptr;
    bool IsDay = true;
    float Fog = 0.0f;                 ///< The night's fog.
    bool IsOver = false;

    // The observer
    std::optional<Vec3> Eye;          ///< The main camera's place.
    std::optional<Logic::Gaze::Look> Gaze;    ///< The look of the player at this device.
    bool MayAnger = false;            ///< Watchers mind that look.

    struct Player
    {
        Vec3 Feet;
        bool Down;
        bool Here;                    ///< At this device.
    };
    std::vector<Player> Players;

    /// 0..1 within the heartbeat that the player here hears, as long as one runs.
    std::optional<float> HeartPhase;

    // What creatures share
    ShimmerRings Rings;
    CameraDip Dip;
    double AweUntil = -10.0;          ///< The Elder rises, and watchers forget whoever stares.
    double NextWrongCall = 0.0;       ///< When any animal may next call wrongly.

    bool Is(Logic::Realm realm) const { return Spec && Spec->Realm == realm; }
    /// A sine that runs with time, `rate` radians a second.
    float Wave(float rate, float phase = 0.0f) const { return static_cast<float>(std::sin(rate * Now + phase)); }

    /// Whether the camera is nearer than that.
    bool Near(const Vec3& at, float reach) const;
    float NearestPlayer(const Vec3& at) const;
    /// Colour of the block that a body stands on.
    Color GroundColor(const Vec3& feet) const;
    Color ColorOf(Logic::Block block) const;

    /// A sound there, at some pitch between the two.
    static void Sound(const char* id, const Vec3& at, float volume, const FloatRange& pitch = 1.0f);
    /// Only for players within reach of it.
    void SoundWithin(float reach, const char* id, const Vec3& at, float volume, const FloatRange& pitch = 1.0f) const;

    // Grass and soil that somebody has just dug, for watchers to carry
    void Taken(const Logic::Cell& cell, Logic::Block block);
    std::optional<Logic::Block> TakenNear(const Vec3& at) const;

private:
    struct TakenBlock
    {
        Vec3 At{0.0f};
        Logic::Block Block{};
        double When = -100.0;
    };
    std::array<TakenBlock, 16> _taken;
    size_t _nextTaken = 0;
};

}
