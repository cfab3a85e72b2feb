/*
 * Draws a drifting disc in each gateway and hums at the nearest one. A gate is two cells high, and
 * its lower cell stands for it. FrontOf decides which way it faces, and the disc, the light's
 * place and the list of feet all rely on that answer. Changed marks the list as stale, and the
 * next Update rebuilds it.
 */
#include "games/gloamforge/views/details/Gates.h"

#include "games/gloamforge/blocks/atlas/BlockAtlas.h"
#include "platform/scenery/ZuvoMaterials.h"

namespace Zuvo::Games::Gloamforge
{

using namespace Logic;

namespace
{

std::optional<Cell> Toward(const Cell& from, const Cell& to)
{
    const int x = to.X - from.X, z = to.Z - from.Z;
    if (x == 0 && z == 0)
        return std::nullopt;
    // The longer way wins and a tie goes to x: 3 in x and -5 in z gives -1 in z.
    if (std::abs(x) >= std::abs(z))
        return Cell{x > 0 ? 1 : -1, 0, 0};
    return Cell{0, 0, z > 0 ? 1 : -1};
}

}

Gates::Gates(IslandView& view) : Gates(view, Platform::ZuvoMaterials::NewUnlitTextured(BlockAtlas::GateTexture())) {}

// One material serves both the mesh and _void, so moving its map in Update moves the discs. The
// base takes its copy before the pointer is moved away.
Gates::Gates(IslandView& view, std::shared_ptr<Material> material)
    : ModelBlocks(view, Block::Gateway, {"Far gates", {material}, false}),
      _void(std::move(material)),
      _hum(view.Root, "gate.hum", {.Reach = 8.0f, .Full = 2.0f})
{
}

std::optional<Cell> Gates::FrontOf(const StageWorld& gen, const Cell& feet)
{
    for (const GatewayPair& pair : gen.Gateways)
        for (const auto& [gate, exit] : {std::pair(pair.A, pair.OutA), std::pair(pair.B, pair.OutB)})
            if (const std::optional<Cell> front = Toward(feet, exit); gate == feet && front)
                return front;
    // Reached by gates in no pair, or with their exit straight above or below: the first side that
    // is open with a solid block opposite.
    for (const Cell& side : FlatSides)
        if (!gen.World.IsSolid(feet + side) && gen.World.IsSolid(feet.Offset(-side.X, 0, -side.Z)))
            return side;
    return std::nullopt;
}

Vec3 Gates::LightSpot(const Cell& feet) const
{
    const std::optional<Cell> front = FrontOf(View.Gen, feet);
    // The disc is 0.36 out from the middle, so the light hangs 0.54 in front of it.
    return front ? feet.Feet() + Up + WayOf(*front) * 0.9f : feet.Center();
}

void Gates::Changed(const Cell&, Block before, Block now)
{
    _counted &= before != Block::Gateway && now != Block::Gateway;
}

void Gates::Update()
{
    // Marked as counted first, then rebuilt once, however many gate cells changed since the last
    // update.
    if (!std::exchange(_counted, true))
    {
        _feet.clear();
        for (const Cell& cell : Cells())
            if (IsFeet(cell) && FrontOf(View.Gen, cell))
                _feet.push_back(cell);
        View.LightsChanged = true;
    }
    // After 1000 seconds the map has moved by 30 and 19 whole tiles, so starting over does not
    // show.
    const auto t = static_cast<float>(std::fmod(View.Now, 1000.0));
    _void->MapOffset = {Wrap(0.03f * t, 1.0f), Wrap(0.019f * t, 1.0f)};
    _hum.PlayNearest(_feet, View.Focus, View.Now, 0.35f);
}

void Gates::Paint(const Cell& cell, MeshData& mesh) const
{
    constexpr int Corners = 20;
    const std::optional<Cell> front = FrontOf(View.Gen, cell);
    if (!IsFeet(cell) || !front)
        return;
    // The center lies where the two cells meet. With a half height of 0.93 the disc reaches from
    // 0.07 to 1.93 above the feet.
    const Vec3 out = WayOf(*front), aside(-out.z, 0.0f, out.x), middle = cell.Feet() + Up + out * 0.36f;
    const float shift = 7.0f * CellHash(cell, 120);
    const auto first = static_cast<uint32_t>(mesh.Positions.size());
    const auto add = [&](const Vec3& point)
    {
        mesh.Positions.push_back(point);
        mesh.Normals.push_back(out);
        mesh.Uvs.emplace_back(glm::dot(point, aside) + shift, point.y + 0.6f * shift);
    };
    add(middle);
    for (int i = 0; i <= Corners; ++i)
    {
        const float turn = 2.0f * Pi * static_cast<float>(i) / Corners;
        add(middle + aside * (0.43f * std::cos(turn)) + Up * (0.93f * std::sin(turn)));
    }
    // A fan around the center at first. The rim has 21 points, the last on top of the first, so i
    // + 2 stays in range and closes the disc.
    for (uint32_t i = 0; i < Corners; ++i)
        mesh.Triangles[0].insert(mesh.Triangles[0].end(), {first, first + i + 2, first + i + 1});
}

}
