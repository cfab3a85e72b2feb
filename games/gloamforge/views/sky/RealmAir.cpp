/*
 * Fills the air around the view's focus with drifting particles in the lands that have an entry in
 * the table. The constructor picks the look by biome, scales the particle count to the device's
 * quality and sets up one particle system; from then on Update just moves it along with the focus.
 * In other lands no system is made, and the null pointer is how Update knows.
 */
#include "games/gloamforge/views/sky/RealmAir.h"

#include "platform/core/App.h"
#include "platform/core/DeviceSettings.h"
#include "platform/scenery/ZuvoMaterials.h"

namespace Zuvo::Games::Gloamforge
{

using namespace Platform;

namespace
{

using Logic::Biome;

constexpr Color Ash(0.722f, 0.69f, 0.675f, 0.7f), CrimsonSpore(1.0f, 0.29f, 0.227f, 0.85f), WarpedSpore(0.29f, 1.0f, 0.878f, 0.85f),
    SoulEmber(0.416f, 0.722f, 1.0f, 0.9f), WasteEmber(1.0f, 0.541f, 0.227f, 0.9f), PaleMote(0.894f, 0.871f, 1.0f, 0.55f),
    Pollen(0.824f, 0.706f, 0.957f, 0.65f), VioletMote(0.714f, 0.588f, 0.941f, 0.6f), ColdMote(0.902f, 0.839f, 1.0f, 1.0f);

/// One land's air. Metres, seconds, metres a second.
struct AirLook
{
    Biome Land;
    Color Tint;
    // Life is the longest a particle lasts; the shortest is 0.7 of it.
    float SizeMin, SizeMax, Life;
    float Share;               ///< Share of the particles that the device can show.
    Vec3 DriftMin, DriftMax;
    Vec3 Box;                  ///< Around the camera.
};
constexpr AirLook Looks[] = {
    {Biome::EmberWastes, WasteEmber, 0.025f, 0.05f, 5, 0.35f, {-0.2f, 0.3f, -0.2f}, {0.2f, 0.7f, 0.2f}, {24, 10, 24}},
    {Biome::CrimsonWood, CrimsonSpore, 0.025f, 0.05f, 7, 0.9f, {-0.25f, -0.16f, -0.25f}, {0.25f, 0.06f, 0.25f}, {22, 10, 22}},
    {Biome::WarpedWood, WarpedSpore, 0.025f, 0.05f, 7, 0.9f, {-0.2f, 0.02f, -0.2f}, {0.2f, 0.26f, 0.2f}, {22, 10, 22}},
    {Biome::SoulValley, SoulEmber, 0.03f, 0.06f, 5, 0.6f, {-0.15f, 0.3f, -0.15f}, {0.15f, 0.8f, 0.15f}, {22, 8, 22}},
    {Biome::BasaltDeltas, Ash, 0.04f, 0.08f, 9, 1.0f, {-0.35f, -0.7f, -0.3f}, {0.55f, -0.25f, 0.35f}, {26, 14, 26}},
    {Biome::PaleIsles, PaleMote, 0.02f, 0.04f, 9, 0.55f, {-0.12f, -0.04f, -0.12f}, {0.12f, 0.12f, 0.12f}, {24, 12, 24}},
    {Biome::EchoGrove, Pollen, 0.02f, 0.045f, 8, 0.8f, {-0.15f, -0.18f, -0.15f}, {0.15f, 0.04f, 0.15f}, {22, 10, 22}},
    {Biome::Spires, VioletMote, 0.02f, 0.04f, 8, 0.5f, {-0.1f, 0.04f, -0.1f}, {0.1f, 0.22f, 0.1f}, {24, 14, 24}},
    {Biome::Shards, PaleMote, 0.02f, 0.035f, 7, 0.5f, {0.35f, -0.05f, 0.1f}, {0.85f, 0.1f, 0.35f}, {26, 12, 26}},
    {Biome::Hollows, PaleMote, 0.025f, 0.05f, 11, 0.9f, {-0.08f, -0.06f, -0.08f}, {0.08f, 0.06f, 0.08f}, {22, 10, 22}},
    {Biome::LastIsle, ColdMote, 0.02f, 0.045f, 10, 0.7f, {-0.1f, -0.28f, -0.1f}, {0.1f, -0.08f, 0.1f}, {24, 14, 24}},
};

}

RealmAir::RealmAir(IslandView& view) : IslandDetail(view)
{
    // Indexed by the quality setting, with the middle value when there is no App.
    constexpr int Budget[] = {120, 220, 340}, Least = 24;
    const auto look = std::ranges::find(Looks, view.Spec.Biome, &AirLook::Land);
    if (look == std::end(Looks))
        return;
    const App* const app = App::Instance();
    // A share of 0.35 comes to 42, 77 or 119 particles by quality. The floor of 24 takes effect
    // only for a share below 0.2 at the lowest quality.
    const int count = std::max(Least, RoundToInt(look->Share * static_cast<float>(Budget[app ? static_cast<int>(app->Settings.Quality) : 1])));
    // Lifetimes run from 0.7 to 1 times Life, 0.85 in the middle, so this rate replaces particles
    // about as fast as they end: 220 with a life of 9 need 220 / 7.65, or about 29 a second. The
    // size curve starts and ends at zero, so that none pops in or out.
    _air = &view.Root.AddChild("Air").Add<ParticleSystem>(ParticleSettings{
        .Max = count,
        .Rate = static_cast<float>(count) / (0.85f * look->Life),
        .Prewarm = true,
        .Shape = ParticleShape::Box,
        .Box = look->Box,
        .Lifetime = {0.7f * look->Life, look->Life},
        .Size = {look->SizeMin, look->SizeMax},
        .Drift = {look->DriftMin, look->DriftMax},
        .SizeCurve = {{0.0f, 0.0f}, {0.15f, 1.0f}, {0.8f, 1.0f}, {1.0f, 0.0f}},
    });
    _air->Materials = {ZuvoMaterials::NewFade(WhiteTexture(), look->Tint)};
}

void RealmAir::Update()
{
    if (_air)
        _air->Owner().SetPosition(View.Focus + Up * 1.5f);
}

}
