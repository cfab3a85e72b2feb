#pragma once

#include "base/Color.h"

namespace Zuvo
{
class Object;
}

namespace Zuvo::App
{

/// The shine around a light, so many metres across. Always faces whoever looks.
Object& AddHalo(Object& place, const Vec3& position, float size, const Color& color);

}
