/*
 * Looks after the incubators and the held items while the bot is at home, one request at a time.
 * DoOne tries the chores in a fixed order and stops at the first that gets a request out, while
 * Due tells whether something is worth staying for. The methods that pick a slot or a pet only
 * read state and send nothing. Each chore has an Item whose NextAt holds it back: sending sets a
 * short wait, and for everything but hatching the answer then replaces it with one that fits the
 * result.
 */
#include "games/quillnap/bot/jobs/HomeChores.h"

#include <limits>

#include "games/quillnap/bot/EggBotBrain.h"

namespace Zuvo::Games::Quillnap
{

namespace
{

// The first is the gap between any two hatch requests, the second the gap before the same slot is
// asked for again.
constexpr double HatchEvery = 0.35, SameSlotEvery = 1.5;    ///< Seconds.
constexpr double ReadyFor = 0.4;              ///< Seconds: the server's clock may be a little behind.
constexpr double PotionHold = 90.0;           ///< Seconds that ready eggs wait for the one that the potion is kept for.
constexpr double GoodEnough = 0.5;            ///< Share of the potion egg's worth, or of the best pet's.
constexpr double Ever = std::numeric_limits<double>::infinity();
constexpr double LuckWithin = 240.0;          ///< Seconds in which an egg must hatch for a booster to be used.
constexpr double CharmStay = 600.0;           ///< Seconds that a charm lasts: the bot must stay as long.
constexpr double AnswerDue = 3.0;             ///< Seconds without an answer, until a thing is asked for once more.
constexpr double LeastGain = 1e-9;

}

// Eggs

double HomeChores::EggValue(const IncubatorNet& egg)
{
    // Reckoned without a mutation and with the same fixed arguments for all eggs, so two eggs
    // differ only by species and biome.
    return Economy::PetIncome(SpeciesCatalog::At(egg.Species), egg.Biome, Mutation::None, 1.0, 0);
}

double HomeChores::BestEquipped() const
{
    // Stays 0 with no pet equipped, and then any egg passes the comparisons made against it.
    double best = 0.0;
    for (const PetNet& pet : _view.Me->Pets)
        if (pet.Equipped)
            best = std::max<double>(best, pet.Income);
    return best;
}

int HomeChores::FreeSlots() const
{
    int free = 0;
    for (int slot = 0; slot < _view.IncubatorCount(); ++slot)
        free += !_view.Incubator(slot).HasEgg();
    return free;
}

int HomeChores::ReadyEggs() const
{
    // Counts by the plain clock, without the ReadyFor margin, so an egg may count here shortly
    // before ReadySlot offers it.
    int ready = 0;
    for (int slot = 0; slot < _view.IncubatorCount(); ++slot)
        ready += _view.Incubator(slot).ReadyBy(_view.Now);
    return ready;
}

int HomeChores::EggsIncubating() const
{
    return _view.IncubatorCount() - FreeSlots();
}

template <typename May>
std::optional<int> HomeChores::BestEgg(const May& may) const
{
    std::optional<int> best;
    // Starting below zero lets an egg worth nothing be chosen. Only a strictly better egg replaces
    // the choice, so among equals the lowest slot wins.
    double value = -1.0;
    for (int slot = 0; slot < _view.IncubatorCount(); ++slot)
    {
        const IncubatorNet& egg = _view.Incubator(slot);
        if (!egg.HasEgg() || egg.Taken || egg.IsLuminous() || !may(egg) || EggValue(egg) <= value)
            continue;
        best = slot;
        value = EggValue(egg);
    }
    return best;
}

std::optional<int> HomeChores::BestPlainEgg() const
{
    return BestEgg([](const IncubatorNet&) { return true; });
}

std::optional<int> HomeChores::LuminousTarget() const
{
    const double best = BestEquipped();
    return BestEgg([best](const IncubatorNet& egg) { return egg.Rarity > uint8_t(Rarity::Rare) || EggValue(egg) >= best; });
}

std::optional<int> HomeChores::PotionTarget(double within) const
{
    // Looks at the single best egg only: if that one is too far from hatching, no lesser egg takes
    // its place. With a best pet of 10 a second, an egg up to Rare must bring at least 5; a rarer
    // one always qualifies.
    const auto slot = BestPlainEgg();
    if (!slot || SecondsToHatch(_view.Incubator(*slot)) > within)
        return {};
    const IncubatorNet& egg = _view.Incubator(*slot);
    return egg.Rarity > uint8_t(Rarity::Rare) || EggValue(egg) >= GoodEnough * BestEquipped() ? slot : std::nullopt;
}

std::optional<int> HomeChores::LuckTarget(double within, double ahead) const
{
    const double best = BestEquipped();
    return BestEgg([&](const IncubatorNet& egg)
    {
        const double left = SecondsToHatch(egg);
        // An egg is poor only if all three hold: at most Rare, from a nest, and worth less than
        // the best equipped pet. One exception is enough to deserve luck.
        const bool isPoor = egg.Rarity <= uint8_t(Rarity::Rare) && egg.EggKindOf() == EggKind::Nest && EggValue(egg) < best;
        return left >= ahead && left <= within && !isPoor;
    });
}

std::optional<int> HomeChores::ReadySlot() const
{
    // With a brew in hand, the best egg due within 90 s holds back lesser ones. If it is worth 8,
    // a ready egg worth 3 waits, while one worth 4 hatches at once. Luminous eggs never wait, as
    // BestEgg passes them over for a brew.
    const bool holdsBrew = _view.Farm.Potions > 0 || _view.Farm.Serums > 0;
    const auto keptFor = holdsBrew ? BestPlainEgg() : std::nullopt;
    const bool isSoon = keptFor && SecondsToHatch(_view.Incubator(*keptFor)) <= PotionHold;
    for (int slot = 0; slot < _view.IncubatorCount(); ++slot)
    {
        const IncubatorNet& egg = _view.Incubator(slot);
        if (!egg.ReadyBy(_view.Now - ReadyFor) || _self.Clock - _hatchAskedAt[slot] <= SameSlotEvery)
            continue;
        if (!isSoon || slot == *keptFor || egg.IsLuminous() || EggValue(egg) >= GoodEnough * EggValue(_view.Incubator(*keptFor)))
            return slot;
    }
    return {};
}

// Chores

bool HomeChores::DoOne()
{
    // The order matters: what improves an egg comes before Hatch, or the egg could be gone before
    // the item is used on it. At most one request goes out per call.
    return UseLuminous() || UseCharm() || UseBooster() || UseEssence() || UseStar() || Hatch() || OpenChest();
}

bool HomeChores::Due() const
{
    // Charms, boosters and Luminous Eggs are left out: DoOne uses them when the bot is at home,
    // but they are no reason to stay.
    const FarmNet& farm = _view.Farm;
    if (_view.Carrying() || !_view.FarmReady())
        return false;
    return ReadySlot() || (farm.Chests > 0 && FreeSlots() > 0 && _chest.MayAsk(_self.Clock)) ||
           (farm.Essences > 0 && _essence.MayAsk(_self.Clock) && EssenceTarget()) ||
           (farm.Stars > 0 && _star.MayAsk(_self.Clock) && _brain.LyingAbout.StarTarget());
}

bool HomeChores::Hatch()
{
    const auto slot = _hatch.MayAsk(_self.Clock) ? ReadySlot() : std::nullopt;
    if (!slot || !_self.Ask(EggRequest::Hatch, *slot))
        return false;
    // Both times are set only once the request is out, so a failed Ask can be repeated at once.
    // Noting the slot lets the next call go on to another ready egg while this one awaits its
    // answer.
    _hatchAskedAt[*slot] = _self.Clock;
    _hatch.NextAt = _self.Clock + HatchEvery;
    return true;
}

void HomeChores::OnHatch(ActionResult result)
{
    _self.Tally.Hatched += result == ActionResult::Ok;
}

bool HomeChores::OpenChest()
{
    // Ask stands last because it sends; the tests before it must all have passed by then.
    if (_view.Farm.Chests < 1 || _view.Carrying() || !_chest.MayAsk(_self.Clock) || FreeSlots() == 0 || !_self.Ask(EggRequest::OpenChest))
        return false;
    _chest.NextAt = _self.Clock + AnswerDue;
    _self.Say("open a Monster Chest ({} in hand)", _view.Farm.Chests);
    return true;
}

void HomeChores::OnChest(ActionResult result)
{
    const bool isOk = result == ActionResult::Ok;
    _self.Tally.ChestsOpened += isOk;
    _chest.NextAt = _self.Clock + (isOk ? 1.5 : result == ActionResult::NotHere ? 2.0 : 20.0);
}

bool HomeChores::UseLuminous()
{
    if (_view.Farm.Luminous < 1 || !_luminous.MayAsk(_self.Clock))
        return false;
    const auto slot = LuminousTarget();
    if (!slot || !_self.Ask(EggRequest::UseLuminous, *slot))
        return false;
    _luminous.NextAt = _self.Clock + AnswerDue;
    _self.Say("a Luminous Egg on slot {} ({})", *slot, SpeciesCatalog::All.at(_view.Incubator(*slot).Species).Id);
    return true;
}

bool HomeChores::UseCharm()
{
    const FarmNet& farm = _view.Farm;
    // A charm is renewed only in the last second of the old one, and not by a bot that will leave
    // before a new one runs out.
    if (farm.Charms < 1 || farm.CharmLeft > 1.0f || !_charm.MayAsk(_self.Clock) || _self.StaySeconds < CharmStay || !_self.Ask(EggRequest::UseCharm))
        return false;
    _charm.NextAt = _self.Clock + AnswerDue;
    _self.Say("an Income Charm on ({} held)", farm.Charms);
    return true;
}

bool HomeChores::UseBooster()
{
    const FarmNet& farm = _view.Farm;
    if (!_booster.MayAsk(_self.Clock))
        return false;
    const bool atOnce = _self.Options.Qa & EggBotQa::Samples;
    // Speed goes first, and only during training with a stint ahead; luck gets its turn when speed
    // isn't due. The test option skips these reasons, but not the check that the old booster has
    // run out.
    const bool speed = farm.SpeedBoosts > 0 && farm.SpeedBoostLeft <= 1.0f && (atOnce || (_self.Is(Job::Train) && _brain.Training.StintAhead()));
    // The infinite lower limit lets eggs that are already ready count too, though their seconds
    // left are negative.
    const bool luck = !speed && farm.LuckBoosts > 0 && farm.LuckBoostLeft <= 1.0f && (atOnce || LuckTarget(LuckWithin, -Ever));
    const BoosterKind kind = speed ? BoosterKind::Speed : BoosterKind::Luck;
    if ((!speed && !luck) || !_self.Ask(EggRequest::UseBooster, static_cast<int>(kind)))
        return false;
    _booster.NextAt = _self.Clock + AnswerDue;
    _self.Say("a {} on ({} held)", Boosters::En(kind), farm.BoostersHeld(kind));
    return true;
}

bool HomeChores::UseEssence()
{
    if (_view.Farm.Essences < 1 || !_essence.MayAsk(_self.Clock))
        return false;
    const auto target = EssenceTarget();
    if (!target || !_self.Ask(EggRequest::UseEssence, target->PetId))
        return false;
    _essence.NextAt = _self.Clock + AnswerDue;
    _self.Say("an Enchanted Essence on pet {} (+{:.2f}/s; {} held)", target->PetId, target->Gain, _view.Farm.Essences);
    return true;
}

std::optional<HomeChores::PetGain> HomeChores::EssenceTarget() const
{
    // Gain is the income with Enchanted in place of the present mutation, less what is given up.
    // If Enchanted were 3 and a pet earned 10 at factor 2, it would come to 15: a gain of 5 if
    // equipped, or of 11 if it pushes out a pet earning 4.
    const auto& pets = _view.Me->Pets;
    int equipped = 0;
    double weakest = std::numeric_limits<double>::infinity();
    for (const PetNet& pet : pets)
        if (pet.Equipped)
        {
            ++equipped;
            weakest = std::min<double>(weakest, pet.Income);
        }
    // With room left, a new pet replaces nothing. The test for zero keeps the infinite start value
    // of weakest out of the sum.
    const double replaces = equipped > 0 && equipped >= _view.Farm.Capacity() ? weakest : 0.0;
    std::optional<PetGain> best;
    for (const PetNet& pet : pets)
    {
        const double factor = Mutations::Income(static_cast<Mutation>(pet.Mutation));
        // The factor is divided by below, so zero must be ruled out here.
        if (pet.Mutation == static_cast<uint8_t>(Mutation::Enchanted) || factor <= 0.0 || _brain.Shopping.Reserved(pet))
            continue;
        const double gain = Mutations::Income(Mutation::Enchanted) * pet.Income / factor - (pet.Equipped ? pet.Income : replaces);
        // The small margin keeps rounding errors from passing for a gain, or from changing the
        // choice between equal pets.
        if (gain > (best ? best->Gain : 0.0) + LeastGain)
            best = {pet.Id, gain};
    }
    return best;
}

bool HomeChores::UseStar()
{
    if (_view.Farm.Stars < 1 || !_star.MayAsk(_self.Clock))
        return false;
    const PetNet* pet = _brain.LyingAbout.StarTarget();
    if (!pet || !_self.Ask(EggRequest::UseStar, pet->Id))
        return false;
    _star.NextAt = _self.Clock + AnswerDue;
    _self.Say("a Shooting Star on pet {} ({} stars held)", pet->Id, _view.Farm.Stars);
    return true;
}

void HomeChores::OnItem(EggRequest request, ActionResult result)
{
    struct Row
    {
        EggRequest Request;
        Item HomeChores::*What;
        int EggBotTally::*Counter;
        double AfterOk, AfterRefusal;
    };
    // Ties each request to its timer, its counter and its waits in seconds. A booster answered at
    // 100 may be asked for again at 102 if it worked and at 130 if refused; NotHere means 102 in
    // any row. A new item needs a row, or its answer is ignored.
    static constexpr Row Rows[] = {
        {EggRequest::UseLuminous, &HomeChores::_luminous, &EggBotTally::LuminousUsed, 1.5, 20.0},
        {EggRequest::UseCharm, &HomeChores::_charm, &EggBotTally::CharmsUsed, 5.0, 20.0},
        {EggRequest::UseBooster, &HomeChores::_booster, &EggBotTally::BoostersUsed, 2.0, 30.0},
        {EggRequest::UseEssence, &HomeChores::_essence, &EggBotTally::PetsEnchanted, 1.3, 20.0},
        {EggRequest::UseStar, &HomeChores::_star, &EggBotTally::MountsMade, 1.3, 20.0},
    };
    const auto row = std::ranges::find(Rows, request, &Row::Request);
    if (row == std::end(Rows))
        return;
    const bool isOk = result == ActionResult::Ok;
    _self.Tally.*row->Counter += isOk;
    (this->*row->What).NextAt = _self.Clock + (isOk ? row->AfterOk : result == ActionResult::NotHere ? 2.0 : row->AfterRefusal);
    if (isOk && request == EggRequest::UseStar)
        _brain.Shopping.EquipSoon();
}

}
