#include "games/scp/views/SiteAir.h"

#include <algorithm>

namespace Zuvo::Games::Scp
{

using namespace Logic;

namespace
{

constexpr Color C(uint32_t rgb) { return Color::Hex(rgb); }

SiteAir Forest(const SiteSpec& spec, bool lit)
{
    const bool red = !lit && spec.T >= 0.5f;
    SiteAir air{lit   ? C(0x2E4060)
                : red ? C(0x2C1C24)
                      : C(0x1A2840),
                lit   ? C(0x2F4D74)
                : red ? C(0x40202C)
                      : C(0x1E3354),
                lit ? 0.06f : 0.12f};
    if (spec.Zone == ZoneKind::ForestSwamp)
        air.Density *= 1.25f;
    if (red || spec.Zone == ZoneKind::ForestPine)
        return air;
    const Color tint = spec.Zone == ZoneKind::ForestBirch    ? C(0x8C9098)
                       : spec.Zone == ZoneKind::ForestAutumn ? C(0x7A5A3A)
                       : spec.Zone == ZoneKind::ForestDead   ? C(0x5A6458)
                                                             : C(0x3A5A3A);
    air.Ambient = Lerp(air.Ambient, tint * 0.8f, 0.5f);
    air.Fog = Lerp(air.Fog, tint, 0.6f);
    return air;
}

SiteAir Village(ZoneKind zone, bool lit)
{
    SiteAir air{lit ? C(0x1C2639) : C(0x0E1422), lit ? C(0x0C1424) : C(0x070B14), lit ? 0.032f : 0.05f};
    switch (zone)
    {
    case ZoneKind::VillageAutumn:
        air.Fog = Lerp(air.Fog, C(0x1E1810), 0.5f);
        air.Ambient = Lerp(air.Ambient, C(0x2A2218), 0.4f);
        break;
    case ZoneKind::VillageWinter:
        air.Ambient = Lerp(air.Ambient, C(0x3A4660), 0.6f);
        air.Fog = Lerp(air.Fog, C(0x46506A), 0.6f);
        break;
    case ZoneKind::VillageRain:
        air.Ambient = air.Ambient * 0.8f;
        air.Fog = Lerp(air.Fog, C(0x10161E), 0.5f);
        air.Density *= 1.35f;
        break;
    case ZoneKind::VillageFog:
        air.Fog = Lerp(air.Fog, C(0x3A4250), 0.6f);
        air.Density *= 2.1f;
        break;
    default: break;
    }
    return air;
}

SiteAir Maze(ZoneKind zone, float light)
{
    const Color lit = zone == ZoneKind::MazeSteel   ? C(0x1E2228)
                      : zone == ZoneKind::MazeMoss  ? C(0x1A2216)
                      : zone == ZoneKind::MazeSoot  ? C(0x141210)
                      : zone == ZoneKind::MazePaint ? C(0x1C221A)
                                                    : C(0x221C17);
    return {Lerp(C(0x060504), lit, light), C(0x070504), (0.12f - 0.06f * light) * (zone == ZoneKind::MazeSoot ? 1.2f : 1.0f)};
}

/// In the jar's game everything turns white where the fog is.
SiteAir IceFog(float light, float fog)
{
    const float density = 0.11f - 0.065f * light;
    return {Lerp(Lerp(C(0x05060A), C(0x2C3038), light), Lerp(C(0x1A2028), C(0x56606C), light), 0.7f * fog),
            Lerp(C(0x06070A), Lerp(C(0x1C2229), C(0x8E99A6), light), fog), Lerp(density, 0.17f, fog)};
}

SiteAir Choose(const SiteMap& map, const SiteClockReading& clock, bool victory, const SiteEyes& eyes, float fogHere)
{
    const SiteSpec& spec = map.Spec;
    const float light = Clamp01(victory ? std::max(clock.Light, 0.7f) : clock.Light);
    const bool lit = !clock.Blackout || victory;
    if (eyes.InPocket)
        return {C(0x141A10), C(0x0A0C07), 0.085f};
    if (eyes.NightVision)
        return spec.Kind() == AnomalyKind::Onlooker
                   ? SiteAir{Lerp(C(0x120A16), C(0x3A2440), light), C(0x120814), 0.11f - 0.06f * light}
                   : SiteAir{C(0x3E7A3A), C(0x0C1A0B), 0.035f};
    if (map.Forest())
        return Forest(spec, lit);
    if (map.Stairwell())
        return {victory ? C(0x20232A) : C(0x0C0D11), C(0x020203), victory ? 0.06f : 0.13f};
    if (map.Rural())
        return Village(spec.Zone, lit);
    if (map.Cabinet())
        return Maze(spec.Zone, light);
    if (spec.Kind() == AnomalyKind::Jar && fogHere > 0.01f)
        return IceFog(light, fogHere);
    if (map.Store && !lit)
        return {C(0x161D30), C(0x070A14), 0.065f};
    const ZoneLook& look = SiteLooks::For(spec.Zone);
    return {Lerp(look.AmbientDark, look.AmbientLit, light), look.Fog, Lerp(look.FogDark, look.FogLit, light)};
}

}

SiteAir SiteAir::Of(const SiteMap& map, const SiteClockReading& clock, bool victory, const SiteEyes& eyes, float fogHere)
{
    // A phone shows anything darker as one black: players still have to find the door
    constexpr Color Least{0.075f, 0.08f, 0.1f};
    SiteAir air = Choose(map, clock, victory, eyes, fogHere);
    air.Ambient = {std::max(air.Ambient.R, Least.R), std::max(air.Ambient.G, Least.G), std::max(air.Ambient.B, Least.B)};
    return air;
}

float SiteAir::FarClip(float density)
{
    return std::clamp(2.3f / std::max(density, 0.005f), 45.0f, 400.0f);
}

}
