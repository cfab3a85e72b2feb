#pragma once

#include <string>

#include "engine/world/Object.h"

/// What stops players and cameras, the same on server and clients. Nobody sees these by themselves.
namespace Zuvo::Platform::Solids
{

Object& Box(Object& parent, std::string name, const Vec3& center, const Vec3& size, const Quat& rotation = NoRotation);
/// Upright, standing on its foot.
Object& Post(Object& parent, std::string name, const Vec3& foot, float radius, float height);

}
