#pragma once

#include <array>

#include "games/quillnap/art/Palette.h"
#include "games/quillnap/logic/economy/HillForms.h"
#include "games/quillnap/logic/map/ValleyLayout.h"

// What the valley is painted in. Tables go by biome, from the meadow to the forest.
namespace Zuvo::Games::Quillnap
{

using BiomeColours = std::array<uint32_t, ValleyLayout::BiomeCount>;
inline constexpr BiomeColours GateGlow{0x7CFF8A, 0xC6FF6A, 0x6AE3FF, 0xFFB347, 0xCDEBFF, 0xFF6A3C, 0xFF8FC8, 0x6CF2D0, 0xE9C8FF, 0x9CF0C8};
inline constexpr BiomeColours RoadHex{0xA88B5E, 0x6E5A40, 0xB5A88A, 0xE2B07E, 0xC8D2DA, 0x2A2220, 0xD8CCB8, 0xB8B09A, 0xE8E2D4, 0x7E7058};
inline constexpr BiomeColours RockHex{0x7D8A6A, 0x4E5B4A, 0x7A8C90, 0xB8643E, 0xA9B4BE, 0x2B2523, 0x9A8E94, 0xA89C80, 0xB8AFC4, 0x4A5248};
inline constexpr BiomeColours CapHex{0x6FA34A, 0x3F6B35, 0x6FA88A, 0xD9925A, 0xF4F8FA, 0x3A302C, 0x9FCB80, 0x6E8A4A, 0xC9B98A, 0x4F8A4A};

inline constexpr std::array<uint32_t, 8> PlotColourHex{0xE8584A, 0xF29B38, 0xF2C94E, 0x6BCB77, 0x4FC3C9, 0x4F8FE8, 0x9B6BE8, 0xE86BB0};
inline constexpr std::array<uint32_t, 5> FlowerHex{0xF2A7C9, 0xF7D547, 0xF4F1EA, 0xB58BDB, 0xE8584A};
inline constexpr std::array<uint32_t, 12> TrailHex{0xFFFFFF, 0x7CC25A, 0x3F8F3A, 0x6AC8FF, 0xE2B07E, 0xBDEBFF,
                                                   0xFF7A2F, 0xFFE066, 0x9B6BE8, 0xFF6AD5, 0xFFF3C4, 0x7A4FB8};
inline constexpr uint32_t GateStone = 0x9A9286;    ///< The line across the ground at every gate.

/// A little darker, as it is, or a little lighter, so that neighbours differ.
Color32 Vary(uint32_t rgb, uint32_t hash);
/// Any plot number finds its colour.
Color32 PlotColour(int plot);
/// The gate's colour of any biome, the dimension's too.
Color GateColour(int biome);

/// The hill has two looks, and by night's form one of them, or each on its own side.
enum class HillLook : uint8_t { Light, Shadow };
/// `east`: x from 0 on.
constexpr HillLook HillLookOf(HillForm form, bool east)
{
    return form == HillForm::Shadow || (form == HillForm::Merged && east) ? HillLook::Shadow : HillLook::Light;
}
constexpr uint32_t HillGrassHex(HillLook look) { return look == HillLook::Shadow ? 0x5A4876 : 0xD6C46E; }

/// The colour of every point of ground.
class GroundColours
{
public:
    explicit GroundColours(HillForm form) : _form(form) {}

    /// On the strip along the road.
    Color32 GroundAt(float x, float z) const;
    /// On the wide land beside it.
    Color32 SideGroundAt(float x, float z) const;

private:
    bool Shadow(float x) const { return HillLookOf(_form, x >= 0) == HillLook::Shadow; }
    Color32 HillGround(float x, bool road) const;
    /// Runs from biome to biome, mixed where gates stand.
    Color32 BandColour(float x, float z, const BiomeColours* table, uint32_t farm) const;
    Color32 RoadAt(float x, float z, float noise) const;
    Color32 HillAt(Color32 colour, float x, float z, float noise, float patchScale, float patchFrom) const;

    HillForm _form;
};

}
