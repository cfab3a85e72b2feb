#pragma once

#include "games/gloamforge/views/CraftSounds.h"
#include "games/gloamforge/views/IslandView.h"

namespace Zuvo::Games::Gloamforge
{

/// A pale glow along every edge of the far isles, so that nobody steps into the void unawares. There the wind blows.
class Rims final : public IslandDetail
{
public:
    explicit Rims(IslandView& view);

    void Changed(const Logic::Cell& cell, Logic::Block before, Logic::Block now) override;
    void Update() override;

private:
    static constexpr int Unknown = -2, Void = -1;

    /// The column's highest solid cell, or `Void`.
    int TopOf(int x, int z);
    void Paint(const LandSquare& square, MeshData& mesh);

    const std::shared_ptr<Material> _glow;
    SquareLayer& _layer;
    std::vector<int> _tops;                              ///< by column
    std::vector<std::vector<Logic::Cell>> _edges;        ///< by square
    std::optional<Vec3> _nearest;
    Every _look;
    NearLoop _wind;
};

}
