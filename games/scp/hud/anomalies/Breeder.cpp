#include "games/scp/hud/AnomalyHud.h"
#include "games/scp/hud/StatusLines.h"
#include "games/scp/logic/anomalies/AnomalyTraits.h"

namespace Zuvo::Games::Scp
{

namespace
{

std::string OfBird(const ScpMoment& m, const AnomalyNet& a, float away)
{
    if ((a.State != BreederTraits::Hunting && a.State != BreederTraits::Bashing) || away >= 16)
        return {};
    return m.Say.T(away < 7 && m.Body.Charge != 0 ? "scp3199.prompt.spray_bird" : "scp3199.prompt.run");
}

std::string OfEgg(const ScpMoment& m, const AnomalyNet& egg, float away)
{
    if (egg.State != EggTraits::Whole || away > 6)
        return {};
    if (egg.Param > 215)
        return m.Say.T("scp3199.prompt.hatching");
    return m.Body.Charge != 0 ? m.Say.T("scp3199.prompt.spray")
                              : m.Say.T("scp3199.prompt.no_cryo", {m.Towards(m.Known(ItemKind::Extinguisher))});
}

std::string Prompt(const ScpMoment& m)
{
    if (std::string text = m.FirstOf(AnomalyKind::Breeder, OfBird); !text.empty())
        return text;
    return m.Reach->NearFrozenEgg() >= 0 ? m.Say.T(m.Say.ByHand("scp3199.prompt.crush")) : m.FirstOf(AnomalyKind::Egg, OfEgg);
}

void Face(Element& on)
{
    const ScareSheet s(on, {0.03f, 0.02f, 0.02f}, 560);
    s.Stroke(230, 330, 110, 270, 0, {0.8f, 0.6f, 0.53f});
    s.Stroke(120, 40, 330, 330, 0, {0.88f, 0.7f, 0.63f});
    s.Pair(175, 325, 140, 70, 80, {0.04f, 0.02f, 0.02f});
    s.Stroke(200, 270, 170, 70, 0, {0.12f, 0.03f, 0.03f});
    s.Stroke(150, 60, 270, 14, 0, {0.79f, 0.52f, 0.47f});
}

const bool Known = AnomalyHud::Add(AnomalyKind::Breeder, {
    .Prompt = Prompt,
    .Status = [](const ScpMoment& m) { return StatusLines::Count(m, AnomalyKind::Egg, "scp3199.status.eggs"); },
    .ScareSound = "scp3199.screech", .Face = Face});
const bool KnowsEggs = AnomalyHud::Add(AnomalyKind::Egg, {.IsScary = AnomalyHud::Never});

}

}
