/*
 * Pins down the economy rules of the farm game: the species catalogue, prices, income, hatching
 * times, egg odds, mutations, running speed, banners and the fusing of pets. Most cases are rows
 * of a local table, and the loop after it feeds each row to one rule, so a new case is usually a
 * new row. Random rules are judged in two ways: by how often each outcome comes up over many
 * draws, and by how many numbers a roll takes from its generator. The generators start from fixed
 * seeds, so a run gives the same result each time.
 */
#include <gtest/gtest.h>

#include <numeric>
#include <set>

#include "games/quillnap/logic/economy/Banners.h"
#include "games/quillnap/logic/economy/BoostRules.h"
#include "games/quillnap/logic/economy/Economy.h"
#include "games/quillnap/logic/economy/EggRolls.h"
#include "games/quillnap/logic/economy/Gifts.h"
#include "games/quillnap/logic/economy/MountRules.h"
#include "games/quillnap/logic/economy/Rarities.h"
#include "games/quillnap/logic/economy/Shops.h"
#include "games/quillnap/logic/economy/Shrine.h"
#include "games/quillnap/logic/economy/SpeciesCatalog.h"
#include "games/quillnap/logic/economy/SpeedCurve.h"
#include "games/quillnap/logic/farm/FarmRules.h"

using namespace Zuvo::Games::Quillnap::Logic;
using Zuvo::Platform::Logic::SimRandom;

namespace
{
// Stands for a price that cannot be paid. Infinity equals itself, so EXPECT_EQ and
// EXPECT_DOUBLE_EQ can compare it like any other price.
constexpr double Never = std::numeric_limits<double>::infinity();
// NaN fails each ordered comparison, so it slips past a plain range check. The rules that get it
// below must fall back to a chosen value.
constexpr double NotANumber = std::numeric_limits<double>::quiet_NaN();

// Builds a record with just the fields that these tests vary; the rest keep their defaults. The
// biome is stored apart from the species, so a pet may carry another biome than the one its
// species belongs to.
PetRecord Pet(int id, const Species& species, double size = 1, Mutation mutation = Mutation::None, int star = 0, int biome = 8)
{
    PetRecord pet;
    pet.Id = id;
    pet.S = species.Id;
    pet.B = biome;
    pet.M = static_cast<int>(mutation);
    pet.Z = size;
    pet.St = star;
    return pet;
}
}

TEST(SpeciesCatalog, ListsAgreeWithTheTable)
{
    // insert().second is false for a value that is already in the set, so one pass finds a
    // repeated id, English name or Persian name.
    std::set<std::string_view> ids, en, fa;
    for (const Species& species : SpeciesCatalog::All)
    {
        EXPECT_EQ(SpeciesCatalog::At(species.Index), &species);
        EXPECT_EQ(SpeciesCatalog::ById(species.Id), &species);
        EXPECT_TRUE(FarmRules::IsSpeciesId(species.Id)) << species.Id;
        EXPECT_TRUE(ids.insert(species.Id).second && en.insert(species.En).second && fa.insert(species.Fa).second)
            << species.Id;

        // Each condition counts as 0 or 1, so the sum tells how many lists hold the species. A
        // nest, rift or lab species must be in exactly one, any other in none.
        const int inLists = (species.Source == SpeciesSource::Nest) + (SpeciesCatalog::BannerOf(&species) >= 0) +
                            (SpeciesCatalog::LabBannerOf(&species) >= 0);
        EXPECT_EQ(inLists, species.Source == SpeciesSource::Nest || species.Rift() || species.Lab()) << species.Id;
        // Looks the species up again through the list and slot that it claims. Addresses are
        // compared, so a copy with equal contents would fail. A special species has no slot here
        // and stands for itself.
        const Species* listed =
            species.Rift() ? &SpeciesCatalog::Banner(SpeciesCatalog::BannerOf(&species))[SpeciesCatalog::BannerSlotOf(&species)]
            : species.Lab()
                ? &SpeciesCatalog::LabBanner(SpeciesCatalog::LabBannerOf(&species))[SpeciesCatalog::LabBannerSlotOf(&species)]
            : species.Special() ? &species
                                : &SpeciesCatalog::Slot(species.Biome, SpeciesCatalog::SlotOf(&species));
        EXPECT_EQ(listed, &species) << species.Id;
    }
    int nests = 0;
    for (int biome = 0; biome < SpeciesCatalog::AllBiomeCount; ++biome)
        for (const Species& species : SpeciesCatalog::OfBiome(biome))
        {
            EXPECT_EQ(species.Biome, biome) << species.Id;
            EXPECT_EQ(species.Source, SpeciesSource::Nest);
            ++nests;
        }
    // Nine biomes have 8 species, one has 16 for its two forms, and three have 6: 72 + 16 + 18 =
    // 106. Adding a nest species means changing this sum.
    EXPECT_EQ(nests, 9 * 8 + 16 + 3 * 6);
    for (int banner : {0, 1, 2})
    {
        EXPECT_EQ(SpeciesCatalog::Banner(banner).back().Rarity, Rarity::Divine);
        EXPECT_EQ(SpeciesCatalog::LabBanner(banner).back().Rarity, Rarity::Divine);
    }
    for (const Species& species : SpeciesCatalog::Extinct)
        EXPECT_EQ(species.Source, SpeciesSource::Extinct);
    for (const Species& species : SpeciesCatalog::Hollow)
        EXPECT_EQ(species.Source, SpeciesSource::GiantPumpkin);
}

TEST(SpeciesCatalog, NamesThatTheRulesSpeakOf)
{
    // Ties the named constants and fixed positions to ids. If the table is reordered, a constant
    // that points at the wrong row shows up here.
    const struct
    {
        const Species* Found;
        std::string_view Id;
    } Cases[] = {
        {&SpeciesCatalog::Archon, "hill.archon"},
        {&SpeciesCatalog::Burner, "hill.burner"},
        {&SpeciesCatalog::Aetheron, "hill.aetheron"},
        {&SpeciesCatalog::StormGolem, "lab.stormgolem"},
        {&SpeciesCatalog::Chompy, "lab.chompy"},
        {&SpeciesCatalog::Prototype, "lab.prototype"},
        {&SpeciesCatalog::WhiskEternal, "lab.whisketernal"},
        {&SpeciesCatalog::GlimmerCricket, "forest.glimmercricket"},
        {&SpeciesCatalog::Echo, "ghost.echo"},
        {&SpeciesCatalog::Slot(6, 0), "blossom.petalbunny"},
        {&SpeciesCatalog::Specials(Rarity::Divine)[1], "special.sunlion"},
        {&SpeciesCatalog::Specials(Rarity::Secret)[0], "special.nestmother"},
        {SpeciesCatalog::HillDivine(HillForm::Shadow), "hill.burner"},
        {SpeciesCatalog::At(157), "ghost.echo"},
    };
    for (const auto& [found, id] : Cases)
        EXPECT_EQ(found->Id, id);

    // Ids are matched with their case: "meadow.chick" is found a few lines further down, this
    // spelling is not.
    EXPECT_EQ(SpeciesCatalog::ById("Meadow.Chick"), nullptr);
    EXPECT_EQ(SpeciesCatalog::Index("nobody"), -1);
    // Index 157 is the last one, as the table above finds "ghost.echo" there. Beyond either end At
    // gives null, while the list functions below throw.
    EXPECT_EQ(SpeciesCatalog::At(158), nullptr);
    EXPECT_EQ(SpeciesCatalog::At(-1), nullptr);
    EXPECT_EQ(SpeciesCatalog::HillDivine(HillForm::Merged), nullptr);
    EXPECT_EQ(SpeciesCatalog::PoolOf(SpeciesCatalog::ById("hill.shadelynx")), HillForm::Shadow);
    EXPECT_EQ(SpeciesCatalog::PoolOf(SpeciesCatalog::ById("meadow.chick")), std::nullopt);
    EXPECT_TRUE(SpeciesCatalog::Specials(Rarity::Legendary).empty());
    EXPECT_THROW(SpeciesCatalog::SlotsOf(13), std::out_of_range);
    EXPECT_THROW(SpeciesCatalog::FirstOf(-1), std::out_of_range);
    EXPECT_THROW(SpeciesCatalog::Banner(3), std::out_of_range);
}

TEST(Economy, PricesGrowAndThenEnd)
{
    using namespace Economy;
    // Levels beyond the last one cost Never instead of repeating the last price. Treadmills count
    // from 1 and grow ninefold, so the twelfth costs 300 × 9^11. Incubators count from 0 and a
    // farm begins with two, so index 2 is the first for sale and index 1 has no price.
    const struct
    {
        const char* What;
        double Found, Expected;
    } Cases[] = {
        {"first treadmill", TreadmillCost(1), 300},
        {"last treadmill", TreadmillCost(12), 300 * std::pow(9, 11)},
        {"no treadmill 13", TreadmillCost(13), Never},
        {"no treadmill 0", TreadmillCost(0), Never},
        {"pen 1", PenCost(1), 800},
        {"no pen 14", PenCost(14), Never},
        {"third incubator", IncubatorCost(2), 2'000},
        {"last incubator", IncubatorCost(7), 15'552'000},
        {"no ninth", IncubatorCost(8), Never},
        {"a farm has two", IncubatorCost(1), Never},
        {"lock 2", LockCost(2), 2'000'000},
        {"no lock 3", LockCost(3), Never},
        {"rebirth", RebirthCost(2), 144'000'000},
        {"trail", TrailCost(11), 550e9},
        {"no trail 12", TrailCost(12), Never},
    };
    for (const auto& [what, found, expected] : Cases)
        EXPECT_DOUBLE_EQ(found, expected) << what;

    FarmState farm;
    // Trails are a bit mask. With bits 0 to 2 set, the next trail is number 3, and its price is
    // the one expected below.
    farm.Trails = 0b111;
    EXPECT_EQ(Price(farm, BuyItem::Trail), 100'000);
    EXPECT_EQ(Price(farm, BuyItem::Treadmill), 300);
    EXPECT_EQ(Price(farm, BuyItem::LockLevel), 50'000);
    // Sakura is paid in crystals, so its money price is 0 while it can be bought. Once owned, both
    // prices become Never; a caller must not take the 0 for a gift.
    EXPECT_EQ(Price(farm, BuyItem::Sakura), 0);
    EXPECT_EQ(CrystalPrice(farm, BuyItem::Sakura), 30);
    // 4095 has all twelve trail bits set, so the next level is 12, for which TrailCost has no
    // price.
    farm.Trails = 4095;
    farm.Traps = 10;
    farm.Sakura = true;
    for (BuyItem item : {BuyItem::Trail, BuyItem::Trap, BuyItem::Sakura})
        EXPECT_EQ(Price(farm, item), Never);
    EXPECT_EQ(CrystalPrice(farm, BuyItem::Sakura), Never);
    EXPECT_EQ(NextLevel(farm, BuyItem::Trail), 12);

    // More money than any price here, so only the number of rebirths can decide: the tenth is
    // still allowed, an eleventh is not.
    farm.Money = 1e300;
    farm.BestBiome = 5;
    farm.Rebirths = 9;
    EXPECT_TRUE(CanRebirth(farm));
    farm.Rebirths = 10;
    EXPECT_FALSE(CanRebirth(farm));
}

TEST(Economy, TrainingPaysByTreadmillTrailAndRebirths)
{
    EXPECT_DOUBLE_EQ(Economy::TreadmillGain(0), 0);
    EXPECT_DOUBLE_EQ(Economy::TreadmillGain(1), 3);
    EXPECT_NEAR(Economy::TreadmillGain(9), 32985, 1);
    EXPECT_NEAR(Economy::TreadmillGain(12), 351228, 1);
    // A level above the last one pays like level 12.
    EXPECT_EQ(Economy::TreadmillGain(99), Economy::TreadmillGain(12));
    // Mask 0b101 lacks the middle trail, yet the highest one owned sets the factor: 3 for the
    // treadmill × 1.6 for the trail × 1.5 for two rebirths = 7.2.
    EXPECT_DOUBLE_EQ(Economy::SpeedGain(1, 0b101, 2), 3 * 1.6 * 1.5) << "the best trail counts, owned in any order";
}

TEST(Economy, PetsEarnByTheBiomeTheyCameFrom)
{
    const Species& chick = SpeciesCatalog::All[0];
    // Base income is 7 to the power of the biome, with exceptions. Biome 10 pays 1, 11 pays 7^4 =
    // 2401 and 12 pays 7^6 = 117649. Negative biomes count as 0, and 255 is held at 7^63.
    const struct
    {
        int Biome;
        double Base;
    } Bases[] = {{-5, 1}, {0, 1}, {3, 343}, {9, 40353607}, {10, 1}, {11, 2401}, {12, 117649}, {255, std::pow(7, 63)}};
    for (const auto& [biome, base] : Bases)
        EXPECT_DOUBLE_EQ(Economy::BaseIncome(biome), base) << biome;
    EXPECT_DOUBLE_EQ(Economy::PetIncome(&SpeciesCatalog::Archon, 1, Mutation::Rainbow, 1.5, 2), 7 * 400 * 1.5 * 12 * 4);
    // A species id that the catalogue does not know, as a stored record might hold. It must be
    // worth nothing and must not upset the sums over a farm.
    PetRecord stranger = Pet(1, chick);
    stranger.S = "moon.cheese";
    EXPECT_EQ(Economy::SellValue(stranger), 0);

    FarmState farm;
    farm.Pets = {Pet(1, chick, 1, Mutation::None, 0, 0), Pet(2, chick, 1, Mutation::Gold, 0, 0), stranger};
    // The gold chick and the stranger stand in the pen, the plain chick does not. Only the gold
    // chick earns: 2 × 1.25 × 1.1 = 2.75, where the last two factors come from the rebirth and the
    // completed biome.
    farm.Pets[1].Eq = farm.Pets[2].Eq = true;
    farm.Rebirths = 1;
    for (const Species& species : SpeciesCatalog::OfBiome(0))
        farm.Index.emplace_back(species.Id);
    EXPECT_EQ(Economy::CompletedBiomes(farm.Index), 1);
    EXPECT_DOUBLE_EQ(Economy::FarmIncome(farm), 2 * 1.25 * 1.1) << "only who stands in the pen";
    // One missing species is enough to make the biome incomplete again.
    farm.Index.pop_back();
    EXPECT_EQ(Economy::CompletedBiomes(farm.Index), 0);
}

TEST(Economy, EggsTakeTheirTime)
{
    const struct
    {
        EggKind Kind;
        Rarity Of;
        double Seconds;
    } Cases[] = {
        {EggKind::Nest, Rarity::Common, 12},         {EggKind::Nest, Rarity::Legendary, 240},
        {EggKind::Monster, Rarity::Common, 600},     {EggKind::Rift, Rarity::Divine, 900},
        {EggKind::Lab, Rarity::Rare, 1200},          {EggKind::Experiment, Rarity::Eternal, 2400},
        {EggKind::Experiment, Rarity::Divine, 1800}, {EggKind::Experiment, Rarity::Mythic, 1200},
        {EggKind::Extinct, Rarity::Epic, 900},       {EggKind::Secret, Rarity::Secret, 2400},
        {EggKind::Pumpkin, Rarity::Rare, 1500},
    };
    for (const auto& [kind, rarity, seconds] : Cases)
    {
        EXPECT_DOUBLE_EQ(Economy::IncubationSeconds(kind, rarity, false), seconds);
        // The third argument shortens each time to six tenths: 12 seconds become 7.2, and 2400
        // become 1440.
        EXPECT_DOUBLE_EQ(Economy::IncubationSeconds(kind, rarity, true), seconds * 0.6);
    }
    EXPECT_EQ(Gifts::KindOf(&SpeciesCatalog::Echo), EggKind::Secret);
    // No species at all counts as an experiment egg, so KindOf may be asked with null.
    EXPECT_EQ(Gifts::KindOf(nullptr), EggKind::Experiment);
    EXPECT_DOUBLE_EQ(Gifts::Seconds(FarmState(), 0, nullptr), 1200);
}

namespace
{

/// How often each outcome came up, against the odds it should have.
void ExpectShares(const std::vector<int>& counts, const std::vector<double>& odds)
{
    // The odds are divided by their sum, so callers may pass percentages, weights or
    // probabilities.
    const double total = std::accumulate(counts.begin(), counts.end(), 0.0),
                 sum = std::accumulate(odds.begin(), odds.end(), 0.0);
    // Both lists must be equally long before the loop uses one index for both. ASSERT leaves only
    // this helper, so the calling test goes on.
    ASSERT_EQ(counts.size(), odds.size());
    for (size_t i = 0; i < counts.size(); ++i)
    {
        // The spread of a binomial count. For odds of 40 in 100 and 200,000 draws, 80,000 are
        // expected with a deviation of about 219, so up to about 1,095 either way is accepted.
        // With odds of 0 just the tiny constant remains, and a single hit fails.
        const double p = odds[i] / sum, deviation = std::sqrt(total * p * (1 - p));
        EXPECT_NEAR(counts[i], total * p, 5 * deviation + 1e-9) << "outcome " << i;
    }
}

}

TEST(EggRolls, ComeOutByTheirOdds)
{
    constexpr int Draws = 200'000;
    // All counts below draw from this one generator in turn. An added or moved line shifts the
    // numbers that the later ones get.
    SimRandom rng(11);
    // Tallies the results of draw, which must lie between 0 and outcomes - 1, since they index the
    // list directly.
    const auto count = [&](int outcomes, auto draw) {
        std::vector<int> counts(outcomes);
        for (int i = 0; i < Draws; ++i)
            ++counts[draw()];
        return counts;
    };
    const auto slot = [](const Species& species) { return SpeciesCatalog::SlotOf(&species); };

    ExpectShares(count(8, [&] { return slot(EggRolls::NestEgg(rng, 3, false)); }), {30, 30, 14, 14, 7, 3, 1.5, 0.5});
    // The flag multiplies the last four weights by 1.5, so 7 becomes 10.5 and 0.5 becomes 0.75.
    // The first four stay as they are.
    ExpectShares(count(8, [&] { return slot(EggRolls::NestEgg(rng, 3, true)); }), {30, 30, 14, 14, 10.5, 4.5, 2.25, 0.75});
    // Biome 8 holds two pools of eight. The Shadow form draws from slots 8 to 15 alone; the Merged
    // form below draws from both, with the last four weights of each doubled.
    ExpectShares(count(16, [&] { return slot(EggRolls::NestEgg(rng, 8, false, HillForm::Shadow)); }),
                 {0, 0, 0, 0, 0, 0, 0, 0, 30, 30, 14, 14, 7, 3, 1.5, 0.5});
    ExpectShares(count(16, [&] { return slot(EggRolls::NestEgg(rng, 8, false, HillForm::Merged)); }),
                 {30, 30, 14, 14, 14, 6, 3, 1, 30, 30, 14, 14, 14, 6, 3, 1});
    ExpectShares(count(6, [&] { return slot(EggRolls::NestEgg(rng, 11, true)); }), {60, 28, 10.5, 4.5, 2.25, 0.75});
    ExpectShares(count(5, [&] { return SpeciesCatalog::BannerSlotOf(&EggRolls::RiftEgg(rng, 1)); }), {40, 30, 18, 9, 3});
    ExpectShares(count(5, [&] { return SpeciesCatalog::LabBannerSlotOf(&EggRolls::LabEgg(rng, 2, 24)); }), {40, 30, 18, 9, 3});
    // Subtracting the start of the list gives the position, which works only because the roll
    // returns a reference into that very list.
    ExpectShares(count(6, [&] { return int(&EggRolls::ExtinctEgg(rng) - SpeciesCatalog::Extinct.data()); }),
                 {30, 25, 18, 14, 9, 4});
    ExpectShares(count(5, [&] { return int(&EggRolls::PumpkinEgg(rng) - SpeciesCatalog::Hollow.data()); }), {40, 30, 18, 9, 3});
    // Monster eggs come from biomes 4, 5 and 7, equally often.
    ExpectShares(count(8, [&] { return EggRolls::MonsterEgg(rng).Biome; }), {0, 0, 0, 0, 1, 1, 0, 1});
    ExpectShares(count(4, [&] {
        const Species& species = EggRolls::RareEgg(rng, 2);
        return species.Rarity == Rarity::Legendary ? 0
               : species.Rarity == Rarity::Mythic  ? 1
               : species.Rarity == Rarity::Divine  ? 2
                                                   : 3;
    }), {0.55, 0.39, 0.055, 0.005});
    // The three mutations add up to 0.2235, and the rest hatch without one.
    ExpectShares(count(4, [&] { return int(EggRolls::Hatch(rng, true, 2).Mutation); }), {1 - 0.2235, 0.18, 0.036, 0.0075});
    ExpectShares(count(2, [&] { return EggRolls::Hatch(rng, false).Huge(); }), {0.98, 0.02});
    ExpectShares(count(2, [&] { return EggRolls::Infested(rng); }), {0.94, 0.06});
    ExpectShares(count(2, [&] { return EggRolls::Zombified(rng, 2); }), {0.6, 0.4});
    // At a pity of 25 the egg is certain; the lab draw above, with 24, still follows the usual
    // odds.
    EXPECT_EQ(&EggRolls::LabEgg(rng, 2, 25), &SpeciesCatalog::StormGolem);
}

TEST(EggRolls, TakeTheSameDrawsWhateverComesOut)
{
    const struct
    {
        const char* What;
        int Draws;
        std::function<void(SimRandom&)> Roll;
    } Rolls[] = {
        {"nest", 1, [](SimRandom& r) { EggRolls::NestEgg(r, 8, true, HillForm::Merged); }},
        {"monster", 2, [](SimRandom& r) { EggRolls::MonsterEgg(r); }},
        {"rare", 2, [](SimRandom& r) { EggRolls::RareEgg(r, 4); }},
        {"hatch", 3, [](SimRandom& r) { EggRolls::Hatch(r, false); }},
        {"special", 3, [](SimRandom& r) { EggRolls::Special(r, {}); }},
        {"spectral by day", 1, [](SimRandom& r) { EggRolls::Spectral(r, false); }},
    };
    for (const auto& [what, draws, roll] : Rolls)
        for (uint64_t seed = 1; seed < 200; ++seed)
        {
            // Two generators with the same seed: one makes the roll, the other skips the stated
            // number of values. If their next values agree, the roll took exactly that many,
            // whatever came out, and later rolls from the stream do not shift.
            SimRandom rolled(seed), counted(seed);
            roll(rolled);
            for (int i = 0; i < draws; ++i)
                counted.NextULong();
            ASSERT_EQ(rolled.NextULong(), counted.NextULong()) << what;
        }
}

TEST(Mutations, TheBestOfferWinsAndOnlyItsItemIsUsed)
{
    using enum Mutation;
    // The expected choice holds the mutation, then whether the potion and the serum were used.
    // Gold with both at hand becomes Scrambled and spends the serum alone. SpiritBloom and Rainbow
    // already beat the offers, so nothing is spent.
    const struct
    {
        Mutation Rolled;
        bool Luminous, Potion, Serum;
        Mutations::HatchChoice Expected;
    } Cases[] = {
        {None, false, false, false, {None}},
        {Gold, false, true, true, {Scrambled, false, true}},
        {Gold, false, true, false, {Fractured, true, false}},
        {SpiritBloom, false, true, false, {SpiritBloom}},
        {Rainbow, false, true, true, {Rainbow}},
        {Rainbow, true, true, true, {Luminous}},
    };
    for (const auto& [rolled, luminous, potion, serum, expected] : Cases)
        EXPECT_EQ(Mutations::AtHatch(rolled, luminous, potion, serum), expected) << int(rolled);

    EXPECT_EQ(Mutations::FromRoll(0.1, false), None);
    EXPECT_EQ(Mutations::FromRoll(0.1, true), Gold);
    // Luck of 0.5 or NaN still gives Gold at a roll of 0.07, so neither makes the odds worse.
    EXPECT_EQ(Mutations::FromRoll(0.07, false, 0.5), Gold) << "luck never hurts";
    EXPECT_EQ(Mutations::FromRoll(0.07, false, NotANumber), Gold);
    // The second roll alone would bring SpiritBloom, as the next line shows, so Mecha ranks above
    // it. Without the flags, the same rolls bring nothing.
    EXPECT_EQ(Mutations::SpecialFromRolls(0.3, 0.01, 0.01, {true, true, true}), Mecha);
    EXPECT_EQ(Mutations::SpecialFromRolls(0.5, 0.01, 0.5, {true, true, true}), SpiritBloom);
    EXPECT_EQ(Mutations::SpecialFromRolls(0.5, 0.13, 0.5, {true, true, true}), Bloom);
    EXPECT_EQ(Mutations::SpecialFromRolls(0.3, 0.01, 0.01, {}), None);
}

TEST(Speed, LegsFollowTheStat)
{
    // The figures fit 7 + 2.6 × log10(1 + stat / 100): a stat of 900 gives 9.6 and 9,900 gives
    // 12.2. The speed stops at 34, and a negative or NaN stat counts as 0.
    const struct
    {
        double Stat;
        float Speed;
    } Cases[] = {{0, 7}, {-4, 7}, {NotANumber, 7}, {900, 9.6f}, {9'900, 12.2f}, {1e18, 34}};
    for (const auto& [stat, speed] : Cases)
        EXPECT_FLOAT_EQ(SpeedCurve::MetresPerSecond(stat), speed) << stat;
    EXPECT_NEAR(SpeedCurve::StatFor(9.6), 900, 1e-6);
    // StatFor reverses the curve and treats speeds above the top one as the top one, so its result
    // stays finite.
    EXPECT_EQ(SpeedCurve::StatFor(50), SpeedCurve::StatFor(34));

    EXPECT_EQ(Economy::RunSpeed(900, false, true, 1.4f, true, true), 0);
    // With an egg the mount keeps a quarter of its bonus, 1.4 becoming 1.1, and the last flag adds
    // nothing. Without an egg, in the next line, the mount counts in full and both flags multiply.
    EXPECT_FLOAT_EQ(Economy::RunSpeed(900, true, false, 1.4f, false, true), 9.6f * 0.92f * 1.1f) << "an egg takes the boost";
    EXPECT_FLOAT_EQ(Economy::RunSpeed(900, false, false, 1.4f, true, true), 9.6f * 1.4f * 1.8f * 2);
    EXPECT_FLOAT_EQ(MountRules::FactorNow(1.2f, true), 1.05f);
    EXPECT_FLOAT_EQ(MountRules::FactorNow(0.9f, false), 1);
    EXPECT_EQ(MountRules::SpeedFactorOf(nullptr), 1);
    EXPECT_EQ(MountRules::SpeedFactor(Rarity(200)), 1.4f);
    // 7.89² is about 62.25, or 6.5² + 2 × 20 × 0.5: enough speed to rise half a metre higher.
    EXPECT_NEAR(MountRules::JumpVelocity(6.5f, -20, true), 7.89f, 0.001f);
    // The factor grows by 0.04 with each rarity until the cap: rarity 7 gives 1.38, rarity 8 would
    // give 1.42 and is held at 1.4.
    for (int rarity = 0; rarity < 9; ++rarity)
        EXPECT_FLOAT_EQ(MountRules::Factors[rarity], std::min(1.4f, 1.1f + 0.04f * float(rarity)));
}

TEST(BoostRules, PhoneAndServerAgreeOnSteps)
{
    using namespace BoostRules;
    // A reported start is kept between 0.25 seconds ago and now: 95 becomes 99.75 and 101 becomes
    // 100. NaN counts as now.
    EXPECT_EQ(StartFor(101, 100), 100);
    EXPECT_EQ(StartFor(99.9, 100), 99.9);
    EXPECT_EQ(StartFor(95, 100), 99.75);
    EXPECT_EQ(StartFor(NotANumber, 100), 100);
    // The first step is likewise held between 101 and 131 when the current step is 100, so a phone
    // can neither reach back nor book far ahead.
    EXPECT_EQ(FirstStep(5, 100), 101u);
    EXPECT_EQ(FirstStep(120, 100), 120u);
    EXPECT_EQ(FirstStep(200, 100), 131u);
    // The window includes its first step and excludes its end. The time limit has a grace of one
    // second, so 50.9 passes and 51 does not. A fourth value ends the boost early, from that step
    // on. With no steps given, time alone decides, without grace.
    const StepWindow window{101, 401, 50.0};
    EXPECT_FALSE(StepBoosted(100, 40, window));
    EXPECT_TRUE(StepBoosted(400, 50.9, window));
    EXPECT_FALSE(StepBoosted(400, 51, window));
    EXPECT_FALSE(StepBoosted(401, 40, window));
    EXPECT_FALSE(StepBoosted(200, 40, {101, 401, 50.0, 200}));
    EXPECT_TRUE(StepBoosted(199, 40, {101, 401, 50.0, 200}));
    EXPECT_TRUE(StepBoosted(9, 49.9, {0, 0, 50.0}));
    EXPECT_FALSE(StepBoosted(9, 50, {0, 0, 50.0}));
}

TEST(Banners, ChangeEveryThreeHoursOfUtc)
{
    // Each banner lasts 10,800 seconds and three take turns, so 32,400 is back at the first. The
    // lab changes half a turn later. Second -1 belongs to the turn before, which needs rounding
    // down and not towards zero.
    const struct
    {
        double Utc;
        int Rift, Lab;
        double RiftLeft, LabLeft;
    } Cases[] = {{0, 0, 0, 10800, 5400},     {5400, 0, 1, 5400, 10800},       {10799, 0, 1, 1, 5401},
                 {10800, 1, 1, 10800, 5400}, {16200, 1, 2, 5400, 10800},      {32400, 0, 0, 10800, 5400},
                 {-1, 2, 0, 1, 5401},        {NotANumber, 0, 0, 10800, 10800}};
    for (const auto& [utc, rift, lab, riftLeft, labLeft] : Cases)
    {
        EXPECT_EQ(RiftBanners::InForce(utc), rift) << utc;
        EXPECT_EQ(LabBanners::InForce(utc), lab) << utc;
        EXPECT_EQ(RiftBanners::SecondsLeft(utc), riftLeft) << utc;
        EXPECT_EQ(LabBanners::SecondsLeft(utc), labLeft) << utc;
    }
    EXPECT_EQ(LabRules::PityAfter(24, 2), 25);
    EXPECT_EQ(LabRules::PityAfter(25, 3), 25);
    EXPECT_EQ(LabRules::PityAfter(25, 4), 0);
    EXPECT_EQ(ExperimentShop::UntilRestock(7199), 1);
    EXPECT_EQ(ExperimentShop::StockHour(-1), -1);
    EXPECT_EQ(BossShop::Price(BossItem(9)), Never);
    EXPECT_FALSE(RiftAltar::Offerable(Pet(1, SpeciesCatalog::All[2])));
    EXPECT_TRUE(RiftAltar::Offerable(Pet(1, SpeciesCatalog::All[4])));
}

TEST(Shrine, FusesTheBestPair)
{
    FarmState farm;
    // Pets 4 and 3 are alike apart from their ids and stand in reverse order, so the lower id must
    // win and not the first in the list.
    farm.Pets = {Pet(1, SpeciesCatalog::Archon, 0.9), Pet(4, SpeciesCatalog::Archon, 1.2, Mutation::Gold, 1),
                 Pet(3, SpeciesCatalog::Archon, 1.2, Mutation::Gold, 1)};
    EXPECT_FALSE(Shrine::CanFuse(farm));
    farm.Pets.push_back(Pet(5, SpeciesCatalog::Burner, 1.5, Mutation::Rainbow));
    farm.Pets.back().Eq = true;
    const Shrine::Pair pair = Shrine::Pick(farm);
    ASSERT_TRUE(pair);
    EXPECT_EQ(pair.Archon->Id, 3) << "the older of two alike";

    const PetRecord fused = Shrine::Fuse(*pair.Archon, *pair.Burner, 9);
    // The fused pet takes the best of both parents: the size and mutation of the Burner and the
    // star of the Archon. It stands in the pen because one parent did.
    PetRecord expected = Pet(9, SpeciesCatalog::Aetheron, 1.5, Mutation::Rainbow, 1);
    expected.Eq = true;
    EXPECT_EQ(fused, expected);
}

TEST(HillForms, EachNightHasItsFormAndAllRoomsSeeBothSides)
{
    // Nights are numbered from dusk at second 285, not from full darkness. Before the first one
    // the number is 0 and the form is Light.
    EXPECT_EQ(HillForms::NightAt(284.9), 0);
    EXPECT_EQ(HillForms::NightAt(285), 1);
    EXPECT_EQ(HillForms::InForce(5, 284.9), HillForm::Light);
    std::vector<int> counts(3);
    for (uint64_t seed = 1; seed <= 2000; ++seed)
        for (int night = 1; night <= 10; ++night)
            ++counts[int(HillForms::ForNight(seed, night))];
    ExpectShares(counts, {0.475, 0.475, 0.05});
    // Night 3 begins at 285 + 2 × 450 = 1185. Ten seconds later the form by time must equal the
    // form by number.
    EXPECT_EQ(HillForms::ForNight(77, 3), HillForms::InForce(77, 285 + 2 * 450 + 10));
}
