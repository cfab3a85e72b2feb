/*
 * Checks the rules a farm must keep, apart from any JSON: which keys each version has, which
 * values are allowed, how older farms are raised to version 6, and how numbers and species ids are
 * judged. Two of the tests take valid input from Full or KeysOf and spoil one thing, so the fault
 * that comes back points to that change. KeysOf takes its names from the rule tables themselves,
 * so the counts written out in the first test are what notices a key added or lost.
 */
#include <gtest/gtest.h>

#include <cmath>
#include <functional>

#include "games/quillnap/logic/farm/FarmRules.h"

using namespace Zuvo::Games::Quillnap::Logic;

namespace
{

/// A farm that uses all limits of the current version.
FarmState Full()
{
    FarmState farm = FarmState::Fresh();
    // Sitting on the limit lets a case break a rule with one small step, here 1.1e18 for Speed and
    // below 13 for Treadmill.
    farm.Money = farm.Speed = 1e18;
    farm.Treadmill = 12;
    // 4095 is twelve set bits in a row. The cases below refuse 0, and also 5, which is binary 101
    // and has a gap.
    farm.Trails = 4095;
    farm.Pen = 13;
    farm.Incubators = 8;
    // Has to stay above the pet ids: a case sets it to the last pet's 80 and is refused.
    farm.NextPetId = FarmRules::MaxPetId;
    // Ids 2 to 17 are equipped. The cases below show that one more equipped pet is too many, and
    // so is one more pet, even with the unused id 81.
    for (int id = 2; id <= 80; ++id)
        farm.Pets.push_back({.Id = id, .S = "a.b", .B = 63, .M = 63, .Z = 2.0, .St = 3, .Eq = id <= 17});
    // The eggs take slots 0 to 7 and kinds 0 to 7. With Incubators lowered to 7 the egg in slot 7
    // has no place, and the fault is "eggs", not "incubators".
    for (int slot = 0; slot < 8; ++slot)
        farm.Eggs.push_back({.Slot = slot, .S = "lake.heron", .K = slot});
    // Ids from 101 keep clear of the pets, as a mount may not share an id with a pet.
    for (int id = 101; id <= 103; ++id)
        farm.Mounts.push_back({.Id = id, .S = "lake.heron", .Z = 0.5});
    farm.Owed.assign(8, "lake.heron");
    farm.Items.DroneParts = 3;
    farm.Items.Candy = 1'000'000;
    farm.Echo = 63;
    farm.Tree = 4;
    return farm;
}

// The key names found in a save of that version with one pet and one egg.
FarmRules::KeysFound KeysOf(int version)
{
    const auto list = [&](const auto& keys) {
        FarmRules::KeysFound::List names;
        for (const FarmRules::Key& key : keys)
            if (key.Since <= version)
                names.push_back(key.Name);
        return names;
    };
    FarmRules::KeysFound found{
        .Top = list(FarmRules::TopKeys), .Pets = {list(FarmRules::PetKeys)}, .Eggs = {list(FarmRules::EggKeys)}};
    found.Stats = list(FarmRules::StatsKeys);
    // Version 1 has no items at all, so the optional list stays unset.
    if (version > 1)
        found.Items = list(FarmRules::ItemKeys);
    return found;
}

}

TEST(FarmRules, EachVersionHasItsKeysAndNoOthers)
{
    // Indexed by version; the empty first entry only fills index 0.
    const struct
    {
        size_t Top, Eggs, Items;
    } counts[] = {{}, {16, 4, 0}, {18, 6, 3}, {19, 7, 8}, {25, 7, 14}, {31, 7, 17}, {32, 7, 19}};
    for (int version = 1; version <= 6; ++version)
    {
        const FarmRules::KeysFound keys = KeysOf(version);
        EXPECT_EQ(keys.Top.size(), counts[version].Top);
        EXPECT_EQ(keys.Eggs[0].size(), counts[version].Eggs);
        EXPECT_EQ(keys.Items.value_or(FarmRules::KeysFound::List()).size(), counts[version].Items);
        // Keys must fit their own version and no other. Version 7 is held to the keys of 6, so a
        // farm from the future is refused for its "v" and not for its keys.
        for (int other = 1; other <= 7; ++other)
            EXPECT_EQ(FarmRules::CheckKeys(other, keys).empty(), std::min(other, 6) == version) << version << " as " << other;
    }

    using Keys = FarmRules::KeysFound;
    // Some of these keep the number of keys: a last name replaced by a copy of the first leaves
    // the count right and each name known, yet must fail. "Crystals" shows that case matters.
    const std::function<void(Keys&)> spoils[] = {
        [](Keys& k) { k.Top.pop_back(); },
        [](Keys& k) { k.Top.back() = "cheat"; },
        [](Keys& k) { k.Top.back() = k.Top.front(); },
        [](Keys& k) { k.Pets.push_back({"id"}); },
        [](Keys& k) { k.Eggs[0].push_back("slot"); },
        [](Keys& k) { k.Stats->clear(); },
        [](Keys& k) { k.Items->front() = "Crystals"; },
        [](Keys& k) { k.Mounts.push_back({}); },
    };
    for (size_t i = 0; i < std::size(spoils); ++i)
    {
        Keys keys = KeysOf(6);
        spoils[i](keys);
        EXPECT_EQ(FarmRules::CheckKeys(6, keys), "keys") << i;
    }
}

TEST(FarmRules, ASpoiledFarmIsRefusedByTheKeyThatBreaksTheRules)
{
    EXPECT_EQ(FarmRules::Validate(FarmState::Fresh()), "");
    EXPECT_EQ(FarmRules::Validate(Full()), "");

    // Validate names the first rule broken, in a fixed order. Full set to version 2 has both a
    // treadmill and egg kinds too high for it, and "treadmill" is what comes back.
    const struct
    {
        std::string_view Key;
        std::function<void(FarmState&)> Spoil;
    } cases[] = {
        {"v", [](FarmState& f) { f.V = 7; }},
        {"v", [](FarmState& f) { f.V = 0; }},
        {"money", [](FarmState& f) { f.Money = std::nan(""); }},
        {"money", [](FarmState& f) { f.Money = -1.0; }},
        {"speed", [](FarmState& f) { f.Speed = 1.1e18; }},
        {"treadmill", [](FarmState& f) { f.Treadmill = 13; }},
        {"treadmill", [](FarmState& f) { f.V = 2; }},
        {"trails", [](FarmState& f) { f.Trails = 5; }},
        {"trails", [](FarmState& f) { f.Trails = 0; }},
        {"pen", [](FarmState& f) { f.Pen = -1; }},
        {"incubators", [](FarmState& f) { f.Incubators = 9; }},
        {"lock", [](FarmState& f) { f.Lock = 3; }},
        {"traps", [](FarmState& f) { f.Traps = 11; }},
        {"rebirths", [](FarmState& f) { f.Rebirths = 11; }},
        {"bestBiome", [](FarmState& f) { f.BestBiome = 64; }},
        {"nextPetId", [](FarmState& f) { f.NextPetId = f.Pets.back().Id; }},
        {"pets", [](FarmState& f) { f.Pets.push_back({.Id = 81, .S = "a.b"}); }},
        {"pets", [](FarmState& f) { f.Pets[17].Eq = true; }},
        {"pets", [](FarmState& f) { f.Pets[1].Id = 1; }},
        {"pets", [](FarmState& f) { f.Pets[1].Z = 2.1; }},
        {"pets", [](FarmState& f) { f.Pets[1].S = "Lake.heron"; }},
        {"pets", [](FarmState& f) { f.PetsMalformed = true; }},
        {"eggs", [](FarmState& f) { f.Eggs[1].Slot = 0; }},
        {"eggs", [](FarmState& f) { f.Eggs[1].Slot = 8; }},
        {"eggs", [](FarmState& f) { f.Eggs[1].K = 8; }},
        {"eggs", [](FarmState& f) { f.V = 5; }},    // kind 7 came later
        {"eggs", [](FarmState& f) { f.Incubators = 7; }},
        {"index", [](FarmState& f) { f.Index.push_back(f.Index[0]); }},
        {"items", [](FarmState& f) { f.Items.DroneParts = 4; }},
        {"items", [](FarmState& f) { f.Items.Candy = 1'000'001; }},
        {"sakura", [](FarmState& f) { f.SakuraMalformed = true; }},
        {"owed", [](FarmState& f) { f.Owed.push_back("lake.heron"); }},
        {"mounts", [](FarmState& f) { f.Mounts[0].Eq = true; }},
        {"mounts", [](FarmState& f) { f.Mounts[0].Id = f.Pets[0].Id; }},
        {"echo", [](FarmState& f) { f.Echo = 64; }},
        {"stats", [](FarmState& f) { f.Stats.Lost = -1; }},
    };
    for (const auto& [key, spoil] : cases)
    {
        // A new farm for each case, so that no earlier damage can hide the fault looked for.
        FarmState farm = Full();
        spoil(farm);
        EXPECT_EQ(FarmRules::Validate(farm), key) << &spoil - &cases[0].Spoil;
    }
}

TEST(FarmRules, OlderFarmsBecomeCurrentOnesWithoutLoss)
{
    for (int version = 1; version <= 5; ++version)
    {
        FarmState farm = FarmState::Fresh();
        farm.V = version;
        farm.Money = 123.0;
        ASSERT_EQ(FarmRules::Validate(farm), "");
        // Copied before Upgrade, which changes the farm in place. Only V may differ afterwards.
        FarmState expected = farm;
        expected.V = 6;
        FarmRules::Upgrade(farm);
        EXPECT_EQ(farm, expected);
    }
}

TEST(FarmRules, NumbersOfASaveAreWholeOrNothing)
{
    // The largest int passes, but the smallest, -2147483648, counts as not whole. Fractions, NaN
    // and infinity do too, while -3.0 is fine: the sign is left to other rules.
    const struct
    {
        double In;
        int Out;
    } cases[] = {{2147483647.0, 2147483647}, {-2147483648.0, FarmRules::NotWhole}, {1.5, FarmRules::NotWhole}, {-3.0, -3},
                 {std::nan(""), FarmRules::NotWhole}, {INFINITY, FarmRules::NotWhole}};
    for (const auto& [in, out] : cases)
        EXPECT_EQ(FarmRules::Whole(in), out) << in;
    // A 64-bit integer ends near 9.22e18, so this one does not fit.
    EXPECT_EQ(FarmRules::WholeLong(9.3e18), FarmRules::NotWholeLong);
    EXPECT_EQ(FarmRules::WholeLong(1e12), 1'000'000'000'000);
    EXPECT_EQ(FarmRules::VersionOfKeys(3.0), 3);
    // A version that is not whole is held to the current keys, so the fault can be laid on "v"
    // itself.
    EXPECT_EQ(FarmRules::VersionOfKeys(2.5), 6);
}

TEST(FarmRules, SpeciesIdsAreTwoLowerCaseWords)
{
    for (const std::string_view id : {"meadow.chick", "a.b"})
        EXPECT_TRUE(FarmRules::IsSpeciesId(id)) << id;
    // The last id is well formed but has 26 + 1 + 6 = 33 characters, so its length alone is what
    // fails.
    for (const std::string_view id :
         {"", "a", ".", "a.", ".a", "a.b.c", "A.b", "a.b1", "a. b", "abcdefghijklmnopqrstuvwxyz.abcdef"})
        EXPECT_FALSE(FarmRules::IsSpeciesId(id)) << id;
}
