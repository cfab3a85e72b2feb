#pragma once

#include <cstdint>

namespace Zuvo::Games::Scp::Logic
{

/// The piece that stands on a tile. Views draw it; to the rules nearly all are the same obstacle.
enum class FurnitureKind : uint8_t
{
    None,
    Wardrobe,
    Bed,
    Sofa,
    Table,
    Counter,
    Bunk,
    Locker,
    Pod,
    Console,
    Trolley,
    Curtain,
    Tank,
    Bench,
    Server,
    Desk,
    Partition,
    Bookcase,
    PalletRack,
    Crate,
    Barrel,
    Furnace,
    Machine,
    Generator,
    Vat,
    Rubble,
    Rock,
    Stalagmite,
    Pillar,
    Armchair,
    Column,
    Piano,
    Cabinet,
    Boxes,
    Trunk,
    Beam,
    Seat,
    Flat,
    Spotlight,
    Case,
    Plinth,
    Pots,
    Sarcophagus,
    Crib,
    Toys,
    Freezer,
    Growth,
    Nest,
    Rail,
    Vanity,
    Pew,
    Candles,
    Oven,
    Car,
};

}
