/*
 * Answers what a zone or a piece of furniture looks like: tint, replaced surfaces, lamp colours
 * and the pictures of tall furniture. The functions keep no state of their own and depend on their
 * arguments and fixed tables. Whatever a table does not list falls through to a default: the
 * surface itself, neutral white lamps, or `None`.
 */
#include <cstdlib>

#include "games/scp/site/looks/ZoneLook.h"

namespace Zuvo::Games::Scp
{

using namespace Logic;

// The visit number walks round the look's tints, and its sign does not matter: with five tints,
// visits 7 and -7 both take index 2. The look needs at least one tint, as the remainder divides by
// their number.
Color SiteLooks::Tint(const ZoneLook& look, int visit)
{
    return look.Tints[static_cast<size_t>(std::abs(visit)) % look.Tints.size()];
}

// Builders ask for a general surface, such as `Shelf`, and get the zone's own version of it, such
// as `ShelfKitchen` in `StoreKitchens`. A surface without a pair comes back unchanged, and callers
// may rely on that: `StairTiles` compares `DarkWall` with its swap to learn whether the walls are
// still painted concrete.
SiteSurface SiteLooks::Swap(ZoneKind zone, SiteSurface surface)
{
    struct Pair
    {
        SiteSurface From, To;
    };
    const auto find = [surface](std::initializer_list<Pair> pairs)
    {
        // The first match wins and its result is not looked up again, so each source surface needs
        // just one pair per zone.
        for (const Pair& pair : pairs)
            if (pair.From == surface)
                return pair.To;
        return surface;
    };
    using enum SiteSurface;
    switch (zone)
    {
    case ZoneKind::StoreKitchens: return find({{Shelf, ShelfKitchen}, {Bed, CounterTop}, {Sofa, Oven}});
    case ZoneKind::StoreBaths: return find({{Shelf, ShelfBath}, {StoreFloor, BathFloor}, {Bed, Bathtub}, {Sofa, Sink}});
    case ZoneKind::StoreKids: return find({{Shelf, ShelfKids}, {StoreFloor, KidsFloor}, {Bed, Crib}, {Sofa, Toys}});
    case ZoneKind::StoreLighting: return find({{Shelf, ShelfLamps}});
    case ZoneKind::StoreDepot:
        // Several sources may share one target: desks and beds both turn into crates here.
        return find({{Desk, Crate}, {Bed, Crate}, {Shelf, ShelfDepot}, {StoreFloor, Concrete}, {Sofa, Boxes}});
    case ZoneKind::ForestBirch: return find({{Bark, BirchBark}, {Leaves, BirchLeaves}});
    case ZoneKind::ForestAutumn: return find({{Leaves, AutumnLeaves}, {ForestFloor, AutumnFloor}});
    case ZoneKind::ForestDead: return find({{Bark, DeadBark}, {Leaves, DeadBark}, {ForestFloor, DeadFloor}});
    case ZoneKind::ForestSwamp: return find({{Bark, MossBark}, {Leaves, SwampLeaves}, {ForestFloor, SwampFloor}});
    case ZoneKind::StairsBrick: return find({{Ceiling, Brick}, {DarkWall, Brick}, {Floor, WetStone}});
    case ZoneKind::StairsTile: return find({{Floor, Lino}, {DarkWall, WhiteTile}, {Ceiling, DropCeiling}});
    case ZoneKind::StairsIron: return find({{Ceiling, Riveted}, {DarkWall, Riveted}, {Floor, DiamondPlate}});
    case ZoneKind::StairsWood: return find({{Floor, Boards}, {DarkWall, Planks}, {Ceiling, Rafters}});
    case ZoneKind::MazeSteel: return find({{RustWall, Riveted}, {RustCeiling, Riveted}, {SafetyFloor, DiamondPlate}});
    case ZoneKind::MazeMoss: return find({{RustWall, MossRust}});
    case ZoneKind::MazeSoot: return find({{RustWall, SootWall}, {SafetyFloor, Grating}, {RustCeiling, DarkCeiling}});
    case ZoneKind::MazePaint: return find({{RustWall, PeelPaint}});
    case ZoneKind::VillageAutumn: return find({{Grass, AutumnGrass}, {Leaves, AutumnLeaves}});
    case ZoneKind::VillageWinter:
        return find(
            {{Trail, Snow}, {Grass, Snow}, {Hay, Snow}, {Leaves, SnowLeaves}, {RoofTiles, SnowRoof}, {Furrows, SnowFurrows}});
    case ZoneKind::VillageRain: return find({{Grass, WetGrass}, {Asphalt, WetAsphalt}});
    default: return surface;
    }
}

// The three colours are, in order, the lamp when on, the lamp when dim, and the light it gives.
// Site zones take them from their `ZoneLook`, the others from the numbers below.
SiteLooks::LampColors SiteLooks::LampsOf(ZoneKind zone)
{
    constexpr auto colors = [](uint32_t on, uint32_t dim, uint32_t light)
    {
        return LampColors{Color::Hex(on), Color::Hex(dim), Color::Hex(light)};
    };
    if (SiteZones::IsSite(zone))
    {
        const ZoneLook& look = For(zone);
        return {look.LampOn, look.LampDim, look.Light};
    }
    // This compares places in the enum: any kind from `VillageSummer` on that is not a site zone
    // gets the warm village lamps. The switch below is reached only by kinds before it, so a case
    // for a later one would have no effect.
    if (zone >= ZoneKind::VillageSummer)
        return colors(0xFFB867, 0x7A5636, 0xFFB867);
    switch (zone)
    {
    case ZoneKind::MazeSteel: return colors(0xE8F0FF, 0x6E7684, 0xD8E4FF);
    case ZoneKind::MazeMoss: return colors(0xE8F4C4, 0x6E7A52, 0xD8EAA8);
    case ZoneKind::MazeSoot: return colors(0xFFB070, 0x7A4E2E, 0xFF9E5A);
    case ZoneKind::MazePaint: return colors(0xFFECA8, 0x8A7A4E, 0xFFE08E);
    case ZoneKind::MazeRust: return colors(0xFFD9A6, 0x8A6E4E, 0xFFC98E);
    case ZoneKind::StoreBaths: return colors(0xEAF8FF, 0x7E909A, 0xDCF0FF);
    case ZoneKind::StoreKids: return colors(0xFFF0F8, 0x9A8A94, 0xFFE8F4);
    case ZoneKind::StoreLighting: return colors(0xFFE4B0, 0x8A7656, 0xFFD898);
    case ZoneKind::StoreDepot: return colors(0xFFD08A, 0x8A6A3E, 0xFFC072);
    default: return colors(0xF2F6FF, 0x8D93A0, 0xDCE6FF);
    }
}

// `None` means that this kind has no tall picture. Test for it before drawing, because its value,
// 255, is an empty place of the atlas and would show magenta.
SiteSurface SiteLooks::Tall(FurnitureKind kind)
{
    switch (kind)
    {
    case FurnitureKind::Pod: return SiteSurface::Pod;
    case FurnitureKind::Curtain: return SiteSurface::Curtain;
    case FurnitureKind::Tank: return SiteSurface::Tank;
    case FurnitureKind::Server: return SiteSurface::Server;
    case FurnitureKind::Partition: return SiteSurface::Partition;
    case FurnitureKind::Bookcase: return SiteSurface::Bookcase;
    case FurnitureKind::PalletRack: return SiteSurface::PalletRack;
    case FurnitureKind::Furnace: return SiteSurface::Furnace;
    case FurnitureKind::Generator: return SiteSurface::Generator;
    case FurnitureKind::Vat: return SiteSurface::Vat;
    case FurnitureKind::Rock: return SiteSurface::Rock;
    case FurnitureKind::Pillar: return SiteSurface::Pillar;
    case FurnitureKind::Column: return SiteSurface::Column;
    case FurnitureKind::Beam: return SiteSurface::Beam;
    case FurnitureKind::Flat: return SiteSurface::Flat;
    case FurnitureKind::Freezer: return SiteSurface::Freezer;
    case FurnitureKind::Growth: return SiteSurface::Growth;
    default: return SiteSurface::None;
    }
}

// The self-lit part that goes with `Tall`. The three kinds named here have an entry there as well,
// so a tank has both `Tank` and `GlowTank`.
SiteSurface SiteLooks::TallGlow(FurnitureKind kind)
{
    switch (kind)
    {
    case FurnitureKind::Tank: return SiteSurface::GlowTank;
    case FurnitureKind::Server: return SiteSurface::GlowLeds;
    case FurnitureKind::Furnace: return SiteSurface::GlowFurnace;
    default: return SiteSurface::None;
    }
}

}
