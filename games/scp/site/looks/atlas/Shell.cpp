#include <cmath>

#include "games/scp/site/looks/atlas/Painters.h"

// Walls, the low bands along them, floors and ceilings of the zones. A picture covers a metre.
namespace Zuvo::Games::Scp
{

namespace
{

using Painters::Dot;
using Painters::Noise;

/// Plain wall panels: a joint at the left and one at that height.
Color Panels(const Dot& at, uint32_t base, uint32_t joint, int height = 0, float grain = 0.08f)
{
    return at.X == 0 || at.Y == height ? at.Ink(joint, 0.08f) : at.Ink(base, grain);
}

/// The lowest band of a wall: a skirting, the band, and a rail on top.
Color Low(const Dot& at, uint32_t band, uint32_t rail, uint32_t skirting)
{
    return at.Y > 29 ? at.Ink(rail, 0.08f) : at.Y < 4 ? at.Ink(skirting, 0.12f) : at.Ink(band, 0.1f);
}

Color Dado(const Dot& at)
{
    if (at.Y > 28)
        return at.Ink(0x7A5434, 0.1f);
    if (at.Y < 4)
        return at.Ink(0x3A2618, 0.12f);
    if (at.Edge(4, 7, 27, 25))
        return at.Ink(at.X == 4 || at.Y == 25 ? 0x35220F : 0x7E5A3A, 0.08f);
    return at.Ink(at.In(4, 7, 27, 25) ? 0x5E4029 : 0x553A24, 0.16f);
}

/// Black and yellow over panels.
Color Hazard(const Dot& at)
{
    if (at.Y >= 22 && at.Y < 28)
        return (at.X + at.Y) / 4 % 2 == 0 ? at.Ink(0xD8B028, 0.12f) : at.Ink(0x1A1A1A, 0.2f);
    return Panels(at, 0x8E969A, 0x5E666A);
}

Color ParquetAt(const Dot& at)
{
    // Blocks of four strips, each turned against its neighbours
    const bool turned = (at.X / 16 + at.Y / 16) % 2 == 1;
    const int across = turned ? at.X : at.Y, strip = across / 4;
    const Color wood = Lerp(Color::Hex(0x8E6238), Color::Hex(0x6E4826), Noise(strip + at.X / 16 * 8, at.Y / 16, 541));
    return across % 4 == 0 || (turned ? at.Y : at.X) % 16 == 0 ? at.Ink(wood * 0.62f, 0.1f) : at.Ink(wood, 0.14f);
}

Color DamaskAt(const Dot& at)
{
    const float x = std::abs(static_cast<float>(at.X % 16) - 7.5f),
                y = std::abs(static_cast<float>((at.Y + at.X / 16 * 8) % 16) - 7.5f);
    const float leaf = x * 1.5f + y;
    if (leaf < 2.2f || (leaf > 5.2f && leaf < 7.4f))
        return at.Ink(0x8E4A3E, 0.08f);
    return at.Ink(0x6A2A2A, 0.1f);
}

Color Ornate(const Dot& at)
{
    if (at.Frame(0) || at.Frame(1))
        return at.Ink(0x9E8A62, 0.1f);
    if (at.Frame(4))
        return at.Ink(0x4E4232, 0.1f);
    const float x = static_cast<float>(at.X) - 15.5f, y = static_cast<float>(at.Y) - 15.5f, away = std::sqrt(x * x + y * y);
    const float petals = 6.0f + 2.0f * std::cos(8.0f * std::atan2(y, x));
    return away < 2.0f || std::abs(away - petals) < 0.8f ? at.Ink(0xA8946A, 0.08f) : at.Ink(0x7A6A50, 0.1f);
}

Color MarbleAt(const Dot& at, uint32_t stone, uint32_t vein)
{
    const float x = static_cast<float>(at.X), y = static_cast<float>(at.Y);
    const float wave = std::sin(0.24f * (x + 1.6f * y) + 2.1f * std::sin(0.19f * y - 0.11f * x));
    return std::abs(wave) < 0.13f ? at.Ink(vein, 0.08f) : at.Ink(stone, 0.06f);
}

/// Signs cut into the stone, a column of them every eight pixels.
Color Glyphs(const Dot& at)
{
    const int x = at.X % 8, y = at.Y % 8;
    const bool cut = x > 0 && x < 6 && y > 1 && y < 7 && Noise(at.X / 8 * 5 + (x < 3 ? x : 5 - x), at.Y / 8 * 9 + y, 556) > 0.5f;
    if (at.Y < 3 || at.Y > 29)
        return at.Ink(0x9E7A50, 0.12f);
    return at.Ink(cut ? 0x6E4E2E : 0xB08C62, 0.14f);
}

Color GrowthAt(const Dot& at, bool floor)
{
    const float x = static_cast<float>(at.X), y = static_cast<float>(at.Y);
    const float fold = std::sin(0.45f * x + 1.7f * std::sin(0.3f * y)) + 0.7f * std::sin(0.5f * y + 1.3f * std::sin(0.36f * x));
    if (floor)
        return fold > 1.05f ? at.Ink(0xB08E3E, 0.1f) : fold < -0.9f ? at.Ink(0x2E2210, 0.2f) : at.Ink(0x5A4620, 0.25f);
    return fold > 1.0f ? at.Ink(0x9E7A4A, 0.12f) : fold < -0.8f ? at.Ink(0x33241A, 0.2f) : at.Ink(0x6A4C32, 0.2f);
}

Color Hotel(const Dot& at)
{
    const int x = std::abs(at.X % 16 - 8), y = std::abs(at.Y % 16 - 8), ring = x + y;
    return at.Ink(ring == 7 || ring == 8 ? 0xB88A3Au : ring < 3 ? 0x8E5A2Eu : ring > 8 ? 0x5A1E28u : 0x6E2632u, 0.12f);
}

}

Color Painters::Shell(SiteSurface surface, const Dot& at)
{
    switch (surface)
    {
        using enum SiteSurface;
    case Cinderblock: return Bricks(at, 0xC9BE9E, 0x9C9278, 0.12f, 521);
    case CinderLow: return at.Y > 28 ? at.Ink(0x3A3026, 0.1f) : Bricks(at, 0xA8642E, 0x6E4220, 0.12f, 522);
    case CellFloor: return at.X == 0 || at.Y == 0 ? at.Ink(0x4A463E, 0.12f) : Blotched(at, 0x6E6A60, 0x605C54, 0x78746A, 523, 5);
    case Riveted:
        if (at.X % 16 == 0 || at.Y % 16 == 0)
            return at.Ink(0x2E343C, 0.1f);
        return at.X % 16 % 6 == 2 && (at.Y % 16 == 2 || at.Y % 16 == 14) ? at.Ink(0xA0A8B2, 0.08f) : at.Ink(0x5E6772, 0.14f);
    case DiamondPlate:
    {
        const int d = (at.X / 4 + at.Y / 4) % 2 == 0 ? at.X % 4 - at.Y % 4 : at.X % 4 + at.Y % 4 - 3;
        return d == 0 ? at.Ink(0x8A939C, 0.08f) : at.Ink(0x4C545C, 0.14f);
    }
    case WhiteTile: return Tiled(at, 0xE2E6E4, 0xAEB4B2, 0.05f, 525);
    case MintTile: return at.Y > 28 ? at.Ink(0x2E5A4A, 0.08f) : Tiled(at, 0x7FBFA8, 0x5A8E7C, 0.08f, 526);
    case Lino: return Flecked(at, 0xA9C2B0, 0x7E9886, 527, 0.12f);
    case DropCeiling:
        if (at.X % 16 == 0 || at.Y % 16 == 0)
            return at.Ink(0x8E908C, 0.05f);
        return Flecked(at, 0xB4B6B0, 0x8A8C86, 528, 0.12f, 0.05f);
    case LabPanel: return at.Y == 24 || at.Y == 25 ? at.Ink(0x4E9A72, 0.08f) : Panels(at, 0xC8D2CC, 0x96A29C, 12);
    case HazardLow: return Hazard(at);
    case Epoxy: return Flecked(at, 0x7E8A90, 0x98A4AA, 529, 0.08f, 0.05f);
    case ResearchPanel: return Panels(at, 0xD0D6DC, 0x9AA4B0, 16);
    case ResearchLow: return at.Y > 25 ? at.Ink(at.Y == 28 ? 0xE8F0F8 : 0x2E6AA8, 0.06f) : Panels(at, 0xA4B0BE, 0x7E8A9A);
    case ServerWall:
        if (at.X == 15 && at.Y % 8 > 1)
            return at.Ink(0x2E6ABA, 0.1f);
        return at.X % 4 == 0 ? at.Ink(0x161A20, 0.1f) : at.Ink(0x2C333D, 0.12f);
    case RaisedFloor:
        if (at.X % 16 == 0 || at.Y % 16 == 0)
            return at.Ink(0x1E232A, 0.1f);
        if ((at.X / 16 + at.Y / 16) % 2 == 0 && at.X % 3 == 1 && at.Y % 3 == 1)
            return at.Ink(0x20262E, 0.1f);
        return at.Ink(0x4A535E, 0.1f);
    case OfficeWall: return at.X % 8 == 0 ? at.Ink(0xB4A88E, 0.05f) : at.Ink(0xC2B79E, 0.07f);
    case WoodDado: return Dado(at);
    case Carpet: return Flecked(at, 0x3E4E66, 0x56688A, 531, 0.2f, 0.1f);
    case WoodPanel:
        if (at.Frame(0) || at.Edge(5, 4, 26, 27))
            return at.Ink(0x33200F, 0.1f);
        return Planked(at, 0x6A4628, 0x5A3A20, 532, at.In(5, 4, 26, 27) ? 11 : 32, false);
    case Parquet: return ParquetAt(at);
    case WoodCeiling: return at.X % 16 < 3 ? at.Ink(0x33200F, 0.12f) : Planked(at, 0x5E4028, 0x4E3420, 533, 8, false);
    case Corrugated:
    {
        const float wave = 0.84f + 0.24f * std::sin(static_cast<float>(at.X % 8) / 8.0f * 2.0f * Pi);
        return at.Ink(Color::Hex(at.Patch(6, 5, 534) > 0.9f ? 0x8A6A4E : 0x8A929A) * wave, 0.08f);
    }
    case ConcreteLow: return at.Y > 27 ? at.Ink(0xC8A030, 0.15f) : Blotched(at, 0x76746E, 0x6A6862, 0x807E78, 535, 5);
    case Concrete: return at.X == 0 || at.Y == 0 ? at.Ink(0x4E4E4A, 0.12f) : Blotched(at, 0x74736E, 0x6C6B66, 0x7C7B76, 536, 6);
    case Truss:
        if (at.Y % 16 < 2)
            return at.Ink(0x6A7078, 0.1f);
        return std::abs(std::abs(at.X % 16 - 8) * 2 - at.Y % 16) < 2 ? at.Ink(0x565C64, 0.1f) : at.Ink(0x1C1F24, 0.15f);
    case Grating:
        if (at.X % 8 == 0)
            return at.Ink(0x868C90, 0.08f);
        if (at.Y % 4 == 0)
            return at.Ink(0x62686C, 0.1f);
        return at.Ink(0x15171A, 0.2f);
    case GreenPaint: return at.Patch(3, 2, 537) > 0.94f ? at.Ink(0x8A8E84, 0.1f) : Panels(at, 0x86A08A, 0x6A826E, 16);
    case GreenLow: return at.Patch(2, 2, 538) > 0.93f ? at.Ink(0x8A8E84, 0.1f) : Low(at, 0x3E6A4C, 0xC8B040, 0x24382A);
    case Reinforced:
        if (at.X % 16 < 2)
            return at.Ink(at.Y % 8 == 4 ? 0x9EA49A : 0x4E544C, 0.1f);
        return at.Ink(0x727A70, 0.14f);
    case AcidStain:
    {
        const int drip = 12 + static_cast<int>(Noise(at.X / 2, 0, 539) * 18.0f);
        return at.Y < drip ? at.Ink(at.Patch(2, 3, 540) > 0.6f ? 0x8AA83Au : 0x5E7A2Eu, 0.2f) : at.Ink(0x727A70, 0.14f);
    }
    case AcidFloor: return at.Patch(5, 5, 543) > 0.82f ? at.Ink(0x7E9A34, 0.2f) : Tiled(at, 0x4E564C, 0x2E342C, 0.14f, 544, 16);
    case Rock: return Blotched(at, 0x5E564C, 0x4A443C, 0x6E665A, 539, 3);
    case CaveFloor:
        if (Noise(at.X, at.Y, 540) > 0.92f)
            return at.Ink(0x7A7266, 0.15f);
        return Blotched(at, 0x4A4238, 0x3E372E, 0x554C40, 541, 4);
    case Brick: return Bricks(at, 0x6E3A2A, 0x3A2E28, 0.25f, 542, {11, 5});
    case MossLow:
    {
        const float moss = Clamp01(1.1f - static_cast<float>(at.Y) / 22.0f) * (0.35f + 0.65f * at.Patch(2, 2, 543));
        return Lerp(Bricks(at, 0x5E3426, 0x2E2822, 0.25f, 542, {11, 5}), at.Ink(0x2E4A26, 0.25f), moss);
    }
    case WetStone: return at.Patch(6, 4, 544) > 0.74f ? at.Ink(0x6A7674, 0.08f) : Tiled(at, 0x46504E, 0x2A302E, 0.2f, 545, 16);
    case PaintBlue: return Panels(at, 0x9EB0BE, 0x8698A6, 31);
    case PaintBlueLow: return Low(at, 0x3E5E7A, 0xD8DCDC, 0x22303C);
    case Boards: return Planked(at, 0x7A5E40, 0x6A5036, 545);
    case Damask: return DamaskAt(at);
    case OrnateCeiling: return Ornate(at);
    case Rafters: return at.X % 16 < 5 ? at.Ink({0.2431f, 0.1725f, 0.1176f}, 0.12f) : Planked(at, 0x5E4A36, 0x4E3E2E, 546, 6);
    case Velvet:
    {
        const float fold = 0.72f + 0.42f * std::sin(static_cast<float>(at.X % 11) / 11.0f * Pi);
        return at.Ink(Color::Hex(0x8A1E2A) * fold, 0.06f);
    }
    case StageWood: return Planked(at, 0x3A2A20, 0x2E2018, 548, 6);
    case BlackWall: return at.Y == 10 || at.X == 0 ? at.Ink(0x17181B, 0.1f) : at.Ink(0x26282C, 0.12f);
    case StudioFloor: return at.Patch(12, 1, 549) > 0.9f ? at.Ink(0x3E4148, 0.08f) : at.Ink(0x33353A, 0.08f);
    case LightGrid: return at.X % 16 < 2 || at.Y % 16 < 2 ? at.Ink(0x6E747C, 0.1f) : at.Ink(0x0E0F12, 0.2f);
    case Marble: return MarbleAt(at, 0xCCC6BA, 0x9A9284);
    case MarbleLow: return at.Y > 28 ? at.Ink(0x8E7440, 0.08f) : MarbleAt(at, 0x4A5A50, 0x8A9A8A);
    case Checker: return MarbleAt(at, (at.X / 16 + at.Y / 16) % 2 == 0 ? 0xC4BEB2 : 0x3A3836, 0x86807A);
    case WhiteWall: return at.Ink(0xD4D3CE, 0.04f);
    case WhiteLow: return at.Y < 5 ? at.Ink(at.Y == 4 ? 0xA8A6A0 : 0xEAE9E4, 0.04f) : at.Ink(0xD4D3CE, 0.04f);
    case LightWood: return Planked(at, 0xC8A878, 0xB8966A, 554);
    case Sandstone:
        return Bricks(at, 0xB8946A, 0x8A6E4E, 0.15f, 555, {16, 11}) *
               (Noise((at.X + at.Y / 11 % 2 * 8) / 16, at.Y / 11, 556) > 0.7f && at.X % 16 > 5 && at.X % 16 < 10 &&
                        at.Y % 11 > 3 && at.Y % 11 < 7
                    ? 0.7f
                    : 1.0f);
    case GlyphLow: return Glyphs(at);
    case Sand: return Flecked(at, 0xC2A272, 0xA88A5E, 558, 0.25f, 0.14f);
    case SchoolWall: return Panels(at, 0xC6CCA8, 0xB0B694, 31);
    case SchoolLow: return Low(at, 0x5E8A6A, 0x8E6A42, 0x33402E);
    case SchoolFloor: return Tiled(at, (at.X / 16 + at.Y / 16) % 2 == 0 ? 0x9E9A86 : 0x7E8E80, 0x64685A, 0.08f, 559, 16);
    case Pastel:
    {
        const int x = at.X % 16 - 8, y = (at.Y + at.X / 16 * 8) % 16 - 8;
        return at.Ink(x * x + y * y < 5 ? 0xF0D8A8u : 0xC4B4D8u, 0.05f);
    }
    case PastelLow: return Low(at, 0xE8A8B4, 0xF6F0EA, 0xF6F0EA);
    case SoftCarpet: return Flecked(at, 0x9E8AB0, 0xB4A2C4, 559, 0.18f, 0.08f);
    case Stripes:
        if (at.X % 8 < 3)
            return at.Ink(0xA8885A, 0.06f);
        if (at.X % 8 == 5)
            return at.Ink(0x6E5A3E, 0.06f);
        return at.Ink(0x8A7048, 0.06f);
    case HotelCarpet: return Hotel(at);
    case HomeWall: return (at.X + 2 * at.Y) % 16 == 0 ? at.Ink(0xB8A088, 0.05f) : at.Ink(0xC8B49C, 0.06f);
    case Laminate: return Planked(at, 0x9A7650, 0x8A6844, 560, 6);
    case FrostSteel:
        if (at.X % 16 == 0)
            return at.Ink(0x5E7280, 0.08f);
        if (at.Patch(3, 3, 561) * (0.6f + static_cast<float>(at.Y) / 60.0f) > 0.62f)
            return at.Ink(0xDCEAF2, 0.08f);
        return at.Ink(0x8EA2B0, 0.08f);
    case Growth: return GrowthAt(at, false);
    case Sticky: return GrowthAt(at, true);
    case DressingWall: return (at.X / 4 + at.Y / 4) % 4 == 0 ? at.Ink(0xC08A6A, 0.06f) : at.Ink(0xB07A5E, 0.08f);
    case StoneBlock: return Bricks(at, 0x6E6C66, 0x46443E, 0.2f, 564, {16, 11});
    case Flagstone: return Bricks(at, 0x5E5C58, 0x34322E, 0.24f, 565, {20, 16});
    case StoneVault: return Bricks(at, 0x4E4C48, 0x34322E, 0.15f, 566);
    case KitchenTile: return Tiled(at, 0xE6E8E6, 0xA8ACAA, 0.04f, 567, 6);
    case Terracotta: return Tiled(at, 0x8A4A2E, 0x5A3020, 0.18f, 568, 16);
    case GarageWall:
        if (at.Y == 20 || at.Y == 21)
            return at.Ink(0xD07A2A, 0.1f);
        return Blotched(at, 0x8A8880, 0x807E76, 0x94928A, 569, 6);
    case GarageFloor:
        if (at.Patch(6, 6, 570) > 0.9f)
            return at.Ink(0x26262A, 0.1f);
        return Flecked(at, 0x565860, 0x62646C, 571, 0.2f, 0.1f);
    default: return at.X % 16 == 0 || at.Y % 16 == 0 ? at.Ink(0x131518, 0.1f) : at.Ink(0x22262B, 0.12f);
    }
}

}
