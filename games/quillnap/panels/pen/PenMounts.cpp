#include "games/quillnap/panels/pen/PenMounts.h"

#include "games/quillnap/logic/economy/MountRules.h"
#include "games/quillnap/texts/StatusLines.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform;
using namespace EggHudFormat;

namespace
{

constexpr Color WaitColor{1.0f, 0.56f, 0.5f};

}

PenMounts::PenMounts(EggPanel& panel)
    : _panel(panel), _title(panel.AddHeading()), _list(panel.Body.Add(Ui::Column())), _lockout(panel.AddLine(WaitColor)),
      _note(panel.AddNote())
{
    _list.Style().FlexShrink(0);
}

void PenMounts::Refresh(const EggAgent& me, const EggRunner& room)
{
    const std::vector<PetNet> mounts(me.Mounts.begin(), me.Mounts.end());
    const int ridden = me.Riding() ? me.Mount->PetId : 0;
    const EggLocalControls* hands = EggLocalControls::Active();
    const int chosen = hands ? hands->ChosenMount() : 0;
    if (_drawn.Changed({mounts, ridden, chosen}))
        Build(mounts, ridden, chosen);

    const int64_t wait = mounts.empty() ? 0 : EggPanel::Whole(me.Mount->LockoutLeft(room.ServerNow()));
    if (_drawnLockout.Changed(wait))
        _panel.Say(_lockout, wait > 0, "quillnap.pen.mount_lockout", {_panel.L.Duration(wait)});
}

void PenMounts::Build(const std::vector<PetNet>& mounts, int ridden, int chosen)
{
    const Loc& loc = _panel.L;
    _panel.Say(_title, !mounts.empty(), "quillnap.pen.mounts_title", {_panel.N(std::ssize(mounts)), _panel.N(MountRules::MaxMounts)});
    _panel.Say(_note, !mounts.empty(), "quillnap.pen.mount_note");
    _list.Clear();
    for (const PetNet& mount : mounts)
    {
        const bool rides = mount.Id == ridden, next = mount.Id == chosen && mounts.size() > 1;
        PenRow row(_panel, _list);
        row.Face.Show(mount.Species);
        row.Text.SetText(Joined(loc, {MountLine(loc, mount), rides  ? loc.T("quillnap.pen.riding")
                                                             : next ? loc.T("quillnap.pen.mount_button")
                                                                    : ""}));
        if (rides)
            row.AddButton(loc.T("quillnap.pen.dismount"), [] { EggPanel::Ask(&EggLocalControls::TryDismount); });
        else
            row.AddButton(loc.T("quillnap.pen.ride"), [id = mount.Id] { EggPanel::Ask(&EggLocalControls::TryMount, id); }, "btn--primary");
    }
}

}
