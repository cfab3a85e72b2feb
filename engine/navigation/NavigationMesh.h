#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "engine/physics/Layers.h"
#include "engine/world/World.h"

namespace Zuvo
{

class AgentCrowd;
class NavigationObstacle;

/// How finely the ground is looked at, and who walks on it.
struct NavigationSettings
{
    float CellSize = 0.2f;        ///< Metres. Coarser, and doors of 1 m close; half the size takes four times as long.
    float CellHeight = 0.125f;    ///< Metres. A power of two puts level ground exactly at its height.
    int TileCells = 96;           ///< Cells along a tile's side. Carving remakes whole tiles.
    float Radius = 0.35f;         ///< Metres that walkers keep from walls.
    float Height = 1.8f;          ///< Metres that they need overhead.
    float Climb = 0.3f;           ///< The highest step they take, in metres.
    float Slope = 45.0f;          ///< Degrees.

    float TileSize() const { return CellSize * static_cast<float>(TileCells); }
};

enum class PathStatus : uint8_t
{
    Complete,
    Partial,    ///< There is no way all along; it ends at the nearest place that can be reached.
    Invalid     ///< One of the ends is not on walkable ground.
};

struct NavigationPath
{
    PathStatus Status = PathStatus::Invalid;
    std::vector<Vec3> Corners;    ///< The first is the start.
};

/// Keeps whatever lies below its object out of the walkable ground, like water. It still stops and hides as before.
class NotWalkable final : public Component
{
};

/// The walkable ground of a world, found from the colliders below its object. Agents walk on it; obstacles that carve cut
/// holes into it, which count in the very next query.
class NavigationMesh final : public Component
{
public:
    NavigationMesh();
    ~NavigationMesh() override;

    /// The one that agents of this world walk on: the newest; none before there is any.
    static NavigationMesh* In(World& world = World::Current());

    /// Blocks until it is done. Only colliders that are on count, and only on those layers; triggers don't.
    void Bake(LayerMask layers, const NavigationSettings& settings = {});
    bool IsBaked() const { return _tiles != nullptr; }

    /// The nearest walkable place; none when it is farther away than that.
    std::optional<Vec3> FindNearest(const Vec3& position, float maxDistance);
    /// The ends may lie a little beside the ground, as found places and feet do; farther ones need FindNearest first.
    NavigationPath FindPath(const Vec3& from, const Vec3& to);

    void Created() override;
    void Destroyed() override;
    /// Moves the agents.
    void Update() override;

private:
    friend class NavigationAgent;
    friend class NavigationObstacle;
    struct Tiles;

    void ApplyObstacles();
    void Apply(NavigationObstacle& obstacle);
    void RemoveHole(NavigationObstacle& obstacle);
    AgentCrowd& Agents();

    std::unique_ptr<Tiles> _tiles;
    std::unique_ptr<AgentCrowd> _agents;
    std::vector<Ref<NavigationObstacle>> _changed;
    std::vector<Ref<NavigationObstacle>> _barriers;    // those that stand and don't carve
    bool _groundChanged = false;
    LayerMask _layers = 0;
};

}
