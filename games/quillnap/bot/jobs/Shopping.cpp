/*
 * Decides what the bot does with its pets and money, one request at a time. Step runs at short
 * intervals and tries to equip, sell, buy the Sakura Incubator and buy something else, in this
 * order, stopping at the first that asks for something. Fusing and the rebirth are jobs of their
 * own, started by FuseNow and RebirthNow. They still shape the steps: pets of a fuse under way are
 * not sold, and money kept for a rebirth is not spent. Answers come back through the On methods,
 * which set the waiting times that later steps check.
 */
#include "games/quillnap/bot/jobs/Shopping.h"

#include <numeric>

#include <boost/describe/enum_to_string.hpp>

#include "games/quillnap/bot/EggBotBrain.h"
#include "games/quillnap/texts/Reckoning.h"

namespace Zuvo::Games::Quillnap
{

using EggHudFormat::PriceOf;

namespace
{

constexpr int StorageKept = 6;             ///< Pets that may wait outside the pen.
constexpr int StorageFull = 78;            ///< All pets: from here on everything may go.
constexpr double SaveSeconds = 180.0;      ///< Seconds that it would rather wait for speed than buy something else.
constexpr double PaysWithin = 600.0;       ///< Seconds in which a rebirth must have earned its price.
constexpr int TrapsAtHand = 2;
constexpr double LockWorth = 20.0;         ///< A bot buys a better lock once it has this many times its price.
constexpr double LeastFuseGain = 0.01;     ///< Share of all income.

// Cheapest picks by price, so the order here matters only between items of equal price, where the
// earlier one wins.
constexpr BuyItem ShopOrder[] = {BuyItem::Incubator, BuyItem::Pen, BuyItem::Trail, BuyItem::Trap, BuyItem::Treadmill, BuyItem::LockLevel};
constexpr BuyItem SpeedItems[] = {BuyItem::Treadmill, BuyItem::Trail};

const Vec3 FuseStand(-17.6f, 0.0f, 62.0f);

// A strict order: with equal incomes the lower Id wins. BestFuse relies on this to find exactly
// one leader among pets that are alike.
bool Better(const PetNet& a, const PetNet& b)
{
    return a.Income != b.Income ? a.Income > b.Income : a.Id < b.Id;
}

/// What fusing the three gives: the best of each quality.
double FusedIncome(const PetNet& a, const PetNet& b, const PetNet& c)
{
    auto mutation = static_cast<Mutation>(a.Mutation);
    // Mutations are ranked by Mutations::Better, not by their numeric value, so a plain maximum
    // would not do here.
    for (const PetNet* other : {&b, &c})
        if (const auto its = static_cast<Mutation>(other->Mutation); Mutations::Better(its, mutation))
            mutation = its;
    // Each quality is taken separately, so they may come from different pets: biomes 2, 5 and 3
    // give 5, even if the largest pet is the one from biome 2.
    return Economy::PetIncome(SpeciesCatalog::At(a.Species), std::max({a.Biome, b.Biome, c.Biome}), mutation,
                              std::max({a.SizeFactor(), b.SizeFactor(), c.SizeFactor()}), a.Star + 1);
}

}

void Shopping::Step(bool maySell)
{
    if (_self.Clock < _nextStep)
        return;
    _nextStep = _self.Clock + 0.6 + 0.3 * _self.Random.NextFloat();
    // The chain stops at the first request sent. BuyNext runs only when the others had nothing to
    // do or could not ask.
    if (!EquipBest() && !(maySell && Sell()) && !BuySakura())
        BuyNext();
}

const PetNet* Shopping::PetOf(int id) const
{
    const auto& pets = _view.Me->Pets;
    const auto found = std::ranges::find(pets.begin(), pets.end(), id, &PetNet::Id);
    return found == pets.end() ? nullptr : &*found;
}

// Pets

bool Shopping::EquipBest()
{
    if (_self.Clock < _nextEquip)
        return false;
    // The start values stand for "none": bestIdle stays at -1 without an idle pet, and then
    // nothing pays.
    int equipped = 0;
    double weakest = std::numeric_limits<double>::max(), bestIdle = -1.0;
    for (const PetNet& pet : _view.Me->Pets)
        if (pet.Equipped)
        {
            ++equipped;
            weakest = std::min<double>(weakest, pet.Income);
        }
        else
            bestIdle = std::max<double>(bestIdle, pet.Income);
    // A free place is reason enough. In a full pen the idle pet must beat the weakest by a small
    // margin, so that rounding alone does not cause a swap: against 10/s, an idle 10.0005/s is
    // ignored, as the limit is just above 10.001.
    const bool pays = bestIdle >= 0.0 && (equipped < _view.Farm.Capacity() || bestIdle > weakest * 1.0001 + 1e-9);
    if (!pays || !_self.Ask(EggRequest::EquipBest))
        return false;
    _nextEquip = _self.Clock + 4.0;
    _self.Say("equip the best");
    return true;
}

// Sells the idle pet that earns least, once more than six are idle or 78 are held in all. The last
// pet is never sold. Pets fit for the altar are kept back only while storage is not full, since
// otherwise there might be nothing left to sell.
bool Shopping::Sell()
{
    const auto& pets = _view.Me->Pets;
    const auto idle = std::ranges::count(pets.begin(), pets.end(), false, &PetNet::Equipped);
    const bool isFull = pets.Count() >= StorageFull;
    if (pets.Count() <= 1 || (idle <= StorageKept && !isFull))
        return false;
    const bool keepsOffers = !isFull && _brain.Stalls.KeepForAltar();
    const PetNet* worst = nullptr;
    for (const PetNet& pet : pets)
    {
        // A pet just offered for sale may still be in the list until the answer arrives. Skipping
        // it for 2 s avoids asking twice for the same one.
        const bool wasAsked = pet.Id == _lastSold && _self.Clock - _lastSoldAt < 2.0;
        if (pet.Equipped || wasAsked || Reserved(pet) || (keepsOffers && _brain.Stalls.Offerable(pet)))
            continue;
        if (!worst || pet.Income < worst->Income)
            worst = &pet;
    }
    if (!worst || !_self.Ask(EggRequest::Sell, worst->Id))
        return false;
    _lastSold = worst->Id;
    _lastSoldAt = _self.Clock;
    _self.Say("sell pet {} ({}, {:.2f}/s)", worst->Id, SpeciesCatalog::All.at(worst->Species).Id, worst->Income);
    return true;
}

// What is for sale

bool Shopping::Useful(BuyItem item, double money) const
{
    const FarmNet& farm = _view.Farm;
    if (_self.Clock < _notBefore[static_cast<int>(item)])
        return false;
    switch (item)
    {
    case BuyItem::Treadmill: return farm.Treadmill < Economy::MaxTreadmill;
    case BuyItem::Trail: return farm.Treadmill > 0 && Economy::NextTrail(farm.Trails) < Economy::TrailCount;
    case BuyItem::Pen:
    {
        const auto& pets = _view.Me->Pets;
        // A larger pen helps only when the present one is filled with equipped pets.
        return farm.Pen < Economy::MaxPen && std::ranges::count(pets.begin(), pets.end(), true, &PetNet::Equipped) >= farm.Capacity();
    }
    case BuyItem::Incubator: return farm.Incubators < Economy::MaxIncubators;
    case BuyItem::Trap: return farm.Traps < TrapsAtHand;
    // With a price of 50 the lock waits until 1000 is at hand, so it does not compete with things
    // that earn.
    case BuyItem::LockLevel: return farm.Lock < Economy::MaxLock && money >= LockWorth * PriceOf(farm, item);
    case BuyItem::Sakura: return false;
    }
    return false;
}

// `atMost` limits the price, while `money` goes to Useful for the lock's rule. They differ when
// BuyNext looks for something to save for.
std::optional<BuyItem> Shopping::Cheapest(std::span<const BuyItem> items, double money, double atMost) const
{
    std::optional<BuyItem> best;
    for (const BuyItem item : items)
        if (const double price = PriceOf(_view.Farm, item); price <= atMost && (!best || price < PriceOf(_view.Farm, *best)) && Useful(item, money))
            best = item;
    return best;
}

bool Shopping::SpeedLimited() const
{
    return _view.Farm.Treadmill < 1 || (_brain.Training.NextGate() && !_brain.Training.IsGateNear());
}

// Spends only what is left after the rebirth reserve. When speed holds the bot back, it looks at
// speed items that it could pay for within 180 s: with 100 at hand and 2/s the limit is 460. An
// item at 400 is waited for and nothing else is bought; one at 500 is too far off, and the normal
// order applies.
void Shopping::BuyNext()
{
    const double money = _view.Farm.Money - RebirthReserve();
    if (money <= 0.0)
        return;
    if (SpeedLimited())
        if (const auto item = Cheapest(SpeedItems, money, money + _view.Farm.IncomePerSec * SaveSeconds))
        {
            if (PriceOf(_view.Farm, *item) <= money)
                Buy(*item);
            return;
        }
    if (const auto item = Cheapest(ShopOrder, money, money))
        Buy(*item);
}

bool Shopping::Buy(BuyItem item)
{
    if (!_self.Ask(EggRequest::Buy, static_cast<int>(item)))
        return false;
    // Answers do not say which item they are about. OnBuy matches them by order, so each purchase
    // sent must be queued here, the Sakura Incubator included.
    _asked.push_back(item);
    if (item != BuyItem::Sakura)
        _self.Say("buy {} for {:.0f}", boost::describe::enum_to_string(item, "?"), PriceOf(_view.Farm, item));
    return true;
}

bool Shopping::BuySakura()
{
    double& notBefore = _notBefore[static_cast<int>(BuyItem::Sakura)];
    if (!_view.Farm.CanBuySakura() || _self.Clock < notBefore || !Buy(BuyItem::Sakura))
        return false;
    // Holds back a second request while the first is unanswered. A refusal later replaces this
    // with 20 s in OnBuy.
    notBefore = _self.Clock + 3.0;
    _self.Say("buy the Sakura Incubator for {} crystals", Economy::SakuraCrystals);
    return true;
}

void Shopping::OnBuy(ActionResult result)
{
    // An answer without a queued purchase is ignored.
    if (_asked.empty())
        return;
    const BuyItem item = _asked.front();
    _asked.pop_front();
    const bool isOk = result == ActionResult::Ok;
    _self.Tally.Bought += isOk;
    _self.Tally.SakuraBought += isOk && item == BuyItem::Sakura;
    if (!isOk)
        _notBefore[static_cast<int>(item)] = _self.Clock + (item == BuyItem::Sakura ? 20.0 : 10.0);
}

// Three alike

double Shopping::TopIncome(const std::array<int, 3>& without, double extra) const
{
    // Starts with `extra` as if it were one more pet, then adds all but the excluded indices; -1
    // excludes none. With room for two, incomes 5, 4, 3 and 2, the last three excluded and an
    // extra of 8, the result is 8 + 5 = 13. The list is a member so that its memory is reused from
    // call to call.
    _incomes.assign(1, extra);
    const auto& pets = _view.Me->Pets;
    for (int i = 0; i < pets.Count(); ++i)
        if (std::ranges::find(without, i) == without.end())
            _incomes.push_back(pets[i].Income);
    const size_t held = std::min<size_t>(_view.Farm.Capacity(), _incomes.size());
    std::ranges::partial_sort(_incomes, _incomes.begin() + static_cast<std::ptrdiff_t>(held), std::greater());
    return std::accumulate(_incomes.begin(), _incomes.begin() + static_cast<std::ptrdiff_t>(held), 0.0);
}

// Compares the pen's income now with that after each possible fuse. The start value doubles as the
// threshold: at 50/s a fuse must gain more than 0.5/s. PetId 0 means that none did.
std::optional<Shopping::Fuse> Shopping::BestFuse() const
{
    const auto& pets = _view.Me->Pets;
    const double now = TopIncome({-1, -1, -1}, 0.0);
    Fuse best{0, 0, 0, std::max(1e-6, LeastFuseGain * now)};
    for (int lead = 0; lead < pets.Count(); ++lead)
    {
        const PetNet& a = pets[lead];
        // Stars 0 to 2 can be fused, so the result has at most three.
        if (a.Star > 2)
            continue;
        int second = -1, third = -1;
        // Only the best of a group goes on, so each group is judged once. With incomes 5, 9 and 7
        // only the 9 leads; the 5 comes in as second, then the 7 takes its place and pushes it to
        // third.
        bool leads = true;
        for (int i = 0; i < pets.Count() && leads; ++i)
        {
            if (i == lead || pets[i].Species != a.Species || pets[i].Star != a.Star)
                continue;
            leads = Better(a, pets[i]);
            if (second < 0 || Better(pets[i], pets[second]))
                third = std::exchange(second, i);
            else if (third < 0 || Better(pets[i], pets[third]))
                third = i;
        }
        if (!leads || third < 0)
            continue;
        // The gain is counted over the whole pen, so three idle pets whose fused pet would not
        // earn a place in it gain nothing.
        const double gain = TopIncome({lead, second, third}, FusedIncome(a, pets[second], pets[third])) - now;
        if (gain > best.Gain)
            best = {a.Id, a.Species, a.Star, gain};
    }
    return best.PetId != 0 ? std::optional(best) : std::nullopt;
}

bool Shopping::FuseNow()
{
    if (_self.Clock < _nextFuseCheck)
        return false;
    _nextFuseCheck = _self.Clock + 15.0;
    const auto fuse = BestFuse();
    if (!fuse)
        return false;
    _fuse = fuse;
    _self.Say("fuse pet {} ({} star {}): +{:.3f}/s", fuse->PetId, SpeciesCatalog::All.at(fuse->Species).Id, fuse->Star, fuse->Gain);
    _self.Set(Job::Fuse, "three alike to fuse");
    return true;
}

// The request names only the leading pet, so all pets of that species and star are held back, not
// just three.
bool Shopping::Reserved(const PetNet& pet) const
{
    return _self.Is(Job::Fuse) && _fuse && pet.Species == _fuse->Species && pet.Star == _fuse->Star;
}

void Shopping::FuseAct()
{
    if (_self.Walk(FuseStand, 0.8f))
    {
        _self.LookAt(ValleyLayout::StallOf(StallKind::FuseMachine).Position);
        _self.AskErrand(EggRequest::Fuse, _fuse->PetId);
    }
    else if (_self.Nav.Blocked())
        _self.Finish(Job::Fuse, "no way to the Fuse Machine");
}

void Shopping::OnFuse(ActionResult result)
{
    const bool isOk = result == ActionResult::Ok;
    if (result == ActionResult::NotHere && _self.TryAgain(3))
        return;
    _self.Tally.Fused += isOk;
    if (isOk)
        EquipSoon();
    _nextFuseCheck = _self.Clock + (isOk ? 5.0 : 60.0);
    _self.Finish(Job::Fuse, isOk ? "fused" : Refusal("fuse", result));
    // Cleared last, and not when trying again, because FuseAct reads the pet from it.
    _fuse.reset();
}

// Beginning anew

bool Shopping::RebirthStill() const
{
    return EggHudFormat::RebirthAllowed(_view.Farm);
}

// Adds up the seconds to earn today's money and speed again at the rates after the rebirth. With
// 6000 money at 20/s and a speed of 200 at 1/s that is 300 + 200 = 500, within the 600 allowed. A
// treadmill level of at least 1 is assumed, and tiny lower bounds avoid division by zero.
bool Shopping::RebirthPays() const
{
    if (_self.Options.AimRebirth)
        return true;
    const FarmNet& farm = _view.Farm;
    const double income = farm.IncomePerSec * Economy::RebirthBonus(farm.Rebirths + 1) / Economy::RebirthBonus(farm.Rebirths);
    const double speed = Economy::SpeedGain(std::max<int>(1, farm.Treadmill), farm.Trails, farm.Rebirths + 1);
    return farm.Money / std::max(income, 1e-9) + _view.SpeedStat / std::max(speed, 1e-9) <= PaysWithin;
}

bool Shopping::RebirthNow()
{
    if (!RebirthStill() || !RebirthPays())
        return false;
    _self.Set(Job::Rebirth, "a rebirth pays now");
    return true;
}

double Shopping::RebirthReserve() const
{
    const FarmNet& farm = _view.Farm;
    const double price = EggHudFormat::RebirthPrice(farm);
    // A price that is not finite cannot be saved for, so nothing is held back.
    if (!std::isfinite(price))
        return 0.0;
    const int biome = Economy::RebirthNeedsBiome(farm.Rebirths);
    // With a price of 1000, money 500 and 2/s this holds, since 1000 is at most 2 * 600. BuyNext
    // then counts -500 and buys nothing.
    const bool isNear = farm.BestBiome >= biome && farm.Money >= 0.5 * price && price <= farm.IncomePerSec * PaysWithin;
    // Without a treadmill nobody would ever get to that biome.
    const bool savesForIt = _self.Options.AimRebirth && _view.BiomeOpen(biome);
    return savesForIt || isNear ? price : 0.0;
}

}
