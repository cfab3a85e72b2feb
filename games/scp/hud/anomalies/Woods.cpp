#include "games/scp/hud/AnomalyHud.h"
#include "games/scp/hud/ScpPrompts.h"
#include "games/scp/logic/anomalies/AnomalyTraits.h"

namespace Zuvo::Games::Scp
{

namespace
{

std::string Prompt(const ScpMoment& m)
{
    const int steps = WoodsTraits::StepsToTake(m.Spec), behind = m.Body.Stalk;
    if (m.Map.OnTrail(m.Floor))
        return behind != 0 ? m.Say.T("scp860.prompt.back") : "";
    if (behind != 0)
        return m.Say.T(behind < steps - 1 ? "scp860.prompt.steps" : "scp860.prompt.close", {m.Say.N(behind), m.Say.N(steps)});
    return m.Lights.Blackout ? m.Say.T("scp860.prompt.off_mist") : m.Say.T("scp860.prompt.off", {ScpPrompts::Onward(m)});
}

void Face(Element& on)
{
    const ScareSheet s(on, {0.07f, 0.1f, 0.16f}, 560);
    s.Stroke(150, 150, 70, 40, -8, {1, 0.79f, 0.16f});
    s.Stroke(340, 150, 70, 40, 8, {1, 0.79f, 0.16f});
    s.Pair(176, 366, 160, 20, 20, {1, 0.96f, 0.78f});
    s.Stroke(60, 340, 440, 260, -4, {0.03f, 0.04f, 0.06f});
    s.Row(4, 90, 100, 300, 34, 90, {0.08f, 0.09f, 0.1f}, 10);
}

const bool Known = AnomalyHud::Add(AnomalyKind::Woods, {
    .Prompt = Prompt, .PowerOff = "scp860.status.mist",
    .Threat = [](const ScpMoment& m) { return static_cast<float>(m.Body.Stalk) / static_cast<float>(WoodsTraits::StepsToTake(m.Spec)); },
    .ScareSound = "scp860.roar", .Face = Face});

}

}
