#include "games/scp/hud/AnomalyHud.h"
#include "games/scp/hud/anomalies/Roamer.h"
#include "games/scp/logic/anomalies/AnomalyTraits.h"

namespace Zuvo::Games::Scp
{

namespace
{

/// One that runs to a noise is there in a moment.
Roamer Near(const ScpMoment& m)
{
    return Roamer::Near(m, AnomalyKind::Voices, 9, [&](const AnomalyNet& a) { return a.State == VoicesTraits::Hunting && m.FacesMe(a, 30); });
}

std::string Sighting(const ScpMoment& m, const AnomalyNet&, float away)
{
    return away < 18 && m.IsSprinting() ? m.Say.T("scp939.prompt.walk") : Near(m).Tell(m, "scp939.prompt.ahead", "scp939.prompt.near");
}

bool BarsWay(const ScpMoment& m) { return Near(m).IsInTheWay; }

void Face(Element& on)
{
    const ScareSheet s(on, {0.45f, 0.1f, 0.08f}, 560);
    s.Stroke(60, 250, 440, 70, -4, {0.16f, 0.03f, 0.03f});
    s.Stroke(80, 330, 400, 200, 2, {0.08f, 0.02f, 0.02f});
    s.Stroke(120, 120, 320, 16, 0, {0.3f, 0.06f, 0.05f});
}

const bool Known = AnomalyHud::Add(AnomalyKind::Voices, {.Sighting = Sighting, .BarsWay = BarsWay, .ScareSound = "scp939.bite", .Face = Face});

}

}
