/*
 * Holds the table of how each zone looks and sounds. `Describe` writes one entry, naming only what
 * differs from the defaults in `ZoneLook`, and `For` fills an array with all entries on its first
 * call and afterwards only indexes it. Zones without an entry of their own get nothing but sounds,
 * chosen by their place in the order of `ZoneKind`. The shared tint lists are globals of this
 * file, so the first call of `For` has to come after they are built, not from another file's
 * static initialiser.
 */
#include "games/scp/site/looks/ZoneLook.h"

#include <array>

// The facility's zones, each in a few lines.
namespace Zuvo::Games::Scp
{

using namespace Logic;

namespace
{

constexpr Color C(uint32_t rgb) { return Color::Hex(rgb); }

// Copied into the looks that name them. White comes first here and in the lists written out below,
// so the first tint leaves surfaces as painted. 0xFFF0DC keeps red full and lowers blue to 220 of
// 255, which is warm; 0xE8EEFF lowers red to 232 and is cool. The two lists differ in which of
// these follows White.
const std::vector<Color> WarmCool{White, C(0xFFF0DC), C(0xE8EEFF)}, CoolWarm{White, C(0xE4F0FF), C(0xFFF4E8)};

// Fields have to be named in the order in which `ZoneLook` declares them, or the initialiser
// doesn't compile; a field left out keeps its default there. Surfaces can be written without their
// enum's name, but door and lamp styles can't, since names such as `Panel` exist in both
// `SiteSurface` and `LampStyle`.
ZoneLook Describe(ZoneKind zone)
{
    // Starts from a default look and replaces the two sounds, so lamps, fog and surfaces of such a
    // zone are still the plain defaults in this table.
    const auto sounds = [](const char* music, const char* ambience)
    {
        ZoneLook look;
        look.Music = music;
        look.Ambience = ambience;
        return look;
    };
    using enum SiteSurface;
    switch (zone)
    {
    // Leaves wall, floor, doors, lamps, fog and sounds to the defaults, so a change to those
    // defaults shows here at once. It is the one entry that sets `TallQuad`.
    case ZoneKind::Containment:
        return {.TallQuad = true, .Decals = {Poster, Sign, Vent}, .Pipes = true, .Tints = CoolWarm};
    // Names no ambience, doorway or lintel: it plays "amb.facility" under its own music and keeps
    // the striped doorways and dark lintels.
    case ZoneKind::CellBlock:
        return {.Wall = Cinderblock, .WallLow = CinderLow, .Floor = CellFloor, .Ceiling = DarkCeiling, .Doors = DoorStyle::Bars,
                .Lamp = LampStyle::Cage, .LampOn = C(0xFFE2A8), .LampDim = C(0x8A7656), .Light = C(0xFFD9A0), .Range = 7.5f,
                .AmbientLit = C(0x302A22), .Fog = C(0x0A0806), .Decals = {Sign, Vent, Poster}, .DecalShare = 0.06f,
                .Tints = WarmCool, .Music = "cells"};
    // Wall, ceiling and lintel share one surface, and without a `WallLow` no band breaks it up.
    // The doors stay the default sliding steel.
    case ZoneKind::Isolation:
        return {.Wall = Riveted, .Floor = DiamondPlate, .Ceiling = Riveted, .Lintel = Riveted, .LampOn = C(0xD8ECFF),
                .LampDim = C(0x7488A0), .Light = C(0xB8D8FF), .AmbientLit = C(0x222C38), .Fog = C(0x05080C),
                .Decals = {Sign, Vent}, .GlowDecals = {GlowScreen}, .GlowShare = 0.03f, .Pipes = true, .Tints = CoolWarm,
                .Music = "steel"};
    // The doorway repeats the floor's surface so that the floor runs on through the opening; left
    // out, it would be striped. Many entries below do the same.
    case ZoneKind::Medical:
        return {.Wall = WhiteTile, .WallLow = MintTile, .Floor = Lino, .Ceiling = DropCeiling, .Doorway = Lino,
                .Lintel = WhiteTile, .Doors = DoorStyle::Glass, .LampOn = C(0xEAFFF8), .LampDim = C(0x86A49A),
                .Light = C(0xD8FFF0), .AmbientLit = C(0x2A3634), .Fog = C(0x060A0A), .Decals = {Poster, Sign},
                .GlowDecals = {GlowExit}, .GlowShare = 0.02f, .Tints = CoolWarm, .Music = "ward", .Ambience = "amb.ward"};
    // The doorway stays striped here, as none is named. Music and ambience are the same as in
    // `Research`, so passing between the two changes neither name.
    case ZoneKind::Biolab:
        return {.Wall = LabPanel, .WallLow = HazardLow, .Floor = Epoxy, .Ceiling = DropCeiling, .Lintel = LabPanel,
                .Doors = DoorStyle::Glass, .LampOn = C(0xE8FFE0), .LampDim = C(0x7E9A74), .Light = C(0xD0FFC8),
                .AmbientLit = C(0x24302A), .Fog = C(0x050A06), .Decals = {Poster, Sign}, .GlowDecals = {GlowScreen},
                .GlowShare = 0.04f, .Pipes = true, .Tints = CoolWarm, .Music = "lab", .Ambience = "amb.lab"};
    // Sets `Light` but neither `LampOn` nor `LampDim`: the lamps keep their default colours while
    // the light they cast has its own.
    case ZoneKind::Research:
        return {.Wall = ResearchPanel, .WallLow = ResearchLow, .Floor = Epoxy, .Ceiling = DropCeiling, .Doorway = Epoxy,
                .Lintel = ResearchPanel, .Doors = DoorStyle::Glass, .Light = C(0xE0ECFF), .AmbientLit = C(0x2A3038),
                .Decals = {Poster, Chalkboard, Sign}, .GlowDecals = {GlowScreen}, .GlowShare = 0.05f, .Tints = CoolWarm,
                .Music = "lab", .Ambience = "amb.lab"};
    // Has glowing decals only. `DecalShare` still holds its default of 0.08 beside the empty list,
    // so a share above zero doesn't prove that there is a decal to choose.
    case ZoneKind::ServerCore:
        return {.Wall = ServerWall, .Floor = RaisedFloor, .Ceiling = DarkCeiling, .Doorway = RaisedFloor, .Lintel = ServerWall,
                .LampOn = C(0xC8DCFF), .LampDim = C(0x5A6A8A), .Light = C(0x9EC0FF), .Intensity = 1.3f,
                .AmbientLit = C(0x182234), .AmbientDark = C(0x03050A), .Fog = C(0x02040A), .GlowDecals = {GlowScreen, GlowLeds},
                .GlowShare = 0.06f, .Pipes = true, .Tints = {White, C(0xE0E8FF), C(0xE8FFF4)}, .Music = "servers",
                .Ambience = "amb.servers"};
    // `GlowShare` has to be given along with `GlowDecals`, because its default is 0 and the list
    // alone would have no share. 0.03 stands for three in a hundred.
    case ZoneKind::Offices:
        return {.Wall = OfficeWall, .WallLow = WoodDado, .Floor = Carpet, .Ceiling = DropCeiling, .Doorway = Carpet,
                .Lintel = OfficeWall, .Doors = DoorStyle::Wood, .LampOn = C(0xFFF6E4), .LampDim = C(0x9A9282),
                .Light = C(0xFFF0D8), .AmbientLit = C(0x34302A), .Fog = C(0x0A0806), .Decals = {Painting, Poster, Chalkboard},
                .DecalShare = 0.1f, .GlowDecals = {GlowWindow}, .GlowShare = 0.03f, .Tints = WarmCool, .Music = "office",
                .Ambience = "amb.office"};
    // Lamps reach 7 m instead of 8 and have an intensity of 1.35 instead of 1.5, so both numbers
    // pull towards smaller, weaker pools of light.
    case ZoneKind::Archive:
        return {.Wall = WoodPanel, .Floor = Parquet, .Ceiling = WoodCeiling, .Doorway = Parquet, .Lintel = WoodPanel,
                .Doors = DoorStyle::Wood, .Lamp = LampStyle::Globe, .LampOn = C(0xFFE0A0), .LampDim = C(0x8A7448),
                .Light = C(0xFFD08A), .Range = 7.0f, .Intensity = 1.35f, .AmbientLit = C(0x2A2218), .Fog = C(0x080604),
                .Decals = {Painting, Portrait}, .DecalShare = 0.07f, .Tints = WarmCool, .Music = "archive",
                .Ambience = "amb.archive"};
    // Lamps reach 10 m, and the lit fog is thinned from 0.045 to 0.035 to go with it. `FogDark`
    // isn't named, so in the dark the fog is as dense as by default.
    case ZoneKind::Warehouse:
        return {.Wall = Corrugated, .WallLow = ConcreteLow, .Floor = Concrete, .Ceiling = Truss, .Lintel = Corrugated,
                .Lamp = LampStyle::Pendant, .LampOn = C(0xFFD08A), .LampDim = C(0x8A6A3E), .Light = C(0xFFC072), .Range = 10.0f,
                .Intensity = 1.6f, .AmbientLit = C(0x2A261E), .Fog = C(0x080604), .FogLit = 0.035f, .Decals = {Sign, Poster},
                .DecalShare = 0.05f, .Tints = WarmCool, .Music = "warehouse", .Ambience = "amb.warehouse"};
    // Sets `AmbientDark` as well, which keeps the red cast when the lamps are out: 0x0A0503 has
    // twice as much red as green.
    case ZoneKind::Boiler:
        return {.Wall = RustWall, .Floor = Grating, .Ceiling = RustCeiling, .Doorway = Grating, .Lintel = RustWall,
                .Lamp = LampStyle::Cage, .LampOn = C(0xFFB46A), .LampDim = C(0x8A5A30), .Light = C(0xFF9E54), .Range = 7.5f,
                .AmbientLit = C(0x2E2018), .AmbientDark = C(0x0A0503), .Fog = C(0x0C0604), .FogLit = 0.055f,
                .Decals = {Sign, Vent}, .Pipes = true, .Tints = {White, C(0xFFE4CC), C(0xF0E8E0)}, .Music = "boiler",
                .Ambience = "amb.boiler"};
    // Shares the 10 m range with `Warehouse` but not its intensity, which stays at the default 1.5
    // here.
    case ZoneKind::PowerPlant:
        return {.Wall = GreenPaint, .WallLow = GreenLow, .Floor = SafetyFloor, .Ceiling = Truss, .Lintel = GreenPaint,
                .Lamp = LampStyle::Pendant, .LampOn = C(0xF0FFF4), .LampDim = C(0x7E9484), .Light = C(0xE0FFE8), .Range = 10.0f,
                .AmbientLit = C(0x232C26), .Fog = C(0x050806), .Decals = {Sign, Poster}, .DecalShare = 0.06f,
                .GlowDecals = {GlowScreen}, .GlowShare = 0.03f, .Pipes = true, .Tints = CoolWarm, .Music = "power",
                .Ambience = "amb.power"};
    // Green is the largest part of `Light`, `AmbientLit` and `Fog` alike, so the cast holds near
    // the lamps and far from them. `AmbientDark` is left at its default.
    case ZoneKind::AcidWorks:
        return {.Wall = Reinforced, .WallLow = AcidStain, .Floor = AcidFloor, .Ceiling = DarkCeiling, .Lintel = Reinforced,
                .Lamp = LampStyle::Pendant, .LampOn = C(0xE4FFD0), .LampDim = C(0x6E8A5A), .Light = C(0xC8FFB0), .Range = 9.0f,
                .AmbientLit = C(0x1E2A1C), .Fog = C(0x040A04), .Decals = {Sign, Poster}, .Pipes = true, .Tints = CoolWarm,
                .Music = "acid", .Ambience = "amb.acid"};
    // `DoorPanel` covers steel doors, and it counts here because `Doors` isn't named and stays
    // `Steel`.
    case ZoneKind::Corroded:
        return {.Wall = Rot, .Floor = Ooze, .Ceiling = Rot, .Doorway = Ooze, .Lintel = Rot, .DoorPanel = RustWall,
                .Lamp = LampStyle::Cage, .LampOn = C(0xD8C890), .LampDim = C(0x6A5E3E), .Light = C(0xC8B478), .Range = 7.0f,
                .Intensity = 1.3f, .AmbientLit = C(0x1C1A12), .AmbientDark = C(0x040402), .Fog = C(0x080806), .FogLit = 0.06f,
                .FogDark = 0.12f, .Tints = {White, C(0xE8F0D8), C(0xF4E4D4)}, .Music = "decay", .Ambience = "amb.decay"};
    // The two fog densities are independent, and neither is worked out from the other. Here the
    // fog goes from 0.06 when lit to 0.13 when dark, more than double.
    case ZoneKind::Caves:
        return {.Wall = Rock, .Floor = CaveFloor, .Ceiling = Rock, .Doorway = CaveFloor, .Lintel = Rock, .DoorPanel = RustWall,
                .Lamp = LampStyle::Lantern, .LampOn = C(0xFFC070), .LampDim = C(0x8A6A3A), .Light = C(0xFFAE5A), .Range = 7.0f,
                .Intensity = 1.4f, .AmbientLit = C(0x221C16), .AmbientDark = C(0x050403), .Fog = C(0x0A0806), .FogLit = 0.06f,
                .FogDark = 0.13f, .Tints = {White, C(0xE8E4F0), C(0xF4E8D8)}, .Music = "caves", .Ambience = "amb.caves"};
    // Raises the lit fog to 0.06 but leaves the dark one at 0.11, so the step between them is
    // smaller than in `Caves`.
    case ZoneKind::Sewers:
        return {.Wall = Brick, .WallLow = MossLow, .Floor = WetStone, .Ceiling = Brick, .Doorway = WetStone, .Lintel = Brick,
                .DoorPanel = RustWall, .Doors = DoorStyle::Bars, .Lamp = LampStyle::Cage, .LampOn = C(0xD8F0C8),
                .LampDim = C(0x6A7A5E), .Light = C(0xC8E0B0), .Range = 7.0f, .AmbientLit = C(0x1C241C),
                .AmbientDark = C(0x030503), .Fog = C(0x060A06), .FogLit = 0.06f, .Pipes = true,
                .Tints = {White, C(0xE4F0E4), C(0xF0E8DC)}, .Music = "sewers", .Ambience = "amb.sewers"};
    // Names no ceiling and so gets the default one. The lintel takes the surface of the lower
    // band, not that of the wall around it.
    case ZoneKind::Barracks:
        return {.Wall = PaintBlue, .WallLow = PaintBlueLow, .Floor = Boards, .Doorway = Boards, .Lintel = PaintBlueLow,
                .Doors = DoorStyle::Wood, .Lamp = LampStyle::Cage, .LampOn = C(0xFFF0D0), .LampDim = C(0x8A826E),
                .Light = C(0xFFE8C0), .AmbientLit = C(0x262A30), .Decals = {Poster, Painting}, .Tints = WarmCool,
                .Music = "barracks", .Ambience = "amb.barracks"};
    // In `.Rug = Rug` the left side is the field and the right side the surface. Naming it is what
    // makes `HasRug` true.
    case ZoneKind::Manor:
        return {.Wall = Damask, .WallLow = WoodDado, .Floor = Parquet, .Ceiling = OrnateCeiling, .Doorway = Parquet,
                .Lintel = WoodPanel, .Doors = DoorStyle::Wood, .Lamp = LampStyle::Chandelier, .LampOn = C(0xFFE0A8),
                .LampDim = C(0x8A6E46), .Light = C(0xFFCC84), .Range = 7.5f, .Intensity = 1.35f, .AmbientLit = C(0x2A1C18),
                .AmbientDark = C(0x060303), .Fog = C(0x0A0505), .Decals = {Painting, Portrait}, .DecalShare = 0.12f,
                .GlowDecals = {GlowWindow}, .GlowShare = 0.02f, .Rug = Rug, .Tints = WarmCool, .Music = "manor",
                .Ambience = "amb.manor"};
    // The shortest lamp range in the table, 6.5 m, together with an intensity of 1.3 and lit fog
    // thickened to 0.055.
    case ZoneKind::Attic:
        return {.Wall = Planks, .Floor = Boards, .Ceiling = Rafters, .Doorway = Boards, .Lintel = Beam,
                .Doors = DoorStyle::Wood, .Lamp = LampStyle::Cage, .LampOn = C(0xFFD898), .LampDim = C(0x8A6E48),
                .Light = C(0xFFC478), .Range = 6.5f, .Intensity = 1.3f, .AmbientLit = C(0x221A12), .AmbientDark = C(0x050302),
                .Fog = C(0x0A0704), .FogLit = 0.055f, .Decals = {Portrait, Painting}, .DecalShare = 0.05f,
                .GlowDecals = {GlowWindow}, .GlowShare = 0.02f, .Tints = WarmCool, .Music = "attic", .Ambience = "amb.attic"};
    // 0x2A1414 has 42 parts of red to 20 of green and blue, so even places away from the lamps
    // look red while lit.
    case ZoneKind::Theater:
        return {.Wall = Velvet, .WallLow = WoodDado, .Floor = StageWood, .Ceiling = OrnateCeiling, .Doorway = StageWood,
                .Lintel = WoodPanel, .Doors = DoorStyle::Wood, .Lamp = LampStyle::Chandelier, .LampOn = C(0xFFDCA0),
                .LampDim = C(0x8A6A40), .Light = C(0xFFC88A), .Range = 9.0f, .AmbientLit = C(0x2A1414),
                .AmbientDark = C(0x060202), .Fog = C(0x0A0303), .Decals = {Portrait, Poster}, .DecalShare = 0.06f,
                .GlowDecals = {GlowExit}, .GlowShare = 0.02f, .Tints = WarmCool, .Music = "theater", .Ambience = "amb.theater"};
    // The highest intensity in the table, 1.7, stands against an `AmbientDark` of only 3 of 255 in
    // each part, so lit and dark places are far apart.
    case ZoneKind::Studio:
        return {.Wall = BlackWall, .Floor = StudioFloor, .Ceiling = LightGrid, .Doorway = StudioFloor, .Lintel = BlackWall,
                .Lamp = LampStyle::Pendant, .LampOn = C(0xFFF4E0), .LampDim = C(0x8A8274), .Light = C(0xFFEED4), .Range = 10.0f,
                .Intensity = 1.7f, .AmbientLit = C(0x1E1C1E), .AmbientDark = C(0x030303), .Fog = C(0x050505),
                .Decals = {Poster, Sign}, .DecalShare = 0.05f, .GlowDecals = {GlowNeon, GlowExit}, .GlowShare = 0.03f,
                .Tints = {White, C(0xFFE8F4), C(0xE8F4FF)}, .Music = "studio", .Ambience = "amb.studio"};
    // Thins the lit fog to 0.035 for lamps that reach 10 m, as `Warehouse` does.
    case ZoneKind::Museum:
        return {.Wall = Marble, .WallLow = MarbleLow, .Floor = Checker, .Ceiling = OrnateCeiling, .Doorway = Checker,
                .Lintel = Marble, .Doors = DoorStyle::Wood, .Lamp = LampStyle::Chandelier, .LampOn = C(0xFFECC8),
                .LampDim = C(0x8A7A5E), .Light = C(0xFFE0B0), .Range = 10.0f, .AmbientLit = C(0x2E2A24), .Fog = C(0x080604),
                .FogLit = 0.035f, .Decals = {Painting, Portrait, Sign}, .DecalShare = 0.12f, .Rug = Rug, .Tints = WarmCool,
                .Music = "museum", .Ambience = "amb.museum"};
    // The highest `DecalShare` in the table: of a hundred wall faces, about eighteen carry a
    // painting or portrait.
    case ZoneKind::Gallery:
        return {.Wall = WhiteWall, .WallLow = WhiteLow, .Floor = LightWood, .Ceiling = WhiteWall, .Doorway = LightWood,
                .Lintel = WhiteWall, .Doors = DoorStyle::Glass, .LampOn = C(0xFFFFF4), .LampDim = C(0x9A9A94),
                .Light = C(0xFFF8EC), .Range = 9.0f, .AmbientLit = C(0x34322E), .Fog = C(0x080808),
                .Decals = {Painting, Portrait}, .DecalShare = 0.18f, .Tints = {White, C(0xF4F0FF), C(0xFFF4EC)},
                .Music = "gallery", .Ambience = "amb.gallery"};
    // The doors stay `Steel` by default although nothing here is metal; that style is what lets
    // `DoorPanel` show the sarcophagus surface.
    case ZoneKind::Tomb:
        return {.Wall = Sandstone, .WallLow = GlyphLow, .Floor = Sand, .Ceiling = Sandstone, .Doorway = Sand,
                .Lintel = Sandstone, .DoorPanel = Sarcophagus, .Lamp = LampStyle::Lantern, .LampOn = C(0xFFB860),
                .LampDim = C(0x8A6030), .Light = C(0xFFA04A), .Range = 7.5f, .AmbientLit = C(0x2E2014),
                .AmbientDark = C(0x060402), .Fog = C(0x0C0804), .FogLit = 0.055f, .Tints = WarmCool, .Music = "tomb",
                .Ambience = "amb.tomb"};
    // Gives `LampOn` without `LampDim`, so dimmed lamps fall back to the default grey 0x8D93A0.
    // Keep this in mind when changing that default.
    case ZoneKind::School:
        return {.Wall = SchoolWall, .WallLow = SchoolLow, .Floor = SchoolFloor, .Ceiling = DropCeiling, .Doorway = SchoolFloor,
                .Lintel = SchoolWall, .Doors = DoorStyle::Wood, .LampOn = C(0xF8FFF0), .Light = C(0xF0FFE8),
                .AmbientLit = C(0x2E3228), .Decals = {Chalkboard, Poster, Painting}, .DecalShare = 0.14f,
                .GlowDecals = {GlowWindow}, .GlowShare = 0.03f, .Tints = WarmCool, .Music = "school", .Ambience = "amb.school"};
    // With a single entry in `Decals`, every ordinary decal is a painting, and `GlowDecals`
    // likewise holds windows only.
    case ZoneKind::Nursery:
        return {.Wall = Pastel, .WallLow = PastelLow, .Floor = SoftCarpet, .Ceiling = WhiteWall, .Doorway = SoftCarpet,
                .Lintel = PastelLow, .Doors = DoorStyle::Wood, .Lamp = LampStyle::Globe, .LampOn = C(0xF0E0FF),
                .LampDim = C(0x8A7E9A), .Light = C(0xE4D4FF), .Range = 7.5f, .AmbientLit = C(0x2C2634),
                .AmbientDark = C(0x050308), .Fog = C(0x08060C), .Decals = {Painting}, .DecalShare = 0.06f,
                .GlowDecals = {GlowWindow}, .GlowShare = 0.02f, .Rug = Rug, .Tints = {White, C(0xFFF0F4), C(0xF0F4FF)},
                .Music = "nursery", .Ambience = "amb.nursery"};
    // The lintel is wood panel, not the wall's stripes, and so matches the wooden band below
    // rather than the wall beside it.
    case ZoneKind::Hotel:
        return {.Wall = Stripes, .WallLow = WoodDado, .Floor = HotelCarpet, .Ceiling = OrnateCeiling, .Doorway = HotelCarpet,
                .Lintel = WoodPanel, .Doors = DoorStyle::Wood, .Lamp = LampStyle::Globe, .LampOn = C(0xFFE4B0),
                .LampDim = C(0x8A7450), .Light = C(0xFFD69A), .Range = 7.5f, .AmbientLit = C(0x2A2018), .Fog = C(0x080604),
                .Decals = {Painting, Sign}, .DecalShare = 0.1f, .Tints = WarmCool, .Music = "hotel", .Ambience = "amb.hotel"};
    // Fog colour, range and intensity are all left to the defaults; the warm tone comes from the
    // lamps and `AmbientLit`.
    case ZoneKind::Apartments:
        return {.Wall = HomeWall, .WallLow = WhiteLow, .Floor = Laminate, .Ceiling = WhiteWall, .Doorway = Laminate,
                .Lintel = HomeWall, .Doors = DoorStyle::Wood, .Lamp = LampStyle::Globe, .LampOn = C(0xFFF0D8),
                .LampDim = C(0x8A8070), .Light = C(0xFFE8C8), .AmbientLit = C(0x2E2A26), .Decals = {Painting, Poster},
                .DecalShare = 0.1f, .GlowDecals = {GlowScreen, GlowWindow}, .GlowShare = 0.03f, .Rug = Rug, .Tints = WarmCool,
                .Music = "home", .Ambience = "amb.home"};
    // The one entry whose named doorway differs from its floor: the frost stops at the opening,
    // which is diamond plate.
    case ZoneKind::ColdStorage:
        return {.Wall = FrostSteel, .Floor = Frost, .Ceiling = FrostSteel, .Doorway = DiamondPlate, .Lintel = FrostSteel,
                .DoorPanel = Freezer, .LampOn = C(0xE8F8FF), .LampDim = C(0x7E909A), .Light = C(0xD4F0FF),
                .AmbientLit = C(0x2A3440), .Fog = C(0x0A0E14), .FogLit = 0.05f, .Decals = {Sign}, .DecalShare = 0.05f,
                .Pipes = true, .Tints = CoolWarm, .Music = "frost", .Ambience = "amb.frost"};
    // The same surface covers wall, ceiling, lintel and door panel, so closed doors blend in. This
    // needs the default steel doors, as the panel belongs to them.
    case ZoneKind::Hive:
        return {.Wall = Growth, .Floor = Sticky, .Ceiling = Growth, .Doorway = Sticky, .Lintel = Growth, .DoorPanel = Growth,
                .Lamp = LampStyle::Cage, .LampOn = C(0xF0E6A0), .LampDim = C(0x7A7448), .Light = C(0xE4D88A), .Range = 7.0f,
                .Intensity = 1.3f, .AmbientLit = C(0x242214), .AmbientDark = C(0x050402), .Fog = C(0x0A0904), .FogLit = 0.06f,
                .FogDark = 0.13f, .Tints = {White, C(0xF0F4DC), C(0xF4E8DC)}, .Music = "hive", .Ambience = "amb.hive"};
    // Borrows the ambience of `Theater` under music of its own, and keeps the default ceiling
    // because none is named.
    case ZoneKind::Dressing:
        return {.Wall = DressingWall, .WallLow = WoodDado, .Floor = Boards, .Doorway = Boards, .Lintel = WoodPanel,
                .Doors = DoorStyle::Wood, .Lamp = LampStyle::Globe, .LampOn = C(0xFFE8C0), .LampDim = C(0x8A7656),
                .Light = C(0xFFDCA8), .AmbientLit = C(0x2C2418), .Fog = C(0x080604), .Decals = {Poster, Portrait},
                .Tints = WarmCool, .Music = "dressing", .Ambience = "amb.theater"};
    // Has no ordinary decals, but the highest `GlowShare` in the table, 0.07, for its stained
    // glass.
    case ZoneKind::Chapel:
        return {.Wall = StoneBlock, .Floor = Flagstone, .Ceiling = StoneVault, .Doorway = Flagstone, .Lintel = StoneBlock,
                .Doors = DoorStyle::Wood, .Lamp = LampStyle::Chandelier, .LampOn = C(0xFFD898), .LampDim = C(0x8A6E46),
                .Light = C(0xFFC47C), .Range = 8.5f, .Intensity = 1.35f, .AmbientLit = C(0x22201E), .AmbientDark = C(0x040404),
                .Fog = C(0x070706), .GlowDecals = {GlowStained}, .GlowShare = 0.07f, .Tints = {White, C(0xE8ECFF), C(0xFFF0E0)},
                .Music = "chapel", .Ambience = "amb.chapel"};
    // Doors and dimmed lamps are the defaults; only the colour of lamps that are fully on is
    // given.
    case ZoneKind::Kitchen:
        return {.Wall = KitchenTile, .Floor = Terracotta, .Ceiling = DropCeiling, .Doorway = Terracotta, .Lintel = KitchenTile,
                .LampOn = C(0xFFFCF0), .Light = C(0xFFF4E0), .AmbientLit = C(0x302C28), .Decals = {Poster, Vent}, .Pipes = true,
                .Tints = WarmCool, .Music = "kitchen", .Ambience = "amb.kitchen"};
    // Keeps the default panel lamps and intensity, and only widens their reach from 8 to 9 m.
    case ZoneKind::Garage:
        return {.Wall = GarageWall, .WallLow = HazardLow, .Floor = GarageFloor, .Ceiling = DarkCeiling, .Doorway = GarageFloor,
                .Lintel = GarageWall, .LampOn = C(0xFFE0B0), .LampDim = C(0x8A7656), .Light = C(0xFFD4A0), .Range = 9.0f,
                .AmbientLit = C(0x26241E), .Fog = C(0x080706), .Decals = {Sign, Poster}, .GlowDecals = {GlowExit},
                .GlowShare = 0.02f, .Pipes = true, .Tints = WarmCool, .Music = "garage", .Ambience = "amb.garage"};
    // Has the music of the last group below but an ambience of its own, so it needs a case ahead
    // of the ranges.
    case ZoneKind::VillageRain: return sounds("village", "amb.rain");
    // The groups are told apart by the order of `ZoneKind` alone: each comparison names the first
    // zone of the next group, and the first one that holds wins. The values therefore have to stay
    // grouped as store, forest, stairs, maze, village. A new zone without a case of its own lands
    // here silently and gets the sounds of whichever range its value falls in.
    default:
        return zone < ZoneKind::ForestPine     ? sounds("store", "amb.store")
               : zone < ZoneKind::StairsConcrete ? sounds("woods", "amb.mist")
               : zone < ZoneKind::MazeRust       ? sounds("stairs", "amb.stairwell")
               : zone < ZoneKind::VillageSummer  ? sounds("maze", "amb.maze")
                                                 : sounds("village", "amb.village");
    }
}

}

const ZoneLook& SiteLooks::For(ZoneKind zone)
{
    // Built once, on the first call; the language makes other threads wait until it is done. The
    // array is never changed afterwards, so the returned references stay valid until the program
    // ends, and callers needn't copy a look.
    static const std::array<ZoneLook, ZoneKindCount> looks = []
    {
        std::array<ZoneLook, ZoneKindCount> all;
        for (int i = 0; i < ZoneKindCount; ++i)
            all[i] = Describe(static_cast<ZoneKind>(i));
        return all;
    }();
    // A negative value becomes a huge one when made unsigned, so the single comparison below
    // catches values on both sides. The fallback is place 0, which means that `Containment` has to
    // stay the first value of `ZoneKind`.
    const auto place = static_cast<size_t>(zone);
    return looks[place < looks.size() ? place : 0];
}

}
