#pragma once

#include "games/quillnap/art/ArtHash.h"
#include "games/quillnap/art/EggArtKit.h"

/// What the forest's builders share.
namespace Zuvo::Games::Quillnap::ForestModels
{

using ArtHash::Chance, ArtHash::Sway;
using EggModels::Around, EggModels::Gem, EggModels::Stick;

inline constexpr int Lit = PaletteMesh::Lit, Glow = PaletteMesh::Glow;
inline constexpr std::array<float, 2> Sides{-1, 1};

inline constexpr uint32_t Mint = 0x9CF0C8, Sky = 0x8FE3FF, Lilac = 0xE6B8FF, Gold = 0xFFE38A, Rose = 0xFF9AD0;
inline constexpr uint32_t Bark = 0x4A3B2C, BarkDark = 0x3A2E24, BarkPale = 0x8A7A5E;
inline constexpr uint32_t Moss = 0x4F8A4A, MossDark = 0x3A6E3E, Leaf = 0x2F6B55, Leaf2 = 0x3A7F63, StemPale = 0xEDE6D6;

inline Color32 Vary(uint32_t rgb, uint32_t hash) { return Palette::Vary(rgb, hash); }

/// Flat wings in the frame's x and z, its body along z. `span` is from tip to tip.
struct WingColours
{
    uint32_t Outer, Inner;
    int Slot = Lit;
};
void Wing(const ModelFrame& body, float side, float span, const WingColours& colours);

}
