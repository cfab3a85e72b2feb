#pragma once

#include <cstdint>
#include <string_view>

namespace Zuvo
{

/// A set of layers, one bit each.
using LayerMask = uint32_t;

/// What kinds of things there are to collide with. An object names its layer by index, queries take a mask.
namespace Layers
{

inline constexpr LayerMask All = ~0u;

/// 0, the default layer, for a name that doesn't exist. That layer is solid: a misspelt name makes a wall for every sight line.
int Find(std::string_view name);
constexpr LayerMask Only(int layer) { return LayerMask{1} << layer; }

/// Whether characters on one layer are stopped by colliders on the other. At first all are; queries only heed their mask.
bool Collide(int a, int b);
void SetColliding(int a, int b, bool colliding);

}

}
