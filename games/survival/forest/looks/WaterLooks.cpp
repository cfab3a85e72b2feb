#include "games/survival/forest/ForestColors.h"
#include "games/survival/forest/looks/ForestLooks.h"
#include "games/survival/logic/forest/PondPlan.h"
#include "platform/logic/SimRandom.h"
#include "platform/scenery/ZuvoMaterials.h"

// Lake, pond and ice, and what grows around them.
namespace Zuvo::Games::Survival
{

using namespace Platform;
using namespace ForestColors;
using enum Platform::Shape;
using Platform::Logic::SimRandom;

namespace
{

constexpr float Shine = 0.85f;

void AddReeds(Scenery& scenery, SimRandom& random, const Vec3& place)
{
    const float heading = random.Range(0.0f, 360.0f);
    const Mat4 clump = Compose(place, AngleAxis(heading, Up), One);
    const int stems = random.Range(3, 6);
    for (int i = 0; i < stems; ++i)
    {
        const float high = random.Range(0.7f, 1.4f), x = random.Range(-0.25f, 0.25f), z = random.Range(-0.25f, 0.25f);
        const float leanX = random.Range(-8.0f, 8.0f), leanZ = random.Range(-8.0f, 8.0f);
        scenery.Add({Cube, Rgb(Reed), {x, high / 2, z}, {0.04f, high, 0.04f}, {leanX, 0, leanZ}}, clump);
        if (random.Chance(0.5f))
            scenery.Add({Cube, Rgb(ReedTop), {x, high, z}, {0.07f, 0.16f, 0.07f}}, clump);
    }
}

/// The same on every machine: friends meet at the stone by the lake.
void AddShore(Scenery& scenery, const PondSpec& pond)
{
    constexpr uint64_t Salt = 61786;
    constexpr float ReedsApart = 2.2f;
    SimRandom random(static_cast<uint64_t>(pond.Id) + Salt);
    const auto shore = [&](float radians, float off)
    { return pond.Center + Vec3(std::cos(radians) * (pond.RadiusX + off), 0, std::sin(radians) * (pond.RadiusZ + off)); };
    const float around = std::sqrt((pond.RadiusX * pond.RadiusX + pond.RadiusZ * pond.RadiusZ) / 2) * 2 * Pi;
    const int places = std::max(6, RoundToInt(around / ReedsApart));
    for (int i = 0; i < places; ++i)
    {
        const float along = random.Range(0.0f, 0.6f), off = random.Range(-0.4f, 0.3f);
        if (!random.Chance(0.35f))
            AddReeds(scenery, random, shore((static_cast<float>(i) + along) / static_cast<float>(places) * 2 * Pi, off));
    }
    for (int i = 0; i < 5; ++i)
    {
        const float radians = random.Range(0.0f, 2 * Pi), size = random.Range(0.4f, 0.8f), heading = random.Range(0.0f, 360.0f);
        scenery.Add({Ball, Rgb(StoneDark), Up * 0.1f, Vec3(1, 0.45f, 0.8f) * size, {0, heading, 0}}, Compose(shore(radians, 0.4f), NoRotation, One));
    }
}

}

void ForestLooks::AddWaters(Scenery& scenery, uint64_t seed)
{
    constexpr Color Mud = Color::Hex(0x37382C), Drift = Color::Hex(0xC9D6E2), Frozen = Color::Hex(0x7FA9C0);
    for (const PondSpec& pond : PondPlan::For(seed))
    {
        const bool isIce = pond.Kind == PondKind::Ice;
        const auto patch = [&](const Color& tint, float height, float wider, float smoothness)
        {
            const float radius = pond.RadiusX + wider;
            scenery.Add(Patch(radius, static_cast<uint64_t>(pond.Id)), ZuvoMaterials::Lit(tint, smoothness), pond.Center + Up * height,
                        {1, 1, (pond.RadiusZ + wider) / radius});
        };
        patch(isIce ? Drift : Mud, 0.055f, 0.8f, 0.1f);
        patch(isIce ? Frozen : Water, 0.07f, 0, isIce ? 0.9f : Shine);
        if (!isIce)
            AddShore(scenery, pond);
    }
}

}
