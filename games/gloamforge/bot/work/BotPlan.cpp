/*
 * Works out which tools are next and turns that into counts of missing wood, stone, iron and
 * blocks. Update first settles tiers, daylight and the wish for iron, since the counts and
 * PlanksWanted read them. The results are kept as fields for the job choice to read; zero or less
 * means enough.
 */
#include "games/gloamforge/bot/work/BotPlan.h"

#include "games/gloamforge/bot/BotMind.h"
#include "games/gloamforge/logic/stage/shared/CraftReach.h"

namespace Zuvo::Games::Gloamforge
{

bool BotPlan::StonePickWanted() const
{
    return _tier <= ToolTier::Wood && (_need > ToolTier::Wood || _ironWork || _day);
}

bool BotPlan::TableAhead() const
{
    return _tier == ToolTier::Hand || StonePickWanted() || (_sword < ToolTier::Stone && _day) || _ironWork;
}

/// So much of it lies close by that an iron pickaxe pays off.
bool BotPlan::CheapIron(const Moment& m)
{
    constexpr float Near = 8.0f, DayLeft = 50.0f;
    constexpr int Enough = 3;
    // Between two looks this says no even if iron is near. That does no harm, since one yes is
    // remembered in _wantIron.
    if (_tier != ToolTier::Stone || _sword < ToolTier::Stone || m.Clock.Part != DayPart::Day || m.Clock.Remaining() < DayLeft ||
        m.Now < _nextIronLook)
        return false;
    _nextIronLook = m.Now + 2.0;
    return _bot.Targets.IronNear(m, Near) >= Enough;
}

void BotPlan::Update(const Moment& m)
{
    constexpr float DayLeft = 12.0f;
    constexpr int Ingots = 3, FurnaceStone = 8;
    _tier = m.Pack.Pickaxe();
    _sword = Tools::Sword(m.Pack);
    _armed = _sword > ToolTier::Hand || _tier >= ToolTier::Stone;
    _need = CraftReach::TierToBreak(&m.Spec, Block::CrystalOre);
    // All of dawn counts as day, but the last 12 seconds of the day don't.
    _day = (m.Clock.Part == DayPart::Day && m.Clock.Remaining() > DayLeft) || m.Clock.Part == DayPart::Dawn;
    // The wish stays once it is made, even after the bot has left the iron behind.
    if (!_wantIron && _tier <= ToolTier::Stone && (_need > ToolTier::Stone || CheapIron(m)))
    {
        _wantIron = true;
        _bot.Say(_need > ToolTier::Stone ? "the crystals need an iron pickaxe" : "iron at hand: an iron pickaxe too");
    }
    _ironWork = _wantIron && _tier <= ToolTier::Stone && (_need >= ToolTier::Iron || _day);

    const int pick = _tier < ToolTier::Stone && (_need > ToolTier::Wood || _ironWork || _day) ? 3 : 0;
    const int sword = _sword < ToolTier::Stone && _day ? 1 : 0;
    const bool furnace = _ironWork && m.Has(Item::IronIngot) < Ingots && m.Has(Item::Furnace) == 0 && !_bot.Stations.FurnaceTarget(m);
    // With a wooden pickaxe and no sword by day, and one stone in the pack, this is 3 + 2 - 1 = 4;
    // a furnace makes it 12.
    _stoneForTools = pick + 2 * sword - m.Has(Item::Stone);
    _stoneForFurnace = _stoneForTools + (furnace ? FurnaceStone : 0);
    _ironShort = _ironWork ? Ingots - m.Has(Item::IronIngot) - m.Has(Item::IronOre) : 0;
    // A log counts as four planks.
    _woodShort = PlanksWanted(m, sword) - m.Has(Item::Planks) - 4 * m.Has(Item::Log);
    _blocksShort = m.Spec.Realm == Realm::FarIsles ? _bot.Building.BlocksWanted(m) - _bot.Building.BuildBlocks(m) : 0;
}

int BotPlan::PlanksWanted(const Moment& m, int swordSticks) const
{
    const bool better = _need > ToolTier::Wood || _ironWork || _day;    // than a wooden pickaxe
    int sticks = swordSticks, planks = _tier == ToolTier::Hand ? 3 : 0;
    if (_tier == ToolTier::Hand)
        sticks += better ? 4 : 2;
    else if (_tier == ToolTier::Wood && better)
        sticks += 2;
    if (_ironWork)
    {
        constexpr float PlanksBurn = 1.5f;
        const int ingots = m.Has(Item::IronIngot);
        sticks += 2;
        // Planks are the fuel here: three ingots take 3 / 1.5 = 2 planks, and two more are added.
        if (ingots < 3)
            planks += static_cast<int>(std::ceil(static_cast<float>(3 - ingots) / PlanksBurn)) + 2;
    }
    if (TableAhead() && m.Has(Item::CraftingTable) == 0 && !_bot.Stations.NearTable())
        planks += 4;
    if (_day && m.Has(Item::Torch) <= 3 && m.Has(Item::Coal) > 0)
        ++sticks;
    // Sticks come in fours from two planks, so the lack is rounded up. Empty-handed by day, with
    // no table, coal or iron work, the sticks are 1 + 4 = 5, which is two batches or 4 planks;
    // with 3 for the pickaxe and 4 for the table that makes 11.
    return planks + 2 * ((std::max(0, sticks - m.Has(Item::Stick)) + 3) / 4);
}

}
