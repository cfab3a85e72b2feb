/*
 * Keeps track of the isles, the gateways between them and the hearts. ReadMap turns the map's
 * gateway pairs into one-way ends, over which PlanWays finds the cheapest way to each isle;
 * GateToward and WayCost answer from that plan. OnCellChanged only marks the map as old and leaves
 * the reading to ReadWhenDue. Update follows the bot's isle, where the ways start, and a teleport
 * or a new map makes the plan stale. Without a map, distances are straight lines and digging is
 * not limited here.
 */
#include "games/gloamforge/bot/island/BotIsles.h"

#include "games/gloamforge/bot/BotMind.h"

namespace Zuvo::Games::Gloamforge
{

// The map

void BotIsles::ReadWhenDue(const VoxelGrid& world, double now)
{
    constexpr double MapRead = 20.0;
    // A changed gateway is read at once; a missing or dirty map waits until 20 seconds have passed
    // since the last reading.
    if (_gatesChanged || (now - _mapReadAt > MapRead && (!_map || _islesDirty)))
        ReadMap(world, now);
}

void BotIsles::ReadMap(const VoxelGrid& world, double now)
{
    _gatesChanged = _islesDirty = false;
    _mapReadAt = now;
    // The old plan holds places in `_ends`, which is filled anew below.
    _waysAt = -100.0;
    _ends.clear();
    _pillarCells.clear();
    _map = _map ? IslesMap::Read(world, _bot.Beacon()) : IslesMap::Of(_bot.Runner.Island()->Gen());
    if (_map->IsleOf.empty())
    {
        _map.reset();
        _bot.Say("the isles read as nothing: walking as on an island");
        return;
    }
    for (const GatewayPair& pair : _map->Gates)
    {
        _ends.push_back({pair.A, pair.OutB, Of(pair.A), Of(pair.OutB)});
        _ends.push_back({pair.B, pair.OutA, Of(pair.B), Of(pair.OutA)});
    }
    // Hearts stay on the list when a later reading lacks them; MyHeartsLeft checks whether the
    // block is still there.
    for (const Cell& heart : _map->Hearts)
        if (std::ranges::find(_hearts, heart) == _hearts.end())
            _hearts.push_back(heart);
    for (const Cell& top : _map->PillarTops)
        for (const int dy : {-1, 0, 1})
            _pillarCells.insert(top.Offset(0, dy, 0));
    if (_bot.Legs.IsAtGate())
        _bot.Legs.Forget();
    _bot.Say("the isles read: {} isle(s), {} gate pair(s), {} pillar(s), {} heart(s)", _map->Isles.size(), _map->Gates.size(),
             _map->PillarTops.size(), _hearts.size());
}

/// Only what changes the isles' shape makes the map old: new ground off every isle, a column that is gone, a pillar.
void BotIsles::OnCellChanged(const VoxelGrid& world, const Cell& c, Block before, Block after)
{
    // Noted even without a map or with a dirty one, because a changed gateway lets ReadWhenDue
    // skip its wait.
    _gatesChanged |= before == Block::Gateway || after == Block::Gateway;
    if (!_map || _islesDirty)
        return;
    const bool appeared = !Blocks::IsSolid(before) && Blocks::IsSolid(after), went = Blocks::IsSolid(before) && !Blocks::IsSolid(after);
    _islesDirty = before == Block::Obsidian || after == Block::Obsidian || (appeared && Of(c) < 0) ||
                  (went && Of(c) >= 0 && CellTests::ColumnEmpty(world, c.X, c.Z));
}

void BotIsles::Update(const Moment& m)
{
    const uint8_t teleports = m.Me.Motor()->State().Teleports;
    // The count is a byte that may wrap, so it is compared for difference, not for growth. The
    // first frame only remembers it.
    if (_teleports && *_teleports != teleports)
        Teleported("the stage");
    _teleports = teleports;
    const Cell at = Cell::Of(m.Feet);
    _myIsle = Of(at);
    if (_myIsle >= 0 && m.Me.Motor()->IsGrounded())
        _lastIsle = _myIsle;
}

void BotIsles::Teleported(const char* why)
{
    _bot.Interrupt();
    _bot.Building.StopHop();
    _bot.Legs.Moved(_bot.Feet(), _bot.Now());
    _bot.Jobs.ChooseNow();
    // Costs start at the bot's feet, and PlanWays could otherwise keep the old ones for up to a
    // second.
    _waysAt = -100.0;
    _bot.Say("moved by {}: planning again from here", why);
}

Vec3 BotIsles::MiddleOfMine() const
{
    if (!_map || _lastIsle < 0 || _lastIsle >= static_cast<int>(_map->Isles.size()))
        return _bot.Beacon().Center();
    const IsleInfo& isle = _map->Isles[static_cast<size_t>(_lastIsle)];
    return {isle.CenterX, 0.0f, isle.CenterZ};
}

std::optional<Cell> BotIsles::CenterOfMine(const VoxelGrid& world) const
{
    if (!_map || Mine() < 0 || Mine() >= static_cast<int>(_map->Isles.size()) || Mine() == Of(_bot.Beacon()))
        return std::nullopt;
    const IsleInfo& isle = _map->Isles[static_cast<size_t>(Mine())];
    const Cell middle = Cell::Of({isle.CenterX, 0.0f, isle.CenterZ});
    const int y = world.StandAtOrBelow(middle.X, world.SizeY() - 1, middle.Z, 2);
    return y > 0 ? std::optional(Cell{middle.X, y, middle.Z}) : std::nullopt;
}

bool BotIsles::MayDigGround(const VoxelGrid& world, const Cell& c) const
{
    return !_map || (Of(c) == Mine() && CellTests::SolidUnder(world, c) >= 2);
}

// Ways

void BotIsles::Doubt(const Cell& gate, double now)
{
    constexpr double GateDoubt = 30.0;
    _gateDoubt[_bot.World().Index(gate)] = now + GateDoubt;
    // Drops the plan too, so that the next one does without this gate while the doubt lasts.
    _waysAt = -100.0;
}

bool BotIsles::Doubted(const Cell& gate, double now) const
{
    const auto found = _gateDoubt.find(_bot.World().Index(gate));
    return found != _gateDoubt.end() && found->second > now;
}

/// The cheapest way to each isle, with the gateways as edges.
void BotIsles::PlanWays(const Moment& m)
{
    constexpr double Lasts = 1.0;
    if (Mine() == _waysFrom && m.Now - _waysAt < Lasts)
        return;
    _waysAt = m.Now;
    _waysFrom = Mine();
    _ways.fill({.Cost = BlockIndex::Everywhere});
    if (_waysFrom < 0 || _waysFrom >= MaxIsles)
        return;
    _ways[static_cast<size_t>(_waysFrom)] = {.Cost = 0.0f, .At = m.Feet};
    while (true)
    {
        int next = -1;
        // Isles that can't be reached cost Everywhere and are never less than it, so the search
        // ends when only those are left.
        for (int i = 0; i < MaxIsles; ++i)
            if (const Way& way = _ways[static_cast<size_t>(i)];
                !way.Done && way.Cost < (next < 0 ? BlockIndex::Everywhere : _ways[static_cast<size_t>(next)].Cost))
                next = i;
        if (next < 0)
            return;
        _ways[static_cast<size_t>(next)].Done = true;
        TakeGates(next, m.Now);
    }
}

void BotIsles::TakeGates(int from, double now)
{
    constexpr float GateCost = 6.0f;
    const Way here = _ways[static_cast<size_t>(from)];
    for (size_t i = 0; i < _ends.size(); ++i)
    {
        const GateEnd& end = _ends[i];
        if (end.From != from || end.To < 0 || end.To >= MaxIsles || Doubted(end.Feet, now))
            continue;
        Way& there = _ways[static_cast<size_t>(end.To)];
        // A gate 20 m from the start costs 26; a second one, 10 m from where the first comes out,
        // makes it 42 in all.
        const float cost = here.Cost + Flat::DistanceXZ(here.At, end.Feet.Center()) + GateCost;
        // Isles farther on inherit the first gate, since that is the one the bot must walk to now.
        if (!there.Done && cost < there.Cost)
            there = {.Cost = cost, .At = end.Out.Feet(), .First = from == _waysFrom ? static_cast<int>(i) : here.First};
    }
}

std::optional<Cell> BotIsles::GateToward(const Cell& c, const Moment& m)
{
    PlanWays(m);
    const int isle = Of(c);
    // The bot's own isle has no first gate, so it answers none just like an isle without a way.
    const int first = isle >= 0 && isle < MaxIsles ? _ways[static_cast<size_t>(isle)].First : -1;
    return first < 0 ? std::nullopt : std::optional(_ends[static_cast<size_t>(first)].Feet);
}

std::optional<float> BotIsles::WayCost(const Moment& m, const Cell& c)
{
    if (!_map)
        return Flat::DistanceXZ(m.Feet, c.Center());
    PlanWays(m);
    const int isle = Of(c);
    if (isle < 0 || _waysFrom < 0 || isle == _waysFrom)
        return Flat::DistanceXZ(m.Feet, c.Center());
    if (isle >= MaxIsles || _ways[static_cast<size_t>(isle)].Cost == BlockIndex::Everywhere)
        return std::nullopt;
    const Way& way = _ways[static_cast<size_t>(isle)];
    return way.Cost + Flat::DistanceXZ(way.At, c.Center());
}

// Crystals and hearts

std::optional<Cell> BotIsles::NearestPillarCrystal(const Moment& m)
{
    std::optional<Cell> best;
    float least = BlockIndex::Everywhere;
    // The set has no useful order, so of equal costs the lowest index wins, which keeps the choice
    // steady between frames.
    for (const Cell& c : _pillarCells)
    {
        if (m.World.Get(c) != Block::CrystalOre)
            continue;
        const std::optional<float> cost = WayCost(m, c);
        if (_bot.Task.Skipped(m.World, c) || !cost || *cost > least ||
            (*cost == least && m.World.Index(c) > m.World.Index(*best)))
            continue;
        best = c;
        least = *cost;
    }
    return best;
}

/// By user id, among all who play.
int BotIsles::MyRank(int& players) const
{
    const std::string& mine = _bot.Me().UserId();
    const std::vector<CraftAgent*>& all = _bot.Runner.Agents();
    players = static_cast<int>(all.size());
    return static_cast<int>(std::ranges::count_if(all, [&](const CraftAgent* agent) { return agent->UserId() < mine; }));
}

int BotIsles::HeartOwner(const Cell& heart, int players) const
{
    const Cell beacon = _bot.Beacon();
    // A heart with smaller X and Z than the beacon is in quarter 3; among 3 players it falls to
    // rank 0, who has quarter 0 as well. With five or more players, ranks from 4 up own none.
    const int quarter = (heart.Z < beacon.Z ? 2 : 0) + (heart.X < beacon.X ? 1 : 0);
    return players < 2 ? 0 : quarter % players;
}

bool BotIsles::IsMyHeart(const Cell& heart) const
{
    int players = 0;
    const int rank = MyRank(players);
    return HeartOwner(heart, players) == rank;
}

bool BotIsles::AnyHeartFree(const Moment& m) const
{
    // Needs nothing missing, the last night or a later one, and at least half of that night gone:
    // with a part length of 200, from 100 on.
    return _bot.Jobs.Missing() == 0 && m.Clock.Night >= m.Spec.Nights && m.Clock.Part == DayPart::Night &&
           m.Clock.PartElapsed >= 0.5f * m.Clock.PartLength;
}

int BotIsles::MyHeartsLeft(const Moment& m) const
{
    const bool free = AnyHeartFree(m);
    return static_cast<int>(std::ranges::count_if(_hearts, [&](const Cell& heart) {
        return m.World.Get(heart) == Block::Heart && (free || IsMyHeart(heart));
    }));
}

}
