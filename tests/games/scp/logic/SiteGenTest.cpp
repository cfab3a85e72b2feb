#include <gtest/gtest.h>

#include <bit>

#include "games/scp/logic/gen/GenTools.h"

using namespace Zuvo;
using namespace Zuvo::Games::Scp::Logic;

namespace
{

/// Everything of a site that a peer could build differently, to the last bit.
class Fingerprint
{
public:
    explicit Fingerprint(const SiteMap& map)
    {
        All(map.W, map.D, map.SpawnCell, map.ExitCell, map.ChamberCell, map.GateDoor, map.Storeroom, map.AnomalyStart, map.Panel,
            map.Ceiling);
        All(map.EscapeX0, map.EscapeZ0, map.EscapeX1, map.EscapeZ1, map.PocketCenter, map.Terminal, map.Bell, map.Pot,
            map.EntryDoor);
        for (size_t i = 0; i < map.Tiles.size(); ++i)
            All(map.Tiles[i], map.DoorAt[i], map.Pieces[i]);
        for (const SiteCell& c : map.Cells)
            All(c.Kind, c.Links, c.Dark, c.Flicker, c.Glass, c.Distance);
        for (const SiteDoor& d : map.Doors)
            All(d.CellA, d.CellB, d.AcrossX, d.Center, d.Width, d.Gate, d.Chamber, d.Tiles);
        for (const SiteLamp& l : map.Lamps)
            All(l.Position, l.Cell);
        for (const ItemSpot& s : map.Spots)
            All(s.Position, s.Cell);
        All(map.Spawns, map.FuseOrder, map.BatteryOrder, map.PocketExits);
        for (const AcidRoom& r : map.AcidRooms)
            All(r.Cell, r.Door, r.Panel, r.PanelYaw);
        for (const SiteMirror& m : map.Mirrors)
            All(m.Cell, m.Center, m.Normal, m.HalfWidth, m.Steel, m.Specimen);
        for (const SiteCamera& c : map.Cameras)
            All(c.Cell, c.Position, c.Yaw, c.Turn);
        for (const TeslaGate& g : map.Teslas)
            All(g.CellA, g.CellB, g.Center, g.Tiles);
        for (const HideSpot& h : map.HideSpots)
            All(h.Tile, h.Front);
        for (size_t i = 0; i < map.Trail.size(); ++i)
            Add(bool(map.Trail[i]));
        if (map.Stairs)
        {
            All(map.Stairs->FlightOf, map.Stairs->LandingOf, map.Stairs->GougeLanding);
            for (size_t i = 0; i < map.Tiles.size(); ++i)
                All(bool(map.Stairs->Hole[i]), bool(map.Stairs->Sticky[i]));
        }
        if (map.Maze)
        {
            All(map.Maze->Links, map.Maze->BulbNodes);
            for (const MazeEntrance& e : map.Maze->Entrances)
                All(e.Node, e.Side, e.Door, e.Panel, e.Yaw);
            for (const MazePipe& p : map.Maze->Pipes)
                All(p.X0, p.Z0, p.X1, p.Z1, p.Wall);
        }
        if (map.Village)
        {
            All(map.Village->Roads, map.Village->Plots, map.Village->Grounds, map.Village->Exits, map.Village->Lake,
                map.Village->LakeShore);
            for (const VillageHouse& h : map.Village->Houses)
                All(h.Cell, h.Road, h.Facing, h.X0, h.Z0, h.X1, h.Z1, h.Front, h.Back, h.DrivewayYaw, h.Lit);
        }
    }

    uint64_t Value() const { return _hash; }

private:
    template <class... T>
    void All(const T&... values)
    {
        (Add(values), ...);
    }
    void Add(float v) { Mix(std::bit_cast<uint32_t>(v + 0.0f)); }    // so that -0 is 0
    void Add(const Vec3& p) { All(p.x, p.y, p.z); }
    template <class T>
    void Add(const std::vector<T>& list)
    {
        Add(static_cast<int>(list.size()));
        for (const T& v : list)
            Add(v);
    }
    template <class T>
        requires(std::is_integral_v<T> || std::is_enum_v<T>)
    void Add(T v)
    {
        Mix(static_cast<uint32_t>(v));
    }
    void Mix(uint32_t v) { _hash = (_hash ^ v) * 0x100000001B3u; }

    uint64_t _hash = 0xCBF29CE484222325u;
};

/// All thirty sites of each game. Phones rebuild the site that the server plays on: a change here needs a new
/// `ScpGames::Protocol`.
struct GameSites
{
    std::string_view Game;
    uint64_t Fingerprint;
};
constexpr GameSites Sites30[]{
    {"scp173", 0xc434860a950dad8bu},
    {"scp096", 0xd0db052f4bde2a74u},
    {"scp106", 0x8f763e7462f8d7dcu},
    {"scp049", 0xf3821d6ff709e5e6u},
    {"scp939", 0xca6969c3e34cb34u},
    {"scp966", 0x494f108c43600c1u},
    {"scp457", 0xc94b30789bb94c67u},
    {"scp008", 0x9551cc5d206c253eu},
    {"scp280", 0xa5df6355f61c67bu},
    {"scp513", 0x3e45b3586eb34a58u},
    {"scp2006", 0x6f59f846a484d74au},
    {"scp682", 0xdf3bf7395b635146u},
    {"scp178", 0xcb8f9163d71f02beu},
    {"scp372", 0xf65ff454df1b8d9eu},
    {"scp303", 0x547a7fdc47cb8328u},
    {"scp079", 0xeb012c97d4cbc4d6u},
    {"scp3008", 0x68f097d3e432fd2eu},
    {"scp035", 0x6d83693e55d93611u},
    {"scp3199", 0x2145f78e8a50c45eu},
    {"scp860", 0x57d835525043db96u},
    {"scp250", 0x1f47809379b27b8du},
    {"scp017", 0x94d8f1e2ce65af70u},
    {"scp087", 0x2827f5c4e0f7b4e8u},
    {"scp019", 0xc07bcf558114fd14u},
    {"scp1471", 0xb8b6eae0e2c61a2fu},
    {"scp066", 0x9376e39ddf7ad41bu},
    {"scp650", 0xa99ade0052c26c7fu},
    {"scp432", 0xb957c0f27d6046bau},
    {"scp265", 0xf81e6d1870f85c61u},
    {"scp244", 0x91e3ff0b16527d60u},
    {"scp125", 0xdf771015ec904fe0u},
};

/// What can be walked to from where players start, with every door open.
class Walk
{
public:
    explicit Walk(const SiteMap& map) : _map(map), _reached(map.Tiles.size())
    {
        SiteGen::Flood(map, map.TileIndexAt(map.Spawns.front()), _reached);
    }
    bool To(const Vec3& p) const
    {
        const int tile = _map.TileIndexAt(p);
        return tile >= 0 && _reached[tile];
    }

private:
    const SiteMap& _map;
    std::vector<bool> _reached;
};

std::string Name(const SiteSpec& spec)
{
    return spec.Game->MapIdFor(spec.Stage);
}

}

TEST(SiteGen, SitesAreTheSameEverywhere)
{
    ASSERT_EQ(std::size(Sites30), ScpGames::All.size());
    for (const GameSites& row : Sites30)
    {
        uint64_t all = 0;
        for (int stage = 1; stage <= ScpGames::StageCount; ++stage)
            all = all * 31 + Fingerprint(SiteGen::Build(SiteSpec::For(*ScpGames::Find(row.Game), stage))).Value();
        EXPECT_EQ(all, row.Fingerprint) << "    {\"" << row.Game << "\", 0x" << std::hex << all << "u},";
    }
}

TEST(SiteGen, EverythingCanBeReached)
{
    for (const ScpGame& game : ScpGames::All)
        for (int stage = 1; stage <= game.Stages; ++stage)
        {
            const SiteSpec spec = SiteSpec::For(game, stage);
            SCOPED_TRACE(Name(spec));
            const SiteMap map = SiteGen::Build(spec);
            const Walk walk(map);

            for (const Vec3& spawn : map.Spawns)
                EXPECT_TRUE(walk.To(spawn));
            EXPECT_TRUE(walk.To(map.Panel));
            EXPECT_TRUE(walk.To(map.EscapeCenter()));
            EXPECT_TRUE(walk.To(map.AnomalyStart));
            for (const ItemSpot& spot : map.Spots)
                EXPECT_TRUE(walk.To(spot.Position));
            for (const HideSpot& spot : map.HideSpots)
                EXPECT_TRUE(walk.To(spot.Front));
            for (const AcidRoom& room : map.AcidRooms)
                EXPECT_TRUE(walk.To(room.Panel) && walk.To(room.Center()));
            for (const SiteMirror& mirror : map.Mirrors)
                EXPECT_TRUE(mirror.Specimen || walk.To(mirror.Center + mirror.Normal * 0.5f) ||
                            walk.To(mirror.Center + mirror.Normal * 1.5f))
                    << "a mirror hangs over furniture at most";
            for (const MazeEntrance& e : map.Maze ? map.Maze->Entrances : std::vector<MazeEntrance>())
                EXPECT_TRUE(walk.To(e.Panel) && walk.To(SiteMap::Center(e.EscapeX0, e.EscapeZ0)));
            for (const VillageHouse& house : map.Village ? map.Village->Houses : std::vector<VillageHouse>())
                EXPECT_TRUE(walk.To(map.Doors[house.Front].Center));

            // A full team finds all it needs, and one fuse to spare.
            EXPECT_GT(static_cast<int>(map.FuseOrder.size()), spec.NeededFor(4));
            const int supplies = spec.Batteries + spec.Cases() + (game.Offers(ScpTools::Extinguisher) ? spec.Extinguishers : 0) +
                                 (game.Offers(ScpTools::Cure) ? spec.Cures : 0);
            EXPECT_GE(static_cast<int>(map.BatteryOrder.size()), supplies);
        }
}

/// The gate is the only way out: with it shut, nobody stands where players escape.
TEST(SiteGen, NobodyEscapesPastAShutGate)
{
    for (const ScpGame& game : ScpGames::All)
        for (int stage : {1, 10, 17, 30})
        {
            SiteMap map = SiteGen::Build(SiteSpec::For(game, stage));
            SCOPED_TRACE(Name(map.Spec));
            for (const SiteDoor& door : map.Doors)
                for (int tile : door.Tiles)
                    if (door.Gate)
                        map.Tiles[tile] = Tile::Wall;
            const Walk walk(map);
            for (int z = map.EscapeZ0; z <= map.EscapeZ1; ++z)
                for (int x = map.EscapeX0; x <= map.EscapeX1; ++x)
                    EXPECT_FALSE(walk.To(SiteMap::Center(x, z)));
        }
}

/// Whoever is alone would be lost if the anomaly's own room were the only way to the fuses.
TEST(SiteGen, BeginnersNeedNotPassTheAnomalysRoom)
{
    for (const ScpGame& game : ScpGames::All)
        for (int stage = 1; stage <= 5; ++stage)
        {
            SiteMap map = SiteGen::Build(SiteSpec::For(game, stage));
            SCOPED_TRACE(Name(map.Spec));
            for (const SiteDoor& door : map.Doors)
                for (int tile : door.Tiles)
                    if (door.Chamber)
                        map.Tiles[tile] = Tile::Wall;
            const Walk walk(map);
            EXPECT_TRUE(walk.To(map.Panel));
            for (int players : {1, 4})
            {
                const int needed = map.Spec.NeededFor(players);
                int found = 0;
                for (int i = 0; i <= needed; ++i)
                    found += walk.To(map.Spots[map.FuseOrder[i]].Position);
                EXPECT_GE(found, needed);
            }
        }
}

TEST(SiteGen, GamesGetTheirFixtures)
{
    const auto site = [](std::string_view game, int stage) {
        return SiteGen::Build(SiteSpec::For(*ScpGames::Find(game), stage));
    };

    const SiteMap pocket = site("scp106", 1);
    const Walk inSite(pocket);
    std::vector<bool> inPocket(pocket.Tiles.size());
    SiteGen::Flood(pocket, pocket.TileIndexAt(pocket.PocketCenter), inPocket);
    ASSERT_EQ(pocket.PocketExits.size(), 4u);
    for (const Vec3& exit : pocket.PocketExits)
        EXPECT_TRUE(inPocket[pocket.TileIndexAt(exit)] && !inSite.To(exit) && pocket.InPocket(exit) &&
                    pocket.CellAt(exit) == nullptr);

    EXPECT_EQ(site("scp682", 1).AcidRooms.size(), 6u);
    EXPECT_TRUE(site("scp513", 5).HasBell);
    EXPECT_TRUE(site("scp019", 5).HasPot);
    EXPECT_GE(site("scp303", 5).Storeroom, 0);
    EXPECT_FALSE(site("scp3008", 5).HideSpots.empty());

    const SiteMap ai = site("scp079", 12);
    EXPECT_TRUE(ai.HasTerminal);
    EXPECT_EQ(std::ranges::count(ai.Cameras, ai.ChamberCell, &SiteCamera::Cell), 1);
    EXPECT_FALSE(ai.Teslas.empty());
    for (const TeslaGate& gate : ai.Teslas)
        for (int tile : gate.Tiles)
            EXPECT_EQ(ai.Tiles[tile], Tile::Floor) << "a tesla gate stands where no door is";

    const SiteMap mirrors = site("scp125", 12);
    ASSERT_GT(mirrors.Mirrors.size(), 10u);
    EXPECT_TRUE(mirrors.Mirrors.front().Specimen);
    for (const SiteMirror& m : mirrors.Mirrors)
        for (float u : {-m.HalfWidth, 0.0f, m.HalfWidth})
        {
            const int behind = mirrors.TileIndexAt(m.At(u) - m.Normal * 0.1f);
            EXPECT_TRUE(m.Specimen || mirrors.Tiles[behind] == Tile::Wall);
        }
}
