/*
 * Answers questions about classes from constant tables: the spec of an id, the level that deed
 * counts are worth, the key of a deed, a starting kit and the class of a bot. Nothing is kept
 * between calls. An id or deed without an entry yields null, an empty text or an empty list, not
 * an exception.
 */
#include "games/survival/logic/survivors/Classes.h"

#include <fmt/format.h>

#include <algorithm>

#include "base/Text.h"

namespace Zuvo::Games::Survival::Logic
{

namespace
{

// Indexed by the value of Deed, so the names have to stay in the enum's order; one left out in the
// middle would shift the keys after it.
constexpr std::string_view DeedNames[] = {
    "None",          "MealsCooked", "LogsBurned",     "TreesFelled",    "LogsPickedUp",    "ScrapGround", "ChestsOpened",
    "Revives",       "MedsUsed",    "BunniesKilled",  "WolvesKilled",   "BarricadesBuilt", "TrapsSet",    "FishCaught",
    "BigFishCaught", "ArrowKills",  "NightsSurvived", "CropsHarvested", "PlotsWatered",
};

/// Items of a class from one level to another.
struct KitItem
{
    ClassId Class;
    int From, To;
    ItemStack Stack;
};
// From and To are both inclusive, and each matching row is handed out. The two rows of arrows
// don't overlap, so a level 2 ranger gets a bow and 20 arrows, not 32.
constexpr KitItem StartKits[] = {
    {ClassId::Camper, 2, 3, {ItemId::CookedMeat, 2}},  {ClassId::Medic, 3, 3, {ItemId::Medkit, 1}},
    {ClassId::Builder, 3, 3, {ItemId::Trap, 2}},       {ClassId::Fisher, 1, 3, {ItemId::OldRod, 1}},
    {ClassId::Ranger, 1, 3, {ItemId::Bow, 1}},         {ClassId::Ranger, 1, 1, {ItemId::Arrows, 12}},
    {ClassId::Ranger, 2, 3, {ItemId::Arrows, 20}},     {ClassId::Farmer, 1, 3, {ItemId::WateringCan, 1}},
    {ClassId::Farmer, 1, 3, {ItemId::CarrotSeeds, 2}},
};

}

std::string ClassKit::ToString() const
{
    const ClassSpec* spec = Classes::Get(Id);
    return spec ? fmt::format("{} {}", spec->Name, Level) : "none";
}

const ClassSpec* Classes::Get(ClassId id)
{
    const auto found = std::find_if(std::begin(All), std::end(All), [&](const ClassSpec& spec) { return spec.Id == id; });
    return found == std::end(All) ? nullptr : found;
}

int Classes::Level(const ClassSpec& spec, int a, int b)
{
    // The weaker deed decides: a camper with 80 meals but 100 logs stays at level 1, as level 2
    // needs 150 logs.
    return a >= spec.A3 && b >= spec.B3 ? 3 : a >= spec.A2 && b >= spec.B2 ? 2 : 1;
}

std::string Classes::DeedKey(Deed deed)
{
    const auto index = static_cast<size_t>(deed);
    if (index >= std::size(DeedNames))
        return {};
    const std::string_view name = DeedNames[index];
    return ToLowerAscii(name.substr(0, 1)).append(name.substr(1));
}

ClassKit Classes::ForBot(std::string_view userId)
{
    if (userId.empty())
        return {};
    uint32_t hash = 0x811C9DC5u;
    for (char16_t unit : ToUtf16(userId))
        hash = (hash ^ unit) * 16777619u;
    constexpr uint32_t Count = std::size(All);
    // The remainder picks the class and the quotient the level, so the two vary separately. A hash
    // of 20 gives 20 % 9 + 1 = 3, Scavenger, and 20 / 9 % 3 + 1 = 3. This needs the ids in All to
    // run from 1 without gaps, and adding a class reshuffles the bots.
    return {static_cast<ClassId>(hash % Count + 1), static_cast<int>(hash / Count % MaxLevel) + 1};
}

std::vector<ItemStack> Classes::StartKit(ClassKit kit)
{
    std::vector<ItemStack> items;
    for (const KitItem& item : StartKits)
        if (item.Class == kit.Id && kit.Level >= item.From && kit.Level <= item.To)
            items.push_back(item.Stack);
    return items;
}

}
