#include "games/scp/hud/AnomalyHud.h"
#include "games/scp/hud/ScpPrompts.h"
#include "games/scp/logic/anomalies/AnomalyTraits.h"

namespace Zuvo::Games::Scp
{

namespace
{

std::vector<ShadowLight> LitFlashlights(const ScpMoment& m)
{
    std::vector<ShadowLight> lights;
    for (const ScpAgent* player : m.Session.Players())
        if (const ScpPlayerNet& body = player->Status; body.Light() && !body.Down() && !body.Escaped())
            lights.push_back({player->UserId(), player->Feet() + Up * SiteRules::EyeHeight, player == m.Me ? m.View : body.LookDegrees()});
    return lights;
}

/// It lives in shadows.
std::string Prompt(const ScpMoment& m)
{
    const auto isOpen = [&](int door) { return m.IsDoorOpen(door); };
    const auto gapTo = [&](const CastShadow& shadow, const AnomalyNet& a)
    { return Shadows::Gap(shadow, a.Position(), Shadows::HalfWidth, m.Map, isOpen); };
    float own = ScpMoment::Nowhere, nearest = ScpMoment::Nowhere, thrown = ScpMoment::Nowhere;
    const ScpAgent* lit = nullptr;
    std::vector<CastShadow> shadows;
    const std::vector<ShadowLight> lights = LitFlashlights(m);
    for (const AnomalyNet& a : m.All(AnomalyKind::Shroud))
    {
        if (a.State != ShroudTraits::Drifting)
            continue;
        nearest = std::min(nearest, m.DistanceTo(a.Position()));
        shadows.clear();
        Shadows::Of(m.Map, isOpen, m.Lights.Light, m.Me->UserId(), m.Feet, lights, shadows);
        for (const CastShadow& shadow : shadows)
            own = std::min(own, gapTo(shadow, a));
        for (const ScpAgent* other : m.Session.Players())
            if (const auto shadow = other->Status->Down() || other->Status->Escaped() ? std::nullopt : m.ShadowByMe(*other))
                if (const float gap = gapTo(*shadow, a); gap < thrown)
                    std::tie(thrown, lit) = std::pair(gap, other);
    }
    if (own <= 0)
        return m.Say.T("scp017.prompt.on_it");
    if (thrown < 1.5f)
        return m.Say.T("scp017.prompt.your_beam", {ScpWords::NameOf(lit)});
    if (own < 1.5f)
        return m.Say.T("scp017.prompt.near_it");
    if (m.HasNear(AnomalyKind::Shroud, ShroudTraits::Held, 14))
        return m.Say.T("scp017.prompt.held");
    return nearest < 7 && !ScpPrompts::WaitsAtGate(m) ? m.Say.T("scp017.prompt.close", {ScpPrompts::Onward(m)}) : "";
}

void Face(Element& on)
{
    const ScareSheet s(on, {0.008f, 0.008f, 0.01f});
    for (int j = 0; j < 10; ++j)
        s.Stroke(static_cast<float>(67 * j % 480), static_cast<float>(113 * j % 520 + 20), 190, 54, static_cast<float>(21 * j - 50),
                 {0.055f, 0.055f, 0.065f});
    s.Stroke(230, 150, 140, 140, 0, Black);
    s.Stroke(200, 300, 200, 260, 0, Black);
}

const bool Known = AnomalyHud::Add(AnomalyKind::Shroud, {.Prompt = Prompt, .ScareSound = "scp017.wrap", .Face = Face});

}

}
