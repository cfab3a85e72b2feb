#pragma once

#include "games/scp/site/looks/SiteShell.h"

namespace Zuvo::Games::Scp
{

/// The jar's ice fog: frost and low mist in the cells that it fills.
class FogView
{
public:
    static constexpr float FrostFrom = 0.25f;    ///< Share of the fog's full thickness.

    explicit FogView(SiteShell& shell) : _shell(shell), _cells(shell.Map().Cells.size()) {}

    void Set(int cell, float level);
    /// The whole site, at once.
    void Fill(float level);
    void Update(const Vec3& eye, float dt) { _here = MoveTowards(_here, At(eye), 0.6f * dt); }

    float At(const Vec3& point) const;
    /// At the eye, which takes a moment to get used to it.
    float Here() const { return _here; }

private:
    struct Cell
    {
        float Level = 0.0f;
        MeshRenderer* Frost = nullptr;
    };

    MeshRenderer* Freeze(const Logic::SiteCell& cell);
    void FreezeTile(int x, int z);
    void Mist(int x, int z, const std::array<float, 8>& chance, const std::array<bool, 4>& open);

    SiteShell& _shell;
    std::vector<Cell> _cells;
    std::shared_ptr<Material> _mist;
    float _here = 0.0f;
};

}
