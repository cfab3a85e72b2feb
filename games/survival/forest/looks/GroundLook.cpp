/*
 * Makes the forest floor and the low growth on it: tiled ground, trodden paths, a field of snow,
 * and scattered tufts, ferns, pebbles and bushes. Meshes are computed corner by corner, and the
 * flat ones go through Finish, which ties their picture to their coordinates. The flat layers lie
 * a centimetre or two apart in a fixed order, from ground through worn edge and bare earth to
 * snow. Plants are scattered by drawing random places and asking Wilds about each. Random numbers
 * start from given seeds, so the same forest gets the same floor again.
 */
#include <array>

#include "base/Random.h"
#include "games/survival/forest/ForestColors.h"
#include "games/survival/forest/looks/ForestLooks.h"
#include "games/survival/forest/looks/TreeModels.h"
#include "games/survival/logic/forest/ForestPlacement.h"
#include "games/survival/logic/forest/PondPlan.h"
#include "games/survival/logic/forest/SnowPlan.h"
#include "platform/scenery/Build.h"
#include "platform/scenery/ZuvoMaterials.h"

// What one walks on, and what grows too low to be in the way.
namespace Zuvo::Games::Survival
{

using namespace Platform;
using namespace ForestColors;

namespace
{

constexpr float Seen = 1.2f * SurvivalLayout::HalfSize;    // metres from the middle: nobody gets to the edge

// Each piece of ground is lit by the few lamps nearest to it, so it may not be large.
constexpr float TileSize = 48, PictureSize = 12;

/// What a floor is strewn with.
struct FloorColors
{
    Color Base, Light, Dark, Litter;
};
constexpr FloorColors Woods{ForestColors::Ground, Color::Hex(0x374A34), Color::Hex(0x2A322A), Color::Hex(0x4B4632)};
constexpr FloorColors Snow{Color::Hex(0x9DADBE), Color::Hex(0xA9B8C6), Color::Hex(0x90A2B8), Color::Hex(0xBAC6D2)};
constexpr FloorColors Earth{Path, Color::Hex(0x554A38), Color::Hex(0x40382D), Color::Hex(0x6B5E48)};

/// Seamless at all edges.
std::shared_ptr<Texture> PaintFloor(const FloorColors& colors)
{
    constexpr int Side = 256;
    // Blends the noise with itself, shifted by one whole picture. At u = 0 the result is at(0, v),
    // and at u = 1 it is at(1 - 1, v), the same value, so opposite edges meet. The same goes for
    // v.
    const auto noise = [](float u, float v, float grain)
    {
        const auto at = [&](float x, float y) { return Noise(x * grain + 3.7f, y * grain + 9.1f); };
        return Lerp(Lerp(at(u, v), at(u - 1, v), u), Lerp(at(u, v - 1), at(u - 1, v - 1), u), v);
    };
    Random random(7);
    Picture picture(Side, Side);
    for (int y = 0; y < Side; ++y)
        for (int x = 0; x < Side; ++x)
        {
            const float u = (static_cast<float>(x) + 0.5f) / Side, v = (static_cast<float>(y) + 0.5f) / Side;
            const float patch = noise(u, v, 6), detail = noise(v, u, 23);
            // A patch value of 0.5 keeps the base colour; 0.6 asks for 0.4 of Light, and 0.4 asks
            // for as much of Dark.
            Color color = Lerp(colors.Base, colors.Light, (patch - 0.5f) * 4);
            color = Lerp(color, colors.Dark, (0.5f - patch) * 4);
            // The chance of litter grows with the fine noise, so it gathers in places: a detail of
            // 0.5 gives 12 percent of the pixels, which then take 55 percent of the litter's
            // colour.
            color = Lerp(color, colors.Litter, random.NextFloat() < 0.07f + 0.1f * detail ? 0.55f : 0.0f);
            picture.At(x, y) = Color32((color * (0.86f + 0.28f * detail + random.Range(-0.07f, 0.07f))).WithAlpha(1));
        }
    return MakeTexture("Floor", std::move(picture), {.Filter = TextureFilter::Trilinear, .Mips = true, .Anisotropy = 2});
}

/// Flat ground whose picture goes on from one piece to the next.
std::shared_ptr<Mesh> Finish(MeshData data)
{
    data.Normals.assign(data.Positions.size(), Up);
    // Taking the picture from x and z repeats it every 12 metres whatever the mesh: a corner at x
    // = 18 gets 1.5. It lines up with its neighbours as long as the mesh is placed without a
    // sideways shift, as paths and snow are.
    for (const Vec3& corner : data.Positions)
        data.Uvs.push_back(Vec2(corner.x, corner.z) / PictureSize);
    return MakeMesh("Floor", std::move(data));
}

/// Five blades that are seen from both sides and take the light of the ground they stand on.
std::shared_ptr<Mesh> MakeTuft(float width, float lean)
{
    MeshData data;
    data.Clear();
    for (int blade = 0; blade < 5; ++blade)
    {
        // A blade is a single triangle with two feet near the middle and a tip leaning outwards;
        // the tips alternate between 0.75 and 1 in height.
        const Vec3 out = HeadingVector(72.0f * static_cast<float>(blade)), across = HeadingVector(72.0f * static_cast<float>(blade) + 90) * width;
        const auto first = static_cast<uint32_t>(data.Positions.size());
        data.Positions.insert(data.Positions.end(), {out * 0.08f - across, out * 0.08f + across, out * lean + Up * (blade % 2 ? 1.0f : 0.75f)});
        data.Normals.insert(data.Normals.end(), 3, Up);
        data.Triangles[0].insert(data.Triangles[0].end(), {first, first + 1, first + 2});
    }
    return MakeMesh("Tuft", std::move(data));
}

/// Six faces above the ground.
std::shared_ptr<Mesh> MakePebble()
{
    MeshData data;
    data.Clear();
    const auto rim = [](int side) { return HeadingVector(60.0f * static_cast<float>(side)) * (side % 2 ? 0.5f : 0.42f); };
    // Corners are repeated for each face instead of shared, which keeps the recalculated normals
    // flat. There is no underside.
    for (int side = 0; side < 6; ++side)
        for (const Vec3& corner : {rim((side + 1) % 6), Vec3(0.08f, 0.5f, 0.05f), rim(side)})
        {
            data.Triangles[0].push_back(static_cast<uint32_t>(data.Positions.size()));
            data.Positions.push_back(corner);
        }
    data.RecalculateNormals();
    return MakeMesh("Pebble", std::move(data));
}

std::shared_ptr<Material> Blades(uint32_t tint)
{
    auto material = MakeMaterial("Blades", Shader::Lit, Color::Hex(tint));
    material->Smoothness = 0;
    material->Hidden = HiddenFaces::None;
    return material;
}

/// Trodden ground along a line, with edges that wander.
std::shared_ptr<Mesh> MakePath(const Vec3& to, float half, uint64_t seed)
{
    constexpr float Step = 1.3f;
    Random random(seed);
    // Paths start at the origin, so the target must lie well away from it: both the direction and
    // the share of the way are divided by a measure of its distance.
    const Vec3 way = Normalize(to), across(way.z, 0, -way.x);
    // A target 13 metres away gives 10 steps, and with them 11 pairs of corners and 20 triangles.
    const int steps = RoundToInt(glm::length(to) / Step);
    MeshData data;
    data.Clear();
    for (int i = 0; i <= steps; ++i)
        for (const float side : {-1.0f, 1.0f})
            data.Positions.push_back(to * (static_cast<float>(i) / static_cast<float>(steps)) +
                                     across * (side * (half + random.Range(-0.25f, 0.3f))));
    for (uint32_t i = 0; i < static_cast<uint32_t>(steps); ++i)
        data.Triangles[0].insert(data.Triangles[0].end(), {2 * i, 2 * i + 2, 2 * i + 1, 2 * i + 1, 2 * i + 2, 2 * i + 3});
    return Finish(std::move(data));
}

/// Nothing grows where people walk, live or swim.
class Wilds
{
public:
    // Ponds and shrine are worked out once from the seed, because AreFree is asked about thousands
    // of places.
    explicit Wilds(const SurvivalWorldBuilder& forest) : _ponds(PondPlan::For(forest.Seed())), _shrine(ShrinePlan::For(forest.Seed()))
    {
        for (const ScoutDen& den : forest.Dens())
            _dens.push_back(den.Center);
    }

    bool AreFree(const Vec3& at) const
    {
        // The 9.5 metres clear the round yard of AddPaths, whose rim reaches 9.075 + 0.35 at most.
        // Three quarters of the shrine's size is slightly more than half its diagonal, about 0.71,
        // so its corners stay free whichever way it is turned.
        return glm::length(at) > 9.5f && !PondPlan::Near(_ponds, at, 0.4f) && !ForestLayout::NearDen(at, _dens, -3) &&
               Platform::Logic::Flat::DistanceXZ(at, _shrine.Center) > ShrinePlan::Size * 0.75f &&
               std::ranges::none_of(SurvivalLayout::Buildings(), [&](const BuildingSpec& house) { return house.Contains(at, 0.4f); });
    }

private:
    std::vector<PondSpec> _ponds;
    ShrineSpec _shrine;
    std::vector<Vec3> _dens;
};

}

const std::shared_ptr<Mesh>& ForestLooks::Boulder()
{
    static const std::shared_ptr<Mesh> boulder = []
    {
        const MeshData& round = PrimitiveMeshes::LowSphere()->Data();
        MeshData data;
        data.Clear();
        // Gives each triangle three corners of its own, because shared ones would get averaged
        // normals and make the ball look smooth.
        for (const uint32_t corner : round.Triangles[0])
        {
            data.Triangles[0].push_back(static_cast<uint32_t>(data.Positions.size()));
            data.Positions.push_back(round.Positions[corner]);
        }
        data.RecalculateNormals();
        return MakeMesh("Boulder", std::move(data));
    }();
    return boulder;
}

std::shared_ptr<Mesh> ForestLooks::Patch(float radius, uint64_t seed)
{
    constexpr uint32_t Sides = 56;
    Random random(seed);
    MeshData data;
    data.Clear();
    data.Positions.push_back(Zero);
    for (uint32_t i = 0; i < Sides; ++i)
    {
        data.Positions.push_back(HeadingVector(360.0f * static_cast<float>(i) / Sides) * (radius + random.Range(-0.35f, 0.35f)));
        // Corner 0 is the middle, so the rim counts from 1. The remainder closes the ring: the
        // last triangle joins corner 56 to corner 1.
        data.Triangles[0].insert(data.Triangles[0].end(), {0, i + 1, (i + 1) % Sides + 1});
    }
    return Finish(std::move(data));
}

void ForestLooks::ShowGround(Object& root)
{
    auto floor = ZuvoMaterials::NewLitTextured(PaintFloor(Woods), 0.05f);
    // 48 / 12 repeats the picture four times across a tile, which matches the 12 metres used by
    // Finish.
    floor->MapScale = Vec2(TileSize / PictureSize);
    const auto tiles = static_cast<int>(Seen / TileSize);
    for (int z = -tiles; z <= tiles; ++z)
        for (int x = -tiles; x <= tiles; ++x)
        {
            Object& tile = Build::Part(root, "Ground", PrimitiveType::Plane, floor, Vec3(x, 0, z) * TileSize, Vec3(TileSize / 10));
            tile.Get<MeshRenderer>()->Casting = ShadowCasting::Off;
        }
}

/// A worn edge below, bare earth above.
void ForestLooks::AddPaths(Scenery& scenery)
{
    namespace Map = SurvivalLayout;
    const struct
    {
        Color Tint;
        float Wider, Height;
    } layers[] = {{Color(0.8f, 0.93f, 0.82f), 0.45f, 0.012f}, {White, 0, 0.026f}};
    const auto earth = PaintFloor(Earth);
    for (const auto& layer : layers)
    {
        const auto dirt = ZuvoMaterials::NewLitTextured(earth, 0.05f);
        dirt->BaseColor = layer.Tint;
        // Counting starts anew for each layer, so a target gets the same seed in both and the two
        // strips wander alike. The worn edge therefore shows 0.45 metres on either side all along.
        uint64_t seed = 0;
        for (const Vec3& target : {Map::RadioTower, Map::LakeCabin, Map::RangerTower, Map::OldTruck, Map::AbandonedBus, Map::Graveyard,
                                   Map::AbandonedCamp, Map::RangerCamp, Map::MediumCabin().Center})
        {
            ++seed;
            scenery.Add(MakePath(target, 1.3f + layer.Wider, seed), dirt, Up * (layer.Height + 0.001f * static_cast<float>(seed)));
        }
        // Paths lie 0.001 to 0.009 above their layer's height and the yard 0.011, so no two share
        // a height where they meet. The lower layer ends at 0.023, below the upper one's first
        // path at 0.027.
        scenery.Add(Patch(8.4f + 1.5f * layer.Wider, seed), dirt, Up * (layer.Height + 0.011f));
    }
}

/// A wedge whose edges are drifts.
void ForestLooks::AddSnow(Scenery& scenery)
{
    constexpr int Steps = 28;
    Random random(3);
    MeshData data;
    data.Clear();
    for (int i = 0; i <= Steps; ++i)
    {
        // Sweeps from minus to plus the half angle: step 0 gives -1, step 14 gives 0 and step 28
        // gives 1.
        const Vec3 way = HeadingVector(SnowPlan::Bearing() + SnowPlan::HalfAngle * (2.0f * static_cast<float>(i) / Steps - 1));
        // A height of 0.045 keeps the snow above the highest bare earth, at 0.037.
        for (const float away : {SnowPlan::From + random.Range(-3.0f, 3.0f), 1.45f * SurvivalLayout::HalfSize})
            data.Positions.push_back(way * away + Up * 0.045f);
    }
    for (uint32_t i = 0; i < Steps; ++i)
        data.Triangles[0].insert(data.Triangles[0].end(), {2 * i, 2 * i + 1, 2 * i + 2, 2 * i + 2, 2 * i + 1, 2 * i + 3});
    scenery.Add(Finish(std::move(data)), ZuvoMaterials::NewLitTextured(PaintFloor(Snow), 0.3f), Zero);
}

void ForestLooks::AddUndergrowth(Scenery& scenery, Scenery& grass, const SurvivalWorldBuilder& forest)
{
    // These are tries: places that Wilds turns down, and most of those in snow, stay empty.
    constexpr int Plants = 9000;
    const auto tuft = MakeTuft(0.035f, 0.3f), fern = MakeTuft(0.11f, 0.75f), pebble = MakePebble();
    const std::array tuftTints{Blades(0x46603A), Blades(0x5B6A3C)};
    const std::array fernTints{Blades(0x35573A), Blades(0x2C4A38)};
    const auto &stone = ZuvoMaterials::Lit(StoneDark), &leaves = ZuvoMaterials::Lit(Color::Hex(0x2C4A35)), &snow = ZuvoMaterials::Lit(SnowPine);
    const Wilds wilds(forest);
    Random random(forest.Seed());
    for (int i = 0; i < Plants; ++i)
    {
        const Vec3 place = Vec3(random.Range(-1.0f, 1.0f), 0, random.Range(-1.0f, 1.0f)) * SurvivalLayout::HalfSize;
        // All draws are made before the place is tested, so one that is turned down does not shift
        // the numbers of those after it.
        const float kind = random.NextFloat(), size = random.Range(0.7f, 1.3f), heading = random.Range(0.0f, 360.0f);
        const Quat turn = AngleAxis(heading, Up);
        if (!wilds.AreFree(place))
            continue;
        const auto tint = static_cast<size_t>(i % 2);
        // In snow, 12 percent of the places get a pebble and the rest nothing. Elsewhere the
        // limits give 5 percent saplings, 3 bushes, 8 stones, 50 grass and 34 ferns.
        if (SnowPlan::Contains(place))
            kind < 0.12f ? scenery.Add(pebble, snow, place, Vec3(1.4f, 0.5f, 1.1f) * size, turn) : void();
        else if (kind < 0.05f)
            TreeModels::Add(scenery, TreeModels::TreeLook::Sapling, place, heading, size);
        else if (kind < 0.08f)
            scenery.Add(Boulder(), leaves, place + Up * 0.2f, Vec3(1.3f, 0.85f, 1.1f) * size, turn);
        else if (kind < 0.16f)
            scenery.Add(pebble, stone, place, Vec3(0.45f, 0.3f, 0.36f) * size, turn);
        else if (kind < 0.66f)
            grass.Add(tuft, tuftTints[tint], place, Vec3(0.9f, 0.42f, 0.9f) * size, turn);
        else
            grass.Add(fern, fernTints[tint], place, Vec3(0.95f, 0.5f, 0.95f) * size, turn);
    }
}

}
