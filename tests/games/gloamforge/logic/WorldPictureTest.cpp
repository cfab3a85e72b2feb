/*
 * Draws one picture from above for each biome, using the first stage that has it, and writes it as
 * a PNG. TopOf finds the block that shows in a column, ColourOf gives it a colour, and the height
 * difference to a neighbour shades it. WritePng then packs the finished rows with zlib. Nothing is
 * drawn unless the environment names a folder, and the only check is that every biome turned up.
 */
#include <array>
#include <cstdlib>
#include <fstream>

#include <gtest/gtest.h>
#include <zlib.h>

#include "games/gloamforge/logic/generation/WorldGen.h"

// Islands from above, to be looked at: do they read as places? ZUVO_PICTURES names the folder they go to.
namespace
{

using namespace Zuvo;
using namespace Zuvo::Games::Gloamforge::Logic;

using Colour = std::array<uint8_t, 3>;

Colour ColourOf(Block b, Biome biome)
{
    // Both tables are indexed by the number of the biome, so their order must follow the enum.
    // Biomes past the end of a table take the fallback colour in the switch below.
    constexpr Colour Grass[] = {{104, 170, 70}, {130, 185, 85}, {190, 140, 60},  {90, 135, 95},  {222, 202, 130},
                                {92, 120, 62},  {198, 110, 66}, {150, 130, 165}, {105, 100, 98}, {165, 172, 160},
                                {0, 0, 0},      {150, 40, 45},  {40, 125, 120}};
    constexpr Colour Leaves[] = {{50, 115, 40}, {80, 150, 60}, {200, 95, 30}, {40, 85, 60}, {60, 130, 60},
                                 {60, 90, 40},  {110, 80, 50}, {200, 60, 60}, {70, 60, 60}, {205, 210, 205},
                                 {170, 80, 60}, {190, 30, 40}, {30, 170, 160}};
    const size_t land = static_cast<size_t>(biome);
    switch (b)
    {
    case Block::Grass: return land < std::size(Grass) ? Grass[land] : Colour{222, 220, 165};
    case Block::Leaves: return land < std::size(Leaves) ? Leaves[land] : Colour{165, 120, 200};
    case Block::Dirt: return {134, 96, 67};
    case Block::Stone: return {128, 128, 128};
    case Block::Deepslate: return {70, 70, 78};
    case Block::Log: return {95, 70, 40};
    case Block::CoalOre: return {50, 50, 50};
    case Block::IronOre: return {215, 180, 150};
    case Block::CrystalOre: return {80, 240, 255};
    case Block::Torch:
    case Block::SoulFlame: return {255, 230, 100};
    case Block::Beacon: return {255, 255, 255};
    case Block::Pumpkin: return {255, 140, 0};
    case Block::Lava:
    case Block::LavaSea: return {235, 90, 15};
    case Block::SoulSand: return {85, 65, 55};
    case Block::Calcite: return {235, 235, 225};
    case Block::Obsidian: return {45, 25, 75};
    case Block::CryingObsidian: return {120, 40, 200};
    case Block::PurpleBrick: return {170, 110, 180};
    case Block::Gateway: return {255, 0, 255};
    case Block::Heart: return {255, 40, 90};
    case Block::Eyeblossom: return {255, 170, 40};
    case Block::Cobblestone:
    case Block::MossyCobblestone: return {100, 120, 100};
    case Block::Air: return {18, 14, 30};
    default: return {240, 60, 200};
    }
}

/// The highest block that shows; in the ember realm the one under the roof.
Cell TopOf(const StageWorld& world, int x, int z)
{
    const VoxelGrid& grid = world.World;
    int y = grid.SizeY() - 1;
    // This first walk goes down through the solid roof until it meets air. The second then crosses
    // the air to the ground. Without the first, the picture would show only the roof.
    while (world.Realm == Realm::EmberDeep && y > 0 && grid.Get(x, y, z) != Block::Air)
        --y;
    while (y > 0 && grid.Get(x, y, z) == Block::Air)
        --y;
    // A column with nothing in it ends at y 0 and is drawn in the colour of air.
    return {x, y, z};
}

void WritePng(const std::string& path, int width, int height, const std::vector<uint8_t>& rows)
{
    std::ofstream file(path, std::ios::binary);
    // PNG stores its numbers with the highest byte first, whatever the machine does.
    const auto number = [](uint32_t v) { return std::string{char(v >> 24), char(v >> 16), char(v >> 8), char(v)}; };
    const auto chunk = [&](const std::string& data) {
        // The data begins with the four letters of the chunk's type. PNG leaves them out of the
        // length but includes them in the checksum.
        file << number(static_cast<uint32_t>(data.size() - 4)) << data
             << number(
                    static_cast<uint32_t>(crc32(0, reinterpret_cast<const Bytef*>(data.data()), static_cast<uInt>(data.size()))));
    };
    // The buffer starts at the largest size zlib may need. compress then sets size to what it
    // used, and the rest must be cut off before the data is written.
    uLongf size = compressBound(rows.size());
    std::string packed(size, '\0');
    compress(reinterpret_cast<Bytef*>(packed.data()), &size, rows.data(), rows.size());
    packed.resize(size);
    file << "\x89PNG\r\n\x1a\n";
    // Eight bits a channel, colour type 2 for plain RGB, then the standard compression and filter
    // methods and no interlacing.
    chunk("IHDR" + number(width) + number(height) + std::string{8, 2, 0, 0, 0});
    chunk("IDAT" + packed);
    chunk("IEND");
}

TEST(WorldPictures, OfEveryLand)
{
    const char* folder = std::getenv("ZUVO_PICTURES");
    if (!folder)
        GTEST_SKIP() << "Set ZUVO_PICTURES to a folder to look at the islands";
    uint32_t drawn = 0;
    for (int stage = 1; stage <= StageSpec::MaxStage; ++stage)
    {
        const StageSpec spec = StageSpec::For(stage);
        // One bit for each biome already drawn, so later stages of the same land are passed over
        // before the costly world is built.
        if (drawn >> static_cast<int>(spec.Biome) & 1)
            continue;
        drawn |= 1u << static_cast<int>(spec.Biome);
        const StageWorld world = WorldGen::Build(spec);
        std::vector<uint8_t> rows;
        // PNG rows run from top to bottom, so starting at the highest z puts that side at the top
        // of the picture.
        for (int z = spec.SizeZ - 1; z >= 0; --z)
        {
            // Each PNG row starts with a filter byte, and 0 means the pixels follow unchanged.
            rows.push_back(0);
            for (int x = 0; x < spec.SizeX; ++x)
            {
                const Cell top = TopOf(world, x, z);
                // The neighbour compared lies up and to the left in the picture, so slopes facing
                // that way look lit. Cells on those two borders have no such neighbour and count
                // as flat.
                const int slope = x > 0 && z + 1 < spec.SizeZ ? top.Y - TopOf(world, x - 1, z + 1).Y : 0;
                // Flat ground gets 0.85, one block higher 0.95. Four blocks up reach the limit of
                // 1.25, and four down would give 0.45 but stop at 0.5.
                const float light = std::clamp(0.85f + 0.1f * static_cast<float>(slope), 0.5f, 1.25f);
                for (uint8_t part : ColourOf(world.World.Get(top), spec.Biome))
                    rows.push_back(static_cast<uint8_t>(std::min(255.0f, part * light)));
            }
        }
        WritePng(std::string(folder) + "/island-" + std::to_string(stage) + ".png", spec.SizeX, spec.SizeZ, rows);
    }
    // All of the bits 0 to 20 must be set, so a new biome, or one that no stage uses, needs a
    // change here.
    EXPECT_EQ(drawn, (1u << 21) - 1);
}

}
