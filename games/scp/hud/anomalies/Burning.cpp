#include "games/scp/hud/AnomalyHud.h"
#include "games/scp/logic/anomalies/AnomalyTraits.h"

namespace Zuvo::Games::Scp
{

namespace
{

/// Nothing to spray while a wall is between: then the way on helps more.
std::string Sighting(const ScpMoment& m, const AnomalyNet& a, float away)
{
    if (a.State != BurningTraits::Burning || away >= 8)
        return {};
    if (m.Body.Charge == 0)
        return m.Say.T("scp457.prompt.no_extinguisher", {m.Towards(m.Known(ItemKind::Extinguisher))});
    return m.IsInTheOpen(a) ? m.Say.T(m.Say.ByHand("scp457.prompt.spray"), {m.ArrowTo(a.Position())}) : "";
}

void Face(Element& on)
{
    const ScareSheet s(on, {0.95f, 0.45f, 0.08f}, 560);
    s.Stroke(120, 160, 320, 300, 0, {1, 0.85f, 0.35f});
    s.Stroke(200, 240, 160, 140, 0, {1, 0.97f, 0.8f});
    s.Stroke(40, 40, 80, 220, -12, {0.85f, 0.2f, 0.06f});
    s.Stroke(440, 60, 80, 220, 14, {0.85f, 0.2f, 0.06f});
}

const bool Known = AnomalyHud::Add(AnomalyKind::Burning, {
    .Sighting = Sighting, .IsScary = [](const AnomalyNet& a) { return a.State == BurningTraits::Burning; },
    .ScareSound = "scp457.roar", .Face = Face});

}

}
