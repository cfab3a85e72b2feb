#include "games/scp/hud/AnomalyHud.h"
#include "games/scp/logic/anomalies/AnomalyTraits.h"

namespace Zuvo::Games::Scp
{

namespace
{

bool IsBesideHole(const ScpMoment& m, const StairLanding& landing)
{
    for (int z = landing.Z0; z <= landing.Z1; ++z)
        for (int x = landing.X0; x <= landing.X1; ++x)
            if (m.Map.Stairs->Hole[static_cast<size_t>(m.Map.Index(x, z))] && m.GroundTo(SiteMap::Center(x, z)) < 2.6f)
                return true;
    return false;
}

std::string OfFace(const ScpMoment& m, const AnomalyNet& a, float)
{
    const float away = glm::distance(m.Eyes(), a.Position());
    if (a.State == FaceTraits::Chasing && away < 8)
        return m.Say.T("scp087.prompt.chased");
    const bool isBelow = a.State == FaceTraits::Watching && away < 12 && m.DepthOf(a.Position() - Up * 1.5f) > m.Depth();
    return isBelow ? m.Say.T(m.Body.Light() ? "scp087.prompt.below" : "scp087.prompt.below_dark") : "";
}

std::string Prompt(const ScpMoment& m)
{
    if (!m.Map.Stairwell())
        return {};
    if (std::string text = m.FirstOf(AnomalyKind::Face, OfFace); !text.empty())
        return text;
    const StairPlan& stairs = *m.Map.Stairs;
    const int landing = stairs.LandingAt(m.Map, m.Feet), tile = m.Map.TileIndexAt(m.Feet);
    if (landing >= 1 && IsBesideHole(m, stairs.Landings[static_cast<size_t>(landing)]))
        return m.Say.T("scp087.prompt.hole");
    if (tile >= 0 && stairs.Sticky[static_cast<size_t>(tile)])
        return m.Say.T("scp087.prompt.sticky");
    const bool isLit = std::ranges::find(m.Session.Leds, landing) != m.Session.Leds.end();
    return landing >= 3 && m.Body.Leds != 0 && !isLit ? m.Say.T("scp087.prompt.led", {m.Say.N(m.Body.Leds)}) : "";
}

std::string Status(const ScpMoment& m)
{
    return m.Me ? m.Say.T("scp087.status.depth", {m.Say.N(static_cast<int>(std::floor(m.Depth() + 0.05f)))}) : "";
}

void Face(Element& on)
{
    const ScareSheet s(on, {0.01f, 0.01f, 0.01f}, 460);
    s.Stroke(60, 40, 340, 520, 0, {0.8f, 0.79f, 0.75f});
    s.Pair(100, 250, 200, 110, 60, {0.1f, 0.09f, 0.08f});
    s.Pair(120, 270, 214, 70, 32, {0.95f, 0.94f, 0.9f});
    s.Stroke(150, 470, 160, 30, 0, {0.68f, 0.66f, 0.62f});
}

const bool Known = AnomalyHud::Add(AnomalyKind::Face, {.Prompt = Prompt, .Status = Status, .ScareSound = "scp087.face", .Face = Face});

}

}
