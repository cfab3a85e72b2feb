#pragma once

#include "games/gloamforge/views/ModelBlocks.h"

namespace Zuvo::Games::Gloamforge
{

/// Icicles of stone under the ceilings. They crack, shiver, and fall on whoever stands below.
class Icicles final : public ModelBlocks
{
public:
    explicit Icicles(IslandView& view);

    void Happens(const StageEventNet& event) override;
    void Update() override;

    /// 0.62 to 0.92 m.
    static float LengthOf(const Logic::Cell& cell);

private:
    /// One that has come loose.
    struct Drop
    {
        Logic::Cell Cell;
        Object* Body = nullptr;        ///< Kept for the next one that falls.
        Vec3 Hang{0.0f}, Land{0.0f};
        double CrackedAt = 0.0;
        std::optional<double> FellAt;
        bool Busy = false;
    };

    void Paint(const Logic::Cell& cell, MeshData& mesh) const override;
    bool IsCracking(const Logic::Cell& cell) const;
    void CrackNear(const Vec3& at);
    void FallNear(const Vec3& at);
    Drop& Crack(const Logic::Cell& cell);
    void Move(Drop& drop) const;
    void Settle(Drop& drop);
    void Release(Drop& drop);
    Vec3 FloorUnder(const Vec3& point) const;
    void Crumbs(const Vec3& at, int count) const;

    std::vector<Drop> _drops;
};

}
