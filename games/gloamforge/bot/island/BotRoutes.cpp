/*
 * Finds ways through the voxel world for a bot in up to three passes, each bolder about lava than
 * the one before. Begin turns the terms into options and callbacks for the voxel search; Continue
 * spends places on the running pass, and when that ends Judge starts the next or finishes. Take
 * then hands out the best way and leaves none behind, while Find runs the whole sequence at once.
 * The callbacks read the stored terms and the current pass while a search runs.
 */
#include "games/gloamforge/bot/island/BotRoutes.h"

#include <algorithm>
#include <limits>

#include "games/gloamforge/logic/stage/shared/Bodies.h"
#include "games/gloamforge/logic/stage/shared/CraftReach.h"
#include "games/gloamforge/logic/stage/shared/Waking.h"

namespace Zuvo::Games::Gloamforge::Logic
{

BotRoutes::BotRoutes()
{
    _options.HeuristicWeight = VoxelPath::BotRouteWeight;
    _options.Keep = [this](const Cell& c) { return Kept(*_terms.World, *_terms.Spec, _terms.Clock, c); };
}

std::optional<BotRoutes::Route> BotRoutes::Find(const Terms& terms, const Cell& start, const Cell& goal, float near, bool legs)
{
    Begin(terms, start, goal, near, legs);
    // Continue ends at most one pass per call, so even with unlimited places it may take three
    // rounds.
    while (!Continue(std::numeric_limits<int>::max()))
        ;
    return Take();
}

void BotRoutes::Begin(const Terms& terms, const Cell& start, const Cell& goal, float near, bool legs)
{
    constexpr int IslesDrop = 24, Drop = 3;
    _terms = terms;
    _start = start;
    _goal = goal;
    _legs = legs;
    _best.reset();
    _whole = false;
    _care = Care::Done;
    // Without a world or a spec _care stays Done: Continue is true at once and Take gives none.
    if (!terms.World || !terms.Spec)
        return;
    _options.Near = near;
    _options.MaxNodes = terms.Places;
    _options.MaxDrop = terms.Dig && terms.Spec->Realm == Realm::FarIsles ? IslesDrop : Drop;
    for (int i = 0; i < Blocks::Count; ++i)
        _digSeconds[static_cast<size_t>(i)] = DigSeconds(*terms.Spec, terms.Tier, static_cast<Block>(i));
    _options.DigSeconds = terms.Dig ? [this](Block b) { return _digSeconds.at(static_cast<size_t>(b)); } : std::function<float(Block)>();
    _options.Avoid = terms.Lava || terms.Gates || terms.Also ? [this](const Cell& c) { return AvoidCell(c); } : std::function<bool(const Cell&)>();
    _options.DigScale = terms.Dig && terms.Ears && terms.Ears->Count(terms.EarKind) > 0 ? [this](const Cell& c) { return DigScaleCell(c); }
                                                                                        : std::function<float(const Cell&)>();
    // Without lava there is no margin to keep, so the boldest pass is the only one.
    Search(terms.Lava ? Care::Away : Care::Along);
}

void BotRoutes::Search(Care care)
{
    constexpr float LavaSide = 1.0f;
    _care = care;
    _marginHits = 0;
    // Only the middle pass pays for cells beside lava; the first refuses them and the last takes
    // them at no extra cost.
    _options.StepCost = care == Care::Past ? [this](const Cell& c) { return LavaBeside(*_terms.World, c) ? LavaSide : 0.0f; }
                                           : std::function<float(const Cell&)>();
    if (care != Care::Done)
        _search.Begin(*_terms.World, _start, _goal, _options);
}

bool BotRoutes::Continue(int places)
{
    if (_care != Care::Done && _search.Continue(places))
        Search(Judge());
    return _care == Care::Done;
}

/// A search is over: keeps the better way, and says how to go on.
BotRoutes::Care BotRoutes::Judge()
{
    std::optional<Route> found = _search.Way(_legs, _whole);
    // A useful leg from the careful pass is not given up for a leg past lava, even one that ends
    // nearer; only a whole way replaces it.
    const bool hadLeg = _care == Care::Past && IsUseful(_best);
    if (_whole || (!hadLeg && Short(found) < Short(_best)))
        _best = std::move(found);
    if (_whole)
        return Care::Done;
    // With no margin hits the next pass would be allowed the same cells, so it is skipped.
    if (_care == Care::Away && _marginHits > 0)
        return Care::Past;
    if (_care == Care::Past && !IsUseful(_best))
        return Care::Along;
    // A leg must gain LegLeast: starting 40 m off, it has to end within 32 m of the goal. Whole
    // ways have returned above and are not held to this.
    if (!IsUseful(_best))
        _best.reset();
    return Care::Done;
}

/// How far from the goal it ends.
float BotRoutes::Short(const std::optional<Route>& route) const
{
    return route && !route->empty() ? Flat(route->back().To, _goal) : std::numeric_limits<float>::max();
}

float BotRoutes::Flat(const Cell& a, const Cell& b)
{
    return std::hypot(static_cast<float>(a.X - b.X), static_cast<float>(a.Z - b.Z));
}

bool BotRoutes::AvoidCell(const Cell& c)
{
    if (_terms.Lava)
    {
        if (LavaCell(*_terms.World, c))
            return true;
        // Lava itself is refused in every pass and not counted; margin cells are, because a bolder
        // pass could open them.
        if (_care == Care::Away && LavaBeside(*_terms.World, c))
        {
            ++_marginHits;
            return true;
        }
    }
    // The goal is exempt from the gate rule, or no way could end in a gateway, but it is not
    // exempt from Also.
    return (_terms.Gates && c != _goal && Bodies::GateIn(*_terms.World, c, 2)) || (_terms.Also && _terms.Also(c));
}

/// An ear within hearing makes digging dear, but not at the very goal.
float BotRoutes::DigScaleCell(const Cell& c) const
{
    constexpr float EarGoalFree = 3.0f, EarDig = 4.0f;
    const bool isGoal = Flat(c, _goal) <= EarGoalFree && std::abs(c.Y - _goal.Y) < 4;
    return !isGoal && EarHearsBreak(*_terms.World, _terms.Ears, _terms.EarKind, c) ? EarDig : 1.0f;
}

bool BotRoutes::Built(Block b)
{
    switch (b)
    {
    case Block::Planks:
    case Block::Cobblestone:
    case Block::CraftingTable:
    case Block::Furnace:
    case Block::FurnaceLit:
    case Block::Wool:
    case Block::CarvedPumpkin:
    case Block::JackOLantern:
    case Block::Tnt:
    case Block::TntLit: return true;
    default: return false;
    }
}

bool BotRoutes::Burns(Block b)
{
    return Blocks::IsLava(b) || b == Block::SoulFlame;
}

bool BotRoutes::LavaCell(const VoxelGrid& world, const Cell& c)
{
    return Burns(world.Get(c)) || Burns(world.Get(c.Offset(0, 1, 0)));
}

bool BotRoutes::LavaBeside(const VoxelGrid& world, const Cell& c)
{
    for (int dz = -1; dz <= 1; ++dz)
        for (int dx = -1; dx <= 1; ++dx)
            if ((dx != 0 || dz != 0) && LavaCell(world, c.Offset(dx, 0, dz)))
                return true;
    return false;
}

bool BotRoutes::Kept(const VoxelGrid& world, const StageSpec& spec, const ClockReading& clock, const Cell& c)
{
    const Block b = world.Get(c);
    return Built(b) || (b == Block::CrystalOre && !Waking::CrystalAwake(spec, clock, c));
}

float BotRoutes::DigSeconds(const StageSpec& spec, ToolTier tier, Block b)
{
    constexpr float Trouble = 1.5f;
    return tier < CraftReach::TierToBreak(&spec, b) ? -1.0f : Trouble * Blocks::BreakSeconds(b, tier);
}

bool BotRoutes::EarHearsBreak(const VoxelGrid& world, const BlockIndex* ears, int kind, const Cell& c)
{
    constexpr int Hears = 8;
    if (!ears || kind < 0 || Bodies::OpenSky(world, c.Center()))
        return false;
    // Whole index buckets are walked, so each ear still needs its own distance check, and the
    // world is asked whether an ear is still there.
    for (int bz = (c.Z - Hears) >> BlockIndex::Shift; bz <= (c.Z + Hears) >> BlockIndex::Shift; ++bz)
        for (int bx = (c.X - Hears) >> BlockIndex::Shift; bx <= (c.X + Hears) >> BlockIndex::Shift; ++bx)
            if (const std::vector<int>* cells = ears->In(kind, bx, bz))
                for (const int index : *cells)
                    if (const Cell ear = world.CellAt(index); SquaredDistance(ear, c) <= Hears * Hears && world.Get(ear) == Block::Ear)
                        return true;
    return false;
}

float BotRoutes::CrystalCost(float way, float rise, float wakeIn, float home, bool carrying)
{
    // Carrying, with 10 m of way, a rise of 5, 2 s to wait and 20 m home, it is 10 + 4 + 6 + 20 =
    // 40; empty-handed it is 30. The first metre up is free, each metre down costs 1.5.
    constexpr float HomeCarrying = 1.0f, HomeEmpty = 0.5f;
    return way + 1.5f * std::max(0.0f, -rise) + std::max(0.0f, rise - 1.0f) + 3.0f * std::max(0.0f, wakeIn) +
           (carrying ? HomeCarrying : HomeEmpty) * home;
}

}
