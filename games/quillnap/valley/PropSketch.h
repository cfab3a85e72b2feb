#pragma once

#include "games/quillnap/art/ArtHash.h"
#include "games/quillnap/art/EggModels.h"
#include "games/quillnap/valley/ValleyProps.h"

namespace Zuvo::Games::Quillnap
{

/// One prop being drawn. Its own frame turns and grows with it; small things such as flowers keep their size.
struct PropSketch
{
    ModelFrame Own;      ///< Turned and scaled.
    ModelFrame Level;    ///< Scaled, but along the world's axes.
    ModelFrame Plain;    ///< Along the world's axes, in metres.
    float Scale, Yaw;
    int Index;
    uint32_t Hash;       ///< Picks the variant.

    PropSketch(PaletteMesh& mesh, const Prop& prop, int index, const Vec3& at)
        : Own{mesh, at, Euler(0, prop.Yaw, 0), prop.Scale}, Level{mesh, at, NoRotation, prop.Scale}, Plain{mesh, at}, Scale(prop.Scale),
          Yaw(prop.Yaw), Index(index), Hash(ArtHash::Of(index, static_cast<int>(prop.Kind), 3))
    {
    }

    PaletteMesh& Mesh() const { return Own.Mesh; }
    /// For a part that comes in numbers.
    uint32_t HashOf(int part, int salt) const { return ArtHash::Of(Index, part, salt); }
    /// A point `far` out, at an angle from the prop's front.
    ModelFrame Out(float degrees, float far, float y) const
    {
        const Quat turn = Euler(0, Yaw + degrees, 0);
        return {Own.Mesh, Own.At + turn * (Vec3(0, y, far) * Scale), turn, Scale};
    }
};

}
