#include "games/scp/hud/TeamList.h"

#include "platform/net/player/NetPlayer.h"

namespace Zuvo::Games::Scp
{

using namespace Platform;

namespace
{

constexpr Color InTrouble{0.94f, 0.45f, 0.4f};

/// Nothing for whoever is simply around.
std::string Trouble(const ScpWords& say, const ScpPlayerNet& body)
{
    return body.Out()    ? say.T("scp.team.out")
           : body.Down() ? say.T("scp.team.taken")
                         : "";
}

std::string Load(const ScpWords& say, int fuses) { return fuses > 0 ? say.T(say.Own("scp.team.fuses"), {say.N(fuses)}) : ""; }

std::string StateOf(const ScpWords& say, const ScpPlayerNet& body)
{
    if (std::string trouble = Trouble(say, body); !trouble.empty())
        return trouble;
    if (body.Escaped())
        return say.T("scp.team.escaped");
    return body.Fuses > 0 ? Load(say, body.Fuses) : say.T("scp.team.ok");
}

}

TeamList::TeamList(Element& box, const ScpWords& say) : _box(box), _say(say) {}

bool TeamList::Refresh(const ScpMoment& m)
{
    if (!_say.Touch)
    {
        ShowAll(m);
        return true;
    }
    if (_lines.empty())
        _lines.emplace_back(_box.Add(Ui::Paragraph("", "small")));
    std::string text = Names(m);
    if (!text.empty() && !FitsOneLine(text))
        text = Counts(m);
    _lines.front()->SetText(text);
    return !text.empty();
}

void TeamList::ShowAll(const ScpMoment& m)
{
    size_t count = 0;
    for (const ScpAgent* player : m.Session.Players())
    {
        if (!player->Player())
            continue;
        if (count == _lines.size())
            _lines.emplace_back(_box.Add(Ui::Paragraph("", "small")));
        Label& line = *_lines[count++];
        const ScpPlayerNet& body = player->Status;
        std::string text = ScpWords::NameOf(player);
        _say.Join(text, StateOf(_say, body));
        if (body.Dots > 0 && !body.Down())
            _say.Join(text, _say.T("scp125.team.dots"));
        line.SetText(text);
        line.Style().Margin(0).PaddingTop(0).PaddingBottom(0).TextColor(body.Down() ? Settable<Color>(InTrouble) : Unset);
    }
    for (; _lines.size() > count; _lines.pop_back())
        _lines.back()->Remove();
}

std::string TeamList::Names(const ScpMoment& m) const
{
    std::string line;
    for (const ScpAgent* player : m.Session.Players())
    {
        const ScpPlayerNet& body = player->Status;
        if (!m.IsOther(player) || (body.Escaped() && !body.Down()))
            continue;
        std::string state = Trouble(_say, body);
        if (state.empty())
            state = body.Dots > 0 ? _say.T("scp125.team.dots") : Load(_say, body.Fuses);
        if (!state.empty())
            _say.Join(line, _say.T("scp.team.mate", {Isolate(player->Player()->DisplayName.Value().ToString()), state}));
    }
    return _say.KeepParts(line);
}

std::string TeamList::Counts(const ScpMoment& m) const
{
    int taken = 0, out = 0, dots = 0, fuses = 0;
    for (const ScpAgent* player : m.Session.Players())
    {
        const ScpPlayerNet& body = player->Status;
        if (!m.IsOther(player))
            continue;
        if (body.Out())
            ++out;
        else if (body.Down())
            ++taken;
        else if (!body.Escaped())
            body.Dots > 0 ? ++dots : fuses += body.Fuses;
    }
    std::string parts;
    for (const auto& [key, count] : {std::pair("scp.team.count.taken", taken), {"scp.team.count.out", out}, {"scp.team.count.dots", dots}})
        if (count > 0)
            _say.Join(parts, _say.T(key, {_say.N(count)}));
    _say.Join(parts, Load(_say, fuses));
    return _say.KeepParts(_say.T("scp.team.counts", {parts}));
}

bool TeamList::FitsOneLine(std::string_view text) const
{
    const float room = _box.Parent() ? _box.Parent()->ContentRect().Width : 0;
    return room < 1 || _lines.front()->MeasureText(text).x <= room - 16;
}

}
