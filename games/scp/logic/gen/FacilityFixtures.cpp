/*
 * Adds what only some sites have to a facility that is already carved and furnished. The steps
 * read the cells' kinds, links and distances from the start, and append to lists of the map, where
 * an entry's id is its index. Those that use the chamber need a valid ChamberCell, which the
 * caller has to check. Where a step draws numbers for a cell before deciding on it, the order
 * matters: a rejected cell still uses up its share of the stream.
 */
#include "games/scp/logic/gen/FacilitySteps.h"

namespace Zuvo::Games::Scp::Logic::SiteGen
{

namespace
{

int Apart(const SiteCell& a, const SiteCell& b)
{
    return std::abs(a.X - b.X) + std::abs(a.Z - b.Z);
}

/// Furniture of its own in the anomaly's chamber; the tile that it stands on.
int StandInChamber(SiteMap& map)
{
    const auto [x0, z0] = Corner(map.Cells[map.ChamberCell]);
    Set(map, x0 + 4, z0 + 5, Tile::Prop);
    return map.Index(x0 + 4, z0 + 5);
}

}

/// A room with four spiral arms beside the site. Only one of their ends leads back.
void Pocket(SiteMap& map)
{
    constexpr int Size = SiteSpec::PocketSize;
    // The middle line of one arm. Its first corner lies on the edge of the room, so the arm joins
    // it; the other three arms are turns of this one.
    constexpr Spot Arm[]{{13, 17}, {13, 21}, {19, 21}, {19, 24}};

    map.HasPocket = true;
    map.PocketX0 = map.Spec.PocketOffset();
    map.PocketZ0 = 0;
    map.PocketCenter = SiteMap::Center(map.PocketX0 + 13, 13);
    SetRect(map, map.PocketX0 + 9, 9, map.PocketX0 + 17, 17, Tile::Floor);

    // A quarter turn sends (13, 17) to (17, Size - 14). The room's middle, (13, 13), stays in
    // place only with a Size of 27, so the arm and the room have to change along with PocketSize.
    const auto turned = [](Spot s, int quarters) {
        for (; quarters > 0; --quarters)
            s = {s.Z, Size - 1 - s.X};
        return s;
    };
    for (int quarter = 0; quarter < 4; ++quarter)
    {
        for (int i = 0; i < 3; ++i)
        {
            // Turned points can come in either order, so they are sorted before SetRect. One tile
            // more on each side makes the arm three wide: the first piece, from (13, 17) to (13,
            // 21), covers 12 to 14 by 16 to 22.
            const Spot a = turned(Arm[i], quarter), b = turned(Arm[i + 1], quarter);
            SetRect(map, map.PocketX0 + std::min(a.X, b.X) - 1, std::min(a.Z, b.Z) - 1, map.PocketX0 + std::max(a.X, b.X) + 1,
                    std::max(a.Z, b.Z) + 1, Tile::Floor);
        }
        const Spot end = turned(Arm[3], quarter);
        map.PocketExits.push_back(SiteMap::Center(map.PocketX0 + end.X, end.Z));
    }
}

void AcidRooms(SiteMap& map, SimRandom& rng)
{
    std::vector<int> open;
    for (const SiteCell& cell : map.Cells)
        if (cell.Kind == RoomKind::Room)
            open.push_back(cell.Index);

    // One after the other, each far from the start and from those before it.
    std::vector<int> chosen;
    // Never more than there are rooms, so the loop below always finds one to take.
    const size_t wanted = std::min(static_cast<size_t>(map.Spec.AcidRoomCount()), open.size());
    while (chosen.size() < wanted)
    {
        auto best = open.end();
        float highest = 0.0f;
        for (auto cell = open.begin(); cell != open.end(); ++cell)
        {
            // Distance in cells on the grid, not along corridors.
            int away = Apart(map.Cells[*cell], map.Cells[map.SpawnCell]);
            for (int other : chosen)
                away = std::min(away, Apart(map.Cells[*cell], map.Cells[other]));
            // The draw can outweigh one step: 3 cells away with 0.9 gives 4.35 and beats 4 cells
            // away with 0.2, at 4.3.
            const float score = static_cast<float>(away) + rng.NextFloat() * 1.5f;
            if (best == open.end() || score > highest)
            {
                best = cell;
                highest = score;
            }
        }
        // Read before the erase, which invalidates the iterator.
        chosen.push_back(*best);
        open.erase(best);
    }

    for (int cell : chosen)
    {
        const auto door =
            std::ranges::find_if(map.Doors, [&](const SiteDoor& d) { return !d.Gate && (d.CellA == cell || d.CellB == cell); });
        // Ids are taken from the list's size, so a room that is passed over here leaves no gap.
        if (door == map.Doors.end())
            continue;
        const auto [x0, z0] = Corner(map.Cells[cell]);
        // CellB lies north or east of CellA. If the room is CellA, outside is the positive
        // direction: a door at z0 + 9 gets its panel at z0 + 9.5. The shift of 1.5 along the wall
        // moves it from the middle of the opening to its edge.
        const float outside = door->CellA == cell ? 0.5f : -0.5f;
        map.AcidRooms.push_back({
            .Id = static_cast<int>(map.AcidRooms.size()),
            .Cell = cell,
            .Door = door->Id,
            .Panel = door->Center + (door->AcrossX ? Vec3(-1.5f, 0.0f, outside) : Vec3(outside, 0.0f, -1.5f)),
            .PanelYaw = door->AcrossX ? 90.0f : 0.0f,
            .X0 = static_cast<float>(x0 + 1),
            .Z0 = static_cast<float>(z0 + 1),
            .X1 = static_cast<float>(x0 + 8),
            .Z1 = static_cast<float>(z0 + 8),
        });
    }
}

void BellStand(SiteMap& map)
{
    map.HasBell = true;
    map.BellTile = StandInChamber(map);
    map.Bell = map.CenterOf(map.BellTile);
}

void TerminalDesk(SiteMap& map)
{
    map.HasTerminal = true;
    map.TerminalTile = StandInChamber(map);
    map.Terminal = map.CenterOf(map.TerminalTile);
}

/// The anomaly starts beside its pot.
void PotStand(SiteMap& map)
{
    const auto [x0, z0] = Corner(map.Cells[map.ChamberCell]);
    // A block of 3 by 3 with the pot in its middle. Two tiles remain free on every side of it,
    // including the item spots at 2 and 6.
    SetRect(map, x0 + 3, z0 + 3, x0 + 5, z0 + 5, Tile::Prop);
    map.HasPot = true;
    map.PotTile = map.Index(x0 + 4, z0 + 4);
    map.Pot = map.CenterOf(map.PotTile);
    // Searched after the block is set, so that its tiles no longer count as floor.
    map.AnomalyStart = map.NearestFloor(SiteMap::Center(x0 + 4, z0 + 2));
}

// Returns -1 if no cell is a plain room; among equally far ones the first wins.
int FarthestRoom(const SiteMap& map)
{
    int best = -1;
    for (const SiteCell& cell : map.Cells)
        if (cell.Kind == RoomKind::Room && (best < 0 || cell.Distance > map.Cells[best].Distance))
            best = cell.Index;
    return best;
}

void Cameras(SiteMap& map, SimRandom& rng)
{
    for (const SiteCell& cell : map.Cells)
    {
        // All three draws come before the decision, so a skipped cell doesn't shift the yaw and
        // turn of those after it. The chamber gets a camera whatever its draw says.
        const bool chosen = rng.Chance(map.Spec.CameraShare());
        const float yaw = rng.Range(0.0f, 360.0f);
        const float turn = rng.Chance(0.5f) ? 1.0f : -1.0f;
        if (cell.Kind == RoomKind::Spawn || cell.Kind == RoomKind::Exit || !(chosen || cell.Kind == RoomKind::Chamber))
            continue;
        const auto [x0, z0] = Corner(cell);
        map.Cameras.push_back({static_cast<int>(map.Cameras.size()), cell.Index, SiteMap::Center(x0 + 4, z0 + 4), yaw, turn});
    }
}

/// Electric frames in passages without a door, first of all on the way from start to exit.
void Teslas(SiteMap& map, SimRandom& rng)
{
    // Walks back from the exit, each time to a neighbor one step closer, until the start has none.
    // This needs distances that were measured after the loops were added.
    std::vector<bool> onWay(map.Cells.size());
    for (int cell = map.ExitCell; cell >= 0;)
    {
        onWay[cell] = true;
        int closer = -1;
        for (Links side : Sides)
            if (Has(map.Cells[cell].Links, side))
                if (const int next = Beside(map, cell, side);
                    next >= 0 && map.Cells[next].Distance == map.Cells[cell].Distance - 1)
                    closer = next;
        cell = closer;
    }

    struct Passage
    {
        int Cell, Next;
        bool North;
        float Score;
    };
    std::vector<Passage> passages;
    for (const SiteCell& cell : map.Cells)
        for (Links side : {Links::North, Links::East})
        {
            const float score = 3.0f * rng.NextFloat();
            const int next = Beside(map, cell.Index, side);
            if (!Has(cell.Links, side) || next < 0 || cell.IsRoom() || map.Cells[next].IsRoom())
                continue;
            const auto joins = [&](const SiteDoor& d) { return d.CellA == cell.Index && d.CellB == next; };
            // The bonus of 10 is more than any draw can reach, since draws stay within 3: a
            // passage on the way goes before all others, and chance only orders them within each
            // group.
            if (std::ranges::none_of(map.Doors, joins))
                passages.push_back(
                    {cell.Index, next, side == Links::North, score + (onWay[cell.Index] && onWay[next] ? 10.0f : 0.0f)});
        }
    SortDown(passages, [](const Passage& p) { return p.Score; });

    for (const Passage& p : passages)
    {
        if (static_cast<int>(map.Teslas.size()) >= map.Spec.TeslaCount())
            break;
        const auto [x0, z0] = Corner(map.Cells[p.Cell]);
        const Vec3 center = Vec3(static_cast<float>(x0), 0.0f, static_cast<float>(z0)) +
                            (p.North ? Vec3(4.5f, 0.0f, 9.0f) : Vec3(9.0f, 0.0f, 4.5f));
        // Two passages of the same cell are 9 apart in this measure, whether opposite or around a
        // corner, so the limit of 9.5 keeps a cell from having two frames.
        const auto close = [&](const TeslaGate& g) {
            return std::abs(g.Center.x - center.x) + std::abs(g.Center.z - center.z) < 9.5f;
        };
        if (std::ranges::any_of(map.Teslas, close))
            continue;
        TeslaGate& gate = map.Teslas.emplace_back(TeslaGate{
            .Id = static_cast<int>(map.Teslas.size()), .CellA = p.Cell, .CellB = p.Next, .AcrossX = p.North, .Center = center});
        // The same six tiles that Doorways opened for this passage.
        for (int j = 3; j <= 5; ++j)
            for (int depth : {8, 9})
                gate.Tiles.push_back(p.North ? map.Index(x0 + j, z0 + depth) : map.Index(x0 + depth, z0 + j));
    }
}

}
