#pragma once

#include "games/gloamforge/blocks/atlas/Palette.h"

/// The colours of blocks that look the same in every land.
namespace Zuvo::Games::Gloamforge::Inks
{

// Overworld extras (moss, chest wood, iron fittings, pumpkin rind, TNT)
inline constexpr Color Moss = 0x5A7A30_rgb, MossDark = 0x3C5A22_rgb, MossLight = 0x76983E_rgb,
    ChestWood = 0x8A5A2E_rgb, ChestWoodDark = 0x6E4520_rgb, ChestWoodLight = 0xA26E3A_rgb, ChestEdge = 0x3C2512_rgb,
    Iron = 0x9298A0_rgb, IronLight = 0xD0D6DE_rgb, IronDark = 0x4A4E56_rgb, Rind = 0xE27E28_rgb,
    RindLight = 0xF49A3E_rgb, RindGroove = 0xAE5816_rgb, RindDark = 0xC4661E_rgb, TntRed = 0xC42E26_rgb,
    TntRedLight = 0xE04A3C_rgb, TntRedDark = 0x7E1A16_rgb, TntPaper = 0xEAE6DA_rgb;

// Deep stone and lava
inline constexpr Color DeepStone = 0x46474D_rgb, DeepStoneDark = 0x35363B_rgb, DeepStoneLight = 0x57585F_rgb,
    LavaHot = 0xFFE27A_rgb, LavaBright = 0xFFA42A_rgb, LavaMid = 0xF0661A_rgb, LavaDeep = 0xC0360E_rgb,
    Crust = 0x6A1C08_rgb, CrustDark = 0x360E06_rgb;

// Calcite, amethyst, whisper moss
inline constexpr Color Chalk = 0xDEDDD4_rgb, ChalkDark = 0xC4C3BA_rgb, ChalkLight = 0xEFEEE7_rgb,
    ChalkVein = 0xA9B1B8_rgb, Violet = 0x6A3E9E_rgb, VioletDark = 0x3A2060_rgb, VioletLight = 0xA474DC_rgb,
    VioletGlint = 0xE6D6FF_rgb, MossTeal = 0x0E2A2E_rgb, MossTealDark = 0x08191C_rgb, MossTealLight = 0x15383C_rgb,
    MossSpeck = 0x3CB0C0_rgb, MossSpeckBright = 0x9CEEF6_rgb;

// Ears, screamers, bone, heart seams
inline constexpr Color SculkBody = 0x12282A_rgb, SculkDark = 0x0A1A1C_rgb, SculkLight = 0x1A3638_rgb,
    Throat = 0x030607_rgb, Bone = 0xDCD6C2_rgb, BoneDark = 0xA39B86_rgb, BoneLight = 0xF3EFE2_rgb,
    SeamHot = 0xFFE6A0_rgb, SeamBright = 0xFFA83A_rgb, SeamEdge = 0xE0601E_rgb, SeamShut = 0x2A2620_rgb,
    SeamShutEdge = 0x4A443C_rgb;

// Glow lichen, eye-blossom
inline constexpr Color LichenBright = 0xE2FFD6_rgb, LichenLight = 0x9CE8B0_rgb, LichenMid = 0x6CC498_rgb,
    LichenDark = 0x3E8A6E_rgb, Stem = 0x5E6E58_rgb, StemDark = 0x4A5846_rgb, Petal = 0xD6D6CE_rgb,
    PetalShade = 0xB6B5AC_rgb, PetalEdge = 0x99978E_rgb, PetalOuter = 0xA8B0A0_rgb, Bloom = 0x3A1A12_rgb,
    EyeHot = 0xFFD27A_rgb, EyeOrange = 0xFF9A30_rgb, EyeDeep = 0xD25A16_rgb;

// Ember bricks, basalt, soul sand and soul flame
inline constexpr Color Brick = 0x46201F_rgb, BrickDark = 0x34171A_rgb, BrickLight = 0x5A2C29_rgb,
    Mortar = 0x1C0B0C_rgb, MortarEmber = 0x6E2A12_rgb, Basalt = 0x4C4C52_rgb, BasaltDark = 0x36363C_rgb,
    BasaltLight = 0x606066_rgb, BoneYellow = 0xCFC39C_rgb, SoulGlint = 0x8A9AAE_rgb, SoulSandMid = 0x4E3D31_rgb,
    SoulSandDark = 0x3A2C23_rgb, SoulSandLight = 0x63503F_rgb, SoulHollow = 0x1C1410_rgb, SoulShade = 0x2E231C_rgb,
    SoulLip = 0x6E5A48_rgb, SoulBed = 0x123A9E_rgb, SoulBedDark = 0x0A2266_rgb, SoulBody = 0x2E86F0_rgb,
    SoulBodyBright = 0x52A8FF_rgb, SoulHeart = 0x8EDCFF_rgb, SoulPale = 0xC8F2FF_rgb, SoulWhite = 0xF0FDFF_rgb;

// Glow cluster, obsidian, crying obsidian, flame rod
inline constexpr Color GlowWhite = 0xFFF6CC_rgb, GlowGold = 0xFFCF5E_rgb, GlowAmber = 0xE8962E_rgb,
    GlowDeep = 0xB0601C_rgb, GlowGap = 0x5E3412_rgb, GlowGapDark = 0x3A1E0A_rgb, ObsidianMid = 0x16101F_rgb,
    ObsidianDark = 0x0B0812_rgb, ObsidianLight = 0x241A33_rgb, ObsidianGlint = 0x4A3870_rgb,
    TearBright = 0xF0C0FF_rgb, TearHot = 0xD080FF_rgb, TearMid = 0xA448EC_rgb, TearDeep = 0x6C22B8_rgb,
    TearHalo = 0x341454_rgb, ObsidianSwatch = 0x2A1E3A_rgb, CryingSwatch = 0x4A2470_rgb, FlameRodColor = 0xFFB43A_rgb;

// Purple brick, light rod, gateway, gate stone, iron bars, red seams, isles items
inline constexpr Color PurpleMid = 0x9A6CB6_rgb, PurpleLight = 0xB28ACE_rgb, PurpleDark = 0x7C5296_rgb,
    PurpleMortar = 0x3C2450_rgb, RodWhite = 0xF6F4FF_rgb, RodEdge = 0xD8D2F2_rgb, RodFoot = 0xA8A4BE_rgb,
    RodFootDark = 0x86829C_rgb, RodFootLight = 0xC8C4DA_rgb, GateDeep = 0x07050D_rgb, GateSwirl = 0x1E1534_rgb,
    GateStarDim = 0x5E4E9C_rgb, GateStar = 0xB6A6F0_rgb, GateStarBright = 0xF4F0FF_rgb, GateSwatch = 0x30245A_rgb,
    GateStoneMid = 0x2A2536_rgb, GateStoneDeep = 0x14111C_rgb, GateStoneLight = 0x3E3752_rgb, GateRune = 0x6C5AA6_rgb,
    BarsIron = 0x5C6068_rgb, BarsLight = 0x7E848E_rgb, BarsDark = 0x3C3E46_rgb, BarsGlint = 0xAAB0BA_rgb,
    RedSeamHot = 0xFFD6D6_rgb, RedSeamBright = 0xFF4A5C_rgb, RedSeamEdge = 0xC21A30_rgb,
    EchoFruitColor = 0xC8A2EA_rgb, WatcherEyeColor = 0x9A5CF0_rgb;

}
