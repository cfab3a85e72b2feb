#include "games/social/hub/HubScenery.h"

#include "base/Random.h"
#include "engine/graphics/Environment.h"
#include "engine/graphics/Particles.h"
#include "games/social/hub/HubGates.h"
#include "games/social/hub/HubNooks.h"
#include "games/social/hub/HubWorld.h"
#include "platform/logic/PlazaLayout.h"
#include "platform/scenery/Build.h"
#include "platform/scenery/Campfire.h"
#include "platform/scenery/DaySky.h"
#include "platform/scenery/Halo.h"
#include "platform/scenery/Lamps.h"
#include "platform/scenery/Mosaic.h"
#include "platform/scenery/Plants.h"
#include "platform/scenery/ZuvoMaterials.h"

namespace Zuvo::Games::Social
{

using namespace Platform;

namespace PlazaLayout = Logic::PlazaLayout;

namespace
{

using enum Shape;

Vec3 At(const PlazaLayout::Point& point, float height = 0.0f)
{
    return {point.first, height, point.second};
}

}

void HubScenery::Created()
{
    BuildGround();
    BuildBenches();
    for (const Portal& portal : HubWorld::PortalSpots())
        AddGate(_scenery, Owner(), portal);
    BuildLamps();
    BuildForest();
    Props::AddLooks(_scenery, HubNooks());
    Props::AddLights(Owner(), HubNooks());
    _scenery.FinishCells(Owner(), "Scenery");
    Owner().AddChild("Fire").Add<Campfire>();
    SetAtmosphere();
}

void HubScenery::BuildGround()
{
    const auto disc = [&](const char* name, uint32_t tint, float smoothness, float height, float width, float thickness)
    {
        Build::Part(Owner(), name, PrimitiveType::Cylinder, ZuvoMaterials::Lit(Color::Hex(tint), smoothness), {0, height, 0},
                    {width, thickness, width});
    };
    disc("Grass", 0x1E332A, 0.15f, -0.06f, 2.6f * PlazaLayout::BoundaryRadius, 0.05f);
    disc("Plaza", 0x45414F, 0.35f, -0.02f, 2 * PlazaLayout::PlazaRadius, 0.03f);
    disc("Hearth", 0x3A3540, 0.2f, 0, 2 * PlazaLayout::HearthRadius, 0.04f);

    constexpr uint32_t Meadow[] = {0x2A4A3A, 0x30523F, 0x264335, 0x365A44};
    Mosaic grass(Meadow);
    grass.AddMeadow(PlazaLayout::BoundaryRadius + 4, 2.4f, 0.0f, 5);
    grass.Finish(Owner(), "Meadow");
    constexpr uint32_t Outer[] = {0x57526A, 0x5F5972, 0x5B546B, 0x666078};
    Mosaic paving(Outer, 0.3f);
    paving.AddRings({0, 0.02f, 0}, PlazaLayout::SpawnRadius + 0.45f, PlazaLayout::PlazaRadius - 0.1f, 1.7f, 0.07f, 7);
    paving.Finish(Owner(), "Paving");
    constexpr uint32_t Inner[] = {0x756C80, 0x7F7689, 0x7A7080, 0x877D90};
    Mosaic court(Inner, 0.3f);
    court.AddRings({0, 0.02f, 0}, PlazaLayout::HearthRadius + 0.1f, PlazaLayout::SpawnRadius, 1.3f, 0.06f, 8);
    court.Finish(Owner(), "Ring");
    constexpr uint32_t Brass[] = {0xA8834E, 0xB48E58};
    Mosaic inlay(Brass, 0.5f);
    inlay.AddRings({0, 0.022f, 0}, PlazaLayout::SpawnRadius, PlazaLayout::SpawnRadius + 0.4f, 0.4f, 0.05f, 9);
    inlay.Finish(Owner(), "Inlay");
}

void HubScenery::BuildBenches()
{
    constexpr uint32_t Wood = 0x6B4A33;
    constexpr Piece Bench[] = {{Cube, Wood, {0, 0.42f, 0}, {2, 0.1f, 0.5f}},
                               {Cube, Wood, {0, 0.8f, 0.25f}, {2, 0.5f, 0.08f}},
                               {Cube, Wood, {-0.85f, 0.2f, 0}, {0.1f, 0.4f, 0.45f}},
                               {Cube, Wood, {0.85f, 0.2f, 0}, {0.1f, 0.4f, 0.45f}}};
    constexpr uint32_t Blankets[] = {0xE2675C, 0x94D2BD, 0xE8A33D};
    for (int i = 0; i < PlazaLayout::Benches; ++i)
    {
        const Vec3 place = At(PlazaLayout::Bench(i));
        const float heading = 90.0f - 60.0f * static_cast<float>(i);
        _scenery.Add(Bench, place, heading);
        // Somebody left a blanket on every other one
        const uint32_t tint = Blankets[i / 2];
        const Piece blanket[] = {{Cube, tint, {0.62f, 0.81f, 0.25f}, {0.5f, 0.56f, 0.12f}},
                                 {Cube, tint, {0.62f, 0.48f, -0.02f}, {0.5f, 0.05f, 0.48f}}};
        if (i % 2)
            _scenery.Add(blanket, place, heading);
    }
}

void HubScenery::BuildLamps()
{
    std::vector<Vec3> heads;
    for (int i = 0; i < PlazaLayout::Lamps; ++i)
    {
        const Vec3 foot = At(PlazaLayout::Lamp(i)), next = At(PlazaLayout::Lamp((i + 1) % PlazaLayout::Lamps));
        Lamps::AddPost(_scenery, foot, 0.35f);
        heads.push_back(foot + Up * 3.1f);
        if (i % 2 == 0)
            Lamps::AddLight(Owner(), "LampLight", foot + Up * Lamps::LightHeight, Lamps::Warm, 13, 2.4f);
        Lamps::AddString(_scenery, foot + Up * 2.9f, next + Up * 2.9f, 12, 0.7f);
    }
    // From gate to gate
    const auto& gates = HubWorld::PortalSpots();
    for (size_t i = 1; i < gates.size(); ++i)
        Lamps::AddString(_scenery, gates[i - 1].Position + Up * 3.6f, gates[i].Position + Up * 3.6f, 16, 1.1f);
    Halo::Add(Owner(), heads, 3.4f, Lamps::Warm.WithAlpha(0.42f));
    Lamps::AddPools(Owner(), heads, 9, Lamps::Warm.WithAlpha(0.2f));
}

void HubScenery::BuildForest()
{
    Random random(5);
    std::vector<Vec3> lanterns;
    int count = 0;
    for (const PlazaLayout::Tree& tree : PlazaLayout::TreeSpots())
    {
        const Vec3 foot(tree.X, 0, tree.Z);
        Plants::AddPine(_scenery, foot, tree.Scale, random.Range(0.0f, 360.0f));
        for (int i = 0; i < 3; ++i)
            Plants::AddUndergrowth(_scenery, foot + HeadingVector(random.Range(0.0f, 360.0f)) * random.Range(0.5f, 3.0f), random);
        // Here and there a lantern hangs from a branch, on the side of the plaza
        if (++count % 8 == 0)
        {
            const Vec3 light = foot - Normalize(foot) * (1.45f * tree.Scale) + Up * (1.3f * tree.Scale);
            _scenery.Add(Piece{Cube, 0xFFC857, light, {0.24f, 0.3f, 0.24f}, Zero, Glows});
            _scenery.Add(Piece{Cone, 0x1F1C24, light + Up * 0.15f, {0.4f, 0.16f, 0.4f}});
            lanterns.push_back(light);
        }
    }
    Halo::Add(Owner(), lanterns, 2.8f, Lamps::Warm.WithAlpha(0.45f));
    Lamps::AddPools(Owner(), lanterns, 6, Lamps::Warm.WithAlpha(0.16f));

    Object& meadow = Owner().AddChild("Fireflies");
    meadow.SetLocalPosition({0, 1.4f, 0});
    ParticleSystem& fireflies = meadow.Add<ParticleSystem>(ParticleSettings{
        .Max = 160, .Rate = 26, .Prewarm = true, .Shape = ParticleShape::Box, .Box = {96, 2.2f, 96}, .Lifetime = {4, 8},
        .Size = {0.035f, 0.06f}, .Drift = VectorRange({-0.4f, -0.1f, -0.4f}, {0.4f, 0.15f, 0.4f}),
        .SizeCurve = {{0, 0}, {0.2f, 1}, {0.5f, 0.2f}, {0.8f, 1}, {1, 0}},
    });
    fireflies.Materials = {ZuvoMaterials::Glow(Color::Hex(0xE9F59A))};
}

void HubScenery::SetAtmosphere()
{
    Environment::Ambient = AmbientSettings(Color::Hex(0x6A6AA8), Color::Hex(0x50528A), Color::Hex(0x34325C));
    Environment::Fog = {
        .Enabled = true, .Mode = FogMode::Exponential, .Tint = Color::Hex(0x242B56), .Density = PlazaLayout::FogDensity};
    Lamps::AddMoonlight(Owner(), 40, -40, Color::Hex(0x8DA2D6), 0.4f, false);
    Owner().AddChild("Sky").Add<DaySky>();
}

}
