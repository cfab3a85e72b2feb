/*
 * Runs hunger, instant recipes and furnace jobs. Craft settles a recipe at once, except furnace
 * recipes, which become a Smelt job of one. Smelt just checks the request and records it on the
 * player; TickSmelting moves the job on and trades ingredients for the result when an item is
 * done. While it works it keeps the furnace listed in _litFurnaces, and TickFurnaces or PutOut
 * later turns the block dark again.
 */
#include "games/gloamforge/logic/stage/features/CraftingRules.h"

#include "games/gloamforge/logic/stage/CraftStage.h"

namespace Zuvo::Games::Gloamforge::Logic
{

using enum ActionResult;

namespace
{

bool HasIngredients(const Inventory& items, Recipe r)
{
    const auto costs = Recipes::Cost(r);
    return std::all_of(costs.begin(), costs.end(), [&](const ItemCount& cost) { return items.Has(cost.Item, cost.Count); });
}

/// What to burn next. A log that is to become charcoal doesn't count as fuel for it.
Item NextFuel(const Inventory& items, Recipe r)
{
    for (Item fuel : Items::FuelOrder)
    {
        // The recipe's own need is set aside first: with one log needed and one held, 1 > 1 fails
        // and the next fuel is tried; with two held, the log is burnt.
        int used = 0;
        for (const ItemCount& cost : Recipes::Cost(r))
            used += cost.Item == fuel ? cost.Count : 0;
        if (items.Count(fuel) > used)
            return fuel;
    }
    return Item::None;
}

}

ActionResult CraftingRules::Craft(std::string_view id, Recipe r)
{
    CraftPlayer* p = Stage.Acting(id);
    if (!p)
        return NotNow;
    if (!Recipes::IsKnown(r))
        return CannotCraft;
    // Must come before the reach check below, as Smelt looks for the furnace itself and has its
    // own answer when there is none.
    if (Recipes::StationOf(r) == Station::Furnace)
        return Smelt(id, r, 1);
    if (!CraftReach::IsAtHand(World(), p->Position, Recipes::StationOf(r)))
        return NeedsTable;
    if (!Recipes::Craft(p->Items, r))
        return CannotCraft;
    ++p->Crafted;
    Stage.EmitPlayer(CraftEventKind::Crafted, *p, static_cast<int>(r));
    return Ok;
}

void CraftingRules::TickFood(CraftPlayer& p, float dt)
{
    constexpr float SprintDrain = 1.0f / 15.0f, Drain = 1.0f / 30.0f;    // a second
    constexpr float StarveDamage = 4.0f, StarveLeaves = 20.0f;           // health: hunger alone never downs anybody
    if (p.Invulnerable)
        p.Food = CraftPlayer::MostFood;
    else
        p.Tire((p.Sprinting ? SprintDrain : Drain) * dt);
    // Any food at all refills the wait, so each spell of hunger starts with the full StarveSeconds
    // before the first loss.
    if (p.Food > 0.0f)
    {
        p.StarveIn = CraftPlayer::StarveSeconds;
        return;
    }
    p.StarveIn -= dt;
    if (p.StarveIn > 0.0f)
        return;
    p.StarveIn = CraftPlayer::StarveSeconds;
    // At health 22 this takes 2 and stops at 20; at 18 the result is negative and nothing is lost.
    // The timer has restarted either way.
    const float lost = std::min(StarveDamage, p.Health - StarveLeaves);
    if (lost <= 0.0f)
        return;
    p.Health -= lost;
    p.LastHurtAt = Stage.Time;
    Stage.EmitPlayer(CraftEventKind::Starving, p, static_cast<int>(std::ceil(lost)));
}

ActionResult CraftingRules::Eat(std::string_view id, Item food)
{
    constexpr float Sated = 19.99f, EatSeconds = 0.8f;
    CraftPlayer* p = Stage.Acting(id);
    if (!p)
        return NotNow;
    if (!Items::IsFood(food))
        return NotFood;
    if (!p->Items.Has(food))
        return NoItem;
    if (p->Food >= Sated)
        return NotHungry;
    if (Stage.Time < p->EatReadyAt)
        return Cooldown;
    // All refusals come before this point, so a refused bite costs nothing. Food above MostFood is
    // lost.
    p->Items.Take(food);
    p->Food = std::min(CraftPlayer::MostFood, p->Food + static_cast<float>(Items::FoodValue(food)));
    p->EatReadyAt = Stage.Time + EatSeconds;
    ++p->Eaten;
    Stage.EmitPlayer(CraftEventKind::Ate, *p, static_cast<int>(food));
    if (food == Item::EchoFruit)
        Stage.Isles.EchoBlink(*p);
    return Ok;
}

ActionResult CraftingRules::Smelt(std::string_view id, Recipe r, int count)
{
    constexpr int MaxSmeltJob = 64;
    CraftPlayer* p = Stage.Acting(id);
    if (!p)
        return NotNow;
    // Ending a job leaves SmeltFuel alone, so fuel already burnt still counts for the next one.
    // Ingredients need no refund, because they are taken only when an item is finished.
    if (count < 1)
    {
        p->SmeltLeft = 0;
        p->SmeltProgress = 0.0f;
    }
    else
    {
        if (Recipes::StationOf(r) != Station::Furnace)
            return CannotCraft;
        if (!CraftReach::StationNear(World(), p->Position, Station::Furnace))
            return NeedsFurnace;
        if (!HasIngredients(p->Items, r))
            return NoItem;
        // Nothing burns yet; this just makes sure that Stoke will find enough to begin or at least
        // one spare piece of fuel.
        if (p->SmeltFuel < Recipes::FuelPerItem && NextFuel(p->Items, r) == Item::None)
            return NoFuel;
        // The same recipe adds to the running job, while another one replaces it and drops its
        // progress.
        if (p->SmeltLeft == 0 || p->SmeltRecipe != r)
        {
            p->SmeltRecipe = r;
            p->SmeltLeft = 0;
            p->SmeltProgress = 0.0f;
        }
        // Count is capped before the sum, so a huge request can't overflow. With 60 left, asking
        // for 10 gives 64.
        p->SmeltLeft = std::min(MaxSmeltJob, p->SmeltLeft + std::min(MaxSmeltJob, count));
    }
    p->SmeltStatus = SmeltStatus::Working;
    p->SmeltEndedAt = CraftPlayer::Never;
    return Ok;
}

// Needs a job with SmeltLeft above zero, which isn't tested here. Being away, a full inventory or
// lack of fuel pauses the job with its count and progress kept; missing ingredients end it.
void CraftingRules::TickSmelting(CraftPlayer& p, float dt)
{
    const Recipe r = p.SmeltRecipe;
    const std::optional<Cell> furnace = CraftReach::StationNear(World(), p.Position, Station::Furnace);
    if (!furnace)
    {
        p.SmeltStatus = SmeltStatus::Away;
        return;
    }
    if (!HasIngredients(p.Items, r))
    {
        p.SmeltLeft = 0;
        p.SmeltProgress = 0.0f;
        p.SmeltStatus = SmeltStatus::NoInput;
        p.SmeltEndedAt = Stage.Time;
        return;
    }
    const ItemCount result = Recipes::Result(r);
    // Asked before anything is taken, so the ingredients aren't spent on a result that has no
    // room.
    if (!p.Items.Fits(result.Item, result.Count))
    {
        p.SmeltStatus = SmeltStatus::Full;
        return;
    }
    // Fuel is secured at the start of each item, for the whole item, so it can't run out halfway.
    if (p.SmeltProgress <= 0.0f && !Stoke(p))
    {
        p.SmeltStatus = SmeltStatus::NoFuel;
        return;
    }
    p.SmeltStatus = SmeltStatus::Working;
    p.SmeltProgress += dt;
    KeepLit(*furnace);
    // Summed time steps may land a hair short of the full time; the small slack saves waiting for
    // another step.
    if (p.SmeltProgress < Recipes::Seconds(r) - 0.001f)
        return;

    for (const ItemCount& cost : Recipes::Cost(r))
        p.Items.Take(cost.Item, cost.Count);
    p.Items.Add(result);
    --p.SmeltLeft;
    // Time past the end isn't carried over, so one call finishes at most one item.
    p.SmeltProgress = 0.0f;
    ++p.Smelted;
    p.SmeltFuel -= Recipes::FuelPerItem;
    Stage.EmitCell(CraftEventKind::Smelted, *furnace, &p, static_cast<int>(r));
}

bool CraftingRules::Stoke(CraftPlayer& p)
{
    // One piece may give less than an item needs, hence the loop. If the fuel runs out, what was
    // burnt stays credited in SmeltFuel.
    while (p.SmeltFuel < Recipes::FuelPerItem)
    {
        const Item fuel = NextFuel(p.Items, p.SmeltRecipe);
        if (fuel == Item::None)
            return false;
        p.Items.Take(fuel);
        p.SmeltFuel += Items::FuelUnits(fuel);
    }
    return true;
}

void CraftingRules::KeepLit(const Cell& furnace)
{
    if (World().Get(furnace) == Block::Furnace)
        World().Set(furnace, Block::FurnaceLit);
    // One entry for each cell, so players who share a furnace refresh the same glow.
    const auto lit =
        std::find_if(_litFurnaces.begin(), _litFurnaces.end(), [&](const LitFurnace& f) { return f.Cell == furnace; });
    if (lit != _litFurnaces.end())
        lit->LastWorked = Stage.Time;
    else
        _litFurnaces.push_back({furnace, Stage.Time});
}

void CraftingRules::TickFurnaces()
{
    constexpr float FurnaceGlowSeconds = 2.0f;
    // The glow outlasts the last work by two seconds. If the cell holds something else by now, the
    // entry goes and the block is left as it is.
    std::erase_if(_litFurnaces, [&](const LitFurnace& f) {
        const bool lit = World().Get(f.Cell) == Block::FurnaceLit;
        if (lit && Stage.Time - f.LastWorked < FurnaceGlowSeconds)
            return false;
        if (lit)
            World().Set(f.Cell, Block::Furnace);
        return true;
    });
}

void CraftingRules::PutOut()
{
    for (const LitFurnace& f : _litFurnaces)
        if (World().Get(f.Cell) == Block::FurnaceLit)
            World().Set(f.Cell, Block::Furnace);
    _litFurnaces.clear();
}

}
