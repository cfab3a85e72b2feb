#include "games/vantorbel/hud/Blows.h"

#include "games/vantorbel/controls/FighterAim.h"
#include "platform/audio/AudioDirector.h"
#include "platform/core/App.h"
#include "platform/core/Loc.h"
#include "platform/core/TapScreen.h"
#include "platform/ui/UiRoot.h"

namespace Zuvo::Games::Vantorbel
{

using namespace Platform;

namespace
{

constexpr double Together = 0.5, MarkSeconds = 0.22, GoldenSeconds = 0.7;
constexpr Color OutOfReach{0.62f, 0.64f, 0.7f, 0.75f}, Golden = Color::Hex(0xFFC857);

/// Four strokes around the middle.
Element& AddMark(Element& hud)
{
    constexpr float From = 15.0f, Extent = 13.0f, Width = 4.0f;
    Element& mark = hud.Add(Ui::Column());
    mark.SetPickable(false);
    mark.Style().Position(Placement::Absolute).Left(Percent(50)).Top(Percent(50));
    for (const Vec2& side : {Vec2(1, 1), {1, -1}, {-1, 1}, {-1, -1}})
    {
        Element& stroke = mark.Add(Ui::Column());
        const Vec2 middle = side * ((From + Extent / 2) * 0.7071f);
        stroke.Style().Position(Placement::Absolute).Width(Width).Height(Extent).Left(middle.x - Width / 2).Top(middle.y - Extent / 2)
            .Rotate(side.x * side.y > 0 ? -45.0f : 45.0f).Background(White).Radius(Width / 2);
    }
    Ui::Toggle(mark, false);
    return mark;
}

}

Blows::Blows(ClashRunner& session, App& app, Element& hud) : _session(session), _app(app), _edge(hud, app)
{
    Label& cross = hud.Add(Ui::Label("+", "hud-clock", "hud-center-ok"));
    cross.SetPickable(false);
    cross.Style().Position(Placement::Absolute).Left(Percent(50)).Top(Percent(50)).Translate(Percent(-50), Percent(-50));
    _crosshair = cross;
    _mark = AddMark(hud);
    _bolts = session.BoltFlew.Subscribe([this](const BoltSeen& bolt) { OnBolt(bolt); });
}

void Blows::Hide()
{
    _edge.Lift();
    Ui::Toggle(*_crosshair, false);
    Ui::Toggle(*_mark, false);
}

void Blows::OnBolt(const BoltSeen& bolt)
{
    const double now = Clock::Real();
    if (_me && bolt.Shooter == _me.Get() && bolt.HasHurt())
    {
        _markedUntil = now + MarkSeconds;
        if (bolt.Piece)
            RingCore(bolt.Piece->Team);
    }
    if (!_me || bolt.Fighter != _me.Get())
        return;
    _toShooter = bolt.From - _me->Head();
    _struckAt = now;
    if (now - _hurtAt < Together)
        _edge.Point(_toShooter);
}

/// Higher and higher the less is left of it, so that it's heard to give way.
void Blows::RingCore(int team) const
{
    AudioDirector::Play("hit", 0.5f, 1.7f - 0.8f * _session.CoreFraction(team));
}

void Blows::Feel(const ClashAgent& me)
{
    const int before = std::exchange(_hp, me.Hp);
    const bool isNew = _me.Get() != &me;
    _me = me;
    if (isNew || _hp >= before)
        return;
    const float strength = 0.035f * static_cast<float>(before - _hp);
    if (static_cast<float>(before - _hp) < ClashRules::BoltDamage / 2)
        return _edge.Hurt(strength);    // the others' base burns, little by little
    const double now = _hurtAt = Clock::Real();
    now - _struckAt < Together ? _edge.Hurt(strength, _toShooter) : _edge.Hurt(strength);
    _app.Buzz();
}

/// For a rival who fell.
void Blows::Cheer(const ClashAgent& me)
{
    const int before = std::exchange(_kills, me.Kills);
    if (_kills <= before || _me.Get() != &me)
        return;
    _goldenUntil = _markedUntil = Clock::Real() + GoldenSeconds;
    UiRoot::Instance()->Toast(_app.Loc.T("clash.downed_rival"));
    AudioDirector::Play("gem", 0.7f);
}

void Blows::ShowCrosshair(const ClashAgent& me)
{
    const bool aims = _session.Phase == ClashPhase::Playing && !me.Down;
    Ui::Toggle(*_crosshair, aims);
    Ui::Toggle(*_mark, aims && Clock::Real() < _markedUntil);
    for (size_t i = 0; i < _mark->ChildCount(); ++i)
        _mark->Child(i).Style().Background(Clock::Real() < _goldenUntil ? Golden : White);
    if (!aims)
        return;
    const std::optional<FighterAim> aim = FighterAim::Now(_session, me, TapScreen::CameraOf(_app.CurrentCamera()));
    _crosshair->Style().TextColor(!aim || aim->IsInReach ? White : OutOfReach);
}

void Blows::Update(const ClashAgent& me)
{
    Cheer(me);
    Feel(me);
    const bool burns = !me.Down && Has(_session.Arena().ZoneAt(me.Owner().Position(), me.Team), Zone::InEnemySpawn);
    _edge.Update(burns && _session.Phase == ClashPhase::Playing ? 1.0f : 0.0f, Clock::Delta());
    ShowCrosshair(me);
}

}
