/*
 * Checks the valley and the dimension of the map without running a room: first that their pieces
 * hash to fixed numbers, then that those pieces keep their distances and can be reached on foot.
 * Most tests take ValleyLayout::Current() or DimensionLayout::Current() and compare them with
 * rules written out here as plain numbers; some build further maps from the ids in OtherMaps.
 * Distance limits are usually a centimetre looser than the round number they stand for, such as
 * 13.99 for 14 m, so that float rounding fails nothing. The later tests probe gates, portals,
 * plots and blockers on both sides of their borders.
 */
#include <gtest/gtest.h>

#include <queue>

#include "games/quillnap/logic/map/Cm.h"
#include "games/quillnap/logic/map/DimensionLayout.h"
#include "games/quillnap/logic/map/Gates.h"
#include "games/quillnap/logic/map/Plots.h"
#include "games/quillnap/logic/map/PortalRules.h"
#include "games/quillnap/logic/map/Sight.h"
#include "games/quillnap/logic/map/Spaces.h"
#include "games/quillnap/logic/map/ValleyLayout.h"
#include "platform/logic/Flat.h"
#include "platform/logic/SimRandom.h"

using namespace Zuvo;
using namespace Zuvo::Games::Quillnap::Logic;
using Platform::Logic::SimRandom;
using Platform::Logic::Flat::DistanceXZ;

namespace
{

/// Everything of a map by its centimetres.
class Fingerprint
{
public:
    // Each value is mixed in by xor and then a multiplication, so the order of the values counts
    // as much as the values themselves.
    void Add(int64_t v) { _hash = (_hash ^ static_cast<uint64_t>(v)) * 0x100000001B3u; }
    // Rounding to whole centimetres keeps tiny float differences between machines out of the hash:
    // 1.234 and 1.231 both go in as 123.
    void Add(float v) { Add(int64_t(std::lround(v * 100.0f))); }
    void Add(const Vec3& p)
    {
        // Height is left out, so a piece that only changes its y keeps the same hash.
        Add(p.x);
        Add(p.z);
    }
    void Add(const Nest& n)
    {
        Add(int64_t(n.Index));
        Add(n.Position);
    }
    // RadiusZ does not go in, so a change to that radius alone leaves the hash as it was.
    void Add(const Pool& p)
    {
        Add(p.Centre);
        Add(p.RadiusX);
    }
    void Add(const RiftArena& a) { Add(a.Centre); }
    void Add(const Prop& p)
    {
        Add(int64_t(p.Kind));
        Add(p.Position);
        Add(p.Radius);
        Add(p.Yaw);
        Add(p.Scale);
    }
    void Add(const Landform& l)
    {
        Add(int64_t(l.Kind));
        Add(l.Centre);
        Add(l.Radius);
        Add(l.Yaw);
        Add(l.Height);
        Add(int64_t(l.PartCount));
    }
    void Add(const LandformPart& p)
    {
        Add(p.Centre);
        Add(p.Radius);
        Add(p.Height);
    }
    // Takes anything with a begin(), and picks the overload for each item. The length is not mixed
    // in, so moving an item from the end of one list to the start of the next list of the same
    // type gives the same hash.
    template <typename List>
        requires requires(const List& list) { list.begin(); }
    void Add(const List& list)
    {
        for (const auto& item : list)
            Add(item);
    }
    uint64_t Value() const { return _hash; }

private:
    uint64_t _hash = 0xCBF29CE484222325u;
};

// The fold over the comma runs from left to right, so the order of the arguments is part of the
// result; swapping two lists in a call changes the expected number.
template <typename... Things>
uint64_t Print(const Things&... things)
{
    Fingerprint print;
    (print.Add(things), ...);
    return print.Value();
}

// Ids of different lengths, one of them outside ASCII. The tests build from them so that the rules
// are held against more than the current map.
const std::string OtherMaps[] = {"one", "two", "a longer name", "چهار"};

}

// A phone that builds another valley than its server runs into trees that it can't see. Change these numbers only together
// with the version of the protocol.
TEST(Maps, AreTheSameOnEveryMachine)
{
    const ValleyLayout& v = ValleyLayout::Current();
    const DimensionLayout& d = DimensionLayout::Current();
    // One hash for each group of pieces, so that a failure names the group that moved instead of
    // the whole map.
    const struct
    {
        const char* What;
        uint64_t Found, Expected;
    } Parts[] = {
        {"nests", Print(v.Nests, v.GuardianHomes), 0x53D7C317C208A466u},
        {"lava and arenas", Print(v.LavaPools, v.Arenas), 0x71ED8DF9FC32A3C3u},
        {"props", Print(v.Props), 0xC85153EB98F39A9Bu},
        {"quests", Print(v.ShrineSpot, v.LostPartSpots, v.VaultSpot, v.CrateSpots, v.MushroomRingSpot, v.LuteSpot, v.WispSpots),
         0x5754A9C481F075ADu},
        {"race", Print(v.RaceStart, v.RaceRings, v.RacePads), 0xCBD4A5FCA432314Du},
        {"sides", Print(v.Sides.Props), 0x619B60EF64A615D8u},
        {"landforms", Print(v.Sides.Landforms, v.Sides.Parts, v.Sides.Ice), 0x5A29310CAFAF4910u},
        {"dimension", Print(d.Nests, d.GuardianHomes, d.Props, d.MemorySpots), 0x6B96308259D50065u},
    };
    // The message prints the found hash in hex, ready to be copied into the table after an
    // intended change.
    for (const auto& [what, found, expected] : Parts)
        EXPECT_EQ(found, expected) << what << std::hex << " 0x" << found;

    // Building again from the same id must give the same props, and another id must give others;
    // otherwise the id would not steer the layout.
    EXPECT_EQ(ValleyLayout::Build(v.Id).Props, v.Props);
    EXPECT_NE(ValleyLayout::Build("one").Props, v.Props);
    EXPECT_NE(ValleyLayout::Build("one").Sides.Props, v.Sides.Props);
    EXPECT_NE(DimensionLayout::For("one").Props, d.Props);
    // Compares addresses: For() has to hand out the very object that Current() returns, not an
    // equal copy.
    EXPECT_EQ(&DimensionLayout::For(ValleyLayout::MapId), &d);
}

TEST(Valley, PiecesKeepTheirDistances)
{
    // The current map comes first, then one built from each id in OtherMaps, and all five go
    // through the same checks.
    std::vector<ValleyLayout> valleys{ValleyLayout::Current()};
    for (const std::string& id : OtherMaps)
        valleys.push_back(ValleyLayout::Build(id));
    for (const ValleyLayout& v : valleys)
    {
        SCOPED_TRACE(v.Id);
        ASSERT_EQ(v.Nests.size(), 80u);
        for (int i = 0; i < 80; ++i)
            EXPECT_EQ(v.Nests[i].Index, i);

        for (const BiomeSpec& biome : ValleyLayout::Biomes)
        {
            SCOPED_TRACE(biome.Id);
            const std::span<const Nest> nests = v.NestsOf(biome.Index);
            const RiftArena& arena = v.ArenaOf(biome.Index);
            EXPECT_GE(DistanceXZ(arena.Centre, v.GuardianHomes[biome.Index]), 41.99f);
            for (const Nest& nest : nests)
            {
                const float side = std::abs(nest.Position.x);
                // Nests lie 18 to 150 m to either side of the middle line, at least 15 m past the
                // near edge of their biome and 10 m before its far edge.
                EXPECT_TRUE(side >= 18.0f && side <= 150.0f && nest.Position.z >= biome.Near + 15.0f &&
                            nest.Position.z <= biome.Far - 10.0f);
                EXPECT_GE(DistanceXZ(arena.Centre, nest.Position), 19.99f);
                const Pool* pond = ValleyLayout::PondOf(biome.Index);
                // PondOf may return null for a biome without a pond, so the pointer is tested
                // before Contains is asked with its margin of almost 4 m.
                EXPECT_FALSE(pond && pond->Contains(nest.Position, 3.99f));
                // A nest is compared with itself too, and equality by value lets that pair pass.
                for (const Nest& other : nests)
                    EXPECT_TRUE(other == nest || DistanceXZ(other.Position, nest.Position) >= 13.99f);
            }

            int props = 0, inArena = 0;
            for (const Prop& prop : v.Props)
            {
                if (prop.Biome != biome.Index)
                    continue;
                ++props;
                const float side = std::abs(prop.Position.x);
                // The enchanted tree and shrine at scale 1 are excused from the side limits below,
                // but not from the checks at gates, arenas and nests.
                const bool fixed =
                    prop.Scale == 1.0f && (prop.Kind == PropKind::EnchantedTree || prop.Kind == PropKind::EnchantShrine);
                // The edge of a prop counts, not its centre: with a radius of 2 m it must stand
                // between 12 and 156 m from the middle line.
                EXPECT_TRUE(fixed || (side - prop.Radius >= 9.99f && side + prop.Radius <= 158.01f));
                // Keeps a box around each gate free. A prop of radius 2 that is 20 m to the side
                // lies within the 25.99 m, so its centre must be at least 5.99 m before or behind
                // the gate line.
                EXPECT_FALSE(std::abs(prop.Position.z - biome.Near) < prop.Radius + 3.99f && side < prop.Radius + 23.99f)
                    << "at the gate";
                // Counts props whose edge comes within 3 m of a circle of 17 m around the arena's
                // centre; a prop of radius 2 counts below 21.99 m.
                inArena += DistanceXZ(prop.Position, arena.Centre) < prop.Radius + 17.0f + 2.99f;
                for (const Nest& nest : nests)
                    EXPECT_GE(DistanceXZ(prop.Position, nest.Position), prop.Radius + 5.99f) << NameOf(prop.Kind);
            }
            // Biomes before HillBiome may have one such prop, and those from HillBiome on none.
            EXPECT_LE(inArena, biome.Index < ValleyLayout::HillBiome ? 1 : 0)
                << "where no place is free, the one that touches least";
            EXPECT_LE(props, ValleyLayout::PropsPerBiome);
            EXPECT_GE(props, 100);
        }

        for (const Pool& pool : v.LavaPools)
        {
            EXPECT_GE(pool.Centre.z - pool.RadiusZ, 896.0f - 0.01f);
            // RadiusX is taken as the size in all directions here, which leaves almost 8 m between
            // two pools that lie side by side along x.
            for (const Pool& other : v.LavaPools)
                EXPECT_TRUE(other == pool || DistanceXZ(other.Centre, pool.Centre) >= pool.RadiusX + other.RadiusX + 7.99f);
        }
        for (int stop = 1; stop < 7; ++stop)
        {
            // The leg from spot 3 to spot 4 is let off; the others must be between 40 and 110 m
            // long.
            const float way = DistanceXZ(v.WispSpots[stop - 1], v.WispSpots[stop]);
            EXPECT_TRUE(stop == 4 || (way >= 39.99f && way <= 110.01f)) << stop;
        }
        EXPECT_EQ(v.RaceRings.back(), v.RaceStart);
        EXPECT_EQ(v.ShrineRocks().size(), 5u);
    }
}

namespace
{

/// Ground that a player can walk from a starting point, in half-metre steps, around everything solid.
class WalkableGround
{
public:
    // The starting point must lie within the bounds, since its cell is not checked. Bounds from
    // -165 to 165 give 330 / 0.5 + 1 = 661 columns, so that both edges have a cell.
    WalkableGround(const BlockerGrid& grid, const SpaceBounds& bounds, const Vec3& from)
        : _bounds(bounds), _columns(int((bounds.MaxX - bounds.MinX) / Step) + 1),
          _rows(int((bounds.MaxZ - bounds.MinZ) / Step) + 1), _reached(size_t(_columns) * _rows)
    {
        // Blockers grow by the player's half width, so that the walker can be treated as a point:
        // a blocker of radius 2 closes the cells nearer than 2.5 m.
        constexpr float Body = 0.5f;
        std::vector<char> solid(_reached.size());
        for (const Blocker& b : grid.Blockers())
            ForEachCell(b.Centre(), b.Radius + Body, [&](int cell) { solid[cell] = 1; });
        std::queue<int> open;
        // A cell is marked when it is queued, not when it is taken out, so none is queued twice. A
        // start inside a blocker enters nothing, and then no spot is reachable.
        const auto enter = [&](int cell) {
            if (solid[cell] || _reached[cell])
                return;
            _reached[cell] = 1;
            open.push(cell);
        };
        enter(int((from.x - bounds.MinX) / Step) + int((from.z - bounds.MinZ) / Step) * _columns);
        while (!open.empty())
        {
            const int cell = open.front(), column = cell % _columns, row = cell / _columns;
            open.pop();
            // Steps go to the four neighbours only, so the fill does not slip diagonally between
            // two solid cells. The column tests also stop it from running off the end of one row
            // into the next, which is the adjacent index.
            if (column > 0)
                enter(cell - 1);
            if (column + 1 < _columns)
                enter(cell + 1);
            if (row > 0)
                enter(cell - _columns);
            if (row + 1 < _rows)
                enter(cell + _columns);
        }
    }

    // True when at least one marked cell lies closer than the given distance. A spot between
    // cells, or one that is itself solid, can so still count as reached from beside it.
    bool Reaches(const Vec3& p, float within)
    {
        bool any = false;
        ForEachCell(p, within, [&](int cell) { any = any || _reached[cell]; });
        return any;
    }

private:
    static constexpr float Step = 0.5f;

    // Visits the cells strictly closer than radius. It first cuts a square out of the grid,
    // limited to its edges, then tests the distance of each cell in it; the + 1 makes up for the
    // fraction that int() drops.
    template <typename Visit>
    void ForEachCell(const Vec3& p, float radius, Visit visit)
    {
        const int c0 = std::max(0, int((p.x - radius - _bounds.MinX) / Step)),
                  c1 = std::min(_columns - 1, int((p.x + radius - _bounds.MinX) / Step) + 1);
        const int r0 = std::max(0, int((p.z - radius - _bounds.MinZ) / Step)),
                  r1 = std::min(_rows - 1, int((p.z + radius - _bounds.MinZ) / Step) + 1);
        for (int row = r0; row <= r1; ++row)
            for (int column = c0; column <= c1; ++column)
                if (DistanceXZ(p, {_bounds.MinX + Step * column, 0.0f, _bounds.MinZ + Step * row}) < radius)
                    visit(column + row * _columns);
    }

    SpaceBounds _bounds;
    // Must stay declared before _reached, because members are initialised in this order and the
    // size of _reached is computed from these two.
    int _columns, _rows;
    std::vector<char> _reached;
};

}

TEST(Maps, PlayersCanWalkToEverything)
{
    for (std::string id : {std::string(ValleyLayout::MapId), OtherMaps[0], OtherMaps[1]})
    {
        SCOPED_TRACE(id);
        const ValleyLayout v = ValleyLayout::Build(id);
        WalkableGround valley(v.Grid, {-165, 165, 20, 1695}, {0, 0, 40});
        for (const Nest& nest : v.Nests)
            EXPECT_TRUE(valley.Reaches(nest.Position, 1.0f)) << "nest " << nest.Index;
        std::vector<Vec3> spots{v.ShrineSpot, v.VaultSpot, v.MushroomRingSpot, v.LuteSpot, v.RaceStart};
        for (const RiftArena& arena : v.Arenas)
            spots.push_back(arena.Centre);
        // Arrays and vectors of different types are viewed as spans, so that one loop can collect
        // them all.
        for (const auto& list :
             {std::span<const Vec3>(v.LostPartSpots), std::span<const Vec3>(v.CrateSpots), std::span<const Vec3>(v.WispSpots),
              std::span<const Vec3>(v.RaceRings), std::span<const Vec3>(v.RacePads)})
            spots.insert(spots.end(), list.begin(), list.end());
        for (const Vec3& spot : spots)
            EXPECT_TRUE(valley.Reaches(spot, 1.0f)) << spot.x << ", " << spot.z;
        // The tree and the shrine get more room than the other spots, 6 and 3 m, as standing near
        // them is enough.
        EXPECT_TRUE(valley.Reaches(ValleyLayout::TreeSpot, 6.0f));
        EXPECT_TRUE(valley.Reaches(ValleyLayout::EnchantShrineSpot, 3.0f));

        const DimensionLayout& d = DimensionLayout::For(id);
        // The walk starts where the portal puts a player down, so the portal's exit must be
        // connected to all the nests and memories asked for below.
        WalkableGround dimension(d.Grid, Spaces::Bounds(EggSpace::Dimension), PortalRules::IntoDimension);
        for (const Nest& nest : d.Nests)
            EXPECT_TRUE(dimension.Reaches(nest.Position, 1.0f)) << "nest " << nest.Index;
        // Memories 0 and 4 are left out because they lie elsewhere, in the plaza and on the
        // hollow.
        for (int memory : {1, 2, 3})
            EXPECT_TRUE(dimension.Reaches(d.MemorySpots[memory], 1.0f)) << "memory " << memory;
    }
}

TEST(Dimension, PiecesKeepTheirDistances)
{
    for (std::string id : {std::string(ValleyLayout::MapId), OtherMaps[2], OtherMaps[3]})
    {
        SCOPED_TRACE(id);
        const DimensionLayout& d = DimensionLayout::For(id);
        ASSERT_EQ(d.Nests.size(), 24u);
        const auto manor = std::ranges::find(d.Props, PropKind::ManorHouse, &Prop::Kind);
        // Stops the test here if there is no manor, as the lines below dereference the iterator.
        ASSERT_NE(manor, d.Props.end());
        // The whole prop is compared, so the manor must have the same place, size and turn on each
        // of these maps.
        EXPECT_EQ(*manor, (Prop{PropKind::ManorHouse, 12, {2190, 0, 585}, 9, 270, 1}));
        for (const Nest& nest : d.Nests)
        {
            // The middle line of the dimension runs at x = 2150, so a nest at 2170 is 20 m to the
            // side.
            const float side = std::abs(nest.Position.x - 2150.0f);
            EXPECT_TRUE(side >= 18.0f && side <= 135.0f);
            EXPECT_GE(DistanceXZ(nest.Position, manor->Position), 15.49f);
            for (const Nest& other : d.NestsOf(nest.Biome))
                EXPECT_TRUE(other == nest || DistanceXZ(other.Position, nest.Position) >= 13.99f);
        }
        for (const Prop& a : d.Props)
            for (const Prop& b : d.Props)
            {
                // Comparing addresses takes each pair once and skips a prop with itself. Only
                // blocking props of the same biome need the gap of 1.2 m.
                const bool spaced = &a < &b && a.Biome == b.Biome && a.Blocks() && b.Blocks();
                EXPECT_TRUE(!spaced || DistanceXZ(a.Position, b.Position) >= a.Radius + b.Radius + 1.19f);
            }
        EXPECT_TRUE(ValleyLayout::InPlaza(d.MemorySpots[0]));
        EXPECT_TRUE(DimensionLayout::OnHollow(d.MemorySpots[4]));
    }
}

TEST(Valley, KnowsItsBands)
{
    // Each row lies on or just before a border. At 244.9 BiomeAt says -1, being between two
    // biomes, while ReachedAt still says 0, the last one entered. The side bands change earlier
    // than the biomes: band 0 starts at 80 and biome 0 at 90.
    const struct
    {
        float Z;
        int Biome, Reached, SideBand;
    } Cases[] = {{-100, -1, -1, -1}, {79.9f, -1, -1, -1}, {80, -1, -1, 0}, {89.9f, -1, -1, 0}, {90, 0, 0, 0},   {240, 0, 0, 0},
                 {244.9f, -1, 0, 0}, {245, -1, 0, 1},     {250, 1, 1, 1},  {1680, 9, 9, 9},    {1690, -1, 9, 9}};
    for (const auto& [z, biome, reached, band] : Cases)
    {
        EXPECT_EQ(ValleyLayout::BiomeAt(z), biome) << z;
        EXPECT_EQ(ValleyLayout::ReachedAt(z), reached) << z;
        EXPECT_EQ(ValleySides::BandAt(z), band) << z;
    }
    // Each band ends exactly where the next begins, from band -1 on, so no z falls between two
    // bands or into both.
    for (int band = -1; band < 9; ++band)
        EXPECT_EQ(ValleySides::BandRange(band).To, ValleySides::BandRange(band + 1).From);
    EXPECT_EQ(DimensionLayout::BiomeAt(285), -1);
    EXPECT_EQ(DimensionLayout::ReachedAt(285), 10);

    EXPECT_TRUE(ValleyLayout::AtStall({-51, 0, 24}, StallKind::Portal, 0));
    EXPECT_FALSE(ValleyLayout::AtStall({-50.9f, 0, 24}, StallKind::Portal, 0));
    // Asking a layout for a stall that belongs to the other one throws instead of returning some
    // default place.
    EXPECT_THROW(ValleyLayout::StallOf(StallKind::HomePortal), std::out_of_range);
    EXPECT_THROW(DimensionLayout::StallOf(StallKind::Portal), std::out_of_range);
    EXPECT_THROW(DimensionLayout::Spec(9), std::out_of_range);
}

TEST(Valley, PropKindsFollowTheirShares)
{
    // Below is an exclusive limit: a roll of 24 is still an oak and 25 already a bush. A roll of
    // 100 is below no entry, yet it must give a stump and not read past the table.
    EXPECT_EQ(KindFor(ValleyLayout::PropTable(0), 24), PropKind::Oak);
    EXPECT_EQ(KindFor(ValleyLayout::PropTable(0), 25), PropKind::Bush);
    EXPECT_EQ(KindFor(ValleyLayout::PropTable(0), 100), PropKind::Stump);
    for (int biome = 0; biome <= 12; ++biome)
    {
        const auto table = biome < 10 ? ValleyLayout::PropTable(biome) : DimensionLayout::PropTable(biome);
        // With less_equal as the order, equal neighbours count as unsorted, so this demands limits
        // that strictly rise. Two entries of 25 would fail, since the second could never be drawn.
        EXPECT_TRUE(std::ranges::is_sorted(table, std::less_equal(), &PropShare::Below));
        EXPECT_EQ(table.back().Below, 100);
    }
    // The entry at each index must describe the kind with that number, which lets the table be
    // indexed by kind.
    for (int kind = 0; kind < int(std::size(PropKinds)); ++kind)
        EXPECT_EQ(PropKinds[kind].Kind, PropKind(kind));
    // Art asks for every kind that it may meet.
    for (const Prop& prop : ValleyLayout::Current().Props)
    {
        const std::vector<PropKind> kinds = ValleyLayout::PropKindsOf(prop.Biome);
        ASSERT_NE(std::ranges::find(kinds, prop.Kind), kinds.end()) << NameOf(prop.Kind);
    }
}

TEST(ValleySides, KeepClearOfGatesAndOfEachOther)
{
    const ValleySides& sides = ValleyLayout::Current().Sides;
    // Props that block keep their edge 1.5 m from each gate line; the others need only half a
    // metre from their centre.
    for (const Prop& prop : sides.Props)
        for (const BiomeSpec& biome : ValleyLayout::Biomes)
            EXPECT_GE(std::abs(prop.Position.z - biome.Near), prop.Blocks() ? prop.Radius + 1.49f : 0.49f);
    for (const Landform& a : sides.Landforms)
    {
        EXPECT_GE(std::abs(a.Centre.x) - a.Radius, 199.99f);
        // Only landforms of the same band are compared, and their edges must be 30 m apart.
        for (const Landform& b : sides.Landforms)
            EXPECT_TRUE(&a == &b || a.Band != b.Band || DistanceXZ(a.Centre, b.Centre) >= a.Radius + b.Radius + 29.99f);
        // The parts of a landform are one run in the shared list, starting at FirstPart. Each part
        // must fit whole inside the landform's circle, give or take 2 cm.
        for (int i = a.FirstPart; i < a.FirstPart + a.PartCount; ++i)
            EXPECT_LE(DistanceXZ(sides.Parts[i].Centre, a.Centre) + sides.Parts[i].Radius, a.Radius + 0.02f);
        // IceOf wants an index, which the distance from the start of the list provides. It gives
        // -1 for everything but a tarn, so the loop below tests ice < 0 before it indexes Ice.
        const int ice = sides.IceOf(int(&a - sides.Landforms.data()));
        ASSERT_EQ(ice >= 0, a.Kind == LandformKind::Tarn);
        for (const Prop& prop : sides.Props)
            EXPECT_TRUE(ice < 0 || DistanceXZ(prop.Position, sides.Ice[ice].Centre) >= sides.Ice[ice].Radius + 0.49f);
    }
    EXPECT_EQ(sides.IceOf(-1), -1);

    // Colliders of the sides are numbered as the blockers are.
    const ValleyLayout& v = ValleyLayout::Current();
    // The blockers from SideBlockersFrom to the end belong to the sides: first BlockingCount
    // props, then the parts of the landforms. A collider number is an offset into this run, so
    // another order would make it point at the wrong piece.
    ASSERT_EQ(int(v.Blockers().size()) - v.SideBlockersFrom, sides.ColliderCount());
    const Blocker& firstPart = v.Blockers()[v.SideBlockersFrom + sides.BlockingCount];
    EXPECT_EQ(firstPart.Centre(), sides.Parts[0].Centre);
}

TEST(ValleySides, RectanglesShareNothingAndMissNothing)
{
    const ValleySides& sides = ValleyLayout::Current().Sides;
    std::vector<int> found, all;
    // Lays 40 by 20 rectangles edge to edge over the sides. The steps are whole numbers, which
    // float holds exactly, so neighbours share precisely the same edge.
    for (float x = -1700; x < 1700; x += 85)
        for (float z = -100; z < 1700; z += 90)
        {
            // PropsIn has to empty the list before it fills it, or props of earlier rectangles
            // would be counted again.
            sides.PropsIn(x, z, x + 85, z + 90, found);
            all.insert(all.end(), found.begin(), found.end());
        }
    std::ranges::sort(all);
    ASSERT_EQ(all.size(), sides.Props.size());
    // Sorted, the indices must read 0, 1, 2 and so on: a gap is a prop that was missed, and a
    // repeat is one that two rectangles claimed.
    for (int i = 0; i < int(all.size()); ++i)
        ASSERT_EQ(all[i], i);
    // The lower edges belong to a rectangle and the upper edges do not, which is why a prop right
    // on a border is found once.
    const Vec3& corner = sides.Props[7].Position;
    sides.PropsIn(corner.x, corner.z, corner.x + 0.01f, corner.z + 0.01f, found);
    EXPECT_EQ(found, std::vector{7});
    sides.PropsIn(corner.x - 1, corner.z - 1, corner.x, corner.z, found);
    EXPECT_TRUE(found.empty());
    // A rectangle whose right edge lies left of its left edge finds nothing.
    sides.LandformsIn(10, 0, -10, 100, found);
    EXPECT_TRUE(found.empty());
}

TEST(ValleySides, ShowTheWayBackWithoutFlicker)
{
    // The second argument is whether the way back is being shown already. At 220 m it stays as it
    // is, and at 225.5 m it appears, so a player walking along the border does not make it blink.
    EXPECT_FALSE(ValleySides::FarOut({220, 0, 100}, false));
    EXPECT_TRUE(ValleySides::FarOut({220, 0, 100}, true));
    EXPECT_TRUE(ValleySides::FarOut({-225.5f, 0, 100}, false));
    EXPECT_FALSE(ValleySides::FarOut({2150, 0, 100}, true)) << "the dimension has no sides";
    EXPECT_EQ(ValleySides::MetresToRoad({3, 0, 0}), 0.0f);
}

TEST(BlockerGrid, FindsWhatASearchThroughEverythingFinds)
{
    const ValleyLayout& v = ValleyLayout::Current();
    // A fixed seed gives the same 400 searches in each run, so a failure can be repeated.
    SimRandom rng(7);
    std::vector<Blocker> found;
    for (int i = 0; i < 400; ++i)
    {
        const Vec3 p{rng.Range(-1700.0f, 1700.0f), 0, rng.Range(-150.0f, 1750.0f)};
        const float range = rng.Range(0.0f, 40.0f);
        v.BlockersNear(p, range, found);
        // The grid may return its finds in any order, so they are sorted by index, the order in
        // which the full search collects them.
        std::ranges::sort(found, {}, &Blocker::Index);
        std::vector<Blocker> expected;
        // A blocker counts when its circle touches the searched one, the exact border included.
        // Comparing squares needs no root.
        for (const Blocker& b : v.Blockers())
            if ((p.x - b.X) * (p.x - b.X) + (p.z - b.Z) * (p.z - b.Z) <= (b.Radius + range) * (b.Radius + range))
                expected.push_back(b);
        ASSERT_EQ(found, expected) << p.x << ", " << p.z << " within " << range;
    }
}

TEST(BlockerGrid, BodiesWalkOutOfWhatTheyStandInAndLinesGraze)
{
    // Each blocker is an index, x, z, a radius and whether it is lava: a solid one of 2 m in the
    // middle, lava at x = 30 and a thin stick at z = 30.
    const BlockerGrid grid({{0, 0, 0, 2, false}, {1, 30, 0, 3, true}, {2, 0, 30, 0.15f, false}}, {-50, 50, -50, 50});
    EXPECT_FALSE(grid.ClearWay({-5, 0, 0}, {5, 0, 0}, 0.5f));
    // At z = 2.6 the body of half a metre just clears the 2 m blocker, as 2.6 is more than 2.5.
    EXPECT_TRUE(grid.ClearWay({-5, 0, 2.6f}, {5, 0, 2.6f}, 0.5f));
    // Both of these start inside the blocker. Walking outwards is allowed, so nobody gets stuck,
    // but walking on through its centre is not.
    EXPECT_TRUE(grid.ClearWay({1, 0, 0}, {5, 0, 0}, 0.5f));
    EXPECT_FALSE(grid.ClearWay({1, 0, 0}, {-5, 0, 0}, 0.5f));

    EXPECT_FALSE(grid.ClearSight({-5, 0, 1.8f}, {5, 0, 1.8f}));
    EXPECT_TRUE(grid.ClearSight({-5, 0, 1.9f}, {5, 0, 1.9f}));
    EXPECT_TRUE(grid.ClearSight({25, 0, 0}, {35, 0, 0})) << "lava hides nobody";
    EXPECT_TRUE(grid.ClearSight({-5, 0, 30}, {5, 0, 30})) << "nor does a stick";
    EXPECT_TRUE(grid.ClearSight({0, 0, 0}, {0, 0, 0}));

    constexpr float Nowhere = std::numeric_limits<float>::quiet_NaN();
    // A comparison with NaN is false, so a position like this must come out as near nothing rather
    // than select a cell.
    EXPECT_FALSE(grid.AnyNear({Nowhere, 0, Nowhere}, 5)) << "a phone may send anything";

    // The looker's own space counts.
    const DimensionLayout& d = DimensionLayout::Current();
    const Vec3 manor = DimensionLayout::ManorSpot, beside{manor.x - 15, 0, manor.z}, behind{manor.x + 15, 0, manor.z};
    // PropSight gets no layout here, so it has to find the dimension's blockers from the positions
    // alone. The line runs straight through the manor, 15 m to each side.
    EXPECT_FALSE(PropSight().Clear(beside, behind));
    EXPECT_FALSE(DimensionSight(d).Clear(beside, behind));
}

TEST(Spaces, KeepPlayersBeforeClosedGates)
{
    const float Open = std::numeric_limits<float>::infinity();
    // Speed opens the gates up to biome 8, and only the forest flag opens biome 9, but not without
    // the speed: 299 with the flag stays at biome 0. Each open biome adds 160 m to MaxZ, so biome
    // 4 gives 249.7 + 4 * 160 = 889.7.
    const struct
    {
        double Speed;
        bool Forest;
        int Biome;
        float MaxZ;
        int DimensionBiome;
    } Cases[] = {{0, false, 0, 249.7f, 10},    {299, true, 0, 249.7f, 10},        {300, false, 1, 409.7f, 10},
                 {5000, true, 2, 569.7f, 10},  {4'999'999, false, 4, 889.7f, 10}, {5e6, false, 4, 889.7f, 11},
                 {5e8, false, 6, 1209.7f, 12}, {1e12, false, 8, 1529.7f, 12},     {1e12, true, 9, Open, 12}};
    for (const auto& [speed, forest, biome, maxZ, dimension] : Cases)
    {
        EXPECT_EQ(Gates::OpenTo(speed, forest), biome) << speed;
        EXPECT_FLOAT_EQ(Gates::MaxZ(speed, forest), maxZ) << speed;
        EXPECT_EQ(DimensionGates::OpenTo(speed), dimension) << speed;
        // With all gates open the limit is infinite, and then the end of the space at 1695 holds.
        EXPECT_FLOAT_EQ(Spaces::Clamp({400, 1, 1800}, speed, forest).z, std::min(maxZ, 1695.0f)) << speed;
    }
    EXPECT_EQ(Gates::LastSpeedGate(), 8);
    EXPECT_TRUE(Gates::IsOpen(3, 50'000, false));
    // Each set of gates answers only for its own biomes, so a number beyond them stays closed
    // whatever the speed.
    EXPECT_FALSE(Gates::IsOpen(10, 1e12, true));
    EXPECT_FALSE(DimensionGates::IsOpen(9, 1e12));
    EXPECT_FALSE(DimensionGates::IsOpen(13, 1e12));
    EXPECT_EQ(Spaces::Clamp({2600, 3, 500}, 0, false), Vec3(2600, 3, 73)) << "the hollow has no gates";
    EXPECT_FLOAT_EQ(Spaces::Clamp({2100, 0, 600}, 0, false).z, 289.7f);

    // The space follows from x alone, and a border belongs to the space that begins there.
    EXPECT_EQ(Spaces::Of(1799.99f), EggSpace::Main);
    EXPECT_EQ(Spaces::Of(1800.0f), EggSpace::Dimension);
    EXPECT_EQ(Spaces::Of(2440.0f), EggSpace::Hollow);
    EXPECT_EQ(Spaces::Spec(13), nullptr);
    EXPECT_EQ(Spaces::Spec(-1), nullptr);
    // The nests of both spaces are numbered in one run, 80 in the valley and 24 in the dimension,
    // and a nest's index is its place in that run.
    ASSERT_EQ(Spaces::NestCount(), 104);
    for (int i = 0; i < Spaces::NestCount(); ++i)
        EXPECT_EQ(Spaces::NestAt(i).Index, i);
}

TEST(Portals, TakeWhoeverWalksThroughTheOpening)
{
    const Vec3 home = PortalRules::HomePortal(), main = PortalRules::MainPortal();
    // Makes a walk of 2 m through the middle of a portal, shifted sideways by side. The home
    // portal is crossed along z and the main one along x.
    const auto through = [](const Vec3& middle, float side, bool alongX) {
        const Vec3 a = alongX ? Vec3(-1, 0, side) : Vec3(side, 0, -1), b = alongX ? Vec3(1, 0, side) : Vec3(side, 0, 1);
        return std::pair(middle + a, middle + b);
    };
    for (float side : {0.0f, 1.5f, -1.5f, 1.7f})
    {
        const auto [a, b] = through(home, side, false);
        EXPECT_EQ(PortalRules::Touches(a, b, EggSpace::Dimension), std::abs(side) < 1.6f) << side;
        const auto [c, d] = through(main, side, true);
        EXPECT_EQ(PortalRules::Touches(c, d, EggSpace::Main), std::abs(side) < 1.6f) << side;
    }
    EXPECT_TRUE(PortalRules::InOpening(home, home, PortalRules::HomeFacing));
    // Walks across in front of the home portal, half a metre from it, without passing through its
    // plane.
    EXPECT_FALSE(PortalRules::Touches(home + Vec3(-3, 0, 0.5f), home + Vec3(3, 0, 0.5f), EggSpace::Dimension)) << "past it";
    // Nobody comes out where a portal takes them back.
    for (EggSpace space : {EggSpace::Main, EggSpace::Dimension, EggSpace::Hollow})
    {
        // Standing still at an exit must not touch the portal there, or an arriving player would
        // be sent straight back.
        const Vec3& exit = PortalRules::ExitOf(space);
        EXPECT_FALSE(PortalRules::Touches(exit, exit, Spaces::Of(exit)));
        EXPECT_TRUE(Spaces::InBounds(exit));
    }
}

TEST(Plots, MirrorEachOther)
{
    const PlotSpec &west = ValleyLayout::Plot(0), &east = ValleyLayout::Plot(4);
    EXPECT_EQ(west.Gate, Vec3(-20, 0, -80));
    EXPECT_EQ(west.PadCentre, Vec3(-26, 0, -73));
    EXPECT_EQ(west.Spawn, Vec3(-33, 0, -80));
    EXPECT_EQ(west.Incubators[0], Vec3(-38, 0, -90.5f));
    EXPECT_EQ(west.Incubators[7], Vec3(-38, 0, -69.5f));
    EXPECT_EQ(east.Gate, Vec3(20, 0, -80));
    // The east side is the west turned half round, not flipped: the pad is 7 m on the positive z
    // side of the gate in the west and 7 m on the negative side here.
    EXPECT_EQ(east.PadCentre, Vec3(26, 0, -87));
    for (int plot = 0; plot < ValleyLayout::PlotCount; ++plot)
    {
        const PlotSpec& spec = ValleyLayout::Plot(plot);
        EXPECT_EQ(Plots::At(spec.Spawn), plot);
        EXPECT_EQ(Treadmill::PadAt(spec.PadCentre), plot);
        EXPECT_TRUE(Treadmill::PushesIn(plot, {spec.Inward.x, 0}));
        EXPECT_FALSE(Treadmill::PushesIn(plot, {-spec.Inward.x, 0}));
        // A push counts only when it is strong enough; 0.4 of the full stick in the right
        // direction is still too little.
        EXPECT_FALSE(Treadmill::PushesIn(plot, {0.4f * spec.Inward.x, 0}));
        // Goes from depth and sideways offset to the world and back, which must return the same
        // pair on both sides of the road.
        const PlotPoint local = spec.ToLocal(spec.Local(7, -3));
        EXPECT_FLOAT_EQ(local.Depth, 7);
        EXPECT_FLOAT_EQ(local.X, -3);
        EXPECT_TRUE(spec.PenMin.x < spec.PenMax.x && spec.PenMin.z < spec.PenMax.z);
    }
    for (const Vec3& p : {Vec3(-60, 0, -92), Vec3(-60, 0, 16), Vec3(-20, 0, -80), Vec3(0, 0, -80)})
        EXPECT_EQ(Plots::At(p), -1);
    // The z of the west pads on the east side misses, which shows that the pads are turned too.
    EXPECT_EQ(Treadmill::PadAt({26, 0, -73}), -1);
    EXPECT_TRUE(Plots::NearFarm(ValleyLayout::Plot(2).Gate + Vec3(5, 0, 38), 2));
    EXPECT_FALSE(Plots::NearFarm(ValleyLayout::Plot(5).Spawn, 2));
    EXPECT_FALSE(Plots::NearFarm(west.Spawn, 8));
}

TEST(Plots, ALockedFarmPutsVisitorsOut)
{
    const PlotSpec& plot = ValleyLayout::Plot(4);
    const Vec3 inside = plot.Local(45, 5) + Vec3(0, 1.5f, 0);
    // The first flag lets a player stay and the second says that the farm is locked; only false
    // with true moves anyone.
    const Vec3 out = Plots::LockClamp(inside, 4, false, true);
    // From 45 m deep and 5 m aside, the player lands 0.4 m before the gate at x = 20, with the
    // offset cut from 5 to 2.6 m: -80 - 2.6 = -82.6. The height is kept.
    EXPECT_NEAR(out.x, 19.6f, 1e-4f);
    EXPECT_NEAR(out.z, -82.6f, 1e-4f);
    EXPECT_EQ(out.y, 1.5f);
    EXPECT_EQ(Plots::LockClamp(inside, 4, true, true), inside);
    EXPECT_EQ(Plots::LockClamp(inside, 4, false, false), inside);
    EXPECT_EQ(Plots::LockClamp(out, 4, false, true), out) << "stands still where it was put";
    // Already outside, but at 0.2 m closer than the 0.4 m where visitors are put, so this one is
    // moved too.
    EXPECT_NE(Plots::LockClamp(plot.Local(-0.2f, 1), 4, false, true), plot.Local(-0.2f, 1));
}
