#pragma once

#include <cstdint>

#include "base/Color.h"

namespace Zuvo::Games::Gloamforge
{

enum class CraftFx : uint8_t
{
    Dust,      ///< Cubes of the thing itself, falling.
    Debris,    ///< Larger ones that are thrown far and bounce.
    Puff,      ///< A slow cloud.
    Smoke,
    Sparks,    ///< These last three shine.
    Motes,
    Embers
};

/// Whatever flies about in small cubes for a moment.
namespace CraftParticles
{

/// `count` of them at once, around a point of the current world. Nothing where nobody looks.
void Emit(CraftFx fx, const Color& color, const Vec3& at, int count);

}

}
