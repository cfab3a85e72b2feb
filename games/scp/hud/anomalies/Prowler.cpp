#include "games/scp/hud/AnomalyHud.h"
#include "games/scp/hud/ScpPrompts.h"
#include "games/scp/logic/anomalies/AnomalyTraits.h"

namespace Zuvo::Games::Scp
{

namespace
{

bool IsChalkNear(const ScpMoment& m, float within)
{
    return std::ranges::any_of(m.Session.Chalk, [&](uint32_t mark) { return m.GroundTo(m.Map.CenterOf(ChalkNet::Tile(mark))) < within; });
}

std::string OfProwler(const ScpMoment& m, const AnomalyNet& a, float away)
{
    const bool isPrey = m.Memory.IsPrey, listens = a.State == ProwlerTraits::Listening || a.State == ProwlerTraits::Stalking;
    const auto tell = [&](std::string_view key) { return m.Say.T(key, {ScpPrompts::Onward(m)}); };
    if (a.State == ProwlerTraits::Charging && away < 16)
        return tell(isPrey ? "scp432.prompt.run" : "scp432.prompt.other");
    if (a.State == ProwlerTraits::Roaring && away < 18)
        return tell(isPrey ? "scp432.prompt.roar" : "scp432.prompt.other");
    return listens && away < 14 ? tell(m.IsSprinting() ? "scp432.prompt.walk" : "scp432.prompt.near") : "";
}

std::string Prompt(const ScpMoment& m)
{
    const std::string prowler = m.FirstOf(AnomalyKind::Prowler, OfProwler);
    if (!prowler.empty() || !m.Map.Cabinet())
        return prowler;
    if (const SiteCell* cell = m.Map.CellAt(m.Floor); cell && cell->Glass)
        return m.Say.T("scp432.prompt.glass", {ScpPrompts::Onward(m)});
    const int node = m.Map.Maze->NodeAt(m.Floor);
    const bool isJunction = node >= 0 && m.Map.Maze->Degree(node) >= 3;
    const bool mayDraw = isJunction && m.Reach->CanChalk() && !IsChalkNear(m, 3.5f);
    return mayDraw ? m.Say.T(m.Say.ByHand("scp432.prompt.chalk"), {m.Say.N(m.Body.Chalk), ScpPrompts::Onward(m)}) : "";
}

void Face(Element& on)
{
    const Color tooth{0.85f, 0.81f, 0.7f}, eye{0.88f, 0.82f, 0.56f};
    const ScareSheet s(on, {0.03f, 0.025f, 0.02f});
    s.Stroke(40, 60, 520, 470, 0, {0.23f, 0.16f, 0.11f});
    for (int j = 0; j < 16; ++j)
        s.Stroke(static_cast<float>(71 * j % 540 + 10), static_cast<float>(113 * j % 500 + 30), 60, 150, static_cast<float>(11 * j - 40),
                 {0.33f, 0.24f, 0.17f});
    s.Stroke(190, 180, 50, 26, -10, eye);
    s.Stroke(360, 180, 50, 26, 10, eye);
    s.Stroke(160, 320, 280, 170, 0, {0.13f, 0.04f, 0.03f});
    s.Row(6, 175, 44, 320, 16, 44, tooth);
    s.Row(6, 185, 42, 446, 16, 40, tooth);
}

const bool Known = AnomalyHud::Add(AnomalyKind::Prowler, {
    .Prompt = Prompt,
    .Status = [](const ScpMoment& m) { return m.State.Entrance == SiteStateNet::EntranceShut ? m.Say.T("scp432.status.shut") : ""; },
    .PowerOff = "scp432.status.dark", .ScareSound = "scp432.roar", .Face = Face});

}

}
