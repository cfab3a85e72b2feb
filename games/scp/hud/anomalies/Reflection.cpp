#include "base/Random.h"
#include "games/scp/hud/AnomalyHud.h"
#include "games/scp/hud/ScpPrompts.h"
#include "games/scp/hud/StatusLines.h"
#include "games/scp/logic/anomalies/AnomalyTraits.h"

namespace Zuvo::Games::Scp
{

namespace
{

std::string Prompt(const ScpMoment& m)
{
    if (m.Body.Dots != 0)
        return m.Say.T(m.Body.Fuses == 0 ? "scp125.prompt.dots" : "scp125.prompt.dots_fuses", {ScpPrompts::Onward(m)});
    if (m.Body.Glance != 0)
        return m.Say.T("scp125.prompt.glance");
    float nearest = ScpMoment::Nowhere, nearestDark = ScpMoment::Nowhere;
    bool isSpecimen = false;
    for (const AnomalyNet& dot : m.All(AnomalyKind::Reflection))
    {
        if (dot.Ref >= m.Map.Mirrors.size() || !m.Map.Mirrors[dot.Ref].Faces(m.Floor, 0.1f))
            continue;
        const float away = m.GroundTo(dot.Position());
        if (dot.State == ReflectionTraits::Dark)
            nearestDark = std::min(nearestDark, away);
        else if (away < nearest)
            std::tie(nearest, isSpecimen) = std::pair(away, m.Map.Mirrors[dot.Ref].Specimen);
    }
    if (nearest < 6)
        return m.Say.T(isSpecimen ? "scp125.prompt.specimen" : "scp125.prompt.near");
    return nearestDark < 5 && m.Body.Light() ? m.Say.T("scp125.prompt.light") : "";
}

float Threat(const ScpMoment& m)
{
    return std::max(static_cast<float>(m.Body.Glance) / 100, 0.8f * (static_cast<float>(m.Body.Dots) / 100));
}

void Face(Element& on)
{
    const Color frame{0.16f, 0.13f, 0.12f};
    const ScareSheet s(on, {0.66f, 0.72f, 0.77f});
    s.Stroke(0, 0, 600, 24, 0, frame);
    s.Stroke(0, 576, 600, 24, 0, frame);
    s.Pair(0, 576, 0, 24, 600, frame);
    s.Stroke(60, 120, 420, 40, -32, {0.9f, 0.93f, 0.96f, 0.6f});
    s.Stroke(170, 240, 260, 120, 0, {0.93f, 0.94f, 0.95f});
    s.Dot(250, 250, 100, {0.3f, 0.42f, 0.5f});
    s.Dot(278, 278, 44, {0.03f, 0.03f, 0.04f});
    Random random(1251);
    for (int i = 0; i < 30; ++i)
    {
        const float size = 14 + 46 * random.NextFloat(), left = 24 + (552 - size) * random.NextFloat();
        s.Dot(left, 24 + (552 - size) * random.NextFloat(), size, {0.02f, 0.02f, 0.03f});
    }
}

const bool Known = AnomalyHud::Add(AnomalyKind::Reflection, {
    .Prompt = Prompt,
    .Status = [](const ScpMoment& m) { return StatusLines::Count(m, AnomalyKind::Reflection, "scp125.status.dots"); },
    .Threat = Threat,
    .IsScary = [](const AnomalyNet& a) { return a.State != ReflectionTraits::Dark; },
    .ScareSound = "scp125.eye", .Face = Face});

}

}
