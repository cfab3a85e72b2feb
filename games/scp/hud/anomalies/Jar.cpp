#include "games/scp/hud/AnomalyHud.h"
#include "games/scp/hud/ScpPrompts.h"
#include "games/scp/hud/StatusLines.h"
#include "games/scp/logic/anomalies/AnomalyTraits.h"

namespace Zuvo::Games::Scp
{

namespace
{

/// A flare burns beside the player.
bool IsWarm(const ScpMoment& m)
{
    return std::ranges::any_of(m.Session.Flares, [&](const FlareNet& flare)
    { return m.Elapsed < flare.Until && m.GroundTo(flare.Position()) <= SiteRules::FlareWarm; });
}

std::string Prompt(const ScpMoment& m)
{
    bool isInside = false;
    float nearest = ScpMoment::Nowhere;
    for (const AnomalyNet& cloud : m.All(AnomalyKind::Chill))
    {
        const float away = m.GroundTo(cloud.Position()), size = std::max(1.0f, static_cast<float>(cloud.Param) / 100.0f);
        isInside |= cloud.State != ChillTraits::Forming && away <= ChillTraits::Radius * size;
        if (cloud.State == ChillTraits::Seeking)
            nearest = std::min(nearest, away);
    }
    const bool hasFlare = m.Body.Flares != 0;
    if (isInside)
        return m.Say.T(hasFlare ? "scp244.prompt.inside_flare" : "scp244.prompt.inside");
    if (nearest < 9)
        return m.Say.T(hasFlare && nearest < 5 ? "scp244.prompt.cloud_flare" : "scp244.prompt.cloud");
    const bool isWarm = IsWarm(m);
    if (m.Body.Cold >= 70 && !isWarm)
        return m.Say.T("scp244.prompt.freezing");
    if (isWarm && m.Body.Cold != 0)
        return m.Say.T("scp244.prompt.warm");
    return m.Body.Cold > 24 && m.Session.FogAt(m.Feet) >= JarTraits::Thin ? m.Say.T("scp244.prompt.fog", {ScpPrompts::Onward(m)}) : "";
}

void Face(Element& on)
{
    const ScareSheet s(on, {0.62f, 0.68f, 0.74f});
    s.Stroke(150, 140, 300, 300, 0, {0.45f, 0.5f, 0.56f});
    s.Stroke(210, 200, 180, 180, 0, {0.36f, 0.4f, 0.46f});
    for (int i = 0; i < 18; ++i)
    {
        const float angle = 20 * static_cast<float>(i), reach = static_cast<float>(180 + 60 * (i % 3));
        s.Stroke(296 + reach * std::cos(angle * DegToRad), 180 + reach * std::sin(angle * DegToRad), 8, 240, angle + 90, {0.92f, 0.96f, 1});
    }
    for (int j = 0; j < 12; ++j)
        s.Stroke(static_cast<float>(53 * j % 560), static_cast<float>(97 * j % 560), 40, 40, 45, {0.97f, 0.99f, 1});
}

const bool Known = AnomalyHud::Add(AnomalyKind::Jar, {
    .Prompt = Prompt,
    .Status = [](const ScpMoment& m) { return StatusLines::Count(m, AnomalyKind::Chill, "scp244.status.clouds"); },
    .Threat = [](const ScpMoment& m) { return 0.7f * (static_cast<float>(m.Body.Cold) / 100); },
    .IsScary = AnomalyHud::Never, .ScareSound = "scp244.freeze", .Face = Face});
const bool KnowsClouds = AnomalyHud::Add(AnomalyKind::Chill, {.ScareSound = "scp244.freeze", .Face = Face});

}

}
