#include "games/quillnap/panels/pen/PenPets.h"

#include "games/quillnap/logic/farm/FarmRules.h"
#include "games/quillnap/texts/StatusLines.h"
#include "platform/ui/UiRoot.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform;
using namespace EggHudFormat;

namespace
{

constexpr int FuseMates = 2;

/// Storage comes last, the best earners first.
bool Before(const PetNet& a, const PetNet& b)
{
    return std::tuple(!a.Equipped, -a.Income, a.Id) < std::tuple(!b.Equipped, -b.Income, b.Id);
}

}

PenPets::PenPets(EggPanel& panel)
    : _panel(panel), _head(panel.Body.Add(Ui::Row())), _title(_head.Add(Ui::Paragraph("", "small", "grow"))),
      _best(_head.Add(panel.SmallButton(panel.L.T("quillnap.pen.equip_best"), []
                                        {
                                            if (EggAgent* me = EggPanel::Me())
                                                me->EquipBestRpc();
                                        }))),
      _penHead(panel.AddNote()), _pen(panel.Body.Add(Ui::Column())), _storeHead(panel.AddNote()),
      _store(panel.Body.Add(Ui::Column()))
{
    _head.Style().FlexShrink(0).MarginTop(8);
    _title.Style().Bold(true).TextColor(EggPanel::HeadingColor);
    _storeHead.Style().MarginTop(6);
    for (Element* list : {&_pen, &_store})
        list->Style().FlexShrink(0);
}

void PenPets::Refresh(const EggAgent& me, const Place& here)
{
    const FarmNet& farm = me.Farm;
    const std::vector<PetNet> pets(me.Pets.begin(), me.Pets.end());
    if (_drawn.Changed({pets, farm.Capacity()}))
        Build(pets, farm.Capacity());

    const bool several = pets.size() > 1, penFull = std::ranges::count(pets, true, &PetNet::Equipped) >= farm.Capacity();
    _best.SetEnabled(!pets.empty());
    for (Row& row : _rows)
    {
        const bool enchants = farm.Essences > 0 && row.Pet.Mutation != static_cast<uint8_t>(Mutation::Enchanted);
        if (!enchants && _taps.Awaited({Deed::Enchant, row.Pet.Id}))
            _taps.Forget();
        row.Equip.SetEnabled(row.Pet.Equipped || !penFull);
        row.Sell.SetEnabled(here.Sells && several);
        if (row.Fuse)
            row.Fuse->SetEnabled(here.Fuses);
        EggPanel::Offer(row.Enchant, enchants, here.Home);
        EggPanel::Offer(row.Mount, several && farm.CanMakeMount(), here.Home);
        ShowAwaited(row);
    }
}

void PenPets::Build(const std::vector<PetNet>& pets, int capacity)
{
    const auto stored = std::ranges::count(pets, false, &PetNet::Equipped);
    const std::string equipped = _panel.N(std::ssize(pets) - stored), room = _panel.N(capacity);
    _title.SetText(_panel.L.T("quillnap.pen.pets", {equipped, room, _panel.N(std::ssize(pets))}));
    _panel.Say(_penHead, true, "quillnap.pen.in_pen", {equipped, room});
    _panel.Say(_storeHead, stored > 0, "quillnap.pen.storage", {_panel.N(stored)});

    _pen.Clear();
    _store.Clear();
    _rows.clear();
    std::vector<PetNet> sorted = pets;
    std::ranges::sort(sorted, Before);
    for (const PetNet& pet : sorted)
    {
        const auto alike = [&pet](const PetNet& other) { return other.Species == pet.Species && other.Star == pet.Star; };
        AddRow(pet, pet.Star < FarmRules::MaxStar && std::ranges::count_if(pets, alike) > FuseMates);
    }
}

void PenPets::AddRow(const PetNet& pet, bool fuses)
{
    const Loc& loc = _panel.L;
    const auto equip = [pet]
    {
        if (EggAgent* me = EggPanel::Me())
            me->EquipRpc(pet.Id, !pet.Equipped);
    };
    const auto twice = [this, id = pet.Id](Deed deed) { return [this, deed, id] { Do(deed, id); }; };
    PenRow row(_panel, pet.Equipped ? _pen : _store);
    row.Face.Show(pet.Species);
    row.Text.SetText(PetLine(loc, pet));
    Button& equips = row.AddButton(loc.T(pet.Equipped ? "quillnap.pen.to_storage" : "quillnap.pen.to_pen"), equip);
    Button& sells = row.AddButton({}, twice(Deed::Sell));
    Button* const fuse = fuses ? &row.AddButton({}, twice(Deed::Fuse)) : nullptr;
    Button& enchants = row.AddButton({}, twice(Deed::Enchant));
    Button& mounts = row.AddButton(loc.T("quillnap.pen.make_mount"), [this, pet] { AskMount(pet); });
    _rows.push_back({pet, equips, sells, fuse, enchants, mounts});
}

void PenPets::Do(Deed deed, int petId)
{
    EggAgent* me = EggPanel::Me();
    if (!_taps.Take({deed, petId}) || !me)
        return;
    if (deed == Deed::Sell)
        me->SellRpc(petId);
    else if (deed == Deed::Fuse)
        me->FuseRpc(petId);
    else
        EggPanel::Ask(&EggLocalControls::TryUseEssence, petId);
}

/// The button that waits for its second tap asks for it.
void PenPets::ShowAwaited(Row& row)
{
    Deed awaited = Deed::None;
    for (const Deed deed : {Deed::Sell, Deed::Fuse, Deed::Enchant})
        if (_taps.Awaited({deed, row.Pet.Id}))
            awaited = deed;
    if (!row.Awaited.Changed(awaited))
        return;
    const Loc& loc = _panel.L;
    const std::string price = Have(loc, row.Pet.Income * Economy::SellSeconds);
    row.Sell.SetText(loc.T(awaited == Deed::Sell ? "quillnap.pen.sell_confirm" : "quillnap.pen.sell", {price}));
    if (row.Fuse)
        row.Fuse->SetText(loc.T(awaited == Deed::Fuse ? "quillnap.pen.fuse_confirm" : "quillnap.pen.fuse"));
    row.Enchant.SetText(loc.T(awaited == Deed::Enchant ? "quillnap.pen.enchant_confirm" : "quillnap.pen.enchant"));
}

void PenPets::AskMount(const PetNet& pet)
{
    _taps.Forget();
    UiRoot* ui = UiRoot::Instance();
    if (!ui)
        return;
    const Loc& loc = _panel.L;
    const std::string name = SpeciesName(loc, pet.Species);
    ui->ClearToasts();
    ui->Modal(loc.T("quillnap.pen.mount_confirm_title", {name}),
              loc.T("quillnap.pen.mount_confirm", {name, Small(loc, pet.Income), Times(loc, MountFactor(pet.Species))}),
              {{loc.T("common.cancel"), {}},
               {loc.T("quillnap.pen.make_mount"), [id = pet.Id] { EggPanel::Ask(&EggLocalControls::TryUseStar, id); }, true}});
}

}
