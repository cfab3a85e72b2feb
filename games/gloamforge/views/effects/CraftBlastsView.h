#pragma once

#include <array>

#include "engine/graphics/Light.h"
#include "games/gloamforge/views/IslandView.h"

namespace Zuvo::Games::Gloamforge
{

/// Explosions: a flash, a ball of fire, pieces of what stood there, sparks, and smoke for a while.
class CraftBlastsView final : public IslandDetail
{
public:
    using IslandDetail::IslandDetail;

    void Happens(const StageEventNet& event) override;
    void Update() override;

    /// The three kinds of blocks that most of the pieces are of.
    static std::vector<Logic::Block> BlocksAround(const Logic::VoxelGrid& world, const Vec3& at, float radius);

private:
    struct Flash
    {
        Light* Lamp = nullptr;     ///< Made with the first blast, as is the next.
        Object* Ball = nullptr;
        Vec3 At{0.0f};
        std::optional<float> Age;    ///< Seconds; none while it rests.
        float Radius = 0.0f, Spin = 0.0f, Smoke = 0.0f;
    };

    void Burst(const Vec3& at, float radius);
    void Make(Flash& flash);
    void Pose(Flash& flash) const;
    void Smoke(Flash& flash) const;

    std::array<Flash, 3> _flashes;
    size_t _next = 0;
};

}
