/*
 * Lists the pets that can be offered and names what stands in the way of the trade. Gather
 * rebuilds the list when the player's pets have changed, and fills `_pets` and `_inPen`, which
 * Obstacle and LeastMissed then read. `_inPen` counts pets of any rarity, since one that the altar
 * refuses can still be the one that stays in the pen.
 */
#include "games/quillnap/panels/EggAltarPanel.h"

#include "games/quillnap/texts/StatusLines.h"

namespace Zuvo::Games::Quillnap
{

using namespace EggHudFormat;

namespace
{

std::string About(const Loc& loc)
{
    return loc.T("quillnap.altar.info", {loc.Number(RiftAltar::PetsOffered), loc.Duration(Economy::RiftHatchSeconds)});
}

// A species that the catalogue does not know is not offered.
bool IsTaken(const PetNet& pet)
{
    const Species* species = SpeciesCatalog::At(pet.Species);
    return species && species->Rarity >= RiftAltar::MinRarity;
}

/// Those in storage, then those that earn least.
bool Before(const PetNet& a, const PetNet& b) { return std::tuple(a.Equipped, a.Income, a.Id) < std::tuple(b.Equipped, b.Income, b.Id); }

}

EggAltarPanel::EggAltarPanel(EggPanels& panels)
    : EggTradePanel(panels, "quillnap.altar.", "pets", About(panels.L), EggBannerBlock::Of::Rift)
{
}

EggTradePanel::Choice EggAltarPanel::ChoiceOf(const PetNet& pet) const
{
    return {.Id = pet.Id,
            .Species = pet.Species,
            .Text = Joined(L, {PetLine(L, pet), L.T(pet.Equipped ? "quillnap.altar.in_pen" : "quillnap.altar.in_storage")})};
}

void EggAltarPanel::Gather(const EggAgent& me, const EggRunner&)
{
    const std::vector<PetNet> pets(me.Pets.begin(), me.Pets.end());
    if (!_drawn.Changed(pets))
        return;
    _inPen = static_cast<int>(std::ranges::count(pets, true, &PetNet::Equipped));
    _pets.clear();
    std::ranges::copy_if(pets, std::back_inserter(_pets), IsTaken);
    std::ranges::sort(_pets, Before);
    std::vector<Choice> choices;
    for (const PetNet& pet : _pets)
        choices.push_back(ChoiceOf(pet));
    SetChoices(std::move(choices));
}

std::string EggAltarPanel::Obstacle(const EggAgent& me, const EggRunner& room) const
{
    const auto leavesPen = std::ranges::count_if(_pets, [this](const PetNet& pet) { return pet.Equipped && IsPicked(pet.Id); });
    // Having exactly as many as wanted is not enough, as one pet must be left over: three wanted
    // means at least four owned.
    if (me.Pets.Count() <= Wanted)
        return L.T("quillnap.altar.need_fourth");
    // With two in the pen and both picked, 2 <= 2 refuses, because nobody would stay.
    if (_inPen <= leavesPen)
        return L.T("quillnap.altar.need_pen");
    if (!HasFreeIncubator(me, room))
        return L.T("quillnap.altar.need_incubator");
    // The place comes last, so a player who is elsewhere first learns what else is lacking.
    return Stands(&EggLocalControls::AtAltar) ? "" : L.T("quillnap.altar.need_here");
}

/// One pet stays in the pen, whatever it earns.
std::vector<EggTradePanel::Choice> EggAltarPanel::LeastMissed() const
{
    std::vector<Choice> picks;
    // Goes down with each pick from the pen. With two in the pen and none in storage, the first is
    // picked, the count drops to 1 and the other is passed over, so the result can be shorter than
    // `Wanted`.
    int inPen = _inPen;
    for (const PetNet& pet : _pets)
        if (picks.size() < Wanted && (!pet.Equipped || inPen > 1))
        {
            picks.push_back(ChoiceOf(pet));
            inPen -= pet.Equipped;
        }
    return picks;
}

bool EggAltarPanel::Trade(int a, int b, int c) { return Ask(&EggLocalControls::TryOffer, a, b, c); }

}
