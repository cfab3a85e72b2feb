#pragma once

#include <array>

#include "games/gloamforge/creatures/CreatureModels.h"
#include "games/gloamforge/views/IslandView.h"

namespace Zuvo::Games::Gloamforge
{

/// Harmless bats that flutter through dark caves, and a few in the open at night. Each phone has its own.
class CraftBats final : public IslandDetail
{
public:
    using IslandDetail::IslandDetail;

    void Update() override;
    int Count() const;

    /// Unlit air below natural rock.
    static bool IsCaveAir(const Logic::VoxelGrid& world, const Logic::Cell& cell);
    /// Natural blocks above a cell: at most one is open sky.
    static int EarthAbove(const Logic::VoxelGrid& world, const Logic::Cell& cell);

private:
    struct Bat
    {
        CreatureModels::Parts Body;    ///< Made when it first wakes.
        Vec3 At{0.0f}, Velocity{0.0f}, Goal{0.0f};
        float Phase = 0.0f, Rate = 0.0f, Shown = 0.0f, Seed = 0.0f;
        Every Turn, Squeak;
        bool Awake = false, Leaving = false;
    };

    Vec3 Center() const;
    int Wanted() const;
    void Balance();
    std::optional<Vec3> Spot(float least, float most, bool behind) const;
    void Wake(const Vec3& at);
    void Decide(Bat& bat) const;
    void Fly(Bat& bat);
    void Pose(Bat& bat) const;

    std::array<Bat, 8> _bats;
    Vec3 _center{0.0f};
    Every _count, _squeak;
};

}
