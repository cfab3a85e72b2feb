#include "games/scp/hud/AnomalyHud.h"
#include "games/scp/hud/anomalies/Roamer.h"
#include "games/scp/logic/anomalies/AnomalyTraits.h"

namespace Zuvo::Games::Scp
{

namespace
{

/// He hasn't seen the player yet: they hear of him before they run into his arms. His patients are slow, but there is no getting away
/// from one that nobody noticed.
Roamer Near(const ScpMoment& m, AnomalyKind kind)
{
    constexpr float TwoSecondsAway = 12.0f;    // metres, at a run
    return Roamer::Near(m, kind, TwoSecondsAway, [](const AnomalyNet&) { return false; });
}

std::string Sighting(const ScpMoment& m, const AnomalyNet& a, float away)
{
    if (a.State == DoctorTraits::Pursuing && away < 15)
        return m.Say.T("scp049.prompt.run", {m.ArrowTo(a.Position())});
    const std::string text = Near(m, AnomalyKind::Patient).Tell(m, "scp049.prompt.patient_ahead", "scp049.prompt.patient");
    return text.empty() ? Near(m, AnomalyKind::Doctor).Tell(m, "scp049.prompt.ahead", "scp049.prompt.near") : text;
}

bool BarsWay(const ScpMoment& m) { return Near(m, AnomalyKind::Doctor).IsInTheWay; }

void Face(Element& on)
{
    const ScareSheet s(on, {0.08f, 0.07f, 0.09f}, 560);
    s.Stroke(110, 110, 340, 300, 0, {0.85f, 0.81f, 0.72f});
    s.Pair(165, 315, 190, 80, 80, {0.1f, 0.16f, 0.14f});
    s.Stroke(235, 300, 90, 280, 12, {0.8f, 0.76f, 0.66f});
}

const bool Known = AnomalyHud::Add(AnomalyKind::Doctor, {.Sighting = Sighting, .BarsWay = BarsWay, .ScareSound = "scp049.cure", .Face = Face});

}

}
