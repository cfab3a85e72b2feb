#pragma once

#include "engine/graphics/Renderer.h"
#include "games/survival/session/SurvivalRunner.h"
#include "games/survival/views/ForestView.h"

namespace Zuvo::Games::Survival
{

/// The wall of fog around the ground that the fire has won. It rolls back when the fire grows.
class FogWallView final : public ForestView
{
public:
    static constexpr float FogRollSeconds = 3;

    FogWallView(const SurvivalRunner& runner, Object& root);

    void Show(const Moment& now) override;
    /// Metres from the fire, as it is seen now.
    float Radius() const { return _radius; }

private:
    void SetFogWall(float radius, float time);
    void RollFogWall(float time);
    void DrawFogWall(float radius);

    const SurvivalRunner& _runner;
    Ref<MeshRenderer> _wall;
    float _radius = -1;    ///< Below 0: not drawn yet.
    float _from = 0, _target = -1, _rollStart = 0;
};

}
