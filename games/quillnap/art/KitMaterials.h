#pragma once

#include <array>

#include "games/quillnap/art/PaletteMesh.h"

namespace Zuvo::Games::Quillnap
{

/// Everything that the game's art is made of. `Animate` lets belts run and glows breathe; nobody else changes a material,
/// but for lanterns, curtain and moon, which the valley sets.
struct KitMaterials
{
    KitMaterials(const std::shared_ptr<Texture>& atlas, std::shared_ptr<Texture> portraits);

    // By slot of `PaletteMesh`
    MaterialPtr Lit, Glow, Lantern, PortraitGlow, Ghost;

    // Places
    MaterialPtr Glass, SakuraGlass;
    MaterialPtr Barrier;                         ///< A locked farm's gate.
    MaterialPtr Curtain;                         ///< The next closed gate on the road.
    MaterialPtr BeltFast, BeltSlow, BeltStill;
    MaterialPtr Lava, Water;
    MaterialPtr MoonFace, MoonHalo, SkyStars;

    // Eggs and pets
    std::array<MaterialPtr, Rarities::Count> Rims;    ///< Inside out, around eggs from epic on.
    MaterialPtr LuminousRim, Rainbow;
    MaterialPtr Aura, LuminousAura, ScrambleAura, EnchantAura;

    // Events
    MaterialPtr Beam, CrystalBeam, RiftBeam;
    MaterialPtr Rift, ArenaWall, Shock;
    MaterialPtr TelegraphEdge, TelegraphFill, TelegraphFaint;    ///< Where a blow is about to land.
    MaterialPtr ZapCone, ZapRing, MechWall, MechSky;
    MaterialPtr WispGlow, StarLight, PumpkinGlow, MemoryGlow, TrainSmoke;

    /// Once a frame, in seconds.
    void Animate(float time, float dt);

private:
    float _beltFast = 0.0f, _beltSlow = 0.0f, _shimmer = 0.0f;
};

}
