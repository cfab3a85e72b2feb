#pragma once

#include "platform/avatar/AvatarKit.h"

// What costumes share: patterns to paint with, and each costume's own function. A costume paints the whole body, then adds
// its boxes; nothing else of the player's look shows but the skin and the eyes, where a face is open.
namespace Zuvo::Platform
{

consteval Color Hex(uint32_t rgb)
{
    return Color::Hex(rgb);
}

/// A strip around all four sides, in units.
void Band(const BoxUv& b, float y, float height, const Color& c);
/// A torn lower edge, up to `depth` texels high.
void Ragged(const SkinFace& f, int depth, const Color& c, int seed);
/// Upright stripes, two texels wide, or lying ones.
void Dashes(const SkinFace& f, const Color& c);
void DashesDown(const SkinFace& f, const Color& c);
/// Five texels wide and four high, around that point.
void Star(const SkinFace& f, int x, int y, const Color& c);
void Diamond(const SkinFace& f, int x, int y, int radius, const Color& c);
/// Chain mail.
void Mail(const SkinFace& f, const Color& c);
/// The four corner texels of a rectangle: rounds it, or rivets it.
void Corners(const SkinFace& f, int x, int y, int w, int h, const Color& c);
/// One texel wide, all around the face.
void Border(const SkinFace& f, const Color& c);

/// A shoulder plate: where it sits on that arm.
constexpr Vec3 Pauldron(int arm)
{
    return {arm == BArmL ? -0.35f : 0.35f, 1.1f, 0};
}
inline constexpr Vec3 PauldronSize{4.5f, 2.2f, 5.2f};

void DressKnight(Kit& k);
void DressAstronaut(Kit& k);
void DressNinja(Kit& k);
void DressPirate(Kit& k);
void DressWizard(Kit& k);
void DressPumpkinKnight(Kit& k);
void DressGhost(Kit& k);
void DressSkeleton(Kit& k);
void DressRobot(Kit& k);
void DressExplorer(Kit& k);
void DressChef(Kit& k);
void DressChicken(Kit& k);
void DressFox(Kit& k);
void DressBear(Kit& k);
void DressBee(Kit& k);
void DressLanternKeeper(Kit& k);

}
