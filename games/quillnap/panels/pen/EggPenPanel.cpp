#include "games/quillnap/panels/pen/EggPenPanel.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform;

EggPenPanel::EggPenPanel(EggPanels& panels)
    : EggPanel(panels, panels.L.T("quillnap.pen.title")), _incubators(*this), _items(*this), _mounts(*this), _pets(*this),
      _whereToSell(AddNote(L.T("quillnap.pen.where_sell"))), _whereToFuse(AddNote(L.T("quillnap.pen.where_fuse")))
{
    AddHeadButton(L.T("quillnap.touch.index"), [this] { Panels.Open(EggPanelKind::Index); });
}

void EggPenPanel::Refresh(const EggAgent& me, const EggRunner& room)
{
    const Vec3 here = me.Owner().Position();
    const bool home = me.PlotIndex() >= 0 && ValleyLayout::PlotAt(here) == me.PlotIndex();
    const bool sells = home || ValleyLayout::AtStall(here, StallKind::SellStand, 0.0f);
    const bool fuses = ValleyLayout::AtStall(here, StallKind::FuseMachine, 0.0f);

    _incubators.Refresh(me, room, home);
    _items.Refresh(me, room, home);
    _mounts.Refresh(me, room);
    _pets.Refresh(me, {home, sells, fuses});
    Ui::Toggle(_whereToSell, !sells);
    Ui::Toggle(_whereToFuse, !fuses);
}

void EggPenPanel::Closed()
{
    _incubators.Forget();
    _pets.Forget();
}

}
