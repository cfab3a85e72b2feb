#include "games/quillnap/texts/StatusLines.h"

#include "games/quillnap/logic/economy/Banners.h"
#include "games/quillnap/logic/events/GiantPumpkin.h"
#include "games/quillnap/logic/events/MechRules.h"
#include "games/quillnap/texts/EggHudFormat.h"

namespace Zuvo::Games::Quillnap::EggHudFormat
{

namespace
{


/// Fills texts with whole numbers, and takes the shorter ones where they are wanted.
struct Words
{
    const Loc& L;
    bool IsBrief;

    std::string T(std::string_view key) const { return L.T(Brief(L, key, IsBrief)); }
    std::string Count(std::string_view key, int n) const { return L.T(Brief(L, key, IsBrief), {L.Number(std::max(0, n))}); }
    std::string CountOf(std::string_view key, int n, int goal) const
    {
        return L.T(Brief(L, key, IsBrief), {L.Number(std::max(0, n)), L.Number(goal)});
    }
};

std::string EffectPart(const Words& words, std::string_view name, std::string_view alone, float secondsLeft, double factor, bool isAlone)
{
    if (!(secondsLeft > 0.0f))
        return {};
    const std::string key = isAlone ? Brief(words.L, alone, words.IsBrief) : std::string("quillnap.effect.").append(name);
    return words.L.T(key, {words.L.Duration(secondsLeft), Times(words.L, factor)});
}

/// What a pet and a mount have in common.
std::string Breed(const Loc& loc, const PetNet& pet)
{
    const Species* species = SpeciesCatalog::At(pet.Species);
    return Joined(loc, {SpeciesName(loc, species), species ? RarityName(loc, species->Rarity) : "",
                        pet.Star > 0 ? loc.T("quillnap.pen.star", {loc.Number(pet.Star)}) : "",
                        MutationName(loc, static_cast<Mutation>(pet.Mutation))});
}

std::string_view EggKey(EggKind kind)
{
    switch (kind)
    {
    case EggKind::Monster: return "quillnap.egg.monster";
    case EggKind::Rift: return "quillnap.egg.rift";
    case EggKind::Lab: return "quillnap.egg.lab";
    case EggKind::Experiment: return "quillnap.egg.experiment";
    case EggKind::Extinct: return "quillnap.egg.extinct";
    case EggKind::Secret: return "quillnap.egg.secret";
    case EggKind::Pumpkin: return "quillnap.egg.pumpkin";
    case EggKind::Nest: break;
    }
    return "quillnap.egg.nest";
}

}

std::string Items(const Loc& loc, const FarmNet& farm, bool brief)
{
    const Words words{loc, brief};
    std::string crystals, parasites, chests;
    if (farm.Crystals > 0)
        crystals = farm.Crystals < Economy::SakuraCrystals && !farm.Sakura
                       ? words.CountOf("quillnap.items.crystals_goal", farm.Crystals, Economy::SakuraCrystals)
                       : words.Count("quillnap.items.crystals", farm.Crystals);
    if (farm.Parasites > 0)
        parasites = farm.CanFeedFrog() ? words.Count("quillnap.items.parasites", farm.Parasites)
                                       : words.CountOf("quillnap.items.parasites_goal", farm.Parasites, Economy::FrogFeed);
    if (farm.Chests > 0)
        chests = words.Count("quillnap.items.chests", farm.Chests);
    return Joined(loc, {crystals, parasites, chests});
}

std::string RiftLine(const Loc& loc, const FarmNet& farm, bool brief)
{
    const Words words{loc, brief};
    if (const int level = farm.MasteryLevel(); level > 0)
        return words.CountOf("quillnap.rift_line", farm.Tokens, level);
    return farm.Tokens > 0 ? words.Count("quillnap.tokens_line", farm.Tokens) : "";
}

std::string WhiskLine(const Loc& loc, const FarmNet& farm, bool brief)
{
    constexpr int PartsWanted = VaultRules::LostPartCount + VaultRules::DronePartsNeeded;
    if (const int parts = farm.VaultParts(); parts > 0 && !farm.Blaster)
        return loc.T(Brief(loc, "quillnap.whisk_line_parts", brief),
                     {loc.Number(std::max(0, farm.Samples)), loc.Number(parts), loc.Number(PartsWanted)});
    return farm.Samples > 0 ? Words{loc, brief}.Count("quillnap.whisk_line", farm.Samples) : "";
}

std::string LabLine(const Loc& loc, const FarmNet& farm, bool brief)
{
    const Words words{loc, brief};
    const int points = farm.MechPoints, pity = std::min<int>(farm.LabPity, LabRules::PityTop);
    if (points < 1)
        return pity > 0 ? words.CountOf("quillnap.pity_line", pity, LabRules::PityTop) : "";
    if (pity < 1)
        return words.Count("quillnap.mech_line", points);
    return loc.T(Brief(loc, "quillnap.lab_line", brief), {loc.Number(points), loc.Number(pity), loc.Number(LabRules::PityTop)});
}

std::string EffectsLine(const Loc& loc, const FarmNet& farm, bool brief)
{
    const Words words{loc, brief};
    const bool isAlone = farm.CharmOn() + farm.SpeedBoostOn() + farm.LuckBoostOn() == 1;
    return Joined(loc, {EffectPart(words, "charm", "quillnap.charm_line", farm.CharmLeft, BossShop::CharmFactor, isAlone),
                        EffectPart(words, "speed", "quillnap.boost_line.speed", farm.SpeedBoostLeft, Boosters::SpeedFactor, isAlone),
                        EffectPart(words, "luck", "quillnap.boost_line.luck", farm.LuckBoostLeft, Boosters::LuckFactor, isAlone)});
}

std::string TreeLine(const Loc& loc, const FarmNet& farm, bool brief)
{
    if (!farm.Forest || farm.TreeBloomed())
        return {};
    const Words words{loc, brief};
    return farm.TreeEggs() == EnchantedTree::EggsNeeded ? words.T("quillnap.tree_ready")
                                                        : words.CountOf("quillnap.tree_line", farm.TreeEggs(), EnchantedTree::EggsNeeded);
}

std::string WingLine(const Loc& loc, const FarmNet& farm, bool brief)
{
    const Words words{loc, brief};
    std::string butterflies;
    if (farm.Butterflies > 0)
        butterflies = farm.ShrineOpen() && !farm.CanMakeEssence()
                          ? words.CountOf("quillnap.wing.butterflies_goal", farm.Butterflies, EnchantRules::ButterfliesPerEssence)
                          : words.Count("quillnap.wing.butterflies", farm.Butterflies);
    return Joined(loc, {butterflies, farm.Essences > 0 ? words.Count("quillnap.wing.essences", farm.Essences) : "",
                        farm.Stars > 0 ? words.Count("quillnap.wing.stars", farm.Stars) : ""});
}

std::string CandyLine(const Loc& loc, const FarmNet& farm, bool always, bool brief)
{
    if (farm.Candy < 1 && !farm.HasTicket() && !always)
        return {};
    const Words words{loc, brief};
    return Joined(loc, {farm.CanBuyPumpkinEgg() ? words.Count("quillnap.candy_line", farm.Candy)
                                                : words.CountOf("quillnap.candy_line_goal", farm.Candy, GiantPumpkin::Price),
                        farm.HasTicket() ? words.Count("quillnap.tickets_line", farm.Tickets) : ""});
}

std::string EchoLine(const Loc& loc, const FarmNet& farm, bool brief)
{
    if (farm.EchoEggGiven())
        return {};
    if (farm.NextMemory() < 0)
        return Words{loc, brief}.Count("quillnap.echo_line_all", EchoRules::MemoryCount);
    return loc.T(Brief(loc, "quillnap.echo_line", brief),
                 {loc.Number(farm.Memories()), loc.Number(EchoRules::MemoryCount), MemoryHint(loc, farm.NextMemory(), brief)});
}

std::string OwedNames(const Loc& loc, const FarmNet& farm)
{
    const std::span owed(farm.Owed.data(), std::min<size_t>(farm.OwedCount, FarmNet::OwedSlots));
    std::string names;
    for (size_t i = 0; i < owed.size(); ++i)
    {
        if (std::ranges::count(owed.first(i), owed[i]) > 0)
            continue;
        const std::string name = SpeciesName(loc, owed[i]);
        const auto times = std::ranges::count(owed, owed[i]);
        names = Joined(loc, {names, times > 1 ? loc.T("quillnap.pen.owed_times", {name, loc.Number(times)}) : name});
    }
    return names;
}

std::string IncubatorEgg(const Loc& loc, const IncubatorNet& egg)
{
    if (!egg.HasEgg())
        return {};
    return Joined(loc, {loc.T(EggKey(egg.EggKindOf()), {SpeciesName(loc, egg.Species), RarityName(loc, static_cast<Rarity>(egg.Rarity))}),
                        egg.IsLuminous() ? loc.T("quillnap.pen.luminous_mark") : "", egg.IsInfested() ? loc.T("quillnap.infested") : ""});
}

std::string PetLine(const Loc& loc, const PetNet& pet)
{
    return Joined(loc, {Breed(loc, pet), pet.IsHuge() ? loc.T("quillnap.pen.huge") : "",
                        loc.T("quillnap.pen.income", {Small(loc, pet.Income)})});
}

std::string MountLine(const Loc& loc, const PetNet& mount)
{
    return Joined(loc, {Breed(loc, mount), loc.T("quillnap.pen.mount_speed", {Times(loc, MountFactor(mount.Species))})});
}

float MountFactor(int species)
{
    const Species* of = SpeciesCatalog::At(species);
    return of ? MountRules::SpeedFactor(of->Rarity) : 1.0f;
}

std::string MechMilestoneReward(const Loc& loc, int points)
{
    switch (MechRules::MilestoneIndex(points))
    {
    case 0: return loc.T("quillnap.mech_reward.speed", {loc.Number(MechRules::BoostersPerMilestone)});
    case 1: return loc.T("quillnap.mech_reward.luck", {loc.Number(MechRules::BoostersPerMilestone)});
    case 2: return loc.T("quillnap.mech_reward.lab");
    case 3: return loc.T("quillnap.mech_reward.eternal", {SpeciesName(loc, &SpeciesCatalog::WhiskEternal)});
    default: return {};
    }
}

std::string TrainMissText(const Loc& loc, const EggRunner::Missed& missed, bool brief)
{
    const bool raid = missed.What & ExpressMiss::Raid, bloom = missed.What & ExpressMiss::Bloom;
    if (!raid && !bloom)
        return {};
    const std::string key = std::string("quillnap.train_miss_") + (raid && bloom ? "both" : raid ? "raid" : "bloom");
    if (missed.FirstIn < 1.0)
        return loc.T(Brief(loc, key + "_now", brief));
    return loc.T(Brief(loc, key, brief), {Clock(loc, missed.FirstIn)});
}

std::string Podium(const Loc& loc, const RaceNet& race, uint64_t me, const std::function<std::string(const RacerNet&)>& nameOf)
{
    std::string podium;
    for (int place = 1; place <= 3; ++place)
    {
        const RacerNet racer = race.InPlace(place);
        if (!racer.Finished())
            break;
        const std::string name = racer.Agent != 0 && racer.Agent == me ? loc.T("quillnap.race.you")
                                 : nameOf                              ? Isolate(nameOf(racer))
                                                                       : loc.T("quillnap.someone");
        podium = Joined(loc, {podium, loc.T("quillnap.race.podium_item", {Ordinal(loc, place), name})});
    }
    return podium;
}

}
