#pragma once

#include "games/vantorbel/world/ClashMap.h"
#include "platform/core/Loc.h"
#include "platform/ui/Ui.h"

namespace Zuvo::Games::Vantorbel
{

/// The name that a team goes by, such as "Amber".
inline std::string TeamName(const Platform::Loc& loc, int team)
{
    return loc.T(team == 0 ? "clash.team.0" : "clash.team.1");
}

/// What is left of a team's core, in the team's colour.
class CoreMeter
{
public:
    CoreMeter(Element& to, const Platform::Loc& loc, int team)
    {
        Element& meter = to.Add(Platform::Ui::Meter(TeamName(loc, team), "hud-fill--progress", _fill));
        meter.Style().FlexShrink(0);
        _name = dynamic_cast<Label*>(&meter.Child(0));
        _fill->Style().Background(ClashMap::TeamColor[static_cast<size_t>(team)]);
    }

    void Set(float left, bool isMine)
    {
        Platform::Ui::SetFill(*_fill, left);
        _name->Style().Bold(isMine);
    }

private:
    Ref<Element> _fill;
    Ref<Label> _name;
};

}
