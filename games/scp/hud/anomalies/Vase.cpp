#include "games/scp/hud/AnomalyHud.h"
#include "games/scp/hud/Fear.h"
#include "games/scp/hud/StatusLines.h"
#include "games/scp/logic/anomalies/AnomalyTraits.h"

namespace Zuvo::Games::Scp
{

namespace
{

std::string Prompt(const ScpMoment& m)
{
    if (m.Body.Clung > 0)
        return m.Say.T(m.Body.Clung > 1 ? "scp019.prompt.clung_two" : m.Say.ByHand("scp019.prompt.clung_one"));
    for (const ScpAgent* mate : m.Session.Players())
        if (m.IsOther(mate) && mate->Status->Clung != 0 && !mate->Status->Down() && m.GroundTo(mate->Feet()) <= 2.1f)
            return m.Say.T(m.Say.ByHand("scp019.prompt.mate"), {ScpWords::NameOf(mate)});
    int hunting = 0;
    bool canSwat = false;
    for (const AnomalyNet& a : m.All(AnomalyKind::Potling))
    {
        const float away = m.GroundTo(a.Position());
        hunting += a.State == PotlingTraits::Hunting && away < 9;
        canSwat |= a.State != PotlingTraits::Clinging && away <= PotlingTraits::SwatReach;
    }
    if (canSwat)
        return m.Say.T("scp019.prompt.swat");
    if (hunting >= 2)
        return m.Say.T("scp019.prompt.pack", {m.Say.N(hunting)});
    const float toPot = m.Map.HasPot ? m.GroundTo(m.Map.Pot) : ScpMoment::Nowhere;
    if (toPot > 9)
        return {};
    if (m.VaseStir() > 0.7f)
        return m.Say.T("scp019.prompt.boiling");
    return m.IsSprinting() ? m.Say.T("scp019.prompt.run") : toPot < 5 ? m.Say.T("scp019.prompt.near") : "";
}

float Threat(const ScpMoment& m)
{
    const float pot = m.Map.HasPot ? m.VaseStir() * Fear::Closeness(m.GroundTo(m.Map.Pot), 3, 15) : 0;
    return std::max(0.5f * static_cast<float>(m.Body.Clung), pot);
}

void Imp(const ScareSheet& s, float x, float y, float size)
{
    const Color skin{0.65f, 0.35f, 0.23f}, amber{1, 0.71f, 0.28f}, dark{0.08f, 0.05f, 0.04f};
    const auto stroke = [&](float left, float top, float width, float height, float angle, const Color& color)
    { s.Stroke(x + left * size, y + top * size, width * size, height * size, angle, color); };
    stroke(-0.66f, -0.95f, 0.24f, 0.62f, -24, skin);
    stroke(0.42f, -0.95f, 0.24f, 0.62f, 24, skin);
    stroke(-0.5f, -0.45f, 1, 0.85f, 0, skin);
    stroke(-0.36f, -0.22f, 0.26f, 0.17f, -6, amber);
    stroke(0.1f, -0.22f, 0.26f, 0.17f, 6, amber);
    stroke(-0.25f, -0.22f, 0.05f, 0.17f, 0, dark);
    stroke(0.21f, -0.22f, 0.05f, 0.17f, 0, dark);
    stroke(-0.32f, 0.12f, 0.64f, 0.18f, 0, dark);
    for (int tooth = 0; tooth < 5; ++tooth)
        stroke(-0.27f + 0.12f * static_cast<float>(tooth), 0.12f, 0.05f, 0.07f, 0, {0.92f, 0.88f, 0.8f});
}

void Face(Element& on)
{
    const ScareSheet s(on, {0.02f, 0.015f, 0.01f}, 560);
    Imp(s, 110, 190, 150);
    Imp(s, 470, 220, 170);
    Imp(s, 110, 520, 120);
    Imp(s, 280, 360, 300);
}

const bool Known = AnomalyHud::Add(AnomalyKind::Vase, {
    .Prompt = Prompt,
    .Status = [](const ScpMoment& m) { return StatusLines::Count(m, AnomalyKind::Potling, "scp019.status.brood"); },
    .Threat = Threat, .IsScary = AnomalyHud::Never, .ScareSound = "scp019.swarm", .Face = Face});
const bool KnowsPotlings = AnomalyHud::Add(AnomalyKind::Potling, {.ScareSound = "scp019.swarm", .Face = Face});

}

}
