#pragma once

#include <string_view>

#include "platform/avatar/AvatarCatalog.h"
#include "platform/avatar/AvatarMeshBuilder.h"
#include "platform/avatar/AvatarRig.h"

namespace Zuvo::Platform
{

/// Builds players, and zombies, from a description.
namespace AvatarFactory
{

/// A figure below `parent`, standing on its origin and facing its +z; any description will do. It is still: add an
/// `AvatarAnimator` to the rig's object. Without a display it is a bare rig. A zombie wears nothing of the description.
AvatarRig& Create(Object& parent, const AvatarConfig& cfg = {}, bool zombie = false);

/// Is there such a costume?
bool Dresses(std::string_view costume);

/// What such a figure is made of; nothing is shown.
AvatarMeshStats Measure(const AvatarConfig& cfg = {}, bool zombie = false);

}

}
