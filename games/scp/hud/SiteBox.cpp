#include "games/scp/hud/SiteBox.h"

#include "games/scp/hud/StatusLines.h"

namespace Zuvo::Games::Scp
{

using namespace Platform;

namespace
{

constexpr float MapOnDesktop = 160, MapOnPhone = 104, MapOnTablet = 100, MapGap = 3, LeastBeside = 200, TeamLine = 29;    // panel units
constexpr Color Lantern{1, 0.784f, 0.341f};

std::shared_ptr<Label> MakeLine(std::string_view look = {})
{
    auto line = Ui::Paragraph("", look);
    line->SetPickable(false);
    line->Style().MarginTop(0).MarginBottom(0).PaddingTop(0).PaddingBottom(0);
    return line;
}

std::shared_ptr<Element> Still(std::shared_ptr<Element> made)
{
    made->SetPickable(false);
    return made;
}

}

SiteBox::SiteBox(HudColumn& column, Element& hud, const ScpWords& say, const SiteMap& map, bool isPhone)
    : _column(column), _say(say), _isPhone(isPhone), _box(column.Section(hud))
{
    const auto add = [this](Element& to, Line line, std::string_view look = {}) { _lines[line] = to.Add(MakeLine(look)); };
    add(_box, Title);
    _lines[Title]->Style().Bold(true).TextColor(Lantern);
    add(_box, Status);
    Element& row = _box.Add(Still(Ui::Row()));
    row.Style().AlignItems(Align::Start).MarginTop(4);
    _beside = row.Add(Still(Ui::Column()));
    _beside->Style().FlexGrow(1).FlexShrink(1).FlexBasis(0).MinWidth(0);
    _slot = row.Add(Still(Ui::Column()));
    _slot->Style().FlexShrink(0).MarginLeft(MapGap).MarginRight(MapGap);
    add(*_beside, NoMap, "small");
    if (say.Game.Offers(ScpTools::Tracker))
        _tracker = std::make_unique<MotionTracker>(*_beside, say);
    _meterBox = _beside->Add(Still(Ui::Row("wrap")));
    _meters.emplace(say, *_meterBox);
    BuildChart(map, !say.Touch ? MapOnDesktop : isPhone ? MapOnPhone : MapOnTablet);
    add(*_beside, Extras, "small");
    add(*_beside, Carried, "small");
    _under = _box.Add(Still(Ui::Column()));
    Ui::Toggle(*_under, false);
    _team = _box.Add(Still(Ui::Column()));
    _players.emplace(*_team, say);
}

void SiteBox::BuildChart(const SiteMap& map, float longest)
{
    if (map.Stairwell())
        _stairs = std::make_unique<StairGauge>(*_slot, _say, map, longest);
    else if (map.Cabinet())
        _radio = std::make_unique<DoorRadio>(*_meters, *_beside, _say);
    else
        _map = std::make_unique<Minimap>(*_slot, map, longest);
    Ui::Toggle(*_slot, !map.Cabinet());
}

void SiteBox::SetText(Line line, std::string_view text)
{
    Ui::SetLine(*_lines[line], text);
}

void SiteBox::Refresh(const ScpMoment& m)
{
    const std::string noMap = _map ? StatusLines::MapFog(m) : "";
    SetText(Title, StatusLines::Title(m));
    SetText(Status, StatusLines::Status(m));
    SetText(NoMap, noMap);
    SetText(Extras, StatusLines::Extras(m));
    SetText(Carried, StatusLines::Carried(m));
    _meters->Refresh(m);
    Ui::Toggle(*_slot, noMap.empty() && !_radio);
    if (_map && noMap.empty())
        _map->Refresh(m);
    if (_stairs)
        _stairs->Refresh(m);
    if (_radio)
        _radio->Refresh(m);
    _isTeamShown = _players->Refresh(m) && HasRoomForTeam();
    Ui::Toggle(*_team, _isTeamShown);
    PlaceMeters();
}

void SiteBox::Update(const ScpMoment& m)
{
    if (_tracker)
        _tracker->Update(m);
}

/// Below the map where little room is left beside it.
void SiteBox::PlaceMeters()
{
    const float all = _box.ContentRect().Width, map = _slot->Layout().Width;
    if (_isPhone || !_slot->IsShown() || all < 1 || map < 1)
        return;
    const bool isUnder = all - map - 2 * MapGap < LeastBeside;
    if (std::exchange(_isUnder, isUnder) == isUnder)
        return;
    const std::shared_ptr<Element> meters = _meterBox->shared_from_this();
    isUnder ? _under->Insert(_under->ChildCount(), meters) : _beside->Insert(static_cast<size_t>(_beside->IndexOf(*_lines[Extras])), meters);
    Ui::Toggle(*_under, isUnder);
    _meters->SetWide(!isUnder);
}

/// On phones the team waits while a banner is up, or when the column is full.
bool SiteBox::HasRoomForTeam() const
{
    const float most = _column.Geometry().InfoCap, own = _isTeamShown ? _team->Layout().Height : 0;
    const float others = _column.InfoArea.Layout().Height - own;
    return !_say.Touch || (!_column.BannerShown() && (most < 1 || others + std::max(own, TeamLine) <= most + 0.5f));
}

}
