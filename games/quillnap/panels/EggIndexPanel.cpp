#include "games/quillnap/panels/EggIndexPanel.h"

#include "games/quillnap/logic/economy/Banners.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform;
using namespace EggHudFormat;

namespace
{

constexpr float FaceSide = 26.0f, ChipRadius = 10.0f;
static_assert(RiftBanners::Count == LabBanners::Count && RiftBanners::Seconds == LabBanners::Seconds);

}

EggIndexPanel::EggIndexPanel(EggPanels& panels) : EggPanel(panels, {}, panels.L.T("quillnap.index.note"))
{
    for (int biome = 0; biome < SpeciesCatalog::BiomeCount; ++biome)
        AddBiome(biome);
    AddSources("quillnap.index.specials", {SpeciesSource::RareCycle});
    AddSources("quillnap.index.hill_specials", {SpeciesSource::HillDivine, SpeciesSource::Shrine});
    AddBanners(Turn::Rift);
    AddBanners(Turn::Lab);
    AddSources("quillnap.index.experiments", {SpeciesSource::Experiment, SpeciesSource::MechMastery});
    AddSources("quillnap.index.extinct", {SpeciesSource::Extinct});
    AddSources("quillnap.index.forest_secret", {SpeciesSource::MushroomRing});
    for (int biome = SpeciesCatalog::BiomeCount; biome < SpeciesCatalog::AllBiomeCount; ++biome)
        AddBiome(biome);
    AddSources("quillnap.index.hollow", {SpeciesSource::GiantPumpkin});
    AddSources("quillnap.index.echo", {SpeciesSource::Echo});
}

// Making it

EggIndexPanel::Group& EggIndexPanel::AddGroup(std::string name)
{
    return _groups.emplace_back(Group{.Head = &AddHeading(), .Name = std::move(name)});
}

void EggIndexPanel::AddBiome(int biome)
{
    Group& group = AddGroup(BiomeName(L, biome));
    group.Completes = true;
    if (biome != ValleyLayout::HillBiome)
        return AddChips(group, SpeciesCatalog::OfBiome(biome));
    for (const HillForm form : {HillForm::Light, HillForm::Shadow})
    {
        AddNote(HillFormName(L, form)).Style().MarginTop(2);
        AddChips(group, SpeciesCatalog::HillPool(form));
    }
}

void EggIndexPanel::AddBanners(Turn kind)
{
    const bool lab = kind == Turn::Lab;
    for (int banner = 0; banner < SpeciesCatalog::BannerCount; ++banner)
    {
        const std::string name = lab ? LabBannerName(L, banner) : EggHudFormat::BannerName(L, banner);
        Group& group = AddGroup(L.T(lab ? "quillnap.index.lab_banner" : "quillnap.index.banner", {name}));
        group.Kind = kind;
        group.Banner = banner;
        AddChips(group, lab ? SpeciesCatalog::LabBanner(banner) : SpeciesCatalog::Banner(banner));
    }
}

void EggIndexPanel::AddSources(std::string_view key, std::initializer_list<SpeciesSource> sources)
{
    Group& group = AddGroup(L.T(key));
    Element& row = AddChipRow();
    for (const Species& species : SpeciesCatalog::All)
        if (std::ranges::find(sources, species.Source) != sources.end())
            AddChip(group, row, species);
}

void EggIndexPanel::AddChips(Group& group, std::span<const Species> species)
{
    Element& row = AddChipRow();
    for (const Species& one : species)
        AddChip(group, row, one);
}

Element& EggIndexPanel::AddChipRow()
{
    Element& row = Body.Add(Ui::Row("wrap"));
    row.Style().FlexShrink(0);
    return row;
}

void EggIndexPanel::AddChip(Group& group, Element& row, const Species& species)
{
    Element& box = row.Add(Ui::Row());
    box.SetPickable(false);
    box.Style().FlexGrow(1).FlexShrink(0).Margin(3).Padding(2).PaddingLeft(4).PaddingRight(4).Radius(ChipRadius).BorderWidth(1);
    PetPortrait& face = box.Add(std::make_shared<PetPortrait>(FaceSide));
    face.Show(species.Index);
    Label& text = box.Add(Ui::Label("", "small"));
    text.SetPickable(false);
    group.Chips.push_back({&species, &box, &face, &text});
}

// Showing it

void EggIndexPanel::Refresh(const EggAgent& me, const EggRunner& room)
{
    const TurnsNow now{room.BannerNow(), room.LabBannerNow(), Whole(room.BannerSecondsLeft()), Whole(room.LabBannerSecondsLeft())};
    const bool found = _drawn.Changed(me.Index), turned = _drawnTurns.Changed(now);
    if (found)
        ShowFound(me.Index);
    if (found || turned)
        for (const Group& group : _groups)
            if (found || group.Kind != Turn::None)
                ShowHead(group, now);
}

void EggIndexPanel::ShowFound(const IndexNet& index)
{
    for (Group& group : _groups)
        for (Chip& chip : group.Chips)
        {
            const bool found = index.Has(chip.Of->Index);
            if (!chip.Text->Text().empty() && found == chip.IsFound)
                continue;
            chip.IsFound = found;
            const std::string rarity = RarityName(L, chip.Of->Rarity);
            chip.Text->SetText(found ? L.T("quillnap.index.species", {SpeciesName(L, chip.Of), rarity})
                                     : L.T("quillnap.index.unknown", {rarity}));
            const Color color = Color::Hex(chip.Of->Colour);
            chip.Box->Style().Background(found ? Lerp(Black, color, 0.35f).WithAlpha(0.9f) : White.WithAlpha(0.04f))
                .BorderColor(found ? color : White.WithAlpha(0.18f));
            chip.Text->Style().TextColor(found ? Settable<Color>(Unset) : White.WithAlpha(0.5f));
            Ui::Toggle(*chip.Face, found);
        }
    SetTitle(L.T("quillnap.index.title", {N(index.Count()), N(SpeciesCatalog::Count)}));
}

void EggIndexPanel::ShowHead(const Group& group, const TurnsNow& now) const
{
    const auto found = std::ranges::count(group.Chips, true, &Chip::IsFound);
    const std::string text = L.T("quillnap.index.biome", {group.Name, N(found), N(std::ssize(group.Chips))});
    const bool complete = group.Completes && found == std::ssize(group.Chips);
    group.Head->SetText(Joined(L, {complete ? L.T("quillnap.index.complete", {text}) : text, WhenOf(group, now)}));
}

/// The banners of a kind follow each other.
std::string EggIndexPanel::WhenOf(const Group& group, const TurnsNow& now) const
{
    if (group.Kind == Turn::None)
        return {};
    const bool lab = group.Kind == Turn::Lab;
    const int away = (group.Banner - (lab ? now.Lab : now.Rift) + RiftBanners::Count) % RiftBanners::Count;
    const int64_t left = lab ? now.LabLeft : now.RiftLeft;
    return away == 0 ? L.T("quillnap.index.banner_now", {Clock(L, left)})
                     : L.T("quillnap.index.banner_next", {Clock(L, left + RiftBanners::Seconds * (away - 1))});
}

}
