#include "games/scp/views/MazeView.h"

#include <fmt/format.h>

#include "engine/world/World.h"
#include "games/scp/views/LightPool.h"
#include "games/scp/views/PieceModel.h"
#include "platform/scenery/ZuvoMaterials.h"

namespace Zuvo::Games::Scp
{

using namespace Logic;
using namespace Platform;

MazeView::MazeView(SiteShell& shell) : _shell(shell)
{
    for (const MazeEntrance& entrance : shell.Map().Maze->Entrances)
        Build(entrance);
    if (auto pipes = shell.Builder().MazePipes())
        shell.Show(shell.Site(), std::move(pipes));
    SetGlass();
}

void MazeView::Build(const MazeEntrance& entrance)
{
    const float height = _shell.Height();
    const Vec3 door = _shell.Map().Doors[static_cast<size_t>(entrance.Door)].Center;
    Object& root = _shell.Site().AddChild(fmt::format("Cabinet {}", entrance.Id));
    root.SetLocalPose({door.x, 0.0f, door.z}, AngleAxis(entrance.Yaw, Up));

    Object& wall = root.AddChild("Plate");
    for (const float x : {-0.5f, 0.5f})
        _shell.Box(wall, "Half", {1.0f, height, 1.0f}, SiteSurface::RustWall, {x, height / 2, 0.0f});

    Object& doors = root.AddChild("Doors");
    _shell.Box(doors, "Frame", {2.1f, height - 2.0f, 0.12f}, SiteSurface::CabinetGreen, {0.0f, height / 2 + 1.0f, -0.44f});
    static constexpr Piece Bolt[] = {{Shape::Cube, 0xB8B4A8, {0.92f, 1.05f, -0.04f}, {0.05f, 0.22f, 0.03f}, Zero, 0.7f}};
    static constexpr Piece Hasp[] = {{Shape::Cube, 0xB8B4A8, {-0.9f, 1.05f, -0.04f}, {0.07f, 0.07f, 0.03f}, Zero, 0.7f}};
    static constexpr Piece Weight[] = {{Shape::Cube, 0x5C5F63, {0.62f, 0.08f, -0.95f}, {0.22f, 0.16f, 0.18f}, Zero, 0.5f}};
    const auto leaf = [&](const char* name, float side, std::span<const Piece> fitting)
    {
        Object& hinge = doors.AddChild(name);
        hinge.SetLocalPosition({side, 0.0f, -0.5f});
        _shell.Box(hinge, "Leaf", {1.0f, 2.0f, 0.05f}, SiteSurface::CabinetGreen, {-0.5f * side, 1.0f, 0.0f});
        PieceModel("Fitting", fitting).Show(hinge);
        return &hinge;
    };
    Object* const a = leaf("LeafA", -1.0f, Bolt);
    Object* const b = leaf("LeafB", 1.0f, Hasp);
    PieceModel("Weight", Weight).Show(doors);
    doors.SetActive(false);
    _cabinets.push_back({&entrance, &wall, &doors, a, b,
                         &AddLight(root, "StorageRoom", Color::Hex(0xF2EEE2), 6.0f, {0.0f, height - 0.5f, -2.0f})});
}

void MazeView::Update(const DoorViews& doors, float dt)
{
    for (Cabinet& cabinet : _cabinets)
    {
        const bool active = cabinet.Entrance->Id == _shell.Map().ActiveEntrance;
        if (cabinet.Doors->IsActiveSelf() != active)
        {
            cabinet.Doors->SetActive(active);
            cabinet.Wall->SetActive(!active);
            cabinet.Open = 0.0f;
        }
        cabinet.Room->Intensity = active ? 1.7f + 0.12f * std::sin(1.3f * static_cast<float>(Clock::Time())) : 0.0f;
        if (!active)
            continue;
        cabinet.Open = MoveTowards(cabinet.Open, doors.WantsOpen(cabinet.Entrance->Door) ? 1.0f : Ajar, 0.7f * dt);
        cabinet.LeafA->SetLocalRotation(AngleAxis(105.0f * cabinet.Open, Up));
        cabinet.LeafB->SetLocalRotation(AngleAxis(-105.0f * cabinet.Open, Up));
    }
}

void MazeView::SetGlass()
{
    const SiteMap& map = _shell.Map();
    FaceMesh& faces = _shell.Builder().Faces();
    for (const SiteCell& cell : map.Cells)
    {
        if (!cell.Glass || !_strewn.insert(cell.Index).second)
            continue;
        for (const SiteLamp& lamp : map.Lamps)
            for (uint32_t shard = 0; shard < 9 && lamp.Cell == cell.Index; ++shard)
            {
                uint32_t h = shard * 83492791u ^ static_cast<uint32_t>(RoundToInt(lamp.Position.x * 10.0f)) * 73856093u ^
                             static_cast<uint32_t>(RoundToInt(lamp.Position.z * 10.0f)) * 19349663u;
                h = (h ^ h >> 13) * 1540483477u;
                h ^= h >> 15;
                const auto share = [h](int from, uint32_t mask)
                { return static_cast<float>(h >> from & mask) / static_cast<float>(mask); };
                const Vec3 at(lamp.Position.x + (share(0, 255) - 0.5f) * 1.5f, 0.0f,
                              lamp.Position.z + (share(8, 255) - 0.5f) * 1.5f);
                const Vec3 half((share(16, 15) * 0.07f + 0.03f) / 2, 0.0f, (share(20, 15) * 0.05f + 0.02f) / 2);
                faces.Cuboid(at - half + Up * 0.002f, at + half + Up * 0.012f, SiteSurface::Pipe, FaceMesh::Caps::Top);
            }
        if (!faces.IsEmpty())
            _shell.Show(_shell.CellRoot(cell.Index), faces.Take(fmt::format("Glass {}", cell.Index))).Materials = {
                ZuvoMaterials::Lit(Color::Hex(0xB4CCD2), 0.95f)};
    }
}

void MazeView::AddChalk(int tile, uint8_t direction)
{
    const SiteMap& map = _shell.Map();
    if (tile < 0 || tile >= map.W * map.D || !_chalk.insert({tile, direction}).second)
        return;
    if (!_arrow)
    {
        FaceMesh& faces = _shell.Builder().Faces();
        const auto stroke = [&](Vec2 a, Vec2 b, Vec2 c, Vec2 d)
        {
            const auto flat = [](Vec2 p) { return Vec3(p.x, 0.0f, p.y); };
            faces.Quad(flat(a), flat(b), flat(c), flat(d), Up, SiteSurface::Pipe);
        };
        stroke({-0.05f, -0.36f}, {0.05f, -0.36f}, {0.05f, 0.1f}, {-0.05f, 0.1f});
        stroke({-0.22f, 0.1f}, {-0.13f, 0.07f}, {0.03f, 0.36f}, {-0.03f, 0.4f});
        stroke({0.13f, 0.07f}, {0.22f, 0.1f}, {0.03f, 0.4f}, {-0.03f, 0.36f});
        _arrow = faces.Take("Chalk arrow");
    }
    MeshRenderer& mark = _shell.Show(_shell.Site(), _arrow);
    mark.Materials = {ZuvoMaterials::Glow(Color::Hex(0xC6FFD2))};
    mark.Owner().SetLocalPose(map.CenterOf(tile) + Up * 0.014f, AngleAxis(90.0f * static_cast<float>(direction), Up));
}

}
