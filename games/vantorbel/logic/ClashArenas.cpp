#include "games/vantorbel/logic/ClashArenas.h"

#include <algorithm>

#include <fmt/format.h>

#include "platform/logic/MapScale.h"

// Lengths are those of the design: `M` makes them those of play. Cover spreads over the larger floor, but does not grow.
namespace Zuvo::Games::Vantorbel::Logic
{

using Platform::Logic::MapScale::M;

namespace
{

constexpr int SongSeedBase = 910000;
constexpr float Thin = 1.7320508f;    ///< Arenas are larger than designed, and must look as clear from end to end.

/// A box that stands on the ground.
ArenaBox On(const Vec3& size, float x, float z)
{
    return {{M(x), size.y / 2, M(z)}, size};
}

ClashArena Graveyard()
{
    constexpr Vec3 Crypt{3, 2.4f, 2.2f}, Headstone{1, 1.6f, 0.4f}, HeadstoneAcross{0.4f, 1.6f, 1}, Tomb{2.5f, 1.8f, 1.5f},
                   Mausoleum{4, 3, 3};
    return {
        .Id = ClashArenas::GraveyardId,
        .HalfX = M(32), .HalfZ = M(20),
        .CoreX = M(24), .SpawnX = M(29),
        .ShardX = M(19), .ShardZ = M(9),
        .Cover = {
            On(Crypt, -12, -6), On(Crypt, -12, 6), On(Headstone, -6, -13), On(Headstone, -6, 13), On(HeadstoneAcross, -17, 0),
            On(Tomb, -25, -12), On(Tomb, -25, 12), On(Crypt, -16, -5), On(Crypt, -16, 5), On(Crypt, -4, -6), On(Crypt, -4, 6),
            On(Tomb, -17, -16.5f), On(Tomb, -17, 16.5f), On(Tomb, -9, -17.5f), On(Tomb, -9, 17.5f)},
        .CenterCover = {On(Mausoleum, 0, -11), On(Mausoleum, 0, 11), On(Mausoleum, 0, -16), On(Mausoleum, 0, 16)},
        .Look = {.FogDensity = 0.018f / Thin},
    };
}

ClashArena HarborYard()
{
    constexpr Vec3 Container{6, 2.6f, 2.4f}, ContainerAcross{2.4f, 2.6f, 6}, ShortContainer{2.4f, 2.6f, 4},
                   MiddleContainer{5, 2.6f, 2.4f};
    return {
        .Id = ClashArenas::HarborYardId,
        .HalfX = M(34), .HalfZ = M(22),
        .CoreX = M(25), .SpawnX = M(30.5f),
        .ShardX = M(20), .ShardZ = M(10),
        .Cover = {
            On(Container, -13, 13), On(Container, -13, -13), On(ContainerAcross, -27, 15), On(ContainerAcross, -27, -15),
            On(Container, -6, 17), On(Container, -6, -17), On(Container, -20, -18.5f), On(Container, -20, 18.5f),
            On(Container, -17, -5), On(Container, -17, 5), On(Container, -8, -9), On(Container, -8, 9),
            On(ShortContainer, -31, -19), On(ShortContainer, -31, 19)},
        .CenterCover = {
            On(MiddleContainer, 0, 9), On(MiddleContainer, 0, -9), On(MiddleContainer, 0, -18.5f),
            On(MiddleContainer, 0, 18.5f)},
        .Look = {
            .Props = ArenaProps::Containers, .Ground = Color::Hex(0x2B3338), .GroundShine = 0.75f,
            .Wall = Color::Hex(0x4A4F52), .Cover = Color::Hex(0x8C3B2E), .CoverAlt = Color::Hex(0x2F5F8A),
            .CenterCover = Color::Hex(0x6B5E2A), .Trim = Color::Hex(0x5A6166), .Accent = Color::Hex(0xFFD38A),
            .Ambient = Color::Hex(0x2F3A44), .Fog = Color::Hex(0x1C2630), .FogDensity = 0.014f / Thin,
            .Moon = Color::Hex(0xB9C8E0), .MoonIntensity = 0.6f, .MoonPitch = 50, .MoonYaw = 30, .Music = "warehouse",
            .Ambience = "amb.harbor"},
    };
}

ClashArena Foundry()
{
    constexpr Vec3 Furnace{4, 3, 3}, FurnaceAcross{3, 3, 4}, Chimney{2.4f, 3, 2.4f}, Boiler{3, 3, 3}, LongFurnace{6, 3, 3},
                   FlatFurnace{4, 3, 2.4f};
    return {
        .Id = ClashArenas::FoundryId,
        .HalfX = M(30), .HalfZ = M(18),
        .CoreX = M(22), .SpawnX = M(26.5f),
        .ShardX = M(17), .ShardZ = M(8),
        .Cover = {
            On(Furnace, -11, 11), On(Furnace, -11, -11), On(FurnaceAcross, -23, 11), On(FurnaceAcross, -23, -11),
            On(Chimney, -5, 6.5f), On(Chimney, -5, -6.5f), On(Furnace, -17, -15.5f), On(Furnace, -17, 15.5f),
            On(Chimney, -15, -4), On(Chimney, -15, 4), On(Boiler, -6, -15), On(Boiler, -6, 15), On(Boiler, -27, -15),
            On(Boiler, -27, 15)},
        .CenterCover = {On(LongFurnace, 0, 10), On(LongFurnace, 0, -10), On(FlatFurnace, 0, -15.5f), On(FlatFurnace, 0, 15.5f)},
        .Look = {
            .Props = ArenaProps::Furnaces, .Ground = Color::Hex(0x2A2524), .GroundShine = 0.1f, .Wall = Color::Hex(0x3D2E2A),
            .Cover = Color::Hex(0x2B2B2E), .CenterCover = Color::Hex(0x36302B), .Trim = Color::Hex(0x4A4A50),
            .Accent = Color::Hex(0xFF7A1A), .Ambient = Color::Hex(0x3A2418), .Fog = Color::Hex(0x2A1208),
            .FogDensity = 0.02f / Thin, .Moon = Color::Hex(0xFF9A5A), .MoonIntensity = 0.45f, .MoonPitch = 70, .MoonYaw = 10,
            .Music = "boiler", .Ambience = "amb.boiler"},
    };
}

ClashArena IceFort()
{
    constexpr Vec3 Tower{2, 2, 2}, Rampart{3.5f, 2, 1}, IceBlock{2.4f, 2.4f, 2.4f}, Gate{5, 3, 2};
    return {
        .Id = ClashArenas::IceFortId,
        .HalfX = M(28), .HalfZ = M(20),
        .CoreX = M(23), .SpawnX = M(24.5f),
        .ShardX = M(18), .ShardZ = M(9),
        .Cover = {
            On(Tower, -21.9f, -12.9f), On(Rampart, -18, -14.5f), On(Tower, -14.1f, -12.9f), On(Tower, -21.9f, 12.9f),
            On(Rampart, -18, 14.5f), On(Tower, -14.1f, 12.9f), On(IceBlock, -8, 8), On(IceBlock, -8, -8),
            On(IceBlock, -14, -4), On(IceBlock, -14, 4), On(Rampart, -5, -15.5f), On(Rampart, -5, 15.5f),
            On(Tower, -11, -16.5f), On(Tower, -11, 16.5f), On(Tower, -25, -15), On(Tower, -25, 15)},
        .CenterCover = {On(Gate, 0, 10), On(Gate, 0, -10), On(Gate, 0, -16), On(Gate, 0, 16)},
        .Look = {
            .Props = ArenaProps::Ice, .Ground = Color::Hex(0xC9D7E6), .GroundShine = 0.5f, .Wall = Color::Hex(0x9FB4C8),
            .Cover = Color::Hex(0xA9D3F0), .CenterCover = Color::Hex(0x8CC0E6), .Trim = Color::Hex(0xF2F7FC),
            .Accent = Color::Hex(0xDFF4FF), .Ambient = Color::Hex(0x8EA0B8), .Fog = Color::Hex(0xB8C6D6),
            .FogDensity = 0.012f / Thin, .Moon = Color::Hex(0xE8F0FF), .MoonIntensity = 0.9f, .MoonPitch = 60, .MoonYaw = 10,
            .Music = "frost", .Ambience = "amb.frost"},
    };
}

ClashArena Rooftops()
{
    constexpr Vec3 Unit{3, 1.8f, 2.4f}, LongUnit{2.4f, 1.8f, 4}, SmallUnit{2, 1.8f, 2}, StairHead{3, 2.6f, 3}, Tank{3, 3.2f, 3};
    return {
        .Id = ClashArenas::RooftopsId,
        .HalfX = M(36), .HalfZ = M(24),
        .CoreX = M(26), .SpawnX = M(32.5f),
        .ShardX = M(21), .ShardZ = M(11),
        .Cover = {
            On(Unit, -15, 13), On(Unit, -15, -13), On(LongUnit, -27, 12), On(LongUnit, -27, -12), On(SmallUnit, -7, 8),
            On(SmallUnit, -7, -8), On(StairHead, -21, 17), On(StairHead, -21, -17), On(Unit, -12, -20), On(Unit, -12, 20),
            On(SmallUnit, -17, -5), On(SmallUnit, -17, 5), On(LongUnit, -30, -19), On(LongUnit, -30, 19),
            On(SmallUnit, -6, -16), On(SmallUnit, -6, 16)},
        .CenterCover = {On(Tank, 0, 13), On(Tank, 0, -13), On(Tank, 0, -20), On(Tank, 0, 20)},
        .Look = {
            .Props = ArenaProps::Rooftop, .Ground = Color::Hex(0x2E2C33), .GroundShine = 0.25f, .Wall = Color::Hex(0x3A3545),
            .Cover = Color::Hex(0x9A9CA3), .CenterCover = Color::Hex(0x6C4F3A), .Trim = Color::Hex(0x4C4856),
            .Accent = Color::Hex(0xFFB45A), .Ambient = Color::Hex(0x2B2440), .Fog = Color::Hex(0x2A1F2E),
            .FogDensity = 0.012f / Thin, .Moon = Color::Hex(0xC0B0E0), .MoonIntensity = 0.5f, .MoonYaw = -40,
            .Music = "studio", .Ambience = "amb.town"},
    };
}

std::vector<ClashArena> BuildAll()
{
    std::vector<ClashArena> all{Graveyard(), HarborYard(), Foundry(), IceFort(), Rooftops()};
    for (size_t i = 0; i < all.size(); ++i)
        all[i].Index = static_cast<int>(i);
    return all;
}

}

const std::vector<ClashArena>& ClashArenas::All()
{
    static const std::vector<ClashArena> all = BuildAll();
    return all;
}

const ClashArena* ClashArenas::ById(std::string_view id)
{
    const auto found = std::ranges::find(All(), id, &ClashArena::Id);
    return found == All().end() ? nullptr : &*found;
}

std::string ClashArenas::Song(const ClashArena& arena)
{
    return arena.Look.Music.empty() ? "" : fmt::format("song.{}.{}", arena.Look.Music, SongSeedBase + arena.Index);
}

}
