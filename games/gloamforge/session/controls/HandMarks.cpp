#include "games/gloamforge/session/controls/HandMarks.h"

#include "engine/world/World.h"
#include "platform/core/MeshMerge.h"
#include "platform/core/PrimitiveMeshes.h"
#include "platform/core/ZuvoMaterials.h"

namespace Zuvo::Games::Gloamforge
{

using namespace Platform;

namespace
{

constexpr Color Aims{0.92f, 0.95f, 1.0f}, Digs{1.0f, 0.62f, 0.3f}, Warm{1.0f, 0.85f, 0.62f};

/// The twelve edges of a block.
std::vector<MeshMerge::Part> Edges()
{
    constexpr float Half = 0.505f, Length = 1.01f, Thick = 0.035f;
    std::vector<MeshMerge::Part> edges;
    for (int axis = 0; axis < 3; ++axis)
        for (const float a : {-Half, Half})
            for (const float b : {-Half, Half})
            {
                Vec3 center(0.0f), size(Thick);
                center[(axis + 1) % 3] = a;
                center[(axis + 2) % 3] = b;
                size[axis] = Length;
                edges.push_back({PrimitiveMeshes::Get(PrimitiveType::Cube), ZuvoMaterials::Glow(White), Compose(center, NoRotation, size), false});
            }
    return edges;
}

}

HandMarks::HandMarks(Object& player)
{
    Object& box = player.InWorld().Create("AimGhost");
    MeshMerge::MaterialList materials;
    auto mesh = MeshMerge::Combine(Edges(), materials, "AimGhost");
    _edges = MeshMerge::Place(box, std::move(mesh), std::move(materials), false);
    _box = box;
    box.SetActive(false);

    Object& lamp = player.AddChild("NightGlow");
    lamp.SetLocalPosition({0.0f, 1.7f, 0.2f});
    Light& glow = lamp.Add<Light>();
    glow.Tint = Warm;
    glow.Range = 4.2f;
    glow.Intensity = 0.0f;
    _glow = glow;
}

HandMarks::~HandMarks()
{
    if (_box)
        _box->Destroy();
}

void HandMarks::Outline(const std::optional<Logic::Cell>& cell, float dug)
{
    constexpr float ClosesIn = 0.12f;    // never into the block, where nobody would see it
    if (!_box)
        return;
    _box->SetActive(cell.has_value());
    if (!cell)
        return;
    _box->SetPosition(cell->Center());
    _box->SetLocalScale(Vec3(dug > 0.0f ? 1.0f + ClosesIn * (1.0f - dug) : 1.0f));
    _edges->SetColor(dug > 0.0f ? Digs : Aims);
}

void HandMarks::Glow(float darkness, float dt)
{
    constexpr float AtNight = 0.55f;
    if (_glow)
        _glow->Intensity = MoveTowards(_glow->Intensity, AtNight * darkness, dt);
}

}
