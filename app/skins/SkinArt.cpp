#include "app/skins/SkinArt.h"

#include <algorithm>
#include <string>

#include "app/games/GameArt.h"

namespace Zuvo::Shell::SkinArt
{

namespace
{

struct CostumeColors
{
    std::string_view Id;
    uint32_t Ground, Ink;
};
constexpr CostumeColors Table[] = {
    {"knight", 0xC3CAD6, 0xD8443A},         {"astronaut", 0xF2F4F7, 0x1C2747}, {"ninja", 0x3B4470, 0xD63C3C},
    {"pirate", 0xB8322F, 0xE2B33C},         {"wizard", 0x3249A8, 0xFFE27A},    {"pumpkin_knight", 0xE8862E, 0x2E4A2A},
    {"ghost", 0xDDE5FF, 0x1C1A22},          {"skeleton", 0x17171C, 0xEDEBE3},  {"robot", 0x4FC1B0, 0x11161E},
    {"explorer", 0xC9B27A, 0x7A5230},       {"chef", 0xFAFAF5, 0xD8443C},      {"chicken", 0xF1D29C, 0xE23B3B},
    {"fox", 0xE8732C, 0xF7F1E6},            {"bear", 0x8A5A3B, 0xD8B48A},      {"bee", 0xFFD23F, 0x26232A},
    {"lantern_keeper", 0x26304A, 0xFFC46B},
};
constexpr CostumeColors Unknown{"", 0x3A4166, 0xEDE7D9};

constexpr float Brightness(float r, float g, float b) { return 0.2126f * r + 0.7152f * g + 0.0722f * b; }

}

Colors Swatch(std::string_view costume)
{
    const auto found = std::ranges::find(Table, costume, &CostumeColors::Id);
    const CostumeColors& colors = found == std::end(Table) ? Unknown : *found;
    return {Color::Hex(colors.Ground), Color::Hex(colors.Ink)};
}

Color InkOn(const Color& ground)
{
    return Brightness(ground.R, ground.G, ground.B) > 0.55f ? Color::Hex(0x1A1410) : Color::Hex(0xF3EEE2);
}

std::shared_ptr<Texture> For(std::string_view costume)
{
    return costume.empty() ? nullptr : LoadArt("Zuvo/Skins/" + std::string(costume), {1, 1});
}

}
