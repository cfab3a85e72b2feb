/*
 * Looks up the colours of a land in a constant table and hands them out as a LandSky. Of searches
 * the rows by biome, takes the first row for a biome that has none, and unpacks five hex values
 * into colours. Nothing is cached or shared, so the result is the caller's own; TimeOfDay asks
 * once and blends between day and night itself.
 */
#include "games/gloamforge/views/sky/LandSky.h"

#include <algorithm>
#include <iterator>

namespace Zuvo::Games::Gloamforge
{

namespace
{

using Logic::Biome;

// The table fills these fields by position, so a column moved there must move here too.
struct Row
{
    Biome Land;
    uint32_t DaySky, NightSky, DayAmbient, NightAmbient, Sun;
};
// The first row doubles as the fallback for a biome that isn't listed, so putting another land
// first changes that fallback.
constexpr Row Rows[] = {
    // land,               sky by day and night, ambient by day and night, sun
    {Biome::Meadow,        0x9AA9B4, 0x0D111C,   0x8494A0, 0x161C30,       0xFFE2B8},
    {Biome::Birch,         0xA8B8BC, 0x10141E,   0x8C9CA4, 0x182034,       0xFFF0D0},
    {Biome::Autumn,        0xB4A48A, 0x14100E,   0x94886E, 0x1E1A24,       0xFFD8A0},
    {Biome::Taiga,         0xC8D4E0, 0x141C2A,   0xA0AEBE, 0x1E2840,       0xF0F4FF},
    {Biome::Desert,        0xD4BC94, 0x120E14,   0xA89A80, 0x1A1830,       0xFFDCA0},
    {Biome::Swamp,         0x7A8A6A, 0x0A100A,   0x6A7A5E, 0x121C14,       0xE4E8C0},
    {Biome::Mesa,          0xD0A078, 0x160E0C,   0xA8866A, 0x22161E,       0xFFC890},
    {Biome::Mushroom,      0x9A88A8, 0x120C18,   0x867896, 0x1E1430,       0xF4E0FF},
    {Biome::Ashlands,      0x6E5A52, 0x140A08,   0x5E504C, 0x20120E,       0xFFB080},
    {Biome::PaleGarden,    0xD6DAD6, 0x0E1012,   0xAEB2AE, 0x191D21,       0xEEF0EA},
    {Biome::EmberWastes,   0x5E2618, 0x1C0705,   0x7A4234, 0x2A110D,       0xFFB27A},
    {Biome::CrimsonWood,   0x5A1820, 0x1A0507,   0x704048, 0x261012,       0xFF9C8C},
    {Biome::WarpedWood,    0x1C4646, 0x061414,   0x3E5C5A, 0x10201F,       0x9EF0E2},
    {Biome::SoulValley,    0x2A4458, 0x08101A,   0x46566A, 0x121A26,       0xAED8FF},
    {Biome::BasaltDeltas,  0x56505A, 0x141014,   0x5E5658, 0x1E1A1C,       0xFFC8A2},
    {Biome::PaleIsles,     0x8A8496, 0x07060B,   0x8C88A0, 0x14121E,       0xE6E0F4},
    {Biome::EchoGrove,     0x857A98, 0x08060D,   0x8A80A2, 0x16122A,       0xEAD8FF},
    {Biome::Spires,        0x7E7090, 0x09060E,   0x84789A, 0x181228,       0xE8D0FF},
    {Biome::Shards,        0x7C8296, 0x05060B,   0x80869C, 0x10141E,       0xDCE4F8},
    {Biome::Hollows,       0x6C6676, 0x050408,   0x747086, 0x100E18,       0xD8D0E8},
    {Biome::LastIsle,      0x9CA2B4, 0x040509,   0x9AA0B6, 0x0E1220,       0xE8F0FF},
};

}

LandSky LandSky::Of(Biome biome)
{
    const auto found = std::ranges::find(Rows, biome, &Row::Land);
    const Row& row = found == std::end(Rows) ? Rows[0] : *found;
    // By position again: swapping two values here would compile and quietly exchange, say, night
    // sky and day ambient.
    return {Color::Hex(row.DaySky), Color::Hex(row.NightSky), Color::Hex(row.DayAmbient), Color::Hex(row.NightAmbient), Color::Hex(row.Sun)};
}

}
