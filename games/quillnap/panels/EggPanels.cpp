#include "games/quillnap/panels/EggPanels.h"

#include "games/quillnap/panels/EggAltarPanel.h"
#include "games/quillnap/panels/EggBoothPanel.h"
#include "games/quillnap/panels/EggBossShopPanel.h"
#include "games/quillnap/panels/EggExperimentShopPanel.h"
#include "games/quillnap/panels/EggIndexPanel.h"
#include "games/quillnap/panels/EggLabPanel.h"
#include "games/quillnap/panels/EggPumpkinPanel.h"
#include "games/quillnap/panels/EggShopPanel.h"
#include "games/quillnap/panels/EggShrinePanel.h"
#include "games/quillnap/panels/pen/EggPenPanel.h"
#include "platform/ui/TouchControls.h"
#include "platform/ui/UiRoot.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform;

namespace
{

// Panel units
constexpr float Gap = 12.0f;
constexpr float KeptBelow = 84.0f;        ///< For the prompt.
constexpr float LeastHeight = 200.0f;
constexpr int ButtonColumns = 4;

constexpr struct
{
    EggPanelKind Kind;
    bool (EggLocalControls::*Where)() const;
} Stalls[] = {
    {EggPanelKind::Shop, &EggLocalControls::AtFarmShop},
    {EggPanelKind::Pen, &EggLocalControls::AtPetStand},
    {EggPanelKind::Index, &EggLocalControls::AtIndexBoard},
    {EggPanelKind::Altar, &EggLocalControls::AtAltar},
    {EggPanelKind::BossShop, &EggLocalControls::AtBossShop},
    {EggPanelKind::Lab, &EggLocalControls::AtLab},
    {EggPanelKind::ExperimentShop, &EggLocalControls::AtExperimentShop},
    {EggPanelKind::Shrine, &EggLocalControls::AtEnchantShrine},
    {EggPanelKind::TicketBooth, &EggLocalControls::AtTicketBooth},
    {EggPanelKind::GiantPumpkin, &EggLocalControls::AtGiantPumpkin},
};

}

EggPanels::EggPanels(const Platform::Loc& loc, Element& hud, bool touch) : L(loc), Touch(touch), _hud(hud)
{
    if (UiRoot* ui = UiRoot::Instance())
        _directionChanged = ui->DirectionChanged.Subscribe([this] { BuildAnew(); });
}

EggPanels::~EggPanels()
{
    for (const auto& panel : _panels)
        if (panel)
            panel->Root->Remove();
}

EggPanel& EggPanels::Panel(EggPanelKind kind)
{
    std::unique_ptr<EggPanel>& panel = _panels[static_cast<size_t>(kind)];
    if (!panel)
    {
        panel = Make(kind);
        _hud->Add(panel->Root);
    }
    return *panel;
}

std::unique_ptr<EggPanel> EggPanels::Make(EggPanelKind kind)
{
    switch (kind)
    {
    case EggPanelKind::Pen: return std::make_unique<EggPenPanel>(*this);
    case EggPanelKind::Shop: return std::make_unique<EggShopPanel>(*this);
    case EggPanelKind::Index: return std::make_unique<EggIndexPanel>(*this);
    case EggPanelKind::Altar: return std::make_unique<EggAltarPanel>(*this);
    case EggPanelKind::BossShop: return std::make_unique<EggBossShopPanel>(*this);
    case EggPanelKind::Lab: return std::make_unique<EggLabPanel>(*this);
    case EggPanelKind::ExperimentShop: return std::make_unique<EggExperimentShopPanel>(*this);
    case EggPanelKind::Shrine: return std::make_unique<EggShrinePanel>(*this);
    case EggPanelKind::TicketBooth: return std::make_unique<EggBoothPanel>(*this);
    case EggPanelKind::GiantPumpkin: return std::make_unique<EggPumpkinPanel>(*this);
    }
    return nullptr;
}

/// Panels are written in the language that they were made in.
void EggPanels::BuildAnew()
{
    const auto shown = _shown;
    Close();
    for (auto& panel : _panels)
        if (panel)
        {
            panel->Root->Remove();
            panel.reset();
        }
    if (shown)
        Open(*shown);
}

void EggPanels::Open(EggPanelKind kind)
{
    if (!_hud || _shown == kind)
        return;
    if (_shown)
    {
        Ui::Toggle(*Panel(*_shown).Root, false);
        Panel(*_shown).Closed();
    }
    _shown = kind;
    Panel(kind).Body.SetOffset({});    // where the next things to buy stand
    Ui::Toggle(*Panel(kind).Root, true);
    Refresh();
    Place();
    Changed.Raise();
}

void EggPanels::Close()
{
    if (!_shown)
        return;
    EggPanel& panel = Panel(*std::exchange(_shown, std::nullopt));
    Ui::Toggle(*panel.Root, false);
    panel.Closed();
    Changed.Raise();
}

void EggPanels::Toggle(EggPanelKind kind)
{
    if (_shown == kind)
        Close();
    else
        Open(kind);
}

std::optional<EggPanelKind> EggPanels::Here()
{
    for (const auto& stall : Stalls)
        if (EggPanel::Stands(stall.Where))
            return stall.Kind;
    return {};
}

Element* EggPanels::ShownRoot() const
{
    return _shown ? _panels[static_cast<size_t>(*_shown)]->Root.get() : nullptr;
}

void EggPanels::Refresh()
{
    const EggAgent* me = EggPanel::Me();
    const EggRunner* room = EggRunner::Instance();
    if (_shown && me && room && room->IsSpawned())
        Panel(*_shown).Refresh(*me, *room);
}

void EggPanels::Place()
{
    const UiRoot* ui = UiRoot::Instance();
    if (!_shown || !ui || !_hud || _hud->Layout().IsEmpty())
        return;
    Element& panel = *Panel(*_shown).Root;
    const HudColumn& column = ui->Column();
    const Vec2 hud = _hud->Layout().Size();
    const float top = column.Geometry().Top;
    float left = column.Geometry().Right() + Gap;
    float height = std::max(hud.y - top - KeptBelow, LeastHeight);

    if (const TouchControls* touch = column.Touch())
    {
        left = std::max(left, touch->RestRing().Right() + Gap);
        if (left + panel.Layout().Width > hud.x - TouchControls::Reach(ButtonColumns, touch->Scale()))
            height = std::min(height, std::max(hud.y - TouchControls::Reach(1, touch->Scale()) - top, LeastHeight));
    }
    panel.Style().Left(left).Top(top).MaxHeight(height);
}

}
