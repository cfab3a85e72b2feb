#pragma once

#include "games/quillnap/views/ViewStage.h"

namespace Zuvo::Games::Quillnap
{

/// Bars over what can be shot, once it has been hit.
class HealthBars
{
public:
    explicit HealthBars(ViewStage& stage) : _back(stage.Set(stage.Kit.BarBackMesh())), _fill(stage.Set(stage.Kit.BarFillMesh())) {}

    /// `share`: the health that is left, 0 to 1. `turn`: the camera's. Runs out toward the left.
    void Add(const Vec3& at, float share, const Quat& turn)
    {
        constexpr float Width = 0.9f;
        _back.Add(at, turn, {Width, 1, 1});
        _fill.Add(at + turn * Vec3(-Width / 2 * (1 - share), 0, -0.02f), turn, {std::max(Width * share, 0.01f), 1, 1});
    }

private:
    InstanceSet& _back;
    InstanceSet& _fill;
};

}
