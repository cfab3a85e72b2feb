#include "games/scp/hud/AnomalyHud.h"
#include "games/scp/logic/anomalies/AnomalyTraits.h"

namespace Zuvo::Games::Scp
{

namespace
{

std::string Sighting(const ScpMoment& m, const AnomalyNet& a, float away)
{
    if (a.State == OnlookerTraits::Hostile && away < 14)
        return m.Say.T("scp178.prompt.hostile");
    if (!m.Body.Nvg())
        return away < 8 ? m.Say.T("scp178.prompt.specs") : "";
    return away < 7 && ScpMoment::MiddleOfView(a.Position() + Up * 1.9f) ? m.Say.T("scp178.prompt.stare") : "";
}

void Face(Element& on)
{
    const ScareSheet s(on, {0.05f, 0.03f, 0.06f}, 560);
    s.Stroke(120, 50, 320, 500, 0, {1, 0.17f, 0.24f});
    s.Stroke(160, 50, 320, 500, 0, {0.15f, 0.9f, 1});
    s.Stroke(140, 50, 320, 500, 0, {0.79f, 0.78f, 0.75f});
    s.Stroke(290, 150, 22, 300, 0, {0.04f, 0.04f, 0.04f});
}

const bool Known = AnomalyHud::Add(AnomalyKind::Onlooker, {.Sighting = Sighting, .ScareSound = "scp178.buzz", .Face = Face});

}

}
