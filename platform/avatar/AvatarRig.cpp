/*
 * Puts one material on every renderer of a figure, each keeping its slot count, at least one.
 */
#include "platform/avatar/AvatarRig.h"

#include <algorithm>

namespace Zuvo::Platform
{

void AvatarRig::SetMaterial(const std::shared_ptr<Material>& material)
{
    Owner().ForEach<Renderer>([&](Renderer& renderer)
                              { renderer.Materials.assign(std::max<size_t>(1, renderer.Materials.size()), material); });
}

}
