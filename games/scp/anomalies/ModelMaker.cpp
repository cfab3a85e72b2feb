/*
 * Turns lists of coloured parts into merged meshes and hangs them on a tree of joints. `Joint`
 * adds a child object, has `Merge` build its mesh the first time and takes it from a cache after
 * that. `Pair` calls it twice, the second time with a mirrored list.
 */
#include "games/scp/anomalies/ModelMaker.h"

#include <map>

#include "games/scp/anomalies/BlockMesh.h"
#include "platform/scenery/MeshMerge.h"
#include "platform/scenery/ZuvoMaterials.h"

namespace Zuvo::Games::Scp
{

using namespace Platform;

namespace
{

struct Merged
{
    std::shared_ptr<Mesh> Form;
    MeshMerge::MaterialList Materials;
};

Merged Merge(const PartList& parts, const std::string& name)
{
    std::vector<MeshMerge::Part> pieces;
    for (const Part& part : parts)
    {
        // A box gets its size from `Carve` and isn't scaled again, which would stretch its cut
        // edges. Other shapes are scaled to size.
        const bool box = !part.Form;
        pieces.push_back({box ? BlockMesh().Carve(Zero, part.Size, part.Taper).ToMesh(name) : part.Form, part.Look.Surface(),
                          Compose(part.At, Euler(part.Turn), box ? One : part.Size)});
    }
    Merged merged;
    merged.Form = MeshMerge::Combine(pieces, merged.Materials, name);
    return merged;
}

PartList Mirrored(PartList parts)
{
    for (Part& part : parts)
    {
        part.At.x = -part.At.x;
        // A mirror across x keeps the turn about x and reverses the other two. A part's own `Form`
        // isn't mirrored.
        part.Turn *= Vec3(1, -1, -1);
    }
    return parts;
}

}

const std::shared_ptr<Material>& Paint::Surface() const
{
    if (Smoothness == Platform::Glows)
        return MaterialOf(Tint, Smoothness);
    // Anomalies are met by flashlight, from near: what is pale would burn out, and its face with it
    const auto dim = [](float c) { return c * (1.0f - 0.45f * c); };
    // Dimming grows with brightness: 1 becomes 0.55, but 0.1 only 0.0955.
    const Color c = Color::Hex(Tint);
    return ZuvoMaterials::Lit({dim(c.R), dim(c.G), dim(c.B)}, Smoothness);
}

Part Part::Ball(Paint look, const Vec3& at, const Vec3& size) { return {look, at, size, Zero, 0.0f, MeshOf(Shape::Ball)}; }

Part Part::Spike(Paint look, const Vec3& at, const Vec3& size, const Vec3& turn)
{
    return {look, at, size, turn, 0.0f, MeshOf(Shape::Cone)};
}

Part Part::Disc(Paint look, const Vec3& at, const Vec3& size, const Vec3& turn)
{
    return {look, at, size, turn, 0.0f, MeshOf(Shape::Cylinder)};
}

Part Part::Of(Paint look, std::shared_ptr<Mesh> form, const Vec3& at, const Vec3& turn)
{
    return {look, at, One, turn, 0.0f, std::move(form)};
}

void AddFingers(PartList& to, Paint look, const Vec3& at, int count, float apart, const Vec3& size)
{
    for (int i = 0; i < count; ++i)
    {
        // Counts from the middle: four fingers get −1.5, −0.5, 0.5 and 1.5, which spaces them
        // along z and fans them out.
        const float side = static_cast<float>(i) - static_cast<float>(count - 1) * 0.5f;
        // Bent forward a little: they are about to reach for something
        to.push_back({look, at + Vec3(0.0f, -size.y * 0.5f, side * apart), size, {-8.0f * side, 0, -4}, -0.6f});
    }
}

Object* ModelMaker::Joint(Object* on, std::string name, const Vec3& at, const PartList& parts, const Vec3& turn)
{
    static std::map<std::string, Merged> made;
    // The number tells joints of one name apart. Whoever comes first under a key decides the mesh,
    // so later parts under it are ignored. Built before `name` is moved away.
    const std::string key = Root->Name + "/" + std::to_string(_count++) + " " + name;
    Object& joint = on->AddChild(std::move(name));
    joint.SetLocalPose(at, Euler(turn));
    if (parts.empty())
        return &joint;
    auto known = made.find(key);
    if (known == made.end())
        known = made.emplace(key, Merge(parts, key)).first;
    MeshMerge::Place(joint, known->second.Form, known->second.Materials, _shadows);
    return &joint;
}

std::pair<Object*, Object*> ModelMaker::Pair(Object* on, const std::string& name, const Vec3& at, const PartList& parts,
                                             const Vec3& turn)
{
    // Left must come first, in its own statement, as each call takes the next number for its key.
    Object* const left = Joint(on, name + "L", at, parts, turn);
    return {left, Joint(on, name + "R", at * Vec3(-1, 1, 1), Mirrored(parts), turn * Vec3(1, -1, -1))};
}

}
