#pragma once

#include "games/quillnap/valley/ChunkSet.h"
#include "games/quillnap/valley/ValleyLight.h"

namespace Zuvo::Games::Quillnap
{

/// The haunted dimension and the hollow: their landscape, their air, and a moon that may turn to blood.
class DimensionArt
{
public:
    static constexpr float DrawDistance = 150.0f, FarClip = 160.0f, FogStart = 14.0f, FogEnd = 140.0f;

    DimensionArt(Object& root, EggArtKit& kit, bool persian);

    void Show(bool on);
    /// While the camera is here: moves the sky along and returns the air.
    Air Step(const Vec3& camera, bool bloodMoon, float dt, Light& moon);
    const std::vector<LanternPlace>& Lanterns() const { return _lanterns; }
    /// How much of the blood moon is seen, 0 to 1.
    float BloodShown() const { return _blood; }

private:
    void BuildSky(Object& root);

    EggArtKit& _kit;
    ChunkSet _chunks;
    std::vector<LanternPlace> _lanterns;
    Object* _sky;
    float _blood = 0.0f;
};

}
