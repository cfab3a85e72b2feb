#include "games/scp/hud/AnomalyHud.h"
#include "games/scp/hud/ScpPrompts.h"
#include "games/scp/logic/anomalies/AnomalyTraits.h"

namespace Zuvo::Games::Scp
{

namespace
{

/// A glimpse is enough for it: players who may turn that way have to know before. Where the way on leads into its face, or only towards
/// it, waiting helps: it gets up and goes after a while.
std::string Sighting(const ScpMoment& m, const AnomalyNet& a, float away)
{
    if (m.Memory.IsHunted && a.State == ShyGuyTraits::Charging)
        return m.Say.T("scp096.prompt.hunted");
    const bool isCalm = a.State == ShyGuyTraits::Sitting || a.State == ShyGuyTraits::Wandering;
    if (away >= 28 || !isCalm || !m.FacesMe(a, 65))
        return {};
    const bool isBeside = away < 14 && m.IsInTheOpen(a);
    if (!isBeside && !ScpMoment::OnScreen(a.Position() + Up * ShyGuyTraits::FaceHeight))
        return {};
    const std::string way = ScpPrompts::Onward(m);
    const std::string_view there = m.ArrowTo(a.Position());
    const auto onFoot = m.WayTo(a.Position());
    const bool isAhead = ScpPrompts::LeadsTo(way, there) || (onFoot.Metres < 12 && ScpPrompts::LeadsTo(way, m.ArrowTo(onFoot.Next)));
    return isAhead ? m.Say.T("scp096.prompt.ahead", {there}) : m.Say.T("scp096.prompt.face", {there, way});
}

void Face(Element& on)
{
    const ScareSheet s(on, {0.86f, 0.83f, 0.79f}, 420);
    s.Pair(120, 254, 170, 46, 30, {0.04f, 0.04f, 0.04f});
    s.Stroke(110, 300, 200, 250, 0, {0.06f, 0.03f, 0.03f});
}

const bool Known = AnomalyHud::Add(AnomalyKind::ShyGuy, {.Sighting = Sighting, .ScareSound = "scp096.scream", .Face = Face});

}

}
