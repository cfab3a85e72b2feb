#include "games/gloamforge/hud/watch/Shaft.h"

#include "games/gloamforge/hud/watch/Footpath.h"
#include "games/gloamforge/logic/stage/shared/CraftReach.h"

namespace Zuvo::Games::Gloamforge
{

using namespace Logic;

namespace
{

constexpr std::array Sides{Cell{1, 0, 0}, Cell{-1, 0, 0}, Cell{0, 0, 1}, Cell{0, 0, -1}};

bool CanDig(const CraftMoment& m, const Cell& cell)
{
    const Block block = m.Grid->Get(cell);
    const bool sleeps = block == Block::CrystalOre || block == Block::Heart;
    return Blocks::IsBreakable(block) && !sleeps && m.Pack.Pickaxe() >= CraftReach::TierToBreak(&m.Spec, block);
}

bool IsBesideLava(const VoxelGrid& grid, const Cell& cell)
{
    const auto burns = [&](const Cell& side) { return Blocks::IsLava(grid.Get(cell + side)); };
    return burns({0, 0, 0}) || std::ranges::any_of(Sides, burns);
}

}

/// One builds a pillar under oneself, and jumps onto the edge beside it.
Shaft::Column Shaft::Over(const CraftMoment& m, const Cell& feet)
{
    constexpr int Jump = 1, Highest = 17;
    const VoxelGrid& grid = *m.Grid;
    Column column;
    for (int height = Jump; height <= Highest; ++height)
    {
        const Cell head = feet.Offset(0, height + 1, 0);
        if (IsBesideLava(grid, head) || (grid.IsSolid(head) && !CanDig(m, head)))
            return {};
        if (grid.IsSolid(head))
        {
            column.Rock = column.Rock.value_or(height + 1);
            column.Gains += CraftSenses::BuildsWith(Blocks::Drop(grid.Get(head), m.Pack.Pickaxe()));
        }
        for (const Cell& side : Sides)
            if (const Cell edge = feet + side.Offset(0, height, 0); height > Jump && grid.CanStand(edge, 2) && !Footpath::HasRoof(grid, edge))
            {
                column.Blocks = height - Jump;
                return column;
            }
    }
    return {};
}

int Shaft::BlocksOf(const PackNet& pack)
{
    int blocks = 0;
    for (const Item item : Hotbar::Order)
        blocks += CraftSenses::BuildsWith(item) ? pack.Count(item) : 0;
    return blocks;
}

void Shaft::Forget()
{
    Next = Step::None;
    Rock.reset();
    _begun.reset();
}

void Shaft::Lead(const CraftMoment& m, const Cell& feet, int most)
{
    constexpr float WalksOff = 1.5f, Raised = 0.5f;    // metres
    constexpr int InReach = 5;          // blocks over their feet
    const bool canWalkByNow = most == 0 && _begun && m.Feet.y < _begun->y + Raised;
    if (_begun && (canWalkByNow || m.GroundTo(*_begun) > WalksOff))
        Forget();
    const Column column = Over(m, feet);
    const int own = BlocksOf(m.Pack), rock = column.Rock.value_or(0);
    if (column.Blocks == 0 || (!_begun && column.Blocks > most) || own + column.Gains < column.Blocks || own < rock - InReach)
        return Forget();
    if (!_begun)
        _begun = m.Feet;
    // As much at once as they reach: nobody likes to look up and down all the time.
    const bool digs = rock > 0 && (rock == 2 || (rock <= InReach && Next != Step::Rise));
    Next = digs ? Step::Dig : Step::Rise;
    Rock = digs ? std::optional(feet.Offset(0, rock, 0)) : std::nullopt;
}

}
