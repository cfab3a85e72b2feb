#include "platform/scenery/Build.h"

#include "engine/device/Device.h"
#include "platform/core/LaunchArgs.h"

namespace Zuvo::Platform
{

Object& Build::Part(Object& parent, std::string name, std::shared_ptr<Mesh> mesh, std::shared_ptr<Material> material,
                    const Vec3& localPosition, const Vec3& localScale, const Quat& localRotation)
{
    Object& part = parent.AddChild(std::move(name));
    part.SetLocalPose(localPosition, localRotation);
    part.SetLocalScale(localScale);
    part.Add<MeshRenderer>(std::move(mesh), std::move(material));
    return part;
}

Object& Build::Part(Object& parent, std::string name, PrimitiveType type, std::shared_ptr<Material> material, const Vec3& localPosition,
                    const Vec3& localScale, const Quat& localRotation)
{
    return Part(parent, std::move(name), PrimitiveMeshes::Get(type), std::move(material), localPosition, localScale, localRotation);
}

bool Build::Headless()
{
    return Device::Headless() || NoWorldVisuals();
}

bool Build::NoWorldVisuals()
{
    static const bool none = LaunchArgs::Has("-zuvo-no3d");
    return none;
}

}
