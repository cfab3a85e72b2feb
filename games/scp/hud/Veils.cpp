#include "games/scp/hud/Veils.h"

#include "base/Random.h"
#include "engine/world/World.h"
#include "games/scp/views/SiteView.h"
#include "platform/ui/session/Veil.h"

namespace Zuvo::Games::Scp
{

using namespace Platform;

namespace
{

constexpr double LidsClosed = 0.3;    // seconds
constexpr float SoftLids = 0.7f;      // for players who want less flashing

/// One colour over everything.
Element& AddGlass(Element& hud, const Color& color) { return Veil::Add(hud, nullptr, White, color); }

}

Veils::Veils(Element& hud, const ScpWords& say)
    : _dark(Veil::Add(hud, Veil::Edge(), Black)), _frost(Veil::Add(hud, Veil::Edge(), {0.86f, 0.93f, 1})), _dots(AddGlass(hud, Clear)),
      _goggles(AddGlass(hud, say.Game.Offers(ScpTools::Specs) ? Color(0.55f, 0.12f, 0.45f, 0.12f) : Color(0.1f, 0.55f, 0.15f, 0.16f))),
      _lids(AddGlass(hud, Black)), _wardrobe(AddGlass(hud, {0.02f, 0.015f, 0.01f, 0.9f}))
{
    _wardrobe.Add(Ui::Column()).Style().Position(Placement::Absolute).Left(Percent(49.6f)).Width(Percent(0.8f)).Top(0).Bottom(0)
        .Background(Color(0.45f, 0.4f, 0.32f, 0.35f));
    if (say.Game.Kind != AnomalyKind::Reflection)
        return;
    Random random(125);
    for (int i = 0; i < DotCount; ++i)
    {
        const float size = 5 + 9 * random.NextFloat();
        Element& dot = _dots.Add(Ui::Dot({0.02f, 0.02f, 0.03f}, ""));
        dot.SetPickable(false);
        dot.Style().Position(Placement::Absolute).Left(Percent(random.Range(4.0f, 96.0f))).Top(Percent(random.Range(4.0f, 96.0f)));
        Ui::Toggle(dot, false);
        _eyeDots.emplace_back(&dot, size);
    }
}

void Veils::Update(const ScpMoment& m, float danger, double blinkedAt, float seconds)
{
    const bool isLive = m.IsRunning() && m.Me && !m.Body.Down();
    _fear = MoveTowards(_fear, danger, FearPace * seconds);
    Veil::SetStrength(_dark, 0.8f * _fear);
    Veil::SetStrength(_frost, isLive && m.Offers(ScpTools::Flare) ? 0.9f * std::pow(static_cast<float>(m.Body.Cold) / 100, 0.8f) : 0);
    ShowDots(isLive ? m.Body.Dots : 0);
    Ui::Toggle(_goggles, m.Body.Nvg());
    Ui::Toggle(_wardrobe, m.Body.Hidden());
    _lids.Style().Opacity(SiteView::Calm() ? SoftLids : 1);
    Ui::Toggle(_lids, (m.Body.EyesClosed() && !m.Body.Down()) || World::Current().Time() - blinkedAt < LidsClosed);
}

void Veils::Lift()
{
    for (Element* veil : {&_dark, &_frost, &_dots, &_goggles, &_lids, &_wardrobe})
        Ui::Toggle(*veil, false);
}

void Veils::ShowDots(int level)
{
    const size_t count = level < 1 ? 0 : static_cast<size_t>(std::clamp((level * DotCount + 99) / 100, 1, DotCount));
    Ui::Toggle(_dots, count > 0 && !_eyeDots.empty());
    for (size_t i = 0; i < _eyeDots.size(); ++i)
    {
        const auto& [dot, size] = _eyeDots[i];
        const float now = (2.4f * static_cast<float>(level) / 100 + 0.6f) * size;
        Ui::Toggle(*dot, i < count);
        if (i < count)
            dot->Style().Width(now).Height(now).Radius(now / 2);
    }
}

}
