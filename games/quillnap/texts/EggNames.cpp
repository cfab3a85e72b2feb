#include <fmt/format.h>

#include "games/quillnap/logic/economy/Banners.h"
#include "games/quillnap/logic/economy/Economy.h"
#include "games/quillnap/logic/economy/Rarities.h"
#include "games/quillnap/logic/economy/SpeciesCatalog.h"
#include "games/quillnap/logic/events/EchoRules.h"
#include "games/quillnap/logic/map/Spaces.h"
#include "games/quillnap/texts/EggHudFormat.h"
#include "platform/logic/TextKey.h"
#include "platform/ui/session/HudWords.h"

// Names of what the game's tables list. The languages' own word comes first, the table's fills in.
namespace Zuvo::Games::Quillnap::EggHudFormat
{

using namespace Logic;

namespace
{

constexpr std::string_view RarityKeys[] = {"common", "uncommon", "rare", "epic", "legendary", "mythic", "divine", "secret", "eternal"};
static_assert(std::size(RarityKeys) == Rarities::Count);
constexpr std::string_view MutationKeys[] = {"none", "gold", "diamond", "rainbow", "bloom", "spiritbloom", "mecha", "fractured",
                                             "luminous", "scrambled", "skeletal", "enchanted", "spectral", "zombified"};
static_assert(std::size(MutationKeys) == Mutations::Count);

std::string Named(const Loc& loc, std::string_view family, std::string_view id, std::string_view en, std::string_view fa)
{
    const std::string key = std::string(family).append(id);
    return loc.Has(key) ? loc.T(key) : std::string(loc.IsRtl() ? fa : en);
}

/// A name from a table whose rows have an id and both names.
template <typename Row, size_t Count>
std::string NameIn(const Row (&table)[Count], const Loc& loc, std::string_view family, int i, const std::string& otherwise = {})
{
    if (i < 0 || i >= static_cast<int>(Count))
        return otherwise;
    return Named(loc, family, table[i].Id, table[i].En, table[i].Fa);
}

}

std::string Brief(const Loc& loc, std::string_view key, bool brief) { return Platform::HudWords(loc, brief).Brief(key); }
std::string Joined(const Loc& loc, std::initializer_list<std::string> parts) { return Platform::HudWords(loc, false).Joined(parts); }

std::string SpeciesName(const Loc& loc, int species) { return SpeciesName(loc, SpeciesCatalog::At(species)); }
std::string SpeciesName(const Loc& loc, const Species* species)
{
    return species ? std::string(loc.IsRtl() ? species->Fa : species->En) : loc.T("quillnap.species_unknown");
}
std::string EggName(const Loc& loc, int species, bool isMonster)
{
    return isMonster ? loc.T("quillnap.monster") : SpeciesName(loc, species);
}

std::string RarityName(const Loc& loc, Rarity rarity)
{
    const size_t i = static_cast<size_t>(rarity);
    if (i >= std::size(RarityKeys))
        return std::to_string(i);
    return Named(loc, "quillnap.rarity.", RarityKeys[i], Rarities::En(rarity), Rarities::Fa(rarity));
}

std::string MutationName(const Loc& loc, Mutation mutation)
{
    const size_t i = static_cast<size_t>(mutation);
    if (mutation == Mutation::None)
        return {};
    if (i >= std::size(MutationKeys))
        return std::to_string(i);
    return Named(loc, "quillnap.mutation.", MutationKeys[i], Mutations::En(mutation), Mutations::Fa(mutation));
}

std::string BiomeName(const Loc& loc, int biome)
{
    const BiomeSpec* spec = Spaces::Spec(biome);
    return spec ? Named(loc, "quillnap.biome.", spec->Id, spec->En, spec->Fa) : loc.T("quillnap.place.valley");
}

std::string GuardianName(const Loc& loc, int biome)
{
    const BiomeSpec* spec = Spaces::Spec(biome);
    return spec ? Named(loc, "quillnap.guardian.", spec->GuardianId, spec->GuardianEn, spec->GuardianFa)
                : loc.T("quillnap.guardian.any");
}

std::string TrailName(const Loc& loc, int trail) { return NameIn(Economy::Trails, loc, "quillnap.trail.", trail); }
std::string BannerName(const Loc& loc, int banner) { return NameIn(RiftBanners::Names, loc, "quillnap.rift_banner.", banner); }
std::string LabBannerName(const Loc& loc, int banner) { return NameIn(LabBanners::Names, loc, "quillnap.lab_banner.", banner); }
std::string WareName(const Loc& loc, int item)
{
    static constexpr std::string_view Keys[] = {"quillnap.item.treadmill", "quillnap.item.trail", "quillnap.item.pen", "quillnap.item.incubator",
                                                "quillnap.item.trap", "quillnap.item.locklevel", "quillnap.item.sakura"};
    if (item < 0)
        return loc.T("quillnap.item.rebirth");
    return item < static_cast<int>(std::size(Keys)) ? loc.T(Keys[item]) : std::to_string(item);
}

std::string BossItemName(const Loc& loc, int item)
{
    return NameIn(BossShop::Items, loc, "quillnap.bossitem.", item, loc.T("quillnap.bossitem.other"));
}
std::string ExperimentItemName(const Loc& loc, int item)
{
    return NameIn(ExperimentShop::Items, loc, "quillnap.xitem.", item, loc.T("quillnap.xitem.other"));
}
std::string BoosterName(const Loc& loc, BoosterKind kind)
{
    return ExperimentItemName(loc, static_cast<int>(kind == BoosterKind::Luck ? ExperimentItem::LuckBooster : ExperimentItem::SpeedBooster));
}

std::string HillFormName(const Loc& loc, HillForm form)
{
    const std::string key = Platform::Logic::TextKey("quillnap.hill.", form);
    return loc.Has(key) ? loc.T(key) : boost::describe::enum_to_string(form, "");
}

std::string MemoryName(const Loc& loc, int memory) { return NameIn(EchoRules::Memories, loc, "quillnap.memory.", memory); }
std::string MemoryHint(const Loc& loc, int memory, bool brief)
{
    if (memory < 0 || memory >= EchoRules::MemoryCount)
        return {};
    return loc.T(Brief(loc, std::string("quillnap.echo_hint.").append(EchoRules::Memories[memory].Id), brief));
}

std::string BossName(const Loc& loc, RiftBoss boss)
{
    return loc.T(boss == RiftBoss::Mech ? "quillnap.boss_name.mech" : "quillnap.boss_name.overlord");
}

std::string Ordinal(const Loc& loc, int place)
{
    const std::string key = "quillnap.ord." + std::to_string(place);
    return place > 0 && loc.Has(key) ? loc.T(key) : loc.Number(place);
}

}
