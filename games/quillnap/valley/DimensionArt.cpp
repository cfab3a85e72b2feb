#include "games/quillnap/valley/DimensionArt.h"

#include "games/quillnap/art/ArtHash.h"
#include "games/quillnap/logic/map/DimensionLayout.h"
#include "games/quillnap/logic/map/Spaces.h"

namespace Zuvo::Games::Quillnap
{

namespace
{

const Vec3 MoonDirection = Euler(-21, 16, 0) * Forward;

struct AirRow
{
    float Z;
    uint32_t Fog, Ambient;
};
/// The plaza, the three biomes and what lies behind them.
constexpr AirRow AirTable[] = {
    {40, 0x3A3064, 0x8478AE}, {185, 0x36345A, 0x827EB0}, {385, 0x2A4846, 0x709A90}, {585, 0x3A2C56, 0x8A74B0}, {700, 0x32264A, 0x7C6AA6}};

Air ToAir(uint32_t fog, uint32_t ambient) { return {Color::Hex(fog), Color::Hex(ambient)}; }

Air AirAt(const Vec3& p)
{
    Air air = ToAir(AirTable[0].Fog, AirTable[0].Ambient);
    for (size_t i = 1; i < std::size(AirTable); ++i)
        air = Lerp(air, ToAir(AirTable[i].Fog, AirTable[i].Ambient), InverseLerp(AirTable[i - 1].Z, AirTable[i].Z, p.z));
    return Lerp(air, ToAir(0x352B5A, 0x8A7ABA), InverseLerp(DimensionLayout::MaxX, Spaces::HollowFromX, p.x));    // toward the hollow
}

/// The part of a ground that lies in one chunk, in squares of about 10 m.
void LayGround(ChunkGrid& grid, float x, float z, const GroundArea& ground, PaletteMesh::GroundUvs uvAt)
{
    const float x0 = std::max(x, ground.MinX), x1 = std::min(x + ChunkGrid::ChunkSize, ground.MaxX);
    const float z0 = std::max(z, ground.MinZ), z1 = std::min(z + ChunkGrid::ChunkSize, ground.MaxZ);
    if (x1 - x0 < 0.5f || z1 - z0 < 0.5f)
        return;
    grid.At({(x0 + x1) / 2, 0, (z0 + z1) / 2})
        .Ground(x0, z0, x1, z1, static_cast<int>(std::ceil((x1 - x0) / 10)), static_cast<int>(std::ceil((z1 - z0) / 10)), 0, uvAt);
}

}

DimensionArt::DimensionArt(Object& root, EggArtKit& kit, bool persian) : _kit(kit)
{
    kit.PaintDimensionGround(DimensionModels::GroundAt, DimensionModels::HollowGroundAt);
    ChunkGrid grid(kit, 1940, -60, 12, 14);
    for (int row = 0; row < grid.Rows; ++row)
        for (int column = 0; column < grid.Columns; ++column)
        {
            const float x = grid.MinX + ChunkGrid::ChunkSize * column, z = grid.MinZ + ChunkGrid::ChunkSize * row;
            LayGround(grid, x, z, {1960, -20, 2305, 730}, Palette::DimensionGroundUv);
            LayGround(grid, x, z, {2581, 15, 2640, 75}, Palette::HollowGroundUv);
        }

    const MeshAt into = [&grid](const Vec3& at) -> PaletteMesh& { return grid.At(at); };
    const LanternSpot lantern = [this](const Vec3& at, LampKind kind) { _lanterns.push_back({at, kind}); };
    const DimensionLayout& layout = DimensionLayout::Current();
    DimensionModels::Ridge(into, lantern);
    DimensionModels::Undergrowth(into);
    for (const BiomeSpec& biome : DimensionLayout::Biomes)
        DimensionModels::GateArch(into, biome.Index, EggModels::GateLabel(biome.Gate, persian), lantern);
    for (size_t i = 0; i < layout.Props.size(); ++i)
        DimensionModels::Prop(grid.At(layout.Props[i].Position), layout.Props[i], static_cast<int>(i), lantern);
    for (const Nest& nest : layout.Nests)
        EggModels::Nest(grid.At(nest.Position), nest.Position, nest.Biome, nest.Index, 0);
    DimensionModels::Plaza(into, lantern);
    DimensionModels::Station(into, lantern);
    DimensionModels::Track(into, lantern);
    DimensionModels::Hollow(into, lantern, persian);

    _chunks.Add(root, "Dimension", grid);
    _chunks.SetShadows(false);
    BuildSky(root);
    Show(false);
}

void DimensionArt::BuildSky(Object& root)
{
    constexpr float Far = 11, MoonDegrees = 17;
    _sky = &root.AddChild("DimensionSky");
    const auto add = [this](const char* name, const MeshPtr& mesh, const MaterialPtr& material, const Vec3& at, float size)
    {
        Object& object = _kit.Spawn(*_sky, name, mesh, at, LookRotation(at), Vec3(size), material);
        object.Get<MeshRenderer>()->Casting = ShadowCasting::Off;
    };
    const float moon = 2 * Far * std::tan(MoonDegrees / 2 * DegToRad);
    add("MoonHalo", _kit.QuadMesh(), _kit.MoonHalo, MoonDirection * (Far + 0.2f), 2.8f * moon);
    add("MoonFace", _kit.QuadMesh(), _kit.MoonFace, MoonDirection * Far, moon);

    PaletteMesh stars(_kit);
    for (int i = 0; i < 70; ++i)
    {
        const uint32_t hash = ArtHash::Of(i, 3, 1201);
        const float up = 0.08f + 0.9f * ArtHash::Unit(hash >> 8), size = 1.1f * (0.025f + 0.04f * ArtHash::Unit(hash >> 16));
        const Vec3 way = HeadingVector(360 * ArtHash::Unit(hash)) * std::sqrt(1 - up * up) + Vec3(0, up, 0);
        if (glm::dot(way, MoonDirection) > 0.95f)
            continue;
        const Quat turn = LookRotation(way);
        stars.QuadUv(way * 10.5f, turn * Vec3(size, 0, 0), turn * Vec3(0, size, 0), {0, 0, 1, 1});
    }
    add("Stars", stars.ToMesh("DimensionStars"), _kit.SkyStars, Zero, 1);
}

void DimensionArt::Show(bool on)
{
    _sky->SetActive(on);
    if (!on)
        _chunks.Hide();
}

Air DimensionArt::Step(const Vec3& camera, bool bloodMoon, float dt, Light& moon)
{
    constexpr float TurnSeconds = 2.5f;
    _chunks.Cull(camera, DrawDistance);
    _blood = MoveTowards(_blood, bloodMoon ? 1.0f : 0.0f, dt / TurnSeconds);
    const float blood = SmoothStep(0, 1, _blood);

    moon.Tint = Zuvo::Lerp(Color::Hex(0xC8C0FF), Color::Hex(0xFF7A60), blood);
    moon.Intensity = 0.75f + 0.07f * blood;
    moon.Shadows = LightShadows::None;
    moon.Owner().SetLocalRotation(LookRotation(Vec3(0, -0.35f, 0) - MoonDirection));
    _sky->SetPosition(camera);
    _kit.MoonFace->BaseColor = Zuvo::Lerp(Color::Hex(0xFFF2D0), Color::Hex(0xFF3A2A), blood);
    _kit.MoonHalo->BaseColor = Zuvo::Lerp(Color(0.8f, 0.72f, 1, 0.42f), Color(1, 0.25f, 0.2f, 0.55f), blood);

    const Air air = AirAt(camera);
    return {Zuvo::Lerp(air.Fog, Color::Hex(0x4A1C2A), 0.55f * blood), Zuvo::Lerp(air.Ambient, Color::Hex(0x6E3A48), 0.4f * blood)};
}

}
