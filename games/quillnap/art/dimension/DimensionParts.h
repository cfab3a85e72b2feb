#pragma once

#include "games/quillnap/art/ArtHash.h"
#include "games/quillnap/art/EggArtKit.h"

/// What the dimension's builders share: colours, small shapes, and each other's larger pieces.
namespace Zuvo::Games::Quillnap::DimensionModels
{

using ArtHash::Chance, ArtHash::Sway;
using EggModels::Around, EggModels::Gem, EggModels::Stick;

inline constexpr int Lit = PaletteMesh::Lit, Glow = PaletteMesh::Glow, Ghost = PaletteMesh::Ghost;
inline constexpr std::array<float, 2> Sides{-1, 1};
inline constexpr float Corner = Pi / 4;    ///< Turns a four-sided prism's faces to the front.

// Colours
inline constexpr uint32_t PumpkinOrange = 0xF28A2E, PumpkinDeep = 0xD8701F, PumpkinStem = 0x4F6A2E, PumpkinLeaf = 0x3E6A34;
inline constexpr uint32_t FaceGlow = 0xFFC24A, CandleWax = 0xF2E8D0, Flame = 0xFFD36E;
inline constexpr uint32_t GhostGreen = 0x9CFFC8, Violet = 0xB18CFF, WarmPane = 0xFFD07A;
inline constexpr uint32_t Iron = 0x2A2830, IronLight = 0x45424E, Brass = 0xC9A85A;
inline constexpr uint32_t Stone = 0x7E7A88, StoneDark = 0x5A5664, Moss = 0x4E6A44, Soil = 0x3A3028;
inline constexpr uint32_t Bark = 0x4A4038, BarkDark = 0x342C28, Wood = 0x3A2E2A, Post = 0x4A3A30;
inline constexpr uint32_t Bone = 0xE8E2D0, BoneShade = 0xC9C2AE;

inline Color32 Vary(uint32_t rgb, uint32_t hash) { return Palette::Vary(rgb, hash, 0.12f); }
inline void Shine(const LanternSpot& lantern, const Vec3& at, LampKind kind)
{
    if (lantern)
        lantern(at, kind);
}
/// Seen from both sides.
inline void Tri2(PaletteMesh& mesh, const Vec3& a, const Vec3& b, const Vec3& c, Paint colour, int slot = Lit)
{
    mesh.Triangle(a, b, c, colour, slot);
    mesh.Triangle(a, c, b, colour, slot);
}
void Bat(PaletteMesh& mesh, const Vec3& at, const Quat& turn, float size, uint32_t colour = 0x1E1A24);

/// One prop being drawn. It stands in its own frame, which is turned and scaled.
struct PropSite
{
    ModelFrame Own;
    int Index;
    uint32_t Hash;    ///< Picks the variant.
    const LanternSpot& Lantern;

    /// For a part that comes in numbers.
    uint32_t HashOf(int part, int salt) const { return ArtHash::Of(static_cast<int>(Hash & 0xFFFF), part, salt); }
    void Shine(const Vec3& at, LampKind kind) const { DimensionModels::Shine(Lantern, Own.Point(at), kind); }
};
void Gravestone(const PropSite& site);
void Crypt(const PropSite& site);
void CrookedFence(const PropSite& site);
void DeadTree(const PropSite& site);
void GraveLantern(const PropSite& site);
void OldBones(const PropSite& site);
void JackOLanterns(const PropSite& site);
void BogTree(const PropSite& site);
void SwampReed(const PropSite& site);
void MurkyWater(const PropSite& site);
void MossLog(const PropSite& site);
void RuinedWall(const PropSite& site);
void BrokenStatue(const PropSite& site);
void Hedge(const PropSite& site);
void Candelabra(const PropSite& site);
void ManorHouse(const PropSite& site);

// Furniture that stands in several places
/// Bare and small, on top of a rock.
void RidgeTree(PaletteMesh& mesh, const Vec3& at, uint32_t hash);
/// The frame stands around its origin and faces +z.
void PortalFrame(const ModelFrame& portal, uint32_t rune, const LanternSpot& lantern);
void HollowPortal(PaletteMesh& mesh, const Vec3& at, float facing, const LanternSpot& lantern);
/// Returns its top, to tie something to.
Vec3 LampPost(PaletteMesh& mesh, const Vec3& at, int seed, const LanternSpot& lantern);
void Bunting(PaletteMesh& mesh, const Vec3& from, const Vec3& to);
/// Whoever sits on it looks along +z.
void Bench(const ModelFrame& bench, float width);
/// Where riders wait for the train.
void BoardRing(PaletteMesh& mesh, const Vec3& at);

}
