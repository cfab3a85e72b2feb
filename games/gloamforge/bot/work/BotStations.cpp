/*
 * Finds, places and remembers crafting tables and furnaces, and puts down torches. Update keeps a
 * short-lived answer to whether a station is at hand, while the searches pick one farther off to
 * walk to. PlaceStation is called again over several frames until the bot has stood still long
 * enough; Placed and PlaceRefused then take in how it went. The bot's own table, furnace and
 * torches are remembered, so that it can take its table along and tell its things from other
 * people's.
 */
#include "games/gloamforge/bot/work/BotStations.h"

#include "games/gloamforge/bot/BotMind.h"
#include "games/gloamforge/logic/stage/mobs/MobKinds.h"
#include "games/gloamforge/logic/stage/shared/CraftReach.h"
#include "games/gloamforge/logic/stage/shared/Placing.h"

namespace Zuvo::Games::Gloamforge
{

namespace
{

bool IsFurnace(Block b)
{
    return b == Block::Furnace || b == Block::FurnaceLit;
}

}

// At hand

bool BotStations::StandsNear(const Moment& m, Station station) const
{
    const std::optional<Cell> near = CraftReach::StationNear(m.World, m.Feet, station);
    // The nearest station may be in range and still too far to count: the bot has to be within
    // StationStop, the same distance at which its walk to a station ends.
    return near && glm::distance(m.Feet, near->Center()) <= StationStop;
}

void BotStations::Update(const Moment& m)
{
    constexpr double Every = 0.25;
    if (m.Now < _nextStations)
        return;
    _nextStations = m.Now + Every;
    // While a station is in doubt it counts as absent, even if the world still shows it.
    _nearTable = m.Now >= _tableDoubtUntil && StandsNear(m, Station::Table);
    _nearFurnace = m.Now >= _furnaceDoubtUntil && StandsNear(m, Station::Furnace);
}

// Two refusals only cost a second's pause each. The third puts that kind of station in doubt for
// eight seconds and skips the nearest one, so the bot looks for another instead of asking the same
// one forever.
void BotStations::Missing(const Moment& m, Station station)
{
    constexpr double Doubt = 8.0;
    const bool isTable = station == Station::Table;
    int& refusals = isTable ? _tableRefusals : _furnaceRefusals;
    _bot.Hold(m.Now + 1.0);
    if (++refusals < 3)
        return;
    refusals = 0;
    (isTable ? _nearTable : _nearFurnace) = false;
    (isTable ? _tableDoubtUntil : _furnaceDoubtUntil) = m.Now + Doubt;
    if (const std::optional<Cell> near = CraftReach::StationNear(m.World, m.Feet, station))
        _bot.Task.Skip(m.World.Index(*near));
}

// Farther away

std::optional<Cell> BotStations::NearestStation(const Moment& m, Station station, float max) const
{
    constexpr float StationRise = 4.0f;
    const bool isTable = station == Station::Table;
    // The index only offers candidates. The block is read from the world again, so a table that
    // has since been taken away isn't chosen.
    return _bot.Index.All()->Cheapest(isTable ? _bot.Index.Table : _bot.Index.Furnace, m.Feet, max, [&](const Cell& c) -> std::optional<float> {
        const Block b = m.World.Get(c);
        const float distance = Flat::DistanceXZ(m.Feet, c.Center());
        if ((isTable ? b != Block::CraftingTable : !IsFurnace(b)) || std::abs(c.Center().y - m.Feet.y) > StationRise || distance > max ||
            _bot.Task.Skipped(m.World, c) || _bot.Isles.OnOther(c))
            return std::nullopt;
        return distance;
    });
}

std::optional<Cell> BotStations::FurnaceTarget(const Moment& m)
{
    constexpr float OwnWithin = 40.0f, AnyWithin = 20.0f;
    // It is forgotten only when the block is no longer a furnace. Being too far away or skipped
    // just passes over it this time.
    if (_myFurnace && !IsFurnace(m.World.Get(*_myFurnace)))
        _myFurnace.reset();
    // Its own furnace is preferred up to 40 away, even if another one is nearer; others count up
    // to 20.
    if (_myFurnace && Flat::DistanceXZ(m.Feet, _myFurnace->Center()) <= OwnWithin && !_bot.Task.Skipped(m.World, *_myFurnace) &&
        !_bot.Isles.OnOther(*_myFurnace))
        return _myFurnace;
    return NearestStation(m, Station::Furnace, AnyWithin);
}

std::optional<Cell> BotStations::SmeltSpot(const Moment& m)
{
    const std::optional<Cell> near = CraftReach::StationNear(m.World, m.Feet, Station::Furnace);
    // A furnace at hand saves the walk to its own, unless it was skipped after refusals.
    if (near && glm::distance(m.Feet, near->Center()) <= StationStop && !_bot.Task.Skipped(m.World, *near))
        return near;
    return FurnaceTarget(m);
}

std::optional<Cell> BotStations::Wanted(const Moment& m)
{
    constexpr float TableWithin = 8.0f;
    std::optional<Cell> station;
    // A table is looked for first, and the furnace only if no table is wanted or none is within 8.
    if (_tableWanted)
        station = NearestStation(m, Station::Table, TableWithin);
    if (!station && _furnaceWanted)
        station = FurnaceTarget(m);
    return station;
}

std::optional<Cell> BotStations::PickupTable(const Moment& m)
{
    // One table in the pack is enough, and during crafting the placed one may still be needed.
    if (!_myTable || _bot.Crafting.IsBusy() || m.Has(Item::CraftingTable) > 0)
        return std::nullopt;
    if (m.World.Get(*_myTable) != Block::CraftingTable)
    {
        _myTable.reset();
        return std::nullopt;
    }
    if (_bot.Helping.LeavesTable(m, *_myTable, _tablePlacedAt))
        return std::nullopt;
    // Taking the table along pays off only if a later recipe needs one, and not while a table
    // recipe can be made right now.
    const bool isDone = !_bot.Task.Skipped(m.World, *_myTable) && _bot.Plan.TableAhead() && !_bot.Crafting.TableRecipeReady(m);
    const bool inReach = isDone && glm::distance(m.Eye(), _myTable->Center()) <= StationStop && CraftReach::VisibleFrom(m.World, m.Eye(), *_myTable);
    return inReach ? _myTable : std::nullopt;
}

// Placing

bool BotStations::PlaceStation(const Moment& m, Item item)
{
    constexpr double StandFor = 0.3, HoldFor = 0.6, RetryAfter = 2.0;
    if (m.Now < _placeRetryAt || _bot.Listener.Hushed())
        return false;
    // The hold is renewed with each call and makes the bot stand. The first calls therefore return
    // false, until it has been still for 0.3 seconds.
    _bot.Hold(m.Now + HoldFor);
    if (_bot.StillFor(m.Now) < StandFor)
        return false;
    const std::optional<Cell> spot = PlaceSpot(m);
    if (!spot)
    {
        // Without the release it would go on standing although there is nothing to place; the two
        // seconds give it time to get to another spot.
        _bot.Release();
        _placeRetryAt = m.Now + RetryAfter;
        _bot.Say("no room for {}", item);
        return false;
    }
    if (!_bot.Crafting.Place(m, *spot, item))
        return false;
    _bot.Hold(m.Now + 2.0 * HoldFor);
    _bot.Say("{} down at {}", item, *spot);
    return true;
}

void BotStations::Placed(const Cell& c, Block station)
{
    // The new block may stand in the planned way, so that is dropped.
    _bot.Legs.Forget();
    if (station == Block::CraftingTable)
    {
        _myTable = c;
        _tablePlacedAt = _bot.Now();
        // Set at once, so that crafting needn't wait for the next look around.
        _nearTable = true;
        _tableRefusals = 0;
    }
    else if (station == Block::Furnace)
    {
        _myFurnace = c;
        _nearFurnace = true;
        _furnaceRefusals = 0;
    }
}

void BotStations::PlaceRefused(double now)
{
    // The next try starts one spot further on, or the same refused cell would be picked again.
    // With a turn of 1 the search begins at 0, 1 and comes to 1, 0 last.
    ++_spotTurn;
    _placeRetryAt = now + 1.0;
}

std::optional<Cell> BotStations::PlaceSpot(const Moment& m) const
{
    constexpr Int2 Spots[]{{1, 0}, {0, 1}, {-1, 0}, {0, -1}, {1, 1}, {-1, 1}, {-1, -1}, {1, -1}};
    constexpr float Reach = 4.0f;
    const Cell at = BotLegs::StandCell(m.World, m.Feet);
    // All eight spots are tried level with the feet first, then one higher, then one lower.
    for (const int dy : {0, 1, -1})
        for (size_t i = 0; i < std::size(Spots); ++i)
        {
            const Int2 spot = Spots[(i + _spotTurn) % std::size(Spots)];
            const Cell c = at.Offset(spot.x, dy, spot.y);
            // The cell has to be empty, on solid ground, off the spawn cells and clear of bodies,
            // and also in reach and in sight of the eye.
            if (m.World.In(c) && m.World.Get(c) == Block::Air && m.World.IsSolid(c.Offset(0, -1, 0)) &&
                !Placing::IsSpawnCell(_bot.Runner.Island()->Gen(), c) && !BodyIn(m, c) && glm::distance(m.Eye(), c.Center()) <= Reach &&
                m.World.LineOfSight(m.Eye(), c.Center()))
                return c;
        }
    return std::nullopt;
}

/// Bodies are taken a little wider than they are: they move while the request travels.
bool BotStations::BodyIn(const Moment& m, const Cell& c) const
{
    constexpr float Own = 0.5f, Other = 0.45f, More = 0.15f;
    if (Bodies::Overlaps(c, m.Feet, Own, Bodies::PlayerHeight))
        return true;
    // Players who are down are left out here, as are crumbling creatures below; neither keeps a
    // cell from being used.
    for (const CraftAgent* agent : _bot.Runner.Agents())
        if (agent != &m.Me && !agent->Down && Bodies::Overlaps(c, agent->Owner().Position(), Other, Bodies::PlayerHeight))
            return true;
    return std::ranges::any_of(_bot.Runner.Mobs, [&](const MobNet& mob) {
        return mob.State != MobState::Crumble &&
               Bodies::Overlaps(c, mob.Position(), MobKinds::BodyRadius(mob.Kind) + More, MobKinds::BodyHeight(mob.Kind));
    });
}

bool BotStations::PlaceTorchAtFeet(const Moment& m)
{
    const Cell c = Bodies::StandCellOf(m.Feet);
    // The budget is asked after the cell has been checked, so a spot that won't do costs nothing.
    if (m.World.Get(c) != Block::Air || !m.World.IsSolid(c.Offset(0, -1, 0)) || !_bot.Budget(m.Now))
        return false;
    m.Me.Place(c, Item::Torch);
    // Noted as the request goes out, so that Theirs doesn't take this torch for somebody else's.
    _myTorches.insert(m.World.Index(c));
    _bot.Say("torch at {}", c);
    return true;
}

bool BotStations::Theirs(const VoxelGrid& world, const Cell& c, Block b) const
{
    switch (b)
    {
    case Block::Bed: return true;
    case Block::Torch: return !_myTorches.contains(world.Index(c));
    // If the bot has no table of its own, this holds for every table.
    case Block::CraftingTable: return c != _myTable;
    default: return BotRoutes::Built(b);
    }
}

}
