#pragma once

#include <string>
#include <vector>

#include "base/Color.h"
#include "games/scp/logic/site/SiteZones.h"
#include "games/scp/site/looks/SiteSurface.h"

namespace Zuvo::Games::Scp
{

enum class DoorStyle : uint8_t
{
    Steel,    ///< Slides.
    Glass,    ///< Slides.
    Wood,     ///< Two leaves on hinges.
    Bars      ///< Slides.
};

enum class LampStyle : uint8_t
{
    Panel,
    Cage,
    Pendant,
    Chandelier,
    Lantern,
    Globe
};

/// How a zone looks and sounds. The zones of store, forest, stairwell, maze and village only have their sounds here: the rest
/// follows from `SiteLooks::Swap` and `SiteLooks::LampsOf`.
struct ZoneLook
{
    SiteSurface Wall = SiteSurface::Wall;
    SiteSurface WallLow = SiteSurface::None;         ///< The lowest band of the wall, if it has one of its own.
    SiteSurface Floor = SiteSurface::Floor;
    SiteSurface Ceiling = SiteSurface::Ceiling;
    bool TallQuad = false;                           ///< Walls are one tall picture, and floors those of every facility.
    SiteSurface Doorway = SiteSurface::Stripe;
    SiteSurface Lintel = SiteSurface::DarkWall;
    SiteSurface DoorPanel = SiteSurface::Door;       ///< The surface of steel doors.
    DoorStyle Doors = DoorStyle::Steel;
    LampStyle Lamp = LampStyle::Panel;
    Color LampOn = Color::Hex(0xF2F6FF), LampDim = Color::Hex(0x8D93A0);
    Color Light = Color::Hex(0xDCE6FF);
    float Range = 8.0f;                              ///< Metres that a lamp reaches.
    float Intensity = 1.5f;
    Color AmbientLit = Color::Hex(0x2C3038), AmbientDark = Color::Hex(0x05060A);
    Color Fog = Color::Hex(0x06070A);
    float FogLit = 0.045f, FogDark = 0.11f;          ///< Densities.
    std::vector<SiteSurface> Decals;
    float DecalShare = 0.08f;                        ///< Share of the wall faces that carry one.
    std::vector<SiteSurface> GlowDecals;
    float GlowShare = 0.0f;
    bool Pipes = false;                              ///< Under the ceilings of corridors.
    SiteSurface Rug = SiteSurface::None;             ///< In rooms.
    std::vector<Color> Tints{White};                 ///< The next one at each return to the zone.
    std::string Music = "facility", Ambience = "amb.facility";

    bool HasRug() const { return Rug != SiteSurface::None; }
};

namespace SiteLooks
{

/// The look of a zone; `Containment`'s for a value that isn't a zone.
const ZoneLook& For(Logic::ZoneKind zone);
/// What everything solid is coloured with on that visit.
Color Tint(const ZoneLook& look, int visit);

/// The zone's own surface in place of the usual one.
SiteSurface Swap(Logic::ZoneKind zone, SiteSurface surface);

struct LampColors
{
    Color On, Dim, Light;
};
/// Also for zones whose look says nothing of lamps.
LampColors LampsOf(Logic::ZoneKind zone);

/// The surface of furniture that reaches from floor to ceiling; none for all other. `TallGlow` is what shines on it.
SiteSurface Tall(Logic::FurnitureKind kind);
SiteSurface TallGlow(Logic::FurnitureKind kind);

}

}
