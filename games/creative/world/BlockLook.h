#pragma once

#include <functional>
#include <string_view>

#include "base/Color.h"
#include "platform/scenery/Scenery.h"

/// How each kind of block looks.
namespace Zuvo::Games::Creative::BlockLook
{

/// The colour of a kind as a whole, also for its button. Magenta for a kind that nobody drew.
Color ColorOf(std::string_view kind);

/// Fills its cell, so that nobody sees what touches it.
bool IsSolid(std::string_view kind);
bool IsGlass(std::string_view kind);
bool Shines(std::string_view kind);
/// Turned, it looks different.
bool HasFront(std::string_view kind);

/// What blocks are made of. Detail lies so close to the body that only the body needs a shadow; glass is drawn after all else.
struct BlockParts
{
    Platform::Scenery Body, Detail, Glass;

    /// Once: it is empty afterwards.
    void ShowOn(Object& object);
};

/// Whether a neighbour hides the block's face to that side.
using Covered = std::function<bool(const Int3& side)>;
/// A block around a middle, turned by quarters.
void Add(BlockParts& parts, std::string_view kind, const Vec3& center, int rot, const Covered& covered);

/// A single one on an object, seen from all sides.
void Dress(Object& object, std::string_view kind);

}
