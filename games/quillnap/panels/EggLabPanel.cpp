#include "games/quillnap/panels/EggLabPanel.h"

#include <ranges>

#include "games/quillnap/logic/economy/Banners.h"
#include "games/quillnap/texts/StatusLines.h"

namespace Zuvo::Games::Quillnap
{

using namespace EggHudFormat;

namespace
{

/// What a monster's egg counts as: nobody knows what is in it.
constexpr int MonsterWorth = static_cast<int>(Rarity::Legendary);

int WorthOf(const IncubatorNet& egg) { return egg.IsMonster() ? MonsterWorth : egg.Rarity; }

std::string About(const Loc& loc)
{
    return loc.T("quillnap.lab.info", {loc.Number(LabRules::EggsOffered), loc.Duration(Economy::LabHatchSeconds)});
}

}

EggLabPanel::EggLabPanel(EggPanels& panels) : EggTradePanel(panels, "quillnap.lab.", "eggs", About(panels.L), EggBannerBlock::Of::Lab) {}

EggTradePanel::Choice EggLabPanel::ChoiceOf(const Egg& egg) const
{
    const std::string state = egg.In.Taken != 0   ? L.T("quillnap.pen.taken")
                              : egg.Seconds == 0 ? L.T("quillnap.pen.ready")
                                                 : L.Duration(egg.Seconds);
    return {.Id = egg.Slot,
            .ReadyAt = egg.In.ReadyAt,
            .Species = egg.In.IsMonster() ? SpeciesCatalog::None : egg.In.Species,
            .Text = L.T("quillnap.lab.egg", {N(egg.Slot + 1), IncubatorEgg(L, egg.In), state}),
            .Free = egg.In.Taken == 0};
}

void EggLabPanel::Gather(const EggAgent& me, const EggRunner& room)
{
    std::vector<Egg> eggs;
    for (int slot = 0; slot < IncubatorCount(me); ++slot)
        if (const IncubatorNet egg = IncubatorAt(me, room, slot); egg.HasEgg())
            eggs.push_back({slot, egg, Whole(egg.ReadyAt - room.ServerNow())});
    if (eggs == _eggs)
        return;
    _eggs = std::move(eggs);
    std::vector<Choice> choices;
    for (const Egg& egg : _eggs)
        choices.push_back(ChoiceOf(egg));
    SetChoices(std::move(choices));
}

/// How near the rarest species of the banner is.
std::string EggLabPanel::Promise(const EggAgent& me, const EggRunner& room) const
{
    const Species& best = SpeciesCatalog::LabBanner(room.LabBannerNow())[LabRules::Fifth];
    const int pity = me.Farm->LabPity;
    return pity < LabRules::PityTop ? L.T("quillnap.lab.pity", {N(pity), N(LabRules::PityTop)})
                                    : L.T("quillnap.lab.pity_top", {SpeciesName(L, &best), RarityName(L, best.Rarity)});
}

std::string EggLabPanel::Obstacle(const EggAgent& me, const EggRunner& room) const
{
    if (!FarmIn(me, room))
        return L.T("quillnap.farm.loading");
    return Stands(&EggLocalControls::AtLab) ? "" : L.T("quillnap.lab.need_here");
}

std::string EggLabPanel::Warning() const
{
    int best = -1;
    for (const Egg& egg : _eggs)
        if (IsPicked(egg.Slot))
        {
            if (egg.In.IsLuminous())
                return L.T("quillnap.lab.warn_luminous");
            best = std::max<int>(best, egg.In.IsMonster() ? -1 : egg.In.Rarity);
        }
    return best < static_cast<int>(Rarity::Legendary) ? "" : L.T("quillnap.lab.warn_rare", {RarityName(L, static_cast<Rarity>(best))});
}

std::vector<EggTradePanel::Choice> EggLabPanel::LeastMissed() const
{
    std::vector<Egg> eggs;
    std::ranges::copy_if(_eggs, std::back_inserter(eggs), [](const Egg& egg) { return egg.In.Taken == 0; });
    std::ranges::sort(eggs, {}, [](const Egg& egg) { return std::tuple(egg.In.IsLuminous(), WorthOf(egg.In), -egg.In.ReadyAt, egg.Slot); });
    std::vector<Choice> picks;
    for (size_t i = 0; i < std::min<size_t>(eggs.size(), Wanted); ++i)
        picks.push_back(ChoiceOf(eggs[i]));
    return picks;
}

bool EggLabPanel::Trade(int a, int b, int c)
{
    const bool sent = Ask(&EggLocalControls::TryLabOffer, a, b, c);
    if (sent)
        DropPicks();
    return sent;
}

}
