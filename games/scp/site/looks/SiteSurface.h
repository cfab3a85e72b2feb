#pragma once

#include <cstdint>

namespace Zuvo::Games::Scp
{

/// Everything that a site's surfaces can show. The value is the picture's place in `SiteAtlas`.
enum class SiteSurface : uint8_t
{
    // Site basics
    Wall, Floor, Ceiling, Stripe, Door, SpawnFloor, ChamberFloor, LiftFloor, DarkWall, Gate,
    // Furniture and stores
    Desk, Cabinet, Bunk, Panel, Ooze, Rot, Shelf, StoreFloor, StoreWall, Wardrobe, Sofa,
    // Forest
    ForestFloor, Trail, Bark, Leaves,
    // Cabinet maze
    RustWall, SafetyFloor, RustCeiling, CabinetGreen, Pipe,
    // Village
    Grass, Asphalt, RoadLineX, RoadLineZ, Planks, Plaster, RoofTiles, Water, Fence, Hay, WoodDoor, Olive, Window,
    Furrows,
    // Effects and mirrors
    Frost, Mist, Mirror, MirrorCracked, Steel, SteelScratched, MirrorFrame, Net,
    // Zone walls, low bands, floors and ceilings
    Cinderblock, CinderLow, CellFloor, Riveted, DiamondPlate, WhiteTile, MintTile, Lino, DropCeiling, LabPanel,
    HazardLow, Epoxy, ResearchPanel, ResearchLow, ServerWall, RaisedFloor, OfficeWall, WoodDado, Carpet, WoodPanel,
    Parquet, WoodCeiling, Corrugated, ConcreteLow, Concrete, Truss, Grating, GreenPaint, GreenLow, Reinforced,
    AcidStain, AcidFloor, Rock, CaveFloor, Brick, MossLow, WetStone, PaintBlue, PaintBlueLow, Boards, Damask,
    OrnateCeiling, Rafters, Velvet, StageWood, BlackWall, StudioFloor, LightGrid, Marble, MarbleLow, Checker,
    WhiteWall, WhiteLow, LightWood, Sandstone, GlyphLow, Sand, SchoolWall, SchoolLow, SchoolFloor, Pastel, PastelLow,
    SoftCarpet, Stripes, HotelCarpet, HomeWall, Laminate, FrostSteel, Growth, Sticky, DressingWall, StoneBlock,
    Flagstone, StoneVault, KitchenTile, Terracotta, GarageWall, GarageFloor, DarkCeiling,
    // Furniture fronts and wall pictures
    Locker, Pod, Console, Trolley, Curtain, Tank, Bench, Server, Partition, Bookcase, PalletRack, Crate, Barrel,
    Furnace, Machine, Generator, Vat, Rubble, Stalagmite, Pillar, Armchair, Column, Piano, Boxes, Trunk, Beam, Seat,
    Flat, Spotlight, Case, Plinth, Pots, Sarcophagus, Crib, Toys, Freezer, Nest, Rail, Vanity, Pew, Candles, Oven,
    Car, Bed, CounterTop, Painting, Portrait, Poster, Chalkboard, Sign, Vent, Rug,
    // Self-lit decals
    GlowScreen, GlowLeds, GlowFlame, GlowStained, GlowTank, GlowWindow, GlowNeon, GlowExit, GlowFurnace,
    // Metals
    Brass, Iron,
    // Zone variants of forest, village and maze surfaces
    BirchBark, BirchLeaves, AutumnLeaves, AutumnFloor, DeadBark, DeadFloor, MossBark, SwampFloor, SwampLeaves, Snow,
    SnowRoof, SnowLeaves, AutumnGrass, WetGrass, WetAsphalt, SnowFurrows, MossRust, SootWall, PeelPaint,
    // Store variants
    ShelfKitchen, ShelfBath, ShelfKids, ShelfLamps, ShelfDepot, Bathtub, Sink, KidsFloor, BathFloor,

    None = 255
};
inline constexpr int SurfaceCount = 222;

}
