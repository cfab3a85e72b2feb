#include "platform/scenery/Solids.h"

#include "engine/physics/Collider.h"
#include "platform/core/ZuvoLayers.h"

namespace Zuvo::Platform
{

namespace
{

Object& Make(Object& parent, std::string name, const Vec3& position, const Quat& rotation)
{
    Object& solid = parent.AddChild(std::move(name));
    solid.SetLayer(ZuvoLayers::World());
    solid.SetLocalPose(position, rotation);
    return solid;
}

}

Object& Solids::Box(Object& parent, std::string name, const Vec3& center, const Vec3& size, const Quat& rotation)
{
    Object& solid = Make(parent, std::move(name), center, rotation);
    solid.Add<BoxCollider>(size);
    return solid;
}

Object& Solids::Post(Object& parent, std::string name, const Vec3& foot, float radius, float height)
{
    Object& solid = Make(parent, std::move(name), foot, NoRotation);
    solid.Add<CapsuleCollider>(radius, height, Up * (height / 2));
    return solid;
}

}
