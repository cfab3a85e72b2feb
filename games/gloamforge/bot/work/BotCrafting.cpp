/*
 * Chooses the bot's next household request and keeps track of it until it is settled. Requests
 * first lets ActFree close the act under way, then tries eating, wearing, smelting and tools in
 * that order, stopping at the first that acts. The sending methods store an act with a snapshot of
 * pack and food; OnResult adds the answer to it, and ActFree compares the snapshot with the
 * present moment. Recipes are worked backwards: Make sends the first missing step that it can
 * craft, and later rounds do the rest. Putting on a pumpkin is the exception that leaves no act
 * behind.
 */
#include "games/gloamforge/bot/work/BotCrafting.h"

#include "games/gloamforge/bot/BotMind.h"

namespace Zuvo::Games::Gloamforge
{

namespace
{

constexpr int Ingots = 3;    ///< For a pickaxe.

}

void BotCrafting::Requests(const Moment& m)
{
    constexpr double Lag = 0.15;
    constexpr int TorchesEnough = 3;
    // ActFree comes first because it also settles the finished act, which must happen during the
    // pause too. A refusal found there moves _nextAct on, and the second test then ends this same
    // round.
    if (!ActFree(m) || m.Now < _nextAct)
        return;
    _bot.Stations.WantNothing();
    _nextAct = m.Now + Lag;
    // An unwanted smelt is ended before anything else, since no other can be started while one is
    // busy.
    if (m.Me.Smelt->Busy() && !SmeltWanted(m))
    {
        StopSmelt(m);
        return;
    }
    // The order is the priority. During the beacon job the bot still eats and dresses, but
    // smelting, tools and torches wait.
    if (TryEat(m) || TryWear(m) || _bot.Task.Is(Job::Beacon) || TrySmelt(m) || TryTools(m))
        return;
    if (m.Has(Item::Torch) <= TorchesEnough && m.Has(Item::Coal) > 0)
        Make(m, Recipe::Torches);
}

// The request under way

bool BotCrafting::ShowsEffect(const Moment& m) const
{
    // Needs an act under way. For crafting, any difference from the pack at sending counts as the
    // effect.
    switch (_act->Kind)
    {
    case Req::Place: return m.World.Get(_act->At) == _act->Put;
    case Req::Smelt: return m.Me.Smelt->Busy();
    case Req::Unsmelt: return !m.Me.Smelt->Busy();
    case Req::Eat: return m.Me.Food != _act->Food || m.Pack != _act->Pack;
    case Req::Craft: break;
    }
    return m.Pack != _act->Pack;
}

bool BotCrafting::ActFree(const Moment& m)
{
    constexpr double EffectWithin = 0.6, AnswerWithin = 2.5;
    if (!_act)
        return true;
    const bool refused = _act->Answer && *_act->Answer != ActionResult::Ok, shows = ShowsEffect(m);
    // A refusal ends it at once, an Ok waits for the effect. Sent at 10.0 and answered Ok at 10.1
    // without effect, it ends just after 10.7; without an answer it ends at 12.5, even if the
    // effect shows earlier.
    const bool isDone = refused || (_act->Answer && (shows || m.Now - _act->AnsweredAt > EffectWithin)) || m.Now - _act->SentAt >= AnswerWithin;
    if (!isDone)
        return false;
    // Taken out before the calls below, so that IsBusy is already false when they run.
    const Act act = *std::exchange(_act, std::nullopt);
    _bot.Jobs.ChooseNow();
    // An act that ran out of time without effect is neither refused nor placed: it is dropped, and
    // a later round may send it again.
    if (refused)
        Refused(m, act);
    else if (shows && act.Kind == Req::Place)
        _bot.Stations.Placed(act.At, act.Put);
    return true;
}

void BotCrafting::OnResult(ActionResult result, uint32_t request)
{
    // An answer may arrive after its act was given up, so anything but the current sequence number
    // is ignored.
    if (!_act || request != _act->Seq)
        return;
    // Only noted here. What a refusal leads to is decided in ActFree, which has the Moment that
    // Refused needs.
    _act->Answer = result;
    _act->AnsweredAt = _bot.Now();
    if (result != ActionResult::Ok)
        return;
    if (_act->Kind == Req::Eat)
        ++_bot.Tally.Ate;
    if (_act->Kind == Req::Smelt)
        _bot.Stations.Found(Station::Furnace);
    if (_act->Kind != Req::Craft)
        return;
    ++_bot.Tally.Crafted;
    _bot.Stations.Found(Station::Table);
}

void BotCrafting::Refused(const Moment& m, const Act& act)
{
    constexpr double ExtrasOff = 60.0;
    _nextAct = m.Now + 0.5;
    _bot.Say("{} refused: {}", act.Kind, *act.Answer);
    // A missing station returns early, so it does not switch off the bow, arrows or pumpkin below;
    // any other refusal of those does, for 60 s.
    if (*act.Answer == ActionResult::NeedsFurnace)
        return _bot.Stations.Missing(m, Station::Furnace);
    if (*act.Answer == ActionResult::NeedsTable)
        return _bot.Stations.Missing(m, Station::Table);
    if (act.Kind == Req::Place)
        _bot.Stations.PlaceRefused(m.Now);
    if (act.Kind == Req::Craft && (act.Made == Recipe::Bow || act.Made == Recipe::Arrows || act.Made == Recipe::CarvedPumpkin))
        _extrasOffUntil = m.Now + ExtrasOff;
}

bool BotCrafting::Place(const Moment& m, const Cell& c, Item item)
{
    if (!_bot.Budget(m.Now))
        return false;
    // BeginAct replaces whatever act is stored, so a caller from outside Requests should ask
    // IsBusy first. At and Put are filled in afterwards for ShowsEffect to compare with the world.
    BeginAct(m, Req::Place, m.Me.Place(c, item));
    _act->At = c;
    _act->Put = Blocks::PlacedAs(item);
    return true;
}

// Recipes

bool BotCrafting::Send(const Moment& m, Recipe recipe)
{
    if (!_bot.Budget(m.Now))
        return false;
    BeginAct(m, Req::Craft, m.Me.CraftRpc(recipe));
    _act->Made = recipe;
    if (Recipes::StationOf(recipe) != Station::Hand)
        _bot.Hold(m.Now + 1.0);
    _bot.Say("craft {}", recipe);
    return true;
}

/// Makes it, or whatever comes before it. False when something has to be fetched first.
bool BotCrafting::Make(const Moment& m, Recipe recipe)
{
    // The planks that the recipe itself uses up. They are passed on so that sticks or a table are
    // not made out of them.
    int planksIn = 0;
    for (const ItemCount& cost : Recipes::Cost(recipe))
        if (cost.Item == Item::Planks)
            planksIn = cost.Count;
    for (const ItemCount& cost : Recipes::Cost(recipe))
    {
        // The first missing ingredient decides. Sticks and planks can be made here; for anything
        // else the answer is false, and the caller goes on to its next idea.
        if (m.Has(cost.Item) >= cost.Count)
            continue;
        if (cost.Item == Item::Stick)
            return MakeHandles(m, planksIn);
        return cost.Item == Item::Planks && m.Has(Item::Log) > 0 && Send(m, Recipe::Planks);
    }
    const Station station = Recipes::StationOf(recipe);
    // Furnace recipes never go out as a craft request; they take the way through SendSmelt.
    if (!Recipes::CanCraft(m.Pack, recipe) || station == Station::Furnace)
        return false;
    return station == Station::Hand || _bot.Stations.NearTable() ? Send(m, recipe) : GetTable(m, planksIn);
}

/// Sticks, without using up the recipe's own planks as long as there are logs.
bool BotCrafting::MakeHandles(const Moment& m, int planksIn)
{
    const int planks = m.Has(Item::Planks);
    const bool hasLog = m.Has(Item::Log) > 0;
    // Sticks take 2 planks. With planksIn 3, 4 planks and a log, a log is sawn first, as 4 is
    // below 5; without logs, 2 planks are enough, even if the recipe then runs short.
    if (planks >= planksIn + 2 || (planks >= 2 && !hasLog))
        return Send(m, Recipe::Sticks);
    return hasLog && Send(m, Recipe::Planks);
}

bool BotCrafting::GetTable(const Moment& m, int planksIn)
{
    constexpr int TablePlanks = 4;
    if (m.Has(Item::CraftingTable) > 0)
        return _bot.Stations.PlaceStation(m, Item::CraftingTable);
    // With planksIn 3 it takes 7 planks, so that 3 are left for the recipe once the table is made.
    if (m.Has(Item::Planks) >= planksIn + TablePlanks)
        return Send(m, Recipe::CraftingTable);
    if (m.Has(Item::Log) > 0)
        return Send(m, Recipe::Planks);
    _bot.Stations.WantTable();
    return false;
}

bool BotCrafting::TryTools(const Moment& m)
{
    const BotPlan& plan = _bot.Plan;
    if (plan.Tier() == ToolTier::Hand)
        return Make(m, Recipe::WoodPickaxe);
    // Make is false when something has to be fetched, so a tool that can't be made yet doesn't
    // hold up those after it.
    return (plan.StonePickWanted() && Make(m, Recipe::StonePickaxe)) ||
           (plan.Sword() < ToolTier::Stone && plan.Day() && plan.Tier() >= ToolTier::Stone && Make(m, Recipe::StoneSword)) ||
           (plan.IronWork() && m.Has(Item::IronIngot) >= Ingots && Make(m, Recipe::IronPickaxe)) || TryBow(m);
}

/// Only where there is a table anyway.
bool BotCrafting::TryBow(const Moment& m)
{
    constexpr int ArrowsEnough = 8, Strings = 3;
    if (!_bot.Stations.NearTable() || m.Now < _extrasOffUntil)
        return false;
    if (m.Has(Item::Bow) == 0)
        return m.Has(Item::String) >= Strings && Make(m, Recipe::Bow);
    // The bow comes before the arrows, and stone goes into arrows only while StoneForFurnace is
    // negative.
    const bool hasParts = m.Has(Item::Feather) > 0 && m.Has(Item::Stone) > 0 && _bot.Plan.StoneForFurnace() < 0;
    return m.Has(Item::Arrow) < ArrowsEnough && hasParts && Make(m, Recipe::Arrows);
}

bool BotCrafting::TableRecipeReady(const Moment& m)
{
    const BotPlan& plan = _bot.Plan;
    const int planks = m.Has(Item::Planks), logs = m.Has(Item::Log), stone = m.Has(Item::Stone);
    const bool sticks = m.Has(Item::Stick) >= 2 || planks >= 2 || logs > 0;
    // A log counts as 4 planks: one log alone is enough for the 3 needed, 2 planks are not.
    if (plan.Tier() == ToolTier::Hand)
        return planks + 4 * logs >= 3;
    if (plan.Tier() == ToolTier::Wood && plan.StonePickWanted() && sticks && stone >= 3)
        return true;
    if (plan.Sword() < ToolTier::Stone && plan.Tier() != ToolTier::Wood && plan.Day() && sticks && stone >= 2)
        return true;
    if (!plan.IronWork())
        return false;
    if (m.Has(Item::IronIngot) >= Ingots)
        return sticks;
    // Here the furnace itself is the recipe: 8 stone, none in the pack, none to go to, and enough
    // iron and ore together to make it worthwhile.
    return stone >= 8 && m.Has(Item::Furnace) == 0 && m.Has(Item::IronIngot) + m.Has(Item::IronOre) >= Ingots && !_bot.Stations.FurnaceTarget(m);
}

// The furnace

bool BotCrafting::SmeltWanted(const Moment& m) const
{
    // Any recipe without a case here counts as unwanted, and Requests stops it.
    switch (static_cast<Recipe>(m.Me.Smelt->Recipe))
    {
    case Recipe::SmeltIron: return _bot.Plan.IronWork() && m.Has(Item::IronIngot) < Ingots;
    case Recipe::CookMeat: return m.Has(Item::RawMeat) > 0;
    default: return false;
    }
}

float BotCrafting::FuelUnits(const PackNet& pack)
{
    float units = 0.0f;
    for (const Item fuel : Items::FuelOrder)
        units += Items::FuelUnits(fuel) * static_cast<float>(pack.Count(fuel));
    return units;
}

bool BotCrafting::CanCook(const Moment& m) const
{
    return _bot.Stations.NearFurnace() && !m.Me.Smelt->Busy() && FuelUnits(m.Pack) >= 1.0f && m.Has(Item::CookedMeat) < Items::Cap(Item::CookedMeat);
}

bool BotCrafting::TrySmelt(const Moment& m)
{
    if (m.Me.Smelt->Busy())
    {
        // It has walked off from the furnace, and there is no other.
        if (m.Me.Smelt->Status != SmeltStatus::Away || _bot.Stations.FurnaceTarget(m))
            return false;
        return m.Has(Item::Furnace) > 0 ? _bot.Stations.PlaceStation(m, Item::Furnace) : Make(m, Recipe::Furnace);
    }
    const int ingots = m.Has(Item::IronIngot), ore = m.Has(Item::IronOre);
    // Iron is started only when it will be enough: 1 ingot and 2 ore will do, 2 ore alone won't.
    // Once this holds, meat isn't cooked from here.
    if (_bot.Plan.IronWork() && ingots < Ingots && ore > 0 && ingots + ore >= Ingots)
        return TrySmeltIron(m);
    return m.Has(Item::RawMeat) > 0 && CanCook(m) && SendSmelt(m, Recipe::CookMeat, m.Has(Item::RawMeat));
}

bool BotCrafting::TrySmeltIron(const Moment& m)
{
    // Smelts only what is short: with 1 ingot and 5 ore, 2 are ordered.
    if (_bot.Stations.NearFurnace())
        return FuelUnits(m.Pack) >= 1.0f && SendSmelt(m, Recipe::SmeltIron, std::min(m.Has(Item::IronOre), Ingots - m.Has(Item::IronIngot)));
    if (_bot.Stations.FurnaceTarget(m))
    {
        // Only asks for the way to the furnace. False lets Requests go on to tools and torches
        // meanwhile.
        _bot.Stations.WantFurnace();
        return false;
    }
    return m.Has(Item::Furnace) > 0 ? _bot.Stations.PlaceStation(m, Item::Furnace) : Make(m, Recipe::Furnace);
}

bool BotCrafting::SendSmelt(const Moment& m, Recipe recipe, int count)
{
    constexpr int Most = 64;
    if (!_bot.Budget(m.Now))
        return false;
    // At least 1, because a count of 0 is how StopSmelt ends a smelt; the upper bound also keeps
    // the number within a byte.
    BeginAct(m, Req::Smelt, m.Me.SmeltRpc(recipe, static_cast<uint8_t>(std::clamp(count, 1, Most))));
    _bot.Hold(m.Now + 1.0);
    _bot.Say("smelt {} x {}", count, recipe);
    return true;
}

bool BotCrafting::StopSmelt(const Moment& m)
{
    if (!_bot.Budget(m.Now))
        return false;
    const auto recipe = static_cast<Recipe>(m.Me.Smelt->Recipe);
    BeginAct(m, Req::Unsmelt, m.Me.SmeltRpc(recipe, 0));
    _bot.Say("stop smelting {} ({} left)", recipe, m.Me.Smelt->Left);
    return true;
}

// Food

Item BotCrafting::FirstMeal(const PackNet& pack)
{
    // The order is the preference, with raw meat and rotten flesh as the last resort.
    for (const Item meal : {Item::CookedMeat, Item::Bread, Item::Apple, Item::RawMeat, Item::RottenFlesh})
        if (pack.Has(meal))
            return meal;
    return Item::None;
}

/// Around the beacon.
bool BotCrafting::InClearing(const Vec3& feet) const
{
    constexpr int ClearingHalf = 4;
    const Cell at = Cell::Of(feet), beacon = _bot.Beacon();
    return std::abs(at.X - beacon.X) <= ClearingHalf && std::abs(at.Z - beacon.Z) <= ClearingHalf &&
           std::abs(feet.y - static_cast<float>(beacon.Y)) < 3.0f;
}

bool BotCrafting::TryEat(const Moment& m)
{
    constexpr int Hungry = 12, Starving = 5, QuietMeal = 6;
    const int food = m.Me.Food;
    if (food > Hungry || m.Now < _nextEat)
        return false;
    Item meal = FirstMeal(m.Pack);
    // Echo fruit takes its eater somewhere else: that is only safe at home.
    if (meal == Item::None && m.Has(Item::EchoFruit) > 0 && InClearing(m.Feet))
        meal = Item::EchoFruit;
    if (meal == Item::None)
        return false;
    // Above 5 food, raw meat waits for the furnace: nothing is eaten while meat is cooking, and if
    // it can be cooked here that is sent instead. At 5 or less it is eaten raw.
    if (meal == Item::RawMeat && food > Starving)
    {
        if (m.Me.Smelt->Busy() && m.Me.Smelt->Recipe == static_cast<uint8_t>(Recipe::CookMeat))
            return false;
        if (CanCook(m))
            return SendSmelt(m, Recipe::CookMeat, m.Has(Item::RawMeat));
    }
    // In quiet and under a roof the meal is put off: at 9 food it waits until food is down to 6,
    // the quiet ends or the sky is open.
    if (_bot.Senses.Quiet() && food > QuietMeal && !Bodies::OpenSky(m.World, m.Feet))
        return false;
    if (!_bot.Budget(m.Now))
        return false;
    BeginAct(m, Req::Eat, m.Me.EatRpc(meal));
    _nextEat = m.Now + 1.0;
    _bot.Say("eat {}", meal);
    return true;
}

// Clothes

/// A carved pumpkin: Watchers don't mind a look through it.
bool BotCrafting::TryWear(const Moment& m)
{
    constexpr int TriesMost = 3;
    if (m.Spec.Stage < StageSpec::WatchersFrom)
        return false;
    if (m.Me.Pumpkin)
    {
        _wearTries = 0;
        return false;
    }
    // Three tries without the pumpkin showing on the head end it; the count starts again only once
    // it has been seen worn.
    if (m.Now < _nextWear || m.Now < _extrasOffUntil || _wearTries >= TriesMost)
        return false;
    if (m.Has(Item::CarvedPumpkin) > 0)
    {
        if (!_bot.Budget(m.Now))
            return false;
        ++_wearTries;
        // No act follows this request, so this pause is what keeps it from being sent again before
        // it can show.
        _nextWear = m.Now + 3.0;
        m.Me.WearRpc(true);
        _bot.Say("a carved pumpkin on");
        return true;
    }
    if (m.Has(Item::Pumpkin) == 0 || !Recipes::CanCraft(m.Pack, Recipe::CarvedPumpkin))
        return false;
    _nextWear = m.Now + 1.0;
    return Send(m, Recipe::CarvedPumpkin);
}

}
