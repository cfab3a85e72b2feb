#pragma once

#include "games/scp/hud/ScpMoment.h"
#include "platform/ui/Ui.h"

namespace Zuvo::Games::Scp
{

/// How everybody is. With a keyboard there is room for a line each; on a phone, one line says who carries something or is in trouble.
class TeamList
{
public:
    TeamList(Element& box, const ScpWords& say);

    /// False when there is nothing to say.
    bool Refresh(const ScpMoment& m);

private:
    void ShowAll(const ScpMoment& m);
    std::string Names(const ScpMoment& m) const;
    std::string Counts(const ScpMoment& m) const;
    bool FitsOneLine(std::string_view text) const;

    Element& _box;
    const ScpWords& _say;
    std::vector<Ref<Label>> _lines;
};

}
