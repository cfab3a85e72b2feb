/*
 * Hangs mirrors on the walls of carved cells: glass in rooms, steel in corridors, and one specimen
 * in the chamber. Each place is described as a Stretch within its cell, and Add turns it into a
 * mirror in the site's coordinates once Hangs has found solid wall behind it. The specimen goes in
 * first, because GlassIn expects it at index 0 when it handles the chamber. Everything here reads
 * the tiles and pieces as they stand, so walls and furniture have to be placed before.
 */
#include "games/scp/logic/gen/FacilitySteps.h"

namespace Zuvo::Games::Scp::Logic::SiteGen
{

namespace
{

/// More would only cost frames.
constexpr size_t MaxMirrors = 1000;

/// A place for a mirror, in metres of its cell: the surface `Face` metres in, from `From` to `To` along it.
struct Stretch
{
    bool AlongX;
    int Face;
    int NX, NZ;    ///< the normal, into the room
    int From = 0, To = 0;
};

struct MirrorWall
{
    Links Side;
    Stretch Wall;
};
// Tiles 1 to 7 are the room, so the surfaces lie at 1 and 8. From and To are left at 0 and set by
// Between.
constexpr MirrorWall Walls[]{{Links::North, {true, 8, 0, -1}},
                             {Links::South, {true, 1, 0, 1}},
                             {Links::East, {false, 8, -1, 0}},
                             {Links::West, {false, 1, 1, 0}}};

Stretch Between(Stretch s, int from, int to)
{
    s.From = from;
    s.To = to;
    return s;
}

Vec3 CenterOf(const SiteCell& cell, const Stretch& s)
{
    const auto [x0, z0] = Corner(cell);
    const float middle = static_cast<float>(s.From + s.To) / 2.0f, face = static_cast<float>(s.Face);
    return Vec3(static_cast<float>(x0), 0.0f, static_cast<float>(z0)) +
           (s.AlongX ? Vec3(middle, 0.0f, face) : Vec3(face, 0.0f, middle));
}

/// A bare wall behind it all along, and room to stand before it.
bool Hangs(const SiteMap& map, const SiteCell& cell, const Stretch& s)
{
    const auto [x0, z0] = Corner(cell);
    const bool positive = (s.AlongX ? s.NZ : s.NX) > 0;
    // Face is a line between two tiles. At 8 with the normal pointing down the axis, tile 8 is
    // behind and 7 in front; at 1 with the normal pointing up, 0 is behind and 1 in front.
    const int behind = positive ? s.Face - 1 : s.Face, before = positive ? s.Face : s.Face - 1;
    for (int i = s.From; i < s.To; ++i)
    {
        const Spot back = s.AlongX ? Spot{x0 + i, z0 + behind} : Spot{x0 + behind, z0 + i};
        const Spot front = s.AlongX ? Spot{x0 + i, z0 + before} : Spot{x0 + before, z0 + i};
        // Tall furniture is stored as wall too, so the piece tells it from a bare wall. Low
        // furniture in front is allowed.
        if (map.At(back.X, back.Z) != Tile::Wall || map.PieceAt(back.X, back.Z) != FurnitureKind::None ||
            map.At(front.X, front.Z) == Tile::Wall)
            return false;
    }
    return true;
}

void Add(SiteMap& map, const SiteCell& cell, const Stretch& s, bool steel, bool specimen)
{
    // The specimen skips the check of the wall, but not the limit.
    if (map.Mirrors.size() >= MaxMirrors || (!specimen && !Hangs(map, cell, s)))
        return;
    map.Mirrors.push_back({
        .Id = static_cast<int>(map.Mirrors.size()),
        .Cell = cell.Index,
        .Center = CenterOf(cell, s),
        .Normal = Vec3(static_cast<float>(s.NX), 0.0f, static_cast<float>(s.NZ)),
        .Along = Vec3(static_cast<float>(-s.NZ), 0.0f, static_cast<float>(s.NX)),
        .HalfWidth = static_cast<float>(s.To - s.From) / 2.0f - 0.15f,
        .Steel = steel,
        .Specimen = specimen,
    });
}

bool SameStretch(const SiteMirror& mirror, const SiteCell& cell, const Stretch& s)
{
    // The centers of two different stretches in a room are more than a metre apart, so half a
    // metre only allows for rounding.
    return mirror.Cell == cell.Index && glm::distance(mirror.Center, CenterOf(cell, s)) <= 0.5f;
}

void AddSpecimen(SiteMap& map)
{
    const SiteCell& chamber = map.Cells[map.ChamberCell];
    for (const MirrorWall& wall : Walls)
        if (!Has(chamber.Links, wall.Side))
            return Add(map, chamber, Between(wall.Wall, 3, 6), false, true);
    // With all four sides open there is no whole wall, so it hangs beside the north doorway.
    Add(map, chamber, Between(Walls[0].Wall, 1, 3), false, true);
}

void GlassIn(SiteMap& map, const SiteCell& room, SimRandom& rng)
{
    constexpr std::pair<int, int> Stretches[]{{1, 3}, {3, 6}, {6, 8}};
    for (const MirrorWall& wall : Walls)
        for (const auto& [from, to] : Stretches)
        {
            // Drawn for each stretch before any test, so a doorway doesn't shift the draws after
            // it, and a greater share adds mirrors to those a smaller one gives.
            const float draw = rng.NextFloat();
            const Stretch s = Between(wall.Wall, from, to);
            const bool doorway = from == 3 && Has(room.Links, wall.Side);
            const bool taken = room.Kind == RoomKind::Chamber && SameStretch(map.Mirrors[0], room, s);
            if (!doorway && !taken && map.Spec.MirrorShare() > draw)
                Add(map, room, s, false, false);
        }
}

/// Steel panels: on both sides of the ways out, and across the ends.
void SteelIn(SiteMap& map, const SiteCell& corridor, SimRandom& rng)
{
    const float share = map.Spec.MirrorShare() * 0.3f;
    for (const MirrorWall& wall : Walls)
    {
        // Two draws for each wall, even where a closed side needs only one, to keep the stream in
        // step.
        const bool first = rng.NextFloat() < share, second = rng.NextFloat() < share;
        const bool tip = wall.Wall.Face == 8;
        if (!Has(corridor.Links, wall.Side))
        {
            Stretch end = Between(wall.Wall, 3, 6);
            // A corridor's floor is tiles 3 to 5, so its surfaces lie at 3 and 6. In wider ones,
            // tiles 2 and 6 are floor and Hangs turns the panels down.
            end.Face = tip ? 6 : 3;
            if (first)
                Add(map, corridor, end, true, false);
            continue;
        }
        // The sides of a way out run across the wall it leads through: to the north, the panels
        // stand at x = 3 and x = 6, from z = 6 to 8, facing each other.
        const bool alongX = !wall.Wall.AlongX;
        const int from = tip ? 6 : 1, to = tip ? 8 : 3;
        if (first)
            Add(map, corridor, {alongX, 3, alongX ? 0 : 1, alongX ? 1 : 0, from, to}, true, false);
        if (second)
            Add(map, corridor, {alongX, 6, alongX ? 0 : -1, alongX ? -1 : 0, from, to}, true, false);
    }
}

}

void Mirrors(SiteMap& map, SimRandom& rng)
{
    if (map.ChamberCell >= 0)
        AddSpecimen(map);
    for (const SiteCell& cell : map.Cells)
    {
        if (cell.Kind == RoomKind::Spawn || cell.Kind == RoomKind::Exit)
            continue;
        if (cell.IsRoom())
            GlassIn(map, cell, rng);
        else
            SteelIn(map, cell, rng);
    }
}

}
