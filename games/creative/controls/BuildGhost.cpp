#include "games/creative/controls/BuildGhost.h"

#include "engine/world/World.h"
#include "games/creative/PlotSpace.h"
#include "platform/scenery/MeshMerge.h"
#include "platform/scenery/PrimitiveMeshes.h"
#include "platform/scenery/ZuvoMaterials.h"

namespace Zuvo::Games::Creative
{

using namespace Platform;

namespace
{

constexpr Color Fits{0.45f, 0.95f, 0.6f}, DoesNot{0.95f, 0.35f, 0.35f};

std::vector<MeshMerge::Part> Outline()
{
    constexpr float half = 0.51f, side = 1.02f, thick = 0.05f;
    std::vector<MeshMerge::Part> parts;
    const auto add = [&](const Vec3& center, const Vec3& size)
    { parts.push_back({PrimitiveMeshes::Get(PrimitiveType::Cube), ZuvoMaterials::Glow(White), Compose(center, NoRotation, size), false}); };
    for (const float a : {-half, half})
        for (const float b : {-half, half})
        {
            add({0, a, b}, {side, thick, thick});
            add({a, 0, b}, {thick, side, thick});
            add({a, b, 0}, {thick, thick, side});
        }
    add({0, half, 0.32f}, {0.16f, thick, 0.36f});
    return parts;
}

}

BuildGhost::BuildGhost(World& world)
{
    Object& ghost = world.Create("BuildGhost");
    MeshMerge::MaterialList materials;
    auto mesh = MeshMerge::Combine(Outline(), materials, "BuildGhost");
    _edges = MeshMerge::Place(ghost, std::move(mesh), std::move(materials), false);
    _object = ghost;
    Hide();
}

BuildGhost::~BuildGhost()
{
    if (_object)
        _object->Destroy();
}

void BuildGhost::Show(const Int3& cell, int rot, bool allowed)
{
    if (!_object)
        return;
    _object->SetActive(true);
    _object->SetLocalPose(PlotSpace::CellCenter(cell), AngleAxis(90.0f * static_cast<float>(rot), Up));
    _edges->SetColor(allowed ? Fits : DoesNot);
}

void BuildGhost::Hide()
{
    if (_object)
        _object->SetActive(false);
}

}
