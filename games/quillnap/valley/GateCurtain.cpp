/*
 * Shows one wall at the gate that Set is given and hides it for other biomes or in the other
 * world. A single quad serves both worlds: Set moves, scales and colours it, ChangeSpace reruns
 * Set after a change of world, and Follow moves it along in the valley. Colour and stripe scale
 * are written to the kit's shared Curtain material.
 */
#include "games/quillnap/valley/GateCurtain.h"

#include <utility>

#include "games/quillnap/logic/map/DimensionLayout.h"
#include "games/quillnap/logic/map/Spaces.h"
#include "games/quillnap/valley/ValleyColours.h"

namespace Zuvo::Games::Quillnap
{

namespace
{
constexpr float Half = 300, Height = 4.5f, Stripe = 4;      // metres
constexpr float LimitX = 1344;                              // from there it reaches the world's edge
constexpr float DimensionHalf = 145;
}

GateCurtain::GateCurtain(Object& root, EggArtKit& kit) : _kit(kit)
{
    PaletteMesh shape(kit);
    // One repeat per stripe: 600 / 4 = 150.
    const float repeats = 2 * Half / Stripe;
    shape.QuadCorners({0, Height / 2, 0}, {Half, 0, 0}, {0, Height / 2, 0}, {0, 1}, {repeats, 1}, {repeats, 0}, {0, 0});
    _curtain = &root.AddChild("GateCurtain").Add<MeshRenderer>(shape.ToMesh("GateCurtain"), kit.Curtain);
    _curtain->Casting = ShadowCasting::Off;
    _curtain->SetEnabled(false);
}

// A move by whole stripes leaves the pattern where it was: a camera at 11 gives 12. The limit is
// 336 stripes, so it fits the pattern too.
float GateCurtain::CurtainX(float cameraX) { return std::clamp(Stripe * std::nearbyint(cameraX / Stripe), -LimitX, LimitX); }

void GateCurtain::Set(int biome, const Vec3& camera, bool inDimension)
{
    // A change of inDimension alone ends here too; ChangeSpace exists for that.
    if (biome == _biome)
        return;
    _biome = biome;
    // The first gate of each world is open to all.
    const bool valley = biome >= 1 && biome < ValleyLayout::BiomeCount,
               dimension = DimensionLayout::IsDimensionBiome(biome) && biome > DimensionLayout::FirstBiome;
    _followsCamera = valley;
    _curtain->SetEnabled((valley && !inDimension) || (dimension && inDimension));
    if (!valley && !dimension)
        return;
    Object& place = _curtain->Owner();
    place.SetLocalPosition({dimension ? DimensionLayout::RoadX : CurtainX(camera.x), 0, Spaces::Spec(biome)->Near - 0.15f});
    place.SetLocalScale({dimension ? DimensionHalf / Half : 1, 1, 1});
    // The quad shrinks to 290 metres, so its 150 repeats drop to 80 and a stripe stays near 4
    // metres, at 3.6.
    _kit.Curtain->MapScale.x = dimension ? 0.53333f : 1;
    _kit.Curtain->BaseColor = GateColour(biome).WithAlpha(0.42f);
}

// Resetting _biome first gets the old number past Set's early return.
void GateCurtain::ChangeSpace(const Vec3& camera, bool inDimension) { Set(std::exchange(_biome, Unset), camera, inDimension); }

void GateCurtain::Follow(const Vec3& camera)
{
    if (!_followsCamera || !_curtain->IsEnabled())
        return;
    Vec3 at = _curtain->Owner().LocalPosition();
    at.x = CurtainX(camera.x);
    // Writes the position only when the camera has reached another stripe.
    if (at != _curtain->Owner().LocalPosition())
        _curtain->Owner().SetLocalPosition(at);
}

}
