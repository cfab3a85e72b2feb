#pragma once

#include "games/gloamforge/blocks/IslandBlocks.h"
#include "games/gloamforge/blocks/IslandDrawing.h"
#include "games/gloamforge/session/CraftRunner.h"
#include "games/gloamforge/views/Every.h"
#include "games/gloamforge/views/SpecialCells.h"

namespace Zuvo::Games::Gloamforge
{

/// An island as it looks in this frame: what all its details go by, and what they tell each other.
class IslandView
{
public:
    IslandView(Object& root, IslandBlocks& island)
        : Root(root), World(island.World()), Gen(island.Gen()), Spec(island.Spec()), Drawing(*island.Drawing())
    {
    }

    Object& Root;                        ///< All that is shown stands below it, in the metres of the cells.
    Logic::VoxelGrid& World;
    const Logic::StageWorld& Gen;
    const Logic::StageSpec& Spec;
    IslandDrawing& Drawing;
    SpecialCells Cells;

    // How things stand
    double Now = 0.0;                    ///< Seconds.
    float Dt = 0.0f;
    Vec3 Focus{0.0f};                    ///< Where sounds are heard and lights are needed: the camera.
    Zuvo::Camera* Camera = nullptr;
    CraftRunner* Runner = nullptr;       ///< None for pictures without a game.
    StageLook Look;
    bool Playing = true;                 ///< The stage has begun and is undecided.
    bool Over = false;
    bool Calm = false;                   ///< The player wants less flashing and shaking.
    bool Quiet = true;                   ///< Blocks come and go that nobody has touched: they make no sound.

    // What details tell others
    float Wet = 0.0f, Storm = 0.0f;      ///< 0..1, of the weather.
    float Flash = 0.0f;                  ///< 0..1, of the last lightning in the sky.
    bool AllAwake = false;               ///< For pictures: everything that sleeps by day is awake.
    bool HeartsAwake = false;
    float LavaGlow = 1.0f;
    float CaveLight = 1.0f;              ///< Light on blocks deep below, compared with those under the sky.
    bool LightsChanged = true;           ///< They are handed out anew in this frame.

    /// The player of that network object, or none.
    const CraftAgent* AgentOf(uint64_t id) const;

    bool IsIn(Logic::Realm realm) const { return Spec.Realm == realm; }
    bool Near(const Vec3& at, float reach) const { return glm::distance(at, Focus) < reach; }
    float Wave(float rate, float phase = 0.0f) const { return static_cast<float>(std::sin(rate * Now + phase)); }
    /// Smooth chance that runs with time, around 0.5.
    float Flicker(float rate, float seed) const { return Noise(static_cast<float>(Now) * rate, seed); }
};

/// One kind of thing that stands on the island's blocks, comes out of them or flies above them. It is made when an island is taken
/// into use, and only where somebody looks.
class IslandDetail
{
public:
    explicit IslandDetail(IslandView& view) : View(view) {}
    virtual ~IslandDetail() = default;
    IslandDetail(const IslandDetail&) = delete;
    IslandDetail& operator=(const IslandDetail&) = delete;

    /// One of the blocks in `SpecialCells` is there now: first all that the island was made with, then those that are put there.
    virtual void Placed(const Logic::Cell&, Logic::Block) {}
    virtual void Removed(const Logic::Cell&, Logic::Block) {}
    /// Any block has changed.
    virtual void Changed(const Logic::Cell&, Logic::Block /*before*/, Logic::Block /*now*/) {}

    virtual void Update() {}
    virtual void Happens(const StageEventNet&) {}
    /// A projectile sets out, or turns.
    virtual void Launched(const LaunchNet&) {}

protected:
    IslandView& View;
};

}
