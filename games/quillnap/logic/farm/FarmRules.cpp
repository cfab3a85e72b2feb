/*
 * Decides whether a saved farm may be used, and raises an older one to the current version.
 * `VersionOfKeys` picks the version, `CheckKeys` compares the key names with that version's
 * tables, `Validate` holds the values against the limits of the farm's own version, and `Upgrade`
 * comes last. The functions share no state: limits and key tables are constants, and type errors
 * arrive as the `Malformed` flags of the farm and its records.
 */
#include "games/quillnap/logic/farm/FarmRules.h"

#include <algorithm>
#include <cmath>

namespace Zuvo::Games::Quillnap::Logic::FarmRules
{

namespace
{

template <typename Number>
bool In(Number x, Number lo, Number hi)
{
    return x >= lo && x <= hi;    // false for NaN
}

// Equal sizes plus one hit for each expected key leave no room for an unknown or doubled name. An
// egg of version 1 has slot, s, b and ready: adding "k" makes five names instead of four, and "k"
// in place of "ready" keeps four but leaves "ready" with a count of 0.
template <typename Keys>
bool SameKeys(const KeysFound::List& found, const Keys& known, int version)
{
    const auto expected = [&](const Key& key) { return key.Since <= version; };
    const auto count = [&](std::string_view name) { return std::count(found.begin(), found.end(), name); };
    const auto wanted = static_cast<size_t>(std::count_if(std::begin(known), std::end(known), expected));
    return found.size() == wanted && std::all_of(std::begin(known), std::end(known),
                                                 [&](const Key& key) { return !expected(key) || count(key.Name) == 1; });
}

// Sorting brings equal texts side by side. The vector is taken by value, so the farm's own order
// stays as it was.
bool AllDifferent(std::vector<std::string_view> texts)
{
    std::sort(texts.begin(), texts.end());
    return std::adjacent_find(texts.begin(), texts.end()) == texts.end();
}

bool IsSound(const PetRecord& pet)
{
    return !pet.Malformed && pet.Id >= 1 && IsSpeciesId(pet.S) && In(pet.B, 0, MaxBiome) && In(pet.M, 0, MaxMutation) &&
           In(pet.Z, MinSize, MaxSize) && In(pet.St, 0, MaxStar);
}

bool HasId(std::span<const PetRecord> pets, int id)
{
    return std::ranges::find(pets, id, &PetRecord::Id) != pets.end();
}

/// Each record sound, and no id twice.
bool AreSound(std::span<const PetRecord> pets)
{
    // Each record is compared only with those before it, so a pair is looked at once. The work
    // grows with the square of the count, which is why the callers test the size limit first.
    for (size_t i = 0; i < pets.size(); ++i)
        if (!IsSound(pets[i]) || HasId(pets.first(i), pets[i].Id))
            return false;
    return true;
}

bool PetsAreSound(const FarmState& farm)
{
    return !farm.PetsMalformed && farm.Pets.size() <= MaxPets && AreSound(farm.Pets) &&
           farm.EquippedCount() <= farm.Pen + BasePen;
}

bool MountsAreSound(const FarmState& farm)
{
    // A mount shares the id sequence with the pets: its id must lie below `NextPetId` and belong
    // to no pet in the farm.
    return !farm.MountsMalformed && farm.Mounts.size() <= MaxMounts && AreSound(farm.Mounts) &&
           std::none_of(farm.Mounts.begin(), farm.Mounts.end(), [&](const PetRecord& mount) {
               return mount.Eq || mount.Id >= farm.NextPetId || HasId(farm.Pets, mount.Id);
           });
}

bool EggsAreSound(const FarmState& farm)
{
    // `Validate` works out every part even when "incubators" has already failed, so a negative
    // count can arrive here. Without the `max` it would turn into a huge unsigned limit.
    if (farm.EggsMalformed || farm.Eggs.size() > static_cast<size_t>(std::max(farm.Incubators, 0)))
        return false;
    // One bit for each slot taken: eggs in slots 0 and 2 give binary 101, and another egg for slot
    // 2 finds its bit set. The range test must stay ahead of the shift, because shifting by a
    // negative count is undefined.
    unsigned slots = 0;
    for (const EggRecord& egg : farm.Eggs)
    {
        if (egg.Malformed || !In(egg.Slot, 0, std::min(farm.Incubators, MaxIncubators) - 1) || (slots >> egg.Slot & 1) != 0 ||
            !IsSpeciesId(egg.S) || !In(egg.B, 0, MaxBiome) || egg.Ready < 0 || !In(egg.K, 0, MaxEggKindOf(farm.V)))
            return false;
        slots |= 1u << egg.Slot;
    }
    return true;
}

bool AreSpecies(const std::vector<std::string>& ids, size_t max)
{
    // Repeats pass here. The index forbids them separately in `Validate`, while the same species
    // may be owed twice.
    return ids.size() <= max && std::all_of(ids.begin(), ids.end(), [](const std::string& id) { return IsSpeciesId(id); });
}

bool ItemsAreSound(const FarmState& farm)
{
    return !farm.ItemsMalformed && std::all_of(std::begin(ItemKeys), std::end(ItemKeys), [&](const ItemKey& item) {
        return In(farm.Items.*item.Counter, 0, item.Max);
    });
}

bool StatsAreSound(const FarmState& farm)
{
    return !farm.StatsMalformed && std::all_of(std::begin(StatsKeys), std::end(StatsKeys), [&](const StatKey& stat) {
        return In(farm.Stats.*stat.Counter, int64_t{0}, MaxStat);
    });
}

}

int Whole(double x)
{
    // The range test comes first because casting a double that doesn't fit is undefined; NaN fails
    // it too. 3.0 gives 3 and 2.5 gives `NotWhole`. The lowest int is itself beyond the range
    // tested, so no accepted number can be mistaken for `NotWhole`.
    return std::abs(x) <= std::numeric_limits<int>::max() && x == std::trunc(x) ? static_cast<int>(x) : NotWhole;
}

int64_t WholeLong(double x)
{
    // The bound lies a little below 2^63, about 9.223e18. The largest int64_t has no exact double
    // and would round up to 2^63, which no longer fits the cast.
    return std::abs(x) <= 9.2e18 && x == std::trunc(x) ? static_cast<int64_t>(x) : NotWholeLong;
}

int VersionOfKeys(double v)
{
    // Only a value that is no whole int falls back to the newest version. A whole but unknown one,
    // such as 99, is returned as it is.
    const int whole = Whole(v);
    return whole == NotWhole ? Version : whole;
}

std::string_view CheckKeys(int version, const KeysFound& found)
{
    // An unknown version is measured by the newest keys, so its keys may pass here; `Validate`
    // then answers "v".
    if (!Known(version))
        version = Version;
    const auto all = [&](const std::vector<KeysFound::List>& objects, const auto& known) {
        return std::all_of(objects.begin(), objects.end(), [&](const auto& keys) { return SameKeys(keys, known, version); });
    };
    // Absent stats or items pass their own test, but the missing key itself fails among the top
    // keys if the version expects it.
    const bool same = SameKeys(found.Top, TopKeys, version) && all(found.Pets, PetKeys) && all(found.Eggs, EggKeys) &&
                      (!found.Stats || SameKeys(*found.Stats, StatsKeys, version)) &&
                      (!found.Items || SameKeys(*found.Items, ItemKeys, version)) && all(found.Mounts, PetKeys);
    return same ? "" : "keys";
}

bool IsSpeciesId(std::string_view s)
{
    // "meadow.chick" has its dot at 6 and passes. ".chick", "meadow." and "a.b.c" each fail one of
    // the dot tests.
    const size_t dot = s.find('.');
    return s.size() <= SpeciesMaxLength && dot != s.npos && dot > 0 && dot + 1 < s.size() && s.find('.', dot + 1) == s.npos &&
           std::all_of(s.begin(), s.end(), [](char c) { return c == '.' || (c >= 'a' && c <= 'z'); });
}

std::string_view Validate(const FarmState& farm)
{
    // A malformed pet is passed over so that the fault is reported as "pets", not as "nextPetId",
    // which stands earlier in the table.
    const bool idsBelowNext = std::all_of(farm.Pets.begin(), farm.Pets.end(), [&](const PetRecord& pet) {
        return pet.Malformed || pet.Id < farm.NextPetId;
    });
    const bool indexOnce = AllDifferent({farm.Index.begin(), farm.Index.end()});

    // The order of the table decides which key is answered when several parts fail. For trails, 7
    // & 8 is 0 and passes, while 5 & 6 is 4 and fails because a trail in between is missing.
    const struct
    {
        std::string_view Key;
        bool Sound;
    } parts[] = {
        {"v", Known(farm.V)},
        {"money", In(farm.Money, 0.0, MaxMoney)},
        {"speed", In(farm.Speed, 0.0, MaxSpeed)},
        {"treadmill", In(farm.Treadmill, 0, MaxTreadmillOf(farm.V))},
        {"trails", In(farm.Trails, 1, TrailsMaskOf(farm.V)) && (farm.Trails & (farm.Trails + 1)) == 0},    // bought in order
        {"pen", In(farm.Pen, 0, MaxPenOf(farm.V))},
        {"incubators", In(farm.Incubators, MinIncubators, MaxIncubators)},
        {"lock", In(farm.Lock, 0, MaxLock)},
        {"traps", In(farm.Traps, 0, MaxTraps)},
        {"rebirths", In(farm.Rebirths, 0, MaxRebirths)},
        {"bestBiome", In(farm.BestBiome, 0, MaxBestBiome)},
        {"nextPetId", In(farm.NextPetId, 1, MaxPetId) && idsBelowNext},
        {"pets", PetsAreSound(farm)},
        {"eggs", EggsAreSound(farm)},
        {"index", !farm.IndexMalformed && AreSpecies(farm.Index, MaxIndex) && indexOnce},
        {"items", ItemsAreSound(farm)},
        {"sakura", !farm.SakuraMalformed},
        {"mastery", In(farm.Mastery, 0, MaxMastery)},
        {"lostParts", In(farm.LostParts, 0, MaxLostParts)},
        {"blaster", !farm.BlasterMalformed},
        {"chompy", In(farm.Chompy, 0, MaxChompy)},
        {"labPity", In(farm.LabPity, 0, MaxLabPity)},
        {"mechPoints", In(farm.MechPoints, 0, MaxMechPoints)},
        {"owed", !farm.OwedMalformed && AreSpecies(farm.Owed, MaxOwed)},
        {"forest", !farm.ForestMalformed},
        {"tree", In(farm.Tree, 0, MaxTree)},
        {"net", !farm.NetMalformed},
        {"lute", !farm.LuteMalformed},
        {"mushrooms", !farm.MushroomsMalformed},
        {"mounts", MountsAreSound(farm)},
        {"echo", In(farm.Echo, 0, MaxEcho)},
        {"stats", StatsAreSound(farm)},
    };
    for (const auto& part : parts)
        if (!part.Sound)
            return part.Key;
    return {};
}

void Upgrade(FarmState& farm)
{
    if (!Known(farm.V) || farm.V == Version)
        return;
    // The limits only grow from version to version, so values that were sound stay sound: a
    // treadmill at 10, the most in version 2, is below the 12 allowed now. The three flags must be
    // down because `Validate` refuses a farm that has one set.
    farm.V = Version;
    farm.ItemsMalformed = farm.OwedMalformed = farm.MountsMalformed = false;
}

}
