/*
 * Draws a heading with the current banner and its time left, and below it a row for each species
 * with its chance. The rows are made once and refilled later. Refresh remembers heading and rows
 * apart, so the running clock rewrites only the heading, while the rows wait for a new banner or a
 * newly found species.
 */
#include "games/quillnap/panels/EggBannerBlock.h"

#include "games/quillnap/logic/economy/Banners.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform;
using namespace EggHudFormat;

namespace
{

constexpr Color RiftColor{0.82f, 0.74f, 1}, LabColor{0.62f, 1, 0.72f};
constexpr float SmallFace = 30.0f;

}

SpeciesOdds::SpeciesOdds(const EggPanel& panel, Element& list)
    : _panel(panel), _box(list.Add(Ui::Row())), _face(_box.Add(std::make_shared<PetPortrait>(SmallFace))),
      _text(_box.Add(Ui::Paragraph("", "small", "grow")))
{
    // Keeps the row at its full size when the list has less space than its rows need.
    _box.Style().FlexShrink(0);
    _face.Style().Margin(2).MarginLeft(6).MarginRight(6);
}

void SpeciesOdds::Show(const Species& species, double chance, bool found)
{
    const Loc& loc = _panel.L;
    const std::string text =
        loc.T("quillnap.banner_slot", {SpeciesName(loc, &species), RarityName(loc, species.Rarity), Percent(loc, chance)});
    _text.SetText(found ? text + " √" : text);
    // Half way to white: a channel of 0.2 becomes 0.6, which lifts dark accents.
    _text.Style().TextColor(Lerp(Color::Hex(species.Accent), White, 0.5f));
    _face.Show(species.Index);
}

EggBannerBlock::EggBannerBlock(EggPanel& panel, Of kind)
    : _panel(panel), _kind(kind), _head(panel.AddLine(kind == Of::Lab ? LabColor : RiftColor))
{
    _head.Style().Bold(true).MarginTop(8);
    // A row holds only references to elements added to the panel, so it may move when the vector
    // grows.
    for (int i = 0; i < SpeciesCatalog::PerBanner; ++i)
        _odds.emplace_back(panel, panel.Body);
}

void EggBannerBlock::Refresh(const EggAgent& me, const EggRunner& room)
{
    const bool lab = _kind == Of::Lab;
    const int banner = lab ? room.LabBannerNow() : room.BannerNow();
    // Whole seconds, so that fractions do not make the heading new at each call.
    const auto left = EggPanel::Whole(lab ? room.LabBannerSecondsLeft() : room.BannerSecondsLeft());
    const Loc& loc = _panel.L;
    if (_drawnHead.Changed({banner, left}))
        _head.SetText(loc.T(lab ? "quillnap.lab_banner_now" : "quillnap.banner_now",
                            {lab ? LabBannerName(loc, banner) : EggHudFormat::BannerName(loc, banner), Clock(loc, left)}));
    if (!_drawnOdds.Changed({banner, me.Index}))
        return;
    const std::span species = lab ? SpeciesCatalog::LabBanner(banner) : SpeciesCatalog::Banner(banner);
    // Row i takes species i and Chance(i), so a banner needs at least as many species as there are
    // rows, in the order of the chances.
    for (int i = 0; i < std::ssize(_odds); ++i)
        _odds[i].Show(species[i], lab ? LabBanners::Chance(i) : RiftBanners::Chance(i), me.Index->Has(species[i].Index));
}

}
