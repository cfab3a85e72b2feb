#include "games/creative/controls/BuildGhost.h"

#include <algorithm>

#include "engine/world/World.h"
#include "games/creative/session/PlotSpace.h"
#include "platform/scenery/MeshMerge.h"
#include "platform/scenery/PrimitiveMeshes.h"
#include "platform/scenery/ZuvoMaterials.h"

namespace Zuvo::Games::Creative
{

using namespace Platform;

namespace
{

constexpr Color Fits{0.45f, 0.95f, 0.6f}, DoesNot{0.95f, 0.35f, 0.35f};
constexpr float Beam = 0.05f, Thread = 0.012f;    // metres thick
constexpr float CloseBy = 2.5f;                   // metres from the eye to the middle
constexpr float Around = 0.7f;                    // an eye that near along each axis looks out of the frame

std::vector<MeshMerge::Part> Outline(float thick)
{
    const float half = 0.46f + 0.5f * thick, side = 2.0f * half;    // the ground and the neighbours' walls hide none of it whole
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
    _threads = MeshMerge::Combine(Outline(Thread), materials, "BuildGhost");
    _beams = MeshMerge::Combine(Outline(Beam), materials, "BuildGhost");
    _edges = MeshMerge::Place(ghost, _beams, std::move(materials), false);
    _object = ghost;
    Hide();
}

BuildGhost::~BuildGhost()
{
    if (_object)
        _object->Destroy();
}

void BuildGhost::Show(const Int3& cell, int rot, bool allowed, const Vec3& eye)
{
    if (!_object)
        return;
    const Vec3 center = PlotSpace::CellCenter(cell), away = glm::abs(eye - center);
    _object->SetActive(std::max({away.x, away.y, away.z}) > Around);
    _object->SetLocalPose(center, AngleAxis(90.0f * static_cast<float>(rot), Up));
    _edges->Mesh = glm::length(away) < CloseBy ? _threads : _beams;
    _edges->SetColor(allowed ? Fits : DoesNot);
}

void BuildGhost::Hide()
{
    if (_object)
        _object->SetActive(false);
}

}
