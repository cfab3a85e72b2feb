/*
 * Makes the textures and materials that a scene's models share, then changes some of them over
 * time. The constructor paints a few small pictures and hands them to many materials, which differ
 * in tint, queue or hidden faces. Animate writes new offsets and colours into those same material
 * objects, so whatever holds a pointer to one shows the change without being told. Scrolling adds
 * up from `dt` while colours follow from `time` alone; hence Animate belongs once in a frame, and
 * the colours it writes replace those set at the start.
 */
#include "games/quillnap/art/KitMaterials.h"

#include "games/quillnap/art/DimensionModels.h"
#include "platform/scenery/ZuvoMaterials.h"

namespace Zuvo::Games::Quillnap
{

namespace
{

using namespace Platform::ZuvoMaterials;

/// Draws a small white picture by the alpha at each texel.
template <typename Alpha>
std::shared_ptr<Texture> MakeShine(const char* name, int width, int height, TextureWrap wrap, const Alpha& alphaAt)
{
    // `alphaAt` has to stay within 0 to 1: its product with 255 is cast to a byte, and a float
    // outside the byte's range has no defined result.
    Picture picture(width, height);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x)
            picture.At(x, y) = Color32(255, 255, 255, static_cast<uint8_t>(255.0f * alphaAt(x, y)));
    return MakeTexture(name, std::move(picture), {.Wrap = wrap});
}

std::shared_ptr<Texture> Stripes()
{
    return MakeShine("Stripes", 32, 4, TextureWrap::Repeat, [](int x, int)
    {
        // Four whole waves over 32 texels, so the picture joins itself when repeated. The cube
        // narrows the bright part: texel 2 has s = 1 and alpha 1, texel 6 has s = 0 and alpha
        // 0.45.
        const float s = 0.5f + 0.5f * std::sin(2.0f * Pi * 4.0f * x / 32.0f);
        return 0.45f + 0.55f * s * s * s;
    });
}

/// Fades out along v.
std::shared_ptr<Texture> Gradient()
{
    // Divided by 31, not 32, so that the last row comes to exactly 0 and clamping beyond it adds
    // no haze.
    return MakeShine("BeamGradient", 2, 32, TextureWrap::Clamp, [](int, int y) { return std::pow(1.0f - y / 31.0f, 1.6f); });
}

std::shared_ptr<Texture> Radial()
{
    return MakeShine("AuraRadial", 32, 32, TextureWrap::Clamp, [](int x, int y)
    {
        // Measured from texel centres. The nearest edge texels lie 0.97 from the middle, where t *
        // t is less than one step of a byte, so the whole edge is clear and clamping shows no
        // border.
        const float t = Clamp01(1.0f - glm::length(Vec2(x + 0.5f, y + 0.5f) / 16.0f - Vec2(1.0f)));
        return t * t;
    });
}

std::shared_ptr<Texture> BeltTexture()
{
    Picture picture(4, 16, Palette::Hex(0x2E3138));
    // Fills the first four of 16 rows: three light, then a darker one. The rest keeps the ground
    // colour, so one bar passes for each length of the picture.
    for (int i = 0; i < 16; ++i)
        picture.At(i % 4, i / 4) = Palette::Hex(i < 12 ? 0x767C86 : 0x464A52);
    return MakeTexture("Belt", std::move(picture));
}

MaterialPtr Named(MaterialPtr material, std::string name)
{
    material->Name = std::move(name);
    return material;
}
/// A glow of its own, free to change.
MaterialPtr OwnGlow(const char* name, const Color& colour) { return MakeMaterial(name, Shader::Unlit, colour); }
MaterialPtr OwnFade(const char* name, const std::shared_ptr<Texture>& texture, const Color& colour, int queue = 0)
{
    MaterialPtr fade = Named(NewFade(texture, colour), name);
    fade->Queue = queue;
    return fade;
}

/// Seen from inside only, a slightly larger shell becomes an outline.
MaterialPtr Rim(const std::string& name, const Color& colour)
{
    MaterialPtr rim = OwnGlow(name.c_str(), colour);
    rim->Hidden = HiddenFaces::Front;
    return rim;
}

// Floor rather than a remainder, so negatives wrap upward too: -0.25 gives 0.75.
float Repeat(float x) { return x - std::floor(x); }
Color Pulse(uint32_t rgb, float phase) { return Lerp(Color::Hex(rgb), White, 0.5f + 0.5f * std::sin(phase)); }
Color Swing(uint32_t a, uint32_t b, float phase) { return Lerp(Color::Hex(a), Color::Hex(b), 0.5f + 0.5f * std::sin(phase)); }

/// Eases from colour to colour and back to the first; a whole round from 0 to 1.
Color Round(const std::array<uint32_t, 3>& colours, float turn)
{
    // A turn of 0.5 gives 1.5: halfway from the second colour to the third. Repeat can round up to
    // 1 for a tiny negative turn; the cap then keeps `i` at 2, and the blend ends on the first
    // colour.
    const float at = 3.0f * Repeat(turn);
    const size_t i = std::min(static_cast<size_t>(at), colours.size() - 1);
    return Lerp(Color::Hex(colours[i]), Color::Hex(colours[(i + 1) % colours.size()]), SmoothStep(0.0f, 1.0f, at - i));
}

}

KitMaterials::KitMaterials(const std::shared_ptr<Texture>& atlas, std::shared_ptr<Texture> portraits)
{
    const auto plain = WhiteTexture(), stripes = Stripes(), gradient = Gradient(), radial = Radial(), belt = BeltTexture();

    Lit = Named(NewLitTextured(atlas, 0.08f), "Darudove lit");
    Glow = Named(NewUnlitTextured(atlas), "Darudove glow");
    Lantern = OwnGlow("Darudove lanterns", Color::Hex(0x6A5A3A));
    PortraitGlow = Named(NewUnlitTextured(std::move(portraits)), "Darudove portraits");
    Ghost = OwnFade("Darudove ghost", atlas, {1, 1, 1, 0.55f});

    Glass = OwnFade("Darudove glass", plain, {0.78f, 0.92f, 1, 0.24f});
    SakuraGlass = OwnFade("Darudove sakura glass", plain, {1, 0.7f, 0.86f, 0.32f});
    Barrier = OwnFade("Darudove barrier", stripes, {1, 0.8f, 0.3f, 0.6f});
    Curtain = OwnFade("Darudove curtain", stripes, {0.65f, 0.85f, 1, 0.38f});
    // An offset belongs to a material, so each belt speed needs one of its own though the picture
    // is shared.
    BeltFast = NewLitTextured(belt, 0.25f);
    BeltSlow = NewLitTextured(belt, 0.25f);
    BeltStill = NewLitTextured(belt, 0.2f);
    BeltStill->BaseColor = {0.62f, 0.62f, 0.66f};
    Lava = OwnGlow("Darudove lava", Color::Hex(0xFF7A2F));
    // Spelled out in full because the member `Lit` hides the function of that name here.
    Water = Platform::ZuvoMaterials::Lit(Color::Hex(0x3F86A8), 0.9f);
    MoonFace = OwnFade("Dimension moon", DimensionModels::MoonTexture(64), Color::Hex(0xFFF2D0), QueueSky + 1);
    MoonHalo = OwnFade("Dimension moon halo", radial, {0.8f, 0.72f, 1, 0.5f}, QueueSky);
    SkyStars = OwnFade("Dimension stars", radial, {0.92f, 0.9f, 1, 0.9f}, QueueSky);

    // Rarities below Epic get no rim here. Animate writes to Divine, Secret and Eternal without a
    // test, so these have to stay within this range.
    for (int i = static_cast<int>(Rarity::Epic); i < Rarities::Count; ++i)
        Rims[i] = Rim("EggRim " + std::string(Rarities::En(static_cast<Rarity>(i))), Palette::RimColour(static_cast<Rarity>(i)));
    LuminousRim = Rim("EggRim luminous", Color::Hex(0xFFF3C4));
    Rainbow = OwnGlow("Darudove rainbow", White);
    Aura = OwnFade("Darudove aura", radial, {1, 0.64f, 0.86f, 0.5f});
    LuminousAura = OwnFade("Darudove luminous aura", radial, {1, 0.9f, 0.55f, 0.55f});
    ScrambleAura = OwnFade("Darudove scramble aura", radial, {1, 0.75f, 0.5f, 0.42f});
    EnchantAura = OwnFade("Darudove enchant aura", radial, {0.6f, 1, 0.85f, 0.42f});

    Beam = OwnFade("Darudove beam", gradient, {1, 0.85f, 0.4f, 0.55f});
    CrystalBeam = OwnFade("Darudove crystal beams", gradient, {1, 0.56f, 0.82f, 0.38f});
    RiftBeam = OwnFade("Darudove rift beam", gradient, {0.72f, 0.42f, 1, 0.42f});
    Rift = OwnGlow("Darudove rift", Color::Hex(0xB57CFF));
    ArenaWall = OwnFade("Darudove arena wall", gradient, {0.7f, 0.45f, 1, 0.5f});
    MechWall = OwnFade("Darudove mech wall", gradient, {0.35f, 0.85f, 1, 0.45f});
    ArenaWall->Hidden = MechWall->Hidden = HiddenFaces::None;    // fighters stand inside
    Shock = OwnFade("Darudove shock", plain, {1, 0.82f, 0.9f, 0.55f});
    TelegraphEdge = OwnFade("Darudove telegraph edge", plain, {1, 0.16f, 0.12f, 0.8f});
    TelegraphFill = OwnFade("Darudove telegraph fill", plain, {1, 0.1f, 0.08f, 0.34f});
    TelegraphFaint = OwnFade("Darudove telegraph faint", plain, {1, 0.2f, 0.12f, 0.16f});
    ZapCone = OwnFade("Darudove zap cone", gradient, {0.45f, 0.8f, 1, 0.42f});
    ZapRing = OwnFade("Darudove zap ring", plain, {0.4f, 0.8f, 1, 0.7f});
    MechSky = OwnFade("Darudove mech sky", gradient, {0.4f, 0.85f, 1, 0.38f});
    WispGlow = OwnFade("Darudove wisp glow", radial, {0.8f, 1, 0.92f, 0.55f});
    StarLight = OwnFade("Darudove star light", gradient, {1, 0.95f, 0.75f, 0.7f});
    PumpkinGlow = OwnFade("Dimension pumpkin glow", radial, {1, 0.62f, 0.2f, 0.5f});
    MemoryGlow = OwnFade("Dimension memory glow", radial, {0.7f, 0.88f, 1, 0.55f});
    TrainSmoke = OwnFade("Dimension train smoke", radial, {0.62f, 1, 0.82f, 0.4f});
}

void KitMaterials::Animate(float time, float dt)
{
    constexpr float BeltStripe = 0.5f;    // metres of belt that the picture covers
    // Wrapped at each step, so the offset stays small and precise however long the scene runs.
    // Speed over length gives 7 pictures a second: a step of 0.02 adds 0.14.
    _beltFast = Repeat(_beltFast + dt * 3.5f / BeltStripe);
    _beltSlow = Repeat(_beltSlow + dt * 0.45f / BeltStripe);
    _shimmer = Repeat(_shimmer + dt * 0.35f);
    BeltFast->MapOffset.y = _beltFast;
    BeltSlow->MapOffset.y = _beltSlow;
    Barrier->MapOffset.x = _shimmer;
    Curtain->MapOffset.x = -0.6f * _shimmer;

    // The return type matters: without the reference the colours below would be written to a copy
    // and lost.
    const auto rim = [this](Rarity rarity) -> Color& { return Rims[static_cast<size_t>(rarity)]->BaseColor; };
    Lava->BaseColor = Swing(0xFF5A1F, 0xFFB347, 1.3f * time);
    rim(Rarity::Divine) = Pulse(0xFFE9A8, 5.0f * time);
    rim(Rarity::Secret) = Color::Hsv(Repeat(0.25f * time), 0.55f, 1.0f);
    rim(Rarity::Eternal) = Round({0xFF4FD8, 0xFFD54A, 0x6FE3FF}, 0.3f * time);
    LuminousRim->BaseColor = Pulse(0xFFE08A, 4.2f * time);
    Rainbow->BaseColor = Color::Hsv(Repeat(0.4f * time), 0.7f, 1.0f);
    Rift->BaseColor = Swing(0x9B5CFF, 0xF08AFF, 2.2f * time);
    ArenaWall->BaseColor = {0.7f, 0.42f, 1, 0.38f + 0.16f * std::sin(3.1f * time)};
    MechWall->BaseColor = {0.35f, 0.85f, 1, 0.36f + 0.14f * std::sin(3.4f * time)};
    ScrambleAura->BaseColor = Color::Hsv(Repeat(0.22f * time), 0.45f, 1.0f).WithAlpha(0.4f);
    EnchantAura->BaseColor = Round({0x9CF0C8, 0xE6B8FF, 0x8FE3FF}, 0.18f * time).WithAlpha(0.42f);
    WispGlow->BaseColor = {0.82f, 1, 0.93f, 0.48f + 0.14f * std::sin(2.6f * time)};
    Ghost->BaseColor = {1, 1, 1, 0.5f + 0.07f * std::sin(1.7f * time)};
    // Two sines of different pace multiply into an uneven flicker. Their product stays within -1
    // to 1, so alpha stays between about 0.37 and 0.44.
    PumpkinGlow->BaseColor = {1, 0.62f, 0.2f, 0.46f * (0.88f + 0.08f * std::sin(7.3f * time) * std::sin(2.9f * time))};
}

}
