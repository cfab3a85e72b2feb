#include "games/quillnap/creatures/Creature.h"

#include "platform/scenery/ZuvoMaterials.h"

namespace Zuvo::Games::Quillnap
{

Creature::Creature(Object& parent, std::string name) : Root(parent.AddChild(std::move(name))), Model(Root->AddChild("Model")) {}

Creature::~Creature()
{
    if (Root)
        Root->Destroy();
}

void Creature::Show(bool on)
{
    if (Root && Root->IsActiveSelf() != on)
        Root->SetActive(on);
}

void Creature::Wear(RigBuilder& b, const Bounds& reach, const MaterialPtr& eyes, const MaterialPtr& tips)
{
    Bones = b.Bones;
    Legs = b.Legs;
    Eyelids = b.Eyelids;
    Skin = b.Skin(reach, eyes, tips);
}

void Creature::Turn(int bone, float pitch, float yaw, float roll) const
{
    if (bone < static_cast<int>(Bones.size()) && Bones[bone])
        Bones[bone]->SetLocalRotation(Euler(pitch, yaw, roll));
}

void Creature::Scale(int bone, const Vec3& scale) const
{
    if (bone < static_cast<int>(Bones.size()) && Bones[bone])
        Bones[bone]->SetLocalScale(scale);
}

void Creature::OpenEyes(float wide) const
{
    for (const int eye : Eyelids)
        Scale(eye, {1, std::max(wide, 0.1f), 1});
}

void Creature::Hold(float height, float pitch, float yaw, float roll) const
{
    if (Model)
        Model->SetLocalPose({0, height, 0}, Euler(pitch, yaw, roll));
}

Vec3 Creature::PointOf(int bone, const Vec3& point, float otherwise) const
{
    if (bone >= 0 && bone < static_cast<int>(Bones.size()) && Bones[bone])
        return TransformPoint(Bones[bone]->LocalToWorld(), point);
    return Root ? Root->Position() + Up * otherwise : Zero;
}

Mat4 Creature::PlaceOf(int bone) const
{
    return bone >= 0 && bone < static_cast<int>(Bones.size()) && Bones[bone] ? Bones[bone]->LocalToWorld() : Mat4(1.0f);
}

MaterialPtr NewLight(std::string name, const Color& color)
{
    auto light = std::make_shared<Material>(*Platform::ZuvoMaterials::Glow(color));
    light->Name = std::move(name);
    return light;
}

}
