#pragma once

#include <cstdint>

namespace Zuvo::Games::Quillnap::Logic
{

/// What a number of an event says. `EventTable.h` tells which kind of event carries what.
enum class EventValue : uint8_t
{
    None,
    // Places; incubators are counted through all farms
    Species, Nest, Biome, Plot, Incubator, Station, Point,
    // Things
    Pet, PetRarity, EggKind, Item, Which, Target, Banner, Hill, Boss, Strike,
    // Counts
    Count, Downed, OutOf, Number, Level, Phase, Place, Progress, Milestone, FoundBits, Damage, Share, Seconds,
    // Money and stores
    Price, Earned, Tokens, Purse, Owned, Waiting,
    // Reasons
    UnseatCause, RaceOut, Refusal,
    // Several in one number
    Riding, Shot, Candy, HeadCandy, Pumpkin, Seat,
};

}
