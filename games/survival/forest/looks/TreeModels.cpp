#include "games/survival/forest/looks/TreeModels.h"

#include <span>

#include "games/survival/forest/ForestColors.h"
#include "platform/scenery/ZuvoMaterials.h"

namespace Zuvo::Games::Survival
{

using namespace ForestColors;
using namespace Platform;

namespace
{

enum class Part : uint8_t { Crown, Wood };

/// As with the shared cone, base diameter and height are 1.
std::shared_ptr<Mesh> MakeSpike(uint32_t sides, bool hasBase)
{
    MeshData data;
    data.Clear();
    const auto rim = [&](uint32_t side) { return HeadingVector(360.0f * static_cast<float>(side % sides) / static_cast<float>(sides)) * 0.5f; };
    const auto face = [&](const Vec3& a, const Vec3& b, const Vec3& c)
    {
        for (const Vec3& corner : {a, b, c})
        {
            data.Triangles[0].push_back(static_cast<uint32_t>(data.Positions.size()));
            data.Positions.push_back(corner);
        }
    };
    for (uint32_t side = 0; side < sides; ++side)
        face(rim(side + 1), Up, rim(side));
    for (uint32_t side = 1; hasBase && side + 1 < sides; ++side)
        face(rim(0), rim(side + 1), rim(side));
    data.RecalculateNormals();
    return MakeMesh("Spike", std::move(data));
}

const std::shared_ptr<Mesh>& MeshOf(Part part)
{
    static const std::shared_ptr<Mesh> crown = MakeSpike(8, true), wood = MakeSpike(5, false);
    return part == Part::Crown ? crown : wood;
}

struct Spike
{
    Part Of;
    Color Tint;
    float Height;           ///< Metres from the ground to its base.
    float Width, Length;
    float Lean = 0, Heading = 0;
};

constexpr Spike Pines[] = {
    {Part::Wood, Bark, 0, 0.62f, 4.4f},
    {Part::Crown, Pine, 1.6f, 3.2f, 2.6f},
    {Part::Crown, PineDark, 3, 2.4f, 2.2f, 0, 22},
    {Part::Crown, Pine, 4.2f, 1.5f, 1.8f},
};
constexpr Spike SnowyPines[] = {
    {Part::Wood, Bark, 0, 0.62f, 4.4f},
    {Part::Crown, SnowPine, 1.6f, 3.2f, 2.6f},
    {Part::Crown, SnowPineDark, 3, 2.4f, 2.2f, 0, 22},
    {Part::Crown, SnowWhite, 4.2f, 1.5f, 1.8f},
};
/// The snow on its tip comes last.
constexpr Spike DeadTrees[] = {
    {Part::Wood, DeadBark, 0, 0.6f, 4.6f, 3},
    {Part::Wood, DeadBark, 1.7f, 0.16f, 1.6f, 55},
    {Part::Wood, DeadBark, 2.3f, 0.16f, 1.3f, 50, 120},
    {Part::Wood, DeadBark, 2.9f, 0.13f, 1.1f, 45, 240},
    {Part::Wood, SnowWhite, 3.25f, 0.36f, 1.4f, 3},
};
constexpr Spike Saplings[] = {{Part::Crown, Pine, 0.1f, 1.1f, 1.3f}, {Part::Crown, Color::Hex(0x2F5544), 0.7f, 0.7f, 1, 0, 22}};

std::span<const Spike> SpikesOf(TreeModels::TreeLook look)
{
    using TreeModels::TreeLook;
    switch (look)
    {
    case TreeLook::Pine: return Pines;
    case TreeLook::SnowyPine: return SnowyPines;
    case TreeLook::Dead: return std::span(DeadTrees).first(4);
    case TreeLook::SnowyDead: return DeadTrees;
    case TreeLook::Sapling: return Saplings;
    case TreeLook::Stump: break;
    }
    return {};
}

}

void TreeModels::Add(Scenery& scenery, TreeLook look, const Vec3& place, float heading, float size, bool canBeFelled)
{
    for (const Spike& spike : SpikesOf(look))
        scenery.Add(MeshOf(spike.Of), ZuvoMaterials::Lit(canBeFelled && spike.Tint == Bark ? LogEnd : spike.Tint), place + Up * (spike.Height * size),
                    Vec3(spike.Width, spike.Length, spike.Width) * size, Euler(spike.Lean, heading + spike.Heading, 0));
    if (look != TreeLook::Stump)
        return;
    scenery.Add(PrimitiveType::Cylinder, ZuvoMaterials::Lit(LogBark), place + Up * (0.35f * size), Vec3(0.45f, 0.35f, 0.45f) * size);
    scenery.Add(PrimitiveType::Cylinder, ZuvoMaterials::Lit(LogEnd), place + Up * (0.7035f * size), Vec3(0.405f, 0.007f, 0.405f) * size);
}

}
