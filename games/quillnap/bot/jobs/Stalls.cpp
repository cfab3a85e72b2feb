/*
 * Handles the bot's business at the stalls and with the frog: feeding, offering pets or eggs, and
 * spending tokens and Samples. The Now methods decide whether a trip is worthwhile and set the
 * job, the Act methods walk there and ask, and the On methods count successes, try again or set a
 * pause. What to offer or buy is worked out anew on arrival, because pets, eggs and money can
 * change on the way. At the stalls GoTo does the walking and pauses a job whose way is blocked.
 */
#include "games/quillnap/bot/jobs/Stalls.h"

#include "games/quillnap/bot/EggBotBrain.h"
#include "games/quillnap/logic/economy/Banners.h"
#include "games/quillnap/logic/events/HungryFrog.h"

namespace Zuvo::Games::Quillnap
{

namespace
{

// Metres
constexpr float StallStand = 4.8f, PlazaRange = 220.0f;
constexpr float FrogStand = 2.6f, FrogReach = 2.9f;

// Seconds
constexpr double NoWayPause = 60.0, RefusedPause = 30.0;
constexpr double PotionWithin = 150.0, LuckAhead = 45.0, LuckWithin = 600.0, CharmStay = 900.0;

constexpr int Tries = 3;
constexpr int StoredForAltar = 5;          ///< With more pets than this outside the pen, some are too many.
constexpr double FewCoins = 300.0;         ///< With less, traps are bought for tokens.
constexpr double LabGain = 2.0;            ///< The laboratory's egg must promise this many times what it takes.

// Only a plain nest egg of low rarity that is still in its incubator may be given away; luminous
// eggs and other kinds are kept.
bool IsLow(const IncubatorNet& egg)
{
    return egg.HasEgg() && !egg.Taken && !egg.Luminous && egg.EggKindOf() == EggKind::Nest && egg.Rarity <= uint8_t(Rarity::Uncommon);
}

}

// At a stall

Vec3 Stalls::StandAt(StallKind stall)
{
    // Stands 4.8 m from the stall on the side of x = 0: a stall at x 20 gives 15.2, one at -20
    // gives -15.2. At exactly 0 there is no such side, and the bot goes to the stall's own
    // position.
    const Vec3& at = ValleyLayout::StallOf(stall).Position;
    return {at.x > 0.0f ? at.x - StallStand : at.x < 0.0f ? at.x + StallStand : at.x, 0.0f, at.z};
}

bool Stalls::IsNear(StallKind stall) const
{
    return _self.TripTo(StandAt(stall)) <= PlazaRange;
}

// True only when the bot has arrived and may ask now, so callers simply return on false. When the
// way is blocked it has already finished the current job and set the caller's time through
// `notBefore`.
bool Stalls::GoTo(StallKind stall, double& notBefore, std::string_view name)
{
    if (_self.Walk(StandAt(stall), 0.8f))
    {
        _self.LookAt(ValleyLayout::StallOf(stall).Position);
        return _self.MayAskErrand();
    }
    if (_self.Nav.Blocked())
    {
        notBefore = _self.Clock + NoWayPause;
        _self.Finish(_self.Current(), fmt::format("no way to {}", name));
    }
    return false;
}

// Only answers about the bot's position use up a try. For others TryAgain is not called, and the
// caller deals with the refusal.
bool Stalls::AsksAgain(ActionResult result)
{
    return (result == ActionResult::TooFar || result == ActionResult::NotHere) && _self.TryAgain(Tries);
}

// The frog

bool Stalls::FrogNow()
{
    if (!FrogStill() || _self.Clock < _frogAt)
        return false;
    _frogStand = BotGround::StandNear(HungryFrog::Position(), FrogStand, _view.Position);
    _self.Set(Job::Frog, "five parasites for the Hungry Frog");
    return true;
}

void Stalls::FrogAct()
{
    const Vec3& frog = HungryFrog::Position();
    // Being within 2.9 m of the frog is enough, even if the exact stand, 2.6 m from it, cannot be
    // reached.
    const bool isThere = _self.Walk(_frogStand, 0.5f) || _self.DistanceTo(frog) <= FrogReach;
    if (isThere)
    {
        _self.Stand();
        _self.LookAt(frog);
        if (_self.AskErrand(EggRequest::FeedFrog))
            _self.Say("feed the frog ({} parasites)", _view.Farm.Parasites);
    }
    else if (_self.Nav.Blocked())
    {
        _frogAt = _self.Clock + NoWayPause;
        _self.Finish(Job::Frog, "no way to the frog");
    }
}

void Stalls::OnFrog(ActionResult result)
{
    if (result == ActionResult::Ok)
    {
        ++_self.Tally.Fed;
        return _self.Finish(Job::Frog, "fed the frog");
    }
    if (AsksAgain(result))
        return;
    _frogAt = _self.Clock + 20.0;
    _self.Finish(Job::Frog, Refusal("frog", result));
}

// The altar

bool Stalls::Offerable(const PetNet& pet) const
{
    // The catalogue may have no entry for the pet's species, so this is checked before the rarity
    // is read. Pets of a fuse under way are left out, or the altar would take what the fuse needs.
    const Species* species = SpeciesCatalog::At(pet.Species);
    return species && !pet.Equipped && !_brain.Shopping.Reserved(pet) && species->Rarity >= RiftAltar::MinRarity && species->Rarity <= Rarity::Mythic;
}

// Picks the three that earn least. At least four pets must be held, so that one remains after the
// offer.
std::optional<Stalls::Three> Stalls::PickOffer() const
{
    std::vector<const PetNet*> pets;
    for (const PetNet& pet : _view.Me->Pets)
        if (Offerable(pet))
            pets.push_back(&pet);
    if (pets.size() < 3 || _view.Me->Pets.Count() < 4)
        return {};
    // The Id settles equal incomes, so the same pets give the same choice each time.
    std::ranges::partial_sort(pets, pets.begin() + 3, {}, [](const PetNet* pet) { return std::pair(pet->Income, pet->Id); });
    return Three{pets[0]->Id, pets[1]->Id, pets[2]->Id};
}

// Asked by Shopping before it sells. While an offer is under way or could be made now, pets fit
// for the altar stay; during the altar's pause or without a free incubator they may be sold.
bool Stalls::KeepForAltar() const
{
    return _self.Is(Job::Altar) || (_self.Clock >= _altarAt && _brain.HomeChores.FreeSlots() > 0 && PickOffer());
}

// Starting needs more than five idle pets and a stall close by. AltarStill leaves both out, so a
// trip once begun does not end just because the number of idle pets drops.
bool Stalls::AltarNow()
{
    const auto& pets = _view.Me->Pets;
    const bool hasTooMany = std::ranges::count(pets.begin(), pets.end(), false, &PetNet::Equipped) > StoredForAltar;
    if (_view.Carrying() || !hasTooMany || !IsNear(StallKind::RiftAltar) || !AltarStill())
        return false;
    _self.Set(Job::Altar, "three surplus pets for the Rift Altar");
    return true;
}

bool Stalls::AltarStill()
{
    return _self.Clock >= _altarAt && _brain.HomeChores.FreeSlots() > 0 && PickOffer();
}

void Stalls::AltarAct()
{
    if (!GoTo(StallKind::RiftAltar, _altarAt, "the Rift Altar"))
        return;
    const auto offer = PickOffer();
    if (!offer)
        return _self.Finish(Job::Altar, "nothing to offer");
    if (!_self.Spend())
        return;
    const auto [a, b, c] = *offer;
    // The offer carries three ids and goes through Hands instead of AskErrand, so the errand has
    // to be noted by hand in the next line.
    _self.Hands.Offer(a, b, c);
    _self.ErrandAsked(EggRequest::Offer);
    _self.Say("offer pets {}, {} and {} at the Rift Altar (banner {})", a, b, c, _view.Room.BannerNow());
}

void Stalls::OnOffer(ActionResult result)
{
    const bool isOk = result == ActionResult::Ok;
    if (AsksAgain(result))
        return;
    _self.Tally.Offered += isOk;
    // A missing incubator takes longer to change than most refusals, so it waits 45 s instead of
    // 30 s; after a success 3 s are enough.
    _altarAt = _self.Clock + (isOk ? 3.0 : result == ActionResult::NoIncubator ? 45.0 : RefusedPause);
    _self.Finish(Job::Altar, isOk ? "three pets offered for a Rift Egg" : Refusal("offer", result));
}

// For tokens

std::optional<BossItem> Stalls::NextBossItem() const
{
    const FarmNet& farm = _view.Farm;
    const HomeChores& chores = _brain.HomeChores;
    // From here the order is the priority, and the first item that fits wins. Traps, luminous eggs
    // and potions are bought only when the stock is low or empty, the latter two only if there is
    // an egg to use them on.
    if (!_view.FarmReady() || _self.Clock < _bossShopAt)
        return {};
    const auto may = [&farm](BossItem item) { return farm.CanAfford(item); };
    if (farm.Traps <= 1 && farm.Money < FewCoins && may(BossItem::JamTraps))
        return BossItem::JamTraps;
    if (farm.Luminous == 0 && may(BossItem::LuminousEgg) && chores.LuminousTarget())
        return BossItem::LuminousEgg;
    // A serum in stock counts as well as a potion, and the Experiment Shop applies the same rule,
    // so the two shops do not both stock up for one egg.
    if (farm.Potions == 0 && farm.Serums == 0 && may(BossItem::FracturedPotion) && chores.PotionTarget(PotionWithin))
        return BossItem::FracturedPotion;
    if (chores.FreeSlots() > 0 && may(BossItem::RiftEgg))
        return BossItem::RiftEgg;
    // A charm must not keep it from the next egg.
    const bool canSpare = farm.Tokens >= BossShop::Price(BossItem::RiftEgg) + BossShop::Price(BossItem::IncomeCharm);
    if (canSpare && farm.Charms == 0 && farm.CharmLeft < 30.0f && farm.IncomePerSec > 0.0 && _self.StaySeconds >= CharmStay)
        return BossItem::IncomeCharm;
    return {};
}

bool Stalls::BossShopNow()
{
    const auto item = _view.Carrying() ? std::nullopt : NextBossItem();
    if (!item || !IsNear(StallKind::BossShop))
        return false;
    _self.Set(Job::BossShop, fmt::format("tokens for the Boss Shop ({})", BossShop::Items[static_cast<int>(*item)].Id));
    return true;
}

void Stalls::BossShopAct()
{
    if (!GoTo(StallKind::BossShop, _bossShopAt, "the Boss Shop"))
        return;
    // May differ from the item named when the job was set, or be none at all if the need has
    // passed.
    const auto item = NextBossItem();
    if (!item)
        return _self.Finish(Job::BossShop, "nothing more to buy");
    if (_self.AskErrand(EggRequest::BossShop, static_cast<int>(*item)))
        _self.Say("buy {} at the Boss Shop ({} tokens held)", BossShop::Items[static_cast<int>(*item)].Id, _view.Farm.Tokens);
}

void Stalls::OnBossShop(ActionResult result)
{
    // A purchase does not finish the job. The next call of BossShopAct picks again and ends it
    // when nothing is left to buy.
    if (result == ActionResult::Ok)
        ++_self.Tally.BossBought;
    else if (!AsksAgain(result))
    {
        _bossShopAt = _self.Clock + RefusedPause;
        _self.Finish(Job::BossShop, Refusal("boss shop", result));
    }
}

// For samples

bool Stalls::Knows(const Species& species) const
{
    if (_view.Me->Index->Has(species.Index))
        return true;
    // An egg of that species in an incubator counts as known, so no second one is bought while the
    // first has yet to hatch.
    for (int slot = 0; slot < _view.IncubatorCount(); ++slot)
        if (_view.Incubator(slot).Species == species.Index)
            return true;
    return false;
}

std::optional<ExperimentItem> Stalls::NextExperimentItem() const
{
    using enum ExperimentItem;
    const FarmNet& farm = _view.Farm;
    const HomeChores& chores = _brain.HomeChores;
    if (!_view.FarmReady() || _self.Clock < _experimentShopAt)
        return {};
    const auto may = [&farm](ExperimentItem item) { return farm.CanAfford(item); };
    // For a test each of the three boosters is bought once, needed or not. The shift comes before
    // the mask, so this reads the item's own bit, which OnExperimentShop sets after a successful
    // purchase.
    if (_self.Options.Qa & EggBotQa::Samples)
        for (const ExperimentItem item : {SpeedBooster, LuckBooster, ScrambledSerum})
            if ((_testBuys >> static_cast<int>(item) & 1) == 0 && may(item))
                return item;
    // A new booster is bought only with none in stock, less than 30 s left of the running one, and
    // training ahead that would use it.
    if (farm.SpeedBoosts == 0 && farm.SpeedBoostLeft < 30.0f && may(SpeedBooster) && _brain.Training.StintAhead())
        return SpeedBooster;
    if (farm.Serums == 0 && farm.Potions == 0 && may(ScrambledSerum) && chores.PotionTarget(PotionWithin))
        return ScrambledSerum;
    if (farm.LuckBoosts == 0 && farm.LuckBoostLeft < 30.0f && may(LuckBooster) && chores.LuckTarget(LuckWithin, LuckAhead))
        return LuckBooster;
    // Everything below is an egg and needs a free incubator.
    if (chores.FreeSlots() == 0)
        return {};
    // A pool bot leaves this egg in stock while people are there.
    if (may(Experiment001) && _view.Room.Experiment001InStock && !(_self.Options.PoolBot && _view.PeopleHere()))
        return Experiment001;
    if (may(Experiment013) && !Knows(SpeciesCatalog::Chompy))
        return Experiment013;
    const bool knowsAll = std::ranges::all_of(SpeciesCatalog::Extinct, [this](const Species& species) { return Knows(species); });
    // While an extinct species is missing, Samples are saved for the Extinction Egg. If it is too
    // dear now, nothing is bought, because another Experiment013 would only delay it.
    if (!knowsAll)
        return may(ExtinctionEgg) ? std::optional(ExtinctionEgg) : std::nullopt;
    return may(Experiment013) ? std::optional(Experiment013) : std::nullopt;
}

bool Stalls::ExperimentShopNow()
{
    const auto item = _view.Carrying() ? std::nullopt : NextExperimentItem();
    // With the test option the distance does not matter; otherwise the stall has to be within 220
    // m.
    if (!item || (!IsNear(StallKind::ExperimentShop) && !(_self.Options.Qa & EggBotQa::Samples)))
        return false;
    _self.Set(Job::ExperimentShop, fmt::format("Samples for the Experiment Shop ({})", ExperimentShop::Items[static_cast<int>(*item)].Id));
    return true;
}

void Stalls::ExperimentShopAct()
{
    if (!GoTo(StallKind::ExperimentShop, _experimentShopAt, "the Experiment Shop"))
        return;
    const auto item = NextExperimentItem();
    if (!item)
        return _self.Finish(Job::ExperimentShop, "nothing more to buy");
    if (!_self.AskErrand(EggRequest::ExperimentShop, static_cast<int>(*item)))
        return;
    // The answer brings only a result, so the item is remembered here for OnExperimentShop to
    // mark.
    _experimentAsked = *item;
    _self.Say("buy {} at the Experiment Shop ({} Samples held)", ExperimentShop::Items[static_cast<int>(*item)].Id, _view.Farm.Samples);
}

void Stalls::OnExperimentShop(ActionResult result)
{
    if (result == ActionResult::Ok)
    {
        ++_self.Tally.ShopBought;
        _testBuys |= 1 << static_cast<int>(_experimentAsked);
    }
    else if (!AsksAgain(result))
    {
        _experimentShopAt = _self.Clock + RefusedPause;
        _self.Finish(Job::ExperimentShop, Refusal("experiment shop", result));
    }
}

// The laboratory

/// What an egg of the laboratory promises in that biome, as income a second.
double Stalls::LabValue(int biome) const
{
    const std::span<const Species> banner = SpeciesCatalog::LabBanner(_view.Room.LabBannerNow());
    const auto income = [biome](const Species& species) { return Economy::PetIncome(&species, biome, Mutation::None, 1.0, 0); };
    // At the top of the pity count the fifth species is taken as certain, so its income alone is
    // the value.
    if (_view.Farm.LabPity >= LabRules::PityTop)
        return income(banner[LabRules::Fifth]);
    double value = 0.0;
    // The average over the banner, weighted by chance: with chances 0.9 and 0.1 and incomes 10 and
    // 100 it is 9 + 10 = 19.
    for (int slot = 0; slot < static_cast<int>(banner.size()); ++slot)
        value += LabBanners::Chance(slot) * income(banner[slot]);
    return value;
}

// Looks for the three low eggs of least value and returns their slots, but only if the exchange
// promises enough.
std::optional<Stalls::Three> Stalls::PickLab() const
{
    std::vector<int> slots;
    for (int slot = 0; slot < _view.IncubatorCount(); ++slot)
        if (IsLow(_view.Incubator(slot)))
            slots.push_back(slot);
    if (slots.size() < LabRules::EggsOffered)
        return {};
    const auto value = [this](int slot) { return HomeChores::EggValue(_view.Incubator(slot)); };
    // A stable sort keeps eggs of equal value in slot order, so the choice does not jump between
    // calls.
    std::ranges::stable_sort(slots, {}, value);
    double given = 0.0;
    // Starts at the highest biome and falls to the lowest of the three, and the new egg is judged
    // by that one. A single egg from a poor biome therefore lowers what the offer is worth.
    int lowest = DimensionLayout::LastBiome;
    for (int i = 0; i < LabRules::EggsOffered; ++i)
    {
        given += value(slots[i]);
        lowest = std::min<int>(lowest, _view.Incubator(slots[i]).Biome);
    }
    // Eggs worth 1, 2 and 3 give 6 together, so the new egg must promise at least 12.
    return LabGain * given <= LabValue(lowest) ? std::optional(Three{slots[0], slots[1], slots[2]}) : std::nullopt;
}

bool Stalls::LabNow()
{
    // Giving eggs away makes sense only with all incubators in use. LabStill does not ask for
    // this, so an incubator that becomes free on the way does not end the trip.
    if (_brain.HomeChores.FreeSlots() > 0 || !IsNear(StallKind::Laboratory) || !LabStill())
        return false;
    _self.Set(Job::Lab, _view.Carrying() ? "three low eggs for the Laboratory (no incubator free for the egg in hand)"
                                         : "three low eggs for the Laboratory (the incubators are full)");
    return true;
}

bool Stalls::LabStill()
{
    return _self.Clock >= _labAt && PickLab();
}

void Stalls::LabAct()
{
    if (!GoTo(StallKind::Laboratory, _labAt, "the Laboratory"))
        return;
    const auto eggs = PickLab();
    if (!eggs)
        return _self.Finish(Job::Lab, "nothing to offer");
    if (!_self.Spend())
        return;
    const auto [a, b, c] = *eggs;
    // These are slot numbers, unlike the pet ids at the altar, so they are picked right before
    // sending, while they still match the eggs.
    _self.Hands.LabOffer(a, b, c);
    _self.ErrandAsked(EggRequest::LabOffer);
    _self.Say("offer the eggs of slots {}, {} and {} at the Laboratory (lab banner {}, pity {})", a, b, c, _view.Room.LabBannerNow(),
              _view.Farm.LabPity);
}

void Stalls::OnLabOffer(ActionResult result)
{
    const bool isOk = result == ActionResult::Ok;
    // Empty is tried again as well: a chosen slot may have lost its egg, and the next LabAct picks
    // slots from what is there then.
    if (AsksAgain(result) || (result == ActionResult::Empty && _self.TryAgain(Tries)))
        return;
    _self.Tally.LabOffered += isOk;
    _labAt = _self.Clock + (isOk ? 5.0 : RefusedPause);
    _self.Finish(Job::Lab, isOk ? "three eggs offered for a Lab Egg" : Refusal("lab", result));
}

}
