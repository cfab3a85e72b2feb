#include "games/scp/hud/Instruments.h"

#include "games/scp/logic/site/SitePath.h"

namespace Zuvo::Games::Scp
{

using namespace Platform;

namespace
{

constexpr float GaugeWidth = 44, GaugeInset = 4, Aside = 10;    // panel units
constexpr Color Scope{0.02f, 0.12f, 0.06f, 0.85f}, ScopeRim{0.3f, 0.9f, 0.45f, 0.8f}, Blip{0.4f, 1, 0.5f};
constexpr float BlipSize = 12, RimWidth = 2, MiddleSize = 6, Moved = 0.05f;
constexpr double BlipSeconds = 1;

std::shared_ptr<Label> Line(std::string_view text)
{
    auto line = Ui::Paragraph(text, "small");
    line->SetPickable(false);
    line->Style().Margin(0).PaddingTop(0).PaddingBottom(0);
    return line;
}

}

// The stairwell

StairGauge::StairGauge(Element& slot, const ScpWords& say, const SiteMap& map, float height) : _map(map), _height(height)
{
    Element& row = slot.Add(Ui::Row());
    row.SetPickable(false);
    row.Style().AlignItems(Align::Start);
    Element& gauge = row.Add(Ui::Column());
    gauge.SetPickable(false);
    gauge.Style().FlexShrink(0).Width(GaugeWidth).Height(height).Radius(4).Background(Color(0.05f, 0.05f, 0.06f, 0.9f));
    gauge.Add(Ui::Column()).Style().Position(Placement::Absolute).Left(GaugeWidth / 2 - 1).Width(2).Top(GaugeInset).Bottom(GaugeInset)
        .Background(Color(0.32f, 0.33f, 0.36f));
    _markers.emplace(gauge);
    Element& ends = row.Add(Ui::Column());
    ends.SetPickable(false);
    ends.Style().Height(height).JustifyContent(Justify::SpaceBetween).MarginLeft(4).MarginRight(4);
    ends.Add(Line(say.T("scp087.gauge.top")));
    ends.Add(Line(say.T("scp087.gauge.depth", {say.N(map.Stairs->Flights)}))).Style().WhiteSpace(WhiteSpace::NoWrap);
}

void StairGauge::Mark(const Color& color, float size, float depth, float aside)
{
    const float share = Clamp01(depth / static_cast<float>(std::max(_map.Stairs->Flights, 1)));
    _markers->Add(color, size, {GaugeWidth / 2 + aside, share * (_height - 2 * GaugeInset) + GaugeInset});
}

void StairGauge::Refresh(const ScpMoment& m)
{
    _markers->Begin();
    Mark(MarkerColors::Panel, 7, 0, Aside);
    for (const ItemNet& item : m.Session.Items)
        if (item.Seen)
            item.Kind == ItemKind::Fuse ? Mark(MarkerColors::Fuse, 7, m.DepthOf(item.Position()), Aside)
                                        : Mark(MarkerColors::Thing, 5, m.DepthOf(item.Position()), Aside);
    for (const uint16_t landing : m.Session.Leds)
        Mark({0.85f, 0.93f, 1}, 5, landing, -Aside);
    for (const AnomalyNet& anomaly : m.Session.Anomalies)
        if (anomaly.Kind == AnomalyKind::Face)
            Mark({0.9f, 0.88f, 0.84f}, 8, m.DepthOf(anomaly.Position() - Up * 1.5f), -Aside);
    for (const ScpAgent* player : m.Session.Players())
        if (m.IsOther(player) && !player->Status->Down() && !player->Status->Escaped())
            Mark(MarkerColors::Friend, 7, m.DepthOf(player->Feet()), 0);
    if (m.Me && !m.Body.Down())
        Mark(White, 9, m.Depth(), 0);
    _markers->End();
}

// The maze

DoorRadio::DoorRadio(Meters& meters, Element& lines, const ScpWords& say)
    : _fill(meters.AddFirst(say.T("scp432.radio"))), _reading(lines.Add(Line("")))
{
}

float DoorRadio::Signal(const ScpMoment& m)
{
    const float reach = Platform::Logic::MapScale::M(120);
    const float walk = m.Session.Paths()->Distance(m.Floor, m.Map.Panel, [](int) { return false; }, SitePath::WholeMap);
    return std::isfinite(walk) ? Clamp01(1 - walk / reach) : 0;
}

std::string_view DoorRadio::Reading(float signal)
{
    return signal > 0.85f  ? "scp432.radio.here"
           : signal > 0.6f  ? "scp432.radio.strong"
           : signal > 0.35f ? "scp432.radio.fair"
           : signal > 0.1f  ? "scp432.radio.weak"
                            : "scp432.radio.none";
}

void DoorRadio::Refresh(const ScpMoment& m)
{
    if (!m.Me || m.Now < _next)
        return;
    _next = m.Now + Every;
    const bool isShut = m.Map.ActiveEntrance < 0;
    const float signal = isShut ? 0 : Signal(m);
    Ui::SetFill(*_fill, signal);
    _reading->SetText(m.Say.T(isShut ? "scp432.radio.shut" : Reading(signal)));
}

// Whoever jumps out

MotionTracker::MotionTracker(Element& lines, const ScpWords& say) : _size(say.Touch ? 52.0f : 56.0f)
{
    Element& row = lines.Add(Ui::Row());
    row.SetPickable(false);
    row.Style().AlignItems(Align::Center).MarginBottom(2);
    Element& scope = row.Add(Ui::Column());
    scope.SetPickable(false);
    scope.Style().FlexShrink(0).Width(_size).Height(_size).Radius(_size / 2).Background(Scope).BorderWidth(RimWidth).BorderColor(ScopeRim);
    const float middle = _size / 2 - RimWidth;
    Element& me = scope.Add(Markers::Make({0.6f, 1, 0.7f}, MiddleSize));
    me.Style().Radius(0);
    Markers::Place(me, Vec2(middle), MiddleSize);
    _blip = scope.Add(Markers::Make(Blip, BlipSize));
    Ui::Toggle(*_blip, false);
    row.Add(Line(say.T("scp372.tracker"))).Style().FlexShrink(1).MarginLeft(6).MarginRight(6);
}

void MotionTracker::Update(const ScpMoment& m)
{
    if (!m.Me)
        return;
    for (const AnomalyNet& jumper : m.Session.Anomalies)
    {
        if (jumper.Kind != AnomalyKind::Jumper)
            continue;
        const Vec3 at = jumper.Position();
        const auto before = std::ranges::find(_seen, jumper.Id, &std::pair<uint16_t, Vec3>::first);
        if (before == _seen.end())
        {
            _seen.emplace_back(jumper.Id, at);
            continue;
        }
        const bool hasMoved = glm::distance(std::exchange(before->second, at), at) > Moved;
        if (!hasMoved || m.DistanceTo(at) >= Range)
            continue;
        _blipUntil = m.Now + BlipSeconds;
        const float way = (_size / 2 - 8) * std::min(1.0f, m.GroundTo(at) / Range);
        const Vec3 bearing = HeadingVector(HeadingOf(at - m.Feet) - m.View);
        Markers::Place(*_blip, Vec2(_size / 2 - RimWidth) + Vec2(bearing.x, -bearing.z) * way, BlipSize);
    }
    const double left = _blipUntil - m.Now;
    Ui::Toggle(*_blip, left > 0);
    _blip->Style().Opacity(Clamp01(static_cast<float>(left)));
}

}
