/*
 * Builds the island of each stage, compares the hash of its cells with a fixed table and walks it
 * on foot to see that what the stage asks for can be reached. Further tests switch parts of the
 * generation off to see that the rest stays put, compare OrderedBits with a sorted set, and read
 * gates, pillars and isles back from hand-placed blocks. Random input comes from fixed seeds, so a
 * failure repeats.
 */
#include <atomic>
#include <set>
#include <thread>

#include <fmt/format.h>
#include <gtest/gtest.h>

#include "base/Random.h"
#include "games/gloamforge/logic/generation/OrderedBits.h"
#include "games/gloamforge/logic/generation/WorldGen.h"
#include "games/gloamforge/logic/world/IslesMap.h"
#include "games/gloamforge/logic/world/WorldCodec.h"

using namespace Zuvo;
using namespace Zuvo::Games::Gloamforge::Logic;

namespace
{

// What every server and phone must build for stages 1 to 100, whatever the compiler, its options and the machine. A change here
// is a change of every island: old and new versions of the game can then no longer play together.
constexpr uint64_t Hashes[StageSpec::MaxStage] = {
    0xE70FDEBE5D2706C2, 0x8143D8AA9E30D102, 0x79DD0021E656C2F0, 0x6F762FF0C7130CA9, 0xA7E38A8A1EBA611E,
    0x2A859C31E1394357, 0xC13F1D3BF3300C2B, 0x2CC08383FFF9266E, 0x7E5B0A4471098F92, 0xC3FB90DBAF72E63A,
    0x1DE8E3CAD3493C2A, 0x0DAF677B8E418B79, 0x435E22CDE1110AED, 0x71622DC2882DF6DF, 0x47ED6A332FE11C12,
    0xF34440B9CB86DDBE, 0x4FC95F4D9829823E, 0x3D6E9E3B38546849, 0xCEEA4F130E7B3A6B, 0xAED1E98DB8599BF9,
    0xBE1018C31D9CCBE7, 0x63F85B25D8F93997, 0x2E509EF9EF4581B1, 0xA4A17EC6EA9D9403, 0x7C06796C579BD6F3,
    0xA67E9B56EB3ED3DC, 0x04276CA6700DD23B, 0xC48DE2BD29DB5FCF, 0x95EC4105C36819C8, 0xD4A89344DA1F933C,
    0x87A24A8D0B829280, 0x7C9F0F5F5C945B6F, 0x9964F9CE7ACFB05B, 0xF937075A78C17EBC, 0x5F25A3ACE6E1BB2E,
    0xF9C1C8C6E2D6F3CD, 0x25B605FE49259401, 0xF4A58A7F423A1E99, 0xA71686AC0ADBE731, 0xC77AAD369B922884,
    0x9DCBC90578882508, 0xD0A19BA3A7364ADB, 0xB99F056262833BAB, 0x84B6D981793E1222, 0xDCF806C4AA95265D,
    0xF209209B589F6C40, 0xBE970F69FC3AD0F5, 0x3BA79B825C9B413F, 0xC2DAF5197F265A44, 0xDFB3A96AB540BE94,
    0x67AACA9A2F61BB4E, 0xCD6E2B3C7D96C8D2, 0x7D9122C75E26EB73, 0x50253A7A24566FE5, 0x48388359F8BB74A3,
    0x9CAA7250961EBB5E, 0xAF76CD061BC0530E, 0xD526F084797F9649, 0x3B4AA6F649416161, 0x4332376A046CDDBB,
    0xA0549FB5BF2F8C26, 0xBD2A24BB237ABFDA, 0x083C244F917B6C59, 0x1F5E5228CD10508C, 0xB182DF168EE120B4,
    0x9ACDB2185173FFC0, 0x2B030985393AD958, 0xE6C4A5B35C24EF49, 0x7D84095B540EB09A, 0x0557CD993A42920F,
    0xAF1096080D9A298A, 0xB2B41688D0AEE635, 0x595141DD13DB965A, 0xDF1CF1DD16CE07AC, 0x00ED1853AAF9B1E9,
    0x2B2ABF9F75B15772, 0x6629A5D5A292CE5B, 0x4E2AFBC2B0D27833, 0x50069DF479650535, 0xCE365CD0DD22E5A1,
    0x202ED434932409BA, 0x171CBBD895690253, 0x86FC0629991E9B45, 0xBCBE026F69EF3C0F, 0xC0CDBE29FBABD1E2,
    0xF2C873FB46180A56, 0xC03A98D010767325, 0xCEB136E9E170FA3D, 0x925BD0F16E0C3084, 0x41C5E57C4A1FDD46,
    0x890CA6698659A5BC, 0x1B5B4B18AC4D30EA, 0x5FEC15BE78C2C019, 0x3274221CF7354094, 0x004AA82BC1E95089,
    0xDD031A6AF360A7E2, 0xFDAD6C4D991FE55A, 0x25607C33E13A2E6C, 0x7F61C576C4446EC6, 0x2C76F8BE298D3DE4,
};

// The four level directions; the y of an Int2 is used as Z in the world.
constexpr std::array<Int2, 4> Ways{{{1, 0}, {-1, 0}, {0, 1}, {0, -1}}};

/// Where someone gets on foot: one up, three down, through gates, digging nothing.
class Walk
{
public:
    // Keeps references to the world and its grid, so the world must outlive the walk. The grid
    // member has to stay declared before _reached, whose size is taken from it.
    explicit Walk(const StageWorld& world) : _world(world), _grid(world.World), _reached(_grid.CellCount()) {}

    // Floods outwards from the start, breadth first. If nobody can stand at the start, the queue
    // stays empty and nothing counts as reached.
    Walk& From(const Cell& start)
    {
        Visit(start);
        // Step appends to the queue while this loop runs, so it goes by index and asks for the
        // size again each time.
        for (; _next < _queue.size(); ++_next)
            Step(_queue[_next]);
        return *this;
    }

    // The bounds are checked first because callers ask about cells beyond the edge, which have no
    // index.
    bool Reached(const Cell& c) const { return _grid.In(c) && _reached[_grid.Index(c)]; }
    /// Whether one can stand right beside a column, at most this far above or below.
    bool Beside(const Cell& c, int distance, int up) const
    {
        // With distance 2 and up 4 this tries four columns at nine heights each, 36 cells, and one
        // reached cell is enough.
        for (const Int2& way : Ways)
            for (int y = -up; y <= up; ++y)
                if (Reached(c.Offset(distance * way.x, y, distance * way.y)))
                    return true;
        return false;
    }

private:
    // Marks a cell when it is queued, not when it is stepped from, so no cell enters the queue
    // twice and the flood ends.
    void Visit(const Cell& c)
    {
        if (!_grid.CanStand(c, 2) || _reached[_grid.Index(c)])
            return;
        _reached[_grid.Index(c)] = true;
        _queue.push_back(c);
    }

    // Takes the cell by value: Visit may grow _queue and move its elements, which would leave a
    // reference into it dangling.
    void Step(const Cell at)
    {
        for (const Int2& way : Ways)
        {
            const Cell to = at.Offset(way.x, 0, way.y);
            // Walking into one gate of a pair comes out in front of the other: entering A leads to
            // OutB, entering B to OutA.
            for (const GatewayPair& pair : _world.Gateways)
                if (to == pair.A || to == pair.B)
                    Visit(to == pair.A ? pair.OutB : pair.OutA);
            Visit(to);
            // Going up a block needs room above the head first. The body is two cells tall, so
            // that is the cell two above the feet.
            if (!_grid.IsSolid(at.Offset(0, 2, 0)))
                Visit(to.Offset(0, 1, 0));
            // Stepping off an edge needs both cells of the body free beside it, and then each cell
            // fallen through. With the floor two lower, down = 1 finds nothing to stand on and
            // down = 2 is visited; a solid cell on the way ends the fall.
            for (int down = 1; down <= 3 && !_grid.IsSolid(to) && !_grid.IsSolid(to.Offset(0, 1, 0)) &&
                               !_grid.IsSolid(to.Offset(0, 1 - down, 0));
                 ++down)
                Visit(to.Offset(0, -down, 0));
        }
    }

    const StageWorld& _world;
    const VoxelGrid& _grid;
    std::vector<char> _reached;
    std::vector<Cell> _queue;
    // Cells before this index in _queue have been stepped from, those from it on still wait.
    size_t _next = 0;
};

template <typename Things, typename Test>
int Count(const Things& things, Test&& test)
{
    return static_cast<int>(std::count_if(things.begin(), things.end(), test));
}

/// What a stage needs and its island doesn't offer on foot, in words; empty when all is well.
std::string LackOf(const StageSpec& spec, const StageWorld& world)
{
    std::string lack;
    // Adds words only for a shortfall, such as " spawns 3 of 4;". Yes-or-no checks come in as 0 or
    // 1 with a need of 1, and having more than needed is fine.
    const auto expect = [&](const char* what, int have, int need) {
        if (have < need)
            lack += fmt::format(" {} {} of {};", what, have, need);
    };
    // One flood from the first spawn answers all the questions below, so the other spawns must be
    // connected to it too.
    Walk walk(world);
    walk.From(world.Spawns[0]);
    const auto reached = [&](const Cell& c) { return walk.Reached(c); };
    expect("spawns", Count(world.Spawns, reached), 4);
    expect("beacon", walk.Beside(world.Beacon, 1, 0), 1);
    expect("crystals",
           Count(world.Crystals, [&](const Cell& c) { return walk.Beside(c, 1, 1) || walk.Reached(c.Offset(0, 1, 0)); }),
           spec.NeededFor(4));

    // A few boars graze on ledges; every other animal is there to be had.
    const int animals = static_cast<int>(world.AnimalSpots.size());
    expect("animals", animals, spec.Animals);
    // The whole-number division rounds down: of 250 animals in EmberDeep 247 must be reachable, of
    // 40 it is 39. Elsewhere not one may be missing.
    expect("grazing", Count(world.AnimalSpots, reached), world.Realm == Realm::EmberDeep ? animals * 99 / 100 : animals);
    if (world.HasHeart)
        expect("heart tree", walk.Beside(world.Heart, 1, 4) || walk.Beside(world.Heart, 2, 4), 1);

    // A pair counts only if both its exits are reached. Joining n isles takes at least n - 1
    // links, so five isles need four pairs, and no FarIsles world gets by with fewer than two.
    expect("gates", Count(world.Gateways, [&](const GatewayPair& pair) { return reached(pair.OutA) && reached(pair.OutB); }),
           world.Realm == Realm::FarIsles ? std::max(2, static_cast<int>(world.Isles.size()) - 1) : 0);
    expect("towers", Count(world.Towers, [&](const Tower& tower) { return reached(tower.Door); }),
           static_cast<int>(world.Towers.size()));
    expect("shells", Count(world.ShellSpots, [&](const Cell& c) { return walk.Beside(c, 1, 1); }),
           static_cast<int>(world.ShellSpots.size()));
    expect("pillars",
           Count(world.Pillars,
                 [&](const Cell& c) {
                     // Asks at a fixed height, not at the pillar's own Y: someone must get to
                     // within two columns of its middle between heights 21 and 31.
                     return walk.Beside({c.X, 26, c.Z}, 2, 5);
                 }),
           static_cast<int>(world.Pillars.size()));
    expect("hearts", static_cast<int>(world.FinaleHearts.size()), spec.Kind == StageKind::Finale ? 4 : 0);

    expect("dungeons", static_cast<int>(world.Dungeons.size()), spec.Dungeons);
    // A dungeon counts once any cell inside its walls, one above its lowest layer, is reached.
    // Only half of them have to be, rounded down, so two of five will do.
    expect("dungeons on foot", Count(world.Dungeons, [&](const Dungeon& d) {
               for (int z = d.Min.Z + 1; z < d.Max.Z; ++z)
                   for (int x = d.Min.X + 1; x < d.Max.X; ++x)
                       if (reached({x, d.Min.Y + 1, z}))
                           return true;
               return false;
           }),
           spec.Dungeons / 2);
    return lack;
}

}

TEST(WorldGen, BuildsTheSameIslandsEverywhereAndAllCanBePlayed)
{
    // Each builder writes only to the entry of the stage it drew, so the array needs no lock. It
    // and the counter are declared before the threads, so they outlive them.
    std::array<std::pair<uint64_t, std::string>, StageSpec::MaxStage> islands;
    std::atomic<int> next = 0;
    std::vector<std::jthread> builders;
    // hardware_concurrency may return 0 when it can't tell; the clamp still gives one builder
    // then, and no more than four on a big machine.
    for (unsigned i = 0; i < std::clamp(std::thread::hardware_concurrency() / 2, 1u, 4u); ++i)
        builders.emplace_back([&] {
            // The atomic counter hands out each stage once, so slow and quick islands spread over
            // the builders by themselves.
            for (int stage; (stage = next++) < StageSpec::MaxStage;)
            {
                const StageSpec spec = StageSpec::For(stage + 1);
                const StageWorld world = WorldGen::Build(spec);
                islands[stage] = {WorldCodec::Hash(world.World.RawCells()), LackOf(spec, world)};
            }
        });
    // Destroying a jthread joins it, so all islands are finished before they are read below.
    builders.clear();

    std::string table;
    bool same = true;
    for (int stage = 0; stage < StageSpec::MaxStage; ++stage)
    {
        const auto& [hash, lack] = islands[stage];
        EXPECT_EQ(lack, "") << "stage " << stage + 1;
        same = same && hash == Hashes[stage];
        // Laid out like Hashes, five to a row, so that the printed table can take its place after
        // an intended change.
        table += fmt::format("{}0x{:016X},{}", stage % 5 == 0 ? "    " : " ", hash, stage % 5 == 4 ? "\n" : "");
    }
    EXPECT_TRUE(same) << "Built here:\n" << table;
}

TEST(WorldGen, LetsNoStepShiftAnothersDraws)
{
    const StageSpec spec = StageSpec::For(12);
    // The same stage with everything on and with all three switches off: crystals and animals must
    // land on the same cells, so the optional steps may not use up random numbers the others rely
    // on.
    const StageWorld whole = WorldGen::Build(spec), bare = WorldGen::Build(spec, false, false, false);
    EXPECT_EQ(whole.Crystals, bare.Crystals);
    EXPECT_EQ(whole.AnimalSpots, bare.AnimalSpots);
    EXPECT_TRUE(bare.Dungeons.empty() && bare.Pumpkins.empty() && bare.Lava.empty());

    const StageWorld shallow = WorldGen::Build(spec, true, true, false);
    // Has to stop the test if it fails, since the loop below uses one index for both lists.
    ASSERT_EQ(shallow.Dungeons.size(), whole.Dungeons.size());
    for (size_t i = 0; i < whole.Dungeons.size(); ++i)
        EXPECT_EQ(shallow.Dungeons[i].Passage, whole.Dungeons[i].Passage);
    EXPECT_EQ(shallow.Pumpkins, whole.Pumpkins);
}

TEST(WorldGen, FindsTheKthCandidate)
{
    Random random(2);
    WorldGen::OrderedBits bits(90, 70);
    // Pairs sort by line and then by bit, which is the order Find has to count in. Places drawn
    // twice are kept once here, so a repeated Put must not count twice either.
    std::set<std::pair<int, int>> all;
    for (int i = 0; i < 500; ++i)
    {
        const std::pair<int, int> at{random.Below(90), random.Below(70)};
        bits.Put(at.first, at.second);
        all.insert(at);
    }
    // Comes after the Puts and before the first Count or Find; from then on Set alone must keep
    // the counts right.
    bits.Build();
    for (int i = 0; i < 3000 && !all.empty(); ++i)
    {
        ASSERT_EQ(bits.Count(), static_cast<int>(all.size()));
        const int k = random.Below(bits.Count());
        const WorldGen::OrderedBits::Place found = bits.Find(k);
        ASSERT_EQ(std::pair(found.Line, found.Bit), *std::next(all.begin(), k));
        const std::pair<int, int> at{random.Below(90), random.Below(70)};
        // Half the edits switch a place on and half off, whatever it was before, so edits that
        // change nothing are covered too.
        const bool on = random.Below(2) == 0;
        bits.Set(at.first, at.second, on);
        if (on)
            all.insert(at);
        else
            all.erase(at);
    }
    // Places count from 0, so Count() is the first k without one.
    EXPECT_THROW(bits.Find(bits.Count()), std::out_of_range);
}

TEST(WorldIsles, ReadsGatesPillarsAndLandFromBlocks)
{
    StageWorld world(VoxelGrid(60, 20, 30));
    VoxelGrid& grid = world.World;
    grid.VoidBelow = true;
    world.Beacon = {10, 5, 10};
    const auto box = [&](const Cell& lo, const Cell& hi, Block b) {
        for (int y = lo.Y; y <= hi.Y; ++y)
            for (int z = lo.Z; z <= hi.Z; ++z)
                for (int x = lo.X; x <= hi.X; ++x)
                    grid.SetQuiet(x, y, z, b);
    };
    // A main isle with a hole in it, and a smaller one to its east.
    box({2, 3, 2}, {28, 4, 22}, Block::Stone);
    box({14, 3, 14}, {15, 4, 15}, Block::Air);
    box({34, 3, 6}, {50, 6, 20}, Block::Stone);
    const auto gate = [&](int x, int y, int z, int front) {
        // The frame is two blocks deep and three wide, and the gateway replaces the middle of its
        // front layer, so it is open only towards front. The gate at x = 36 facing +x has bedrock
        // at 35 and 36.
        box({x - (front > 0), y, z - 1}, {x + (front < 0), y + 1, z + 1}, Block::Bedrock);
        box({x, y, z}, {x, y + 1, z}, Block::Gateway);
    };
    gate(36, 7, 10, 1);
    gate(26, 5, 10, -1);
    gate(26, 5, 21, -1);    // without a partner
    box({6, 5, 16}, {8, 9, 18}, Block::Obsidian);
    box({18, 5, 3}, {20, 8, 5}, Block::Obsidian);    // too low to be a pillar
    grid.SetQuiet(7, 10, 17, Block::Heart);

    // Filling twice must give the same lists, so Fill has to replace what an earlier call left
    // instead of adding to it.
    for (int again = 0; again < 2; ++again)
    {
        IslesMap::Fill(world);
        ASSERT_EQ(world.Gateways.size(), 1u);
        // The two gates face each other along z = 10. Each exit lies two cells in front of its own
        // gate: 26 - 2 = 24 and 36 + 2 = 38.
        EXPECT_EQ(world.Gateways[0], (GatewayPair{{26, 5, 10}, {36, 7, 10}, {24, 5, 10}, {38, 7, 10}}));
        EXPECT_EQ(world.Pillars, (std::vector{Cell{7, 10, 17}}));
        EXPECT_EQ(world.FinaleHearts, (std::vector{Cell{7, 10, 17}}));
        ASSERT_EQ(world.Isles.size(), 2u);
        // Top is the first free height above the land: blocks at 3 and 4 give 5, blocks from 3 to
        // 6 give 7.
        EXPECT_EQ(world.Isles[0].Top, 5);
        EXPECT_EQ(world.Isles[1].Top, 7);
        // Columns 34 to 50 have their middles at 34.5 to 50.5, which average 42.5.
        EXPECT_NEAR(world.Isles[1].CenterX, 42.5f, 0.001f);
        EXPECT_NEAR(world.Isles[0].Radius, 13.5f, 1.0f);
    }
    const IslesMap map = IslesMap::Read(grid, world.Beacon);
    EXPECT_EQ(map.IsleAt(5, 5), 0);
    EXPECT_EQ(map.IsleAt(40, 10), 1);
    // The hole goes through both layers, so it belongs to no isle although land surrounds it.
    EXPECT_EQ(map.IsleAt(14, 14), -1);
    EXPECT_EQ(map.IsleAt(-1, 5), -1);
    EXPECT_EQ(map.Partner({36, 7, 10})->Arrival, (Cell{24, 5, 10}));
    EXPECT_FALSE(map.Partner({26, 5, 21}));
}
