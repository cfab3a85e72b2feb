/*
 * Picks the cell that costs a bot least to fetch: a search prices candidate blocks by the way
 * there plus charges for height, and drops those that break a rule. Ore, logs and crystals go
 * through Cheapest, which splits the candidates by isle and turns to the second half only when the
 * first has nothing. Stone is scanned for in a box around the bot, and fruit is priced by plain
 * distance. All that is remembered between calls is whether an outer isle has yielded a crystal,
 * which turns the order of the halves around.
 */
#include "games/gloamforge/bot/work/BotTargets.h"

#include "games/gloamforge/bot/BotMind.h"
#include "games/gloamforge/logic/stage/shared/Waking.h"

namespace Zuvo::Games::Gloamforge
{

namespace
{

constexpr float LeavesTrees = 7.0f, LeavesCrystals = 16.0f;    // metres around people

/// Climbing costs a metre each beyond the first, going down more: one has to get up again.
float RiseCost(float rise)
{
    // A rise of 3 costs 2 and a drop of 2 costs 3, while anything from level to one metre up is
    // free.
    return std::max(0.0f, rise - 1.0f) + 1.5f * std::max(0.0f, -rise);
}

/// The ground that a tree's column stands on.
Cell GroundUnder(const VoxelGrid& world, Cell c)
{
    while (c.Y > 1 && world.Get(c.Offset(0, -1, 0)) == Block::Log)
        --c.Y;
    // From the lowest log, or from leaves that hang free, on down to the cell right above
    // something solid. A lowest log at Y 12 over ground at Y 9 gives Y 10.
    while (c.Y > 1 && !world.IsSolid(c.Offset(0, -1, 0)))
        --c.Y;
    return c;
}

}

/// On the far isles costs follow the ways through the gateways, and other outer isles come last; or first, when that is asked for.
template <typename CostOf>
std::optional<Cell> BotTargets::Cheapest(const Moment& m, int kind, float max, const CostOf& costOf, bool outerFirst)
{
    // An empty price rules the cell out: it belongs to the other half, is let be, has no way to
    // it, or is refused by costOf itself.
    const auto priced = [&](const Cell& c, bool away) -> std::optional<float> {
        const bool isAway = outerFirst ? _bot.Isles.Of(c) >= 1 : _bot.Isles.Away(c);
        if (isAway != away || _bot.Task.Skipped(m.World, c))
            return std::nullopt;
        const std::optional<float> way = _bot.Isles.WayCost(m, c);
        return way ? costOf(c, *way) : std::nullopt;
    };
    const auto search = [&](bool away) {
        // Gateways make what is far away near: only on the beacon's own isle does the distance say when to stop looking.
        const bool all = _bot.Isles.Known() && (away || _bot.Isles.Mine() != 0);
        return _bot.Index.All()->Cheapest(kind, m.Feet, max, [&](const Cell& c) { return priced(c, away); }, all);
    };
    const std::optional<Cell> first = search(outerFirst);
    // The two halves never compete on cost: a cheap cell in the second loses to a dear one in the
    // first. While the isles are unknown there is no second search.
    return first || !_bot.Isles.Known() ? first : search(!outerFirst);
}

std::optional<Cell> BotTargets::Ore(const Moment& m, int kind, float max)
{
    // Here max bounds the straight horizontal distance, not the cost of the way, so a short way
    // through a gateway doesn't bring distant ore into range.
    return Cheapest(m, kind, max, [&](const Cell& c, float way) -> std::optional<float> {
        if (Flat::DistanceXZ(m.Feet, c.Center()) > max || CellTests::BurnsBeside(m.World, c))
            return std::nullopt;
        return way + RiseCost(c.Center().y - m.Feet.y);
    });
}

std::optional<Cell> BotTargets::NearestLog(const Moment& m)
{
    constexpr int HangsMost = 4;
    return Cheapest(m, _bot.Index.Log, BlockIndex::Everywhere, [&](const Cell& c, float way) -> std::optional<float> {
        const Cell ground = GroundUnder(m.World, c);
        const int hangs = c.Y - ground.Y;
        if (hangs > HangsMost || _bot.Helping.IsTheirs(c, LeavesTrees))
            return std::nullopt;
        // Height is charged to the ground the bot will stand on, and each metre the log hangs
        // above it adds half a metre. Ground 2 metres higher with a log 3 above it adds 2.4 + 1.5
        // = 3.9 to the way.
        return way + 1.2f * std::abs(static_cast<float>(ground.Y) - m.Feet.y) + 0.5f * static_cast<float>(hangs);
    });
}

// A buried cell two down and one across costs 2.4 + 1 + 2.5 = 5.9. Straight below the bot it is
// 2.4 + 2.5 + 3 = 7.9, so it rather digs beside itself than under its own feet.
float BotTargets::DigCost(const VoxelGrid& world, const Cell& c, const Cell& at)
{
    constexpr float Buried = 2.5f, OwnColumn = 3.0f;
    const float across = std::hypot(static_cast<float>(c.X - at.X), static_cast<float>(c.Z - at.Z));
    return 1.2f * static_cast<float>(std::abs(c.Y - at.Y)) + across + (CellTests::Open(world, c) ? 0.0f : Buried) +
           (c.X == at.X && c.Z == at.Z ? OwnColumn : 0.0f);
}

std::optional<Cell> BotTargets::FindStone(const Moment& m) const
{
    constexpr int HomeClear2 = 49, TableClear2 = 9;    // People walk there, and would fall in.
    constexpr float Harder = 1.5f;
    const Cell at = BotLegs::StandCell(m.World, m.Feet), home = _bot.Beacon();
    const std::optional<Cell>& table = _bot.Stations.MyTable();
    std::optional<Cell> best;
    float least = BlockIndex::Everywhere;
    for (int dy = -6; dy <= 2; ++dy)
        for (int dz = -6; dz <= 6; ++dz)
            for (int dx = -6; dx <= 6; ++dx)
            {
                const Cell c = at.Offset(dx, dy, dz);
                const Block b = m.World.Get(c);
                // Beacon and table are moved to the cell's own height before measuring, so the
                // clear space is a column through all layers: 7 metres around the beacon, 3 around
                // the table.
                if ((b != Block::Stone && b != Block::Deepslate) || SquaredDistance(c, {home.X, c.Y, home.Z}) < HomeClear2 ||
                    (table && SquaredDistance(c, {table->X, c.Y, table->Z}) < TableClear2) || _bot.Task.Skipped(m.World, c) ||
                    !_bot.Isles.MayDigGround(m.World, c))
                    continue;
                const float cost = DigCost(m.World, c, at) + (b == Block::Deepslate ? Harder : 0.0f);
                // On a tie the cell found first stays, which is the one in the lower layer.
                if (cost >= least)
                    continue;
                best = c;
                least = cost;
            }
    return best;
}

int BotTargets::IronNear(const Moment& m, float max) const
{
    constexpr float Rise = 6.0f;
    int count = 0;
    BlockIndex::Walk walk = _bot.Index.Near(_bot.Index.Iron, m.Feet, max);
    while (const std::optional<int> index = walk.Next(max))
    {
        const Cell c = m.World.CellAt(*index);
        // Both limits have to hold: max counts horizontally only, and height has its own limit of
        // 6 metres up or down.
        count += Flat::DistanceXZ(m.Feet, c.Center()) <= max && std::abs(static_cast<float>(c.Y) - m.Feet.y) <= Rise;
    }
    return count;
}

// Crystals

std::optional<Cell> BotTargets::NearestCrystal(const Moment& m)
{
    const Cell home = _bot.Beacon();
    const bool isNight = m.Clock.Part == DayPart::Night, outerFirst = _bot.Options.Gates && !_outerDone && _bot.Isles.Known();
    return Cheapest(m, _bot.Index.Crystal, BlockIndex::Everywhere, [&](const Cell& c, float way) -> std::optional<float> {
        if (_bot.Isles.OnPillar(c) || _bot.Helping.IsTheirs(c, LeavesCrystals))
            return std::nullopt;
        // WakeAt is a share of the night: at 0.5 of a night of 200 with 60 gone, 40 are left. Once
        // that moment is past the value turns negative, and outside the night it is zero.
        const float wakeIn = isNight ? Waking::WakeAt(m.Spec, c) * m.Clock.PartLength - m.Clock.PartElapsed : 0.0f;
        return BotRoutes::CrystalCost(way, c.Center().y - m.Feet.y, wakeIn, BotRoutes::Flat(home, c), m.Has(Item::Crystal) > 0);
    }, outerFirst);
}

void BotTargets::Took(const Cell& crystal)
{
    // Stays set once it is true, and from then on NearestCrystal no longer puts the outer isles
    // first.
    _outerDone |= _bot.Isles.Of(crystal) >= 1;
}

bool BotTargets::CrystalAwakeNear(const Moment& m)
{
    // Looks at the cheapest crystal alone, so another one that is awake doesn't count.
    const std::optional<Cell> crystal = _bot.Plan.CanMineCrystals() ? NearestCrystal(m) : std::nullopt;
    return crystal && Waking::CrystalAwake(m.Spec, m.Clock, *crystal);
}

// Fruit

Cell BotTargets::BloomGround(const VoxelGrid& world, const Cell& leaves)
{
    return GroundUnder(world, leaves);
}

std::optional<Cell> BotTargets::NearestBloom(const Moment& m) const
{
    constexpr float BloomNotice = 16.0f;
    constexpr int HangsMost = 3;
    return _bot.Index.All()->Cheapest(_bot.Index.Bloom, m.Feet, BloomNotice, [&](const Cell& c) -> std::optional<float> {
        const float distance = Flat::DistanceXZ(m.Feet, c.Center());
        const Cell ground = BloomGround(m.World, c);
        const int hangs = c.Y - ground.Y;
        if (distance > BloomNotice || hangs > HangsMost || _bot.Task.Skipped(m.World, c) || _bot.Isles.OnOther(c))
            return std::nullopt;
        return distance + 1.2f * std::abs(static_cast<float>(ground.Y) - m.Feet.y) + 0.5f * static_cast<float>(hangs);
    });
}

}
