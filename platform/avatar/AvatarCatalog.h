#pragma once

#include <iterator>

#include "base/Color.h"
#include "platform/logic/AvatarConfig.h"

namespace Zuvo::Platform
{

using Logic::AvatarConfig;

/// The wardrobe: ids to choose from, and the colours that a look's numbers mean.
namespace AvatarCatalog
{

using Logic::AvatarIds::Accessory;
using Logic::AvatarIds::Bottom;
using Logic::AvatarIds::Costume;
using Logic::AvatarIds::Eyes;
using Logic::AvatarIds::Hair;
using Logic::AvatarIds::Hat;
using Logic::AvatarIds::Top;

inline constexpr Color SkinTones[] = {
    Color::Hex(0xF6D7C3), Color::Hex(0xEBC09F), Color::Hex(0xD9A27E), Color::Hex(0xC68863),
    Color::Hex(0xA86B48), Color::Hex(0x8A5236), Color::Hex(0x6B3D28), Color::Hex(0x4B2A1C)};

inline constexpr Color HairColors[] = {
    Color::Hex(0x1E1B1A), Color::Hex(0x3B2A20), Color::Hex(0x6A4528), Color::Hex(0xA86E3B), Color::Hex(0xE2B864),
    Color::Hex(0xC9C4BC), Color::Hex(0xB23A48), Color::Hex(0x4B6CB7), Color::Hex(0x6FBF73), Color::Hex(0x9B6BCE)};

/// Tops and bottoms share them.
inline constexpr Color ClothColors[] = {
    Color::Hex(0x2B2D42), Color::Hex(0x3D405B), Color::Hex(0x4A6FA5), Color::Hex(0x81B29A), Color::Hex(0xE07A5F), Color::Hex(0xF2CC8F),
    Color::Hex(0x6D597A), Color::Hex(0xB56576), Color::Hex(0x355070), Color::Hex(0xE9D8A6), Color::Hex(0x94D2BD), Color::Hex(0xEE9B00)};

static_assert(std::size(SkinTones) == Logic::AvatarIds::SkinTones);
static_assert(std::size(HairColors) == Logic::AvatarIds::HairColors);
static_assert(std::size(ClothColors) == Logic::AvatarIds::ClothColors);

}

}
