#include "games/scp/hud/AnomalyHud.h"
#include "games/scp/hud/ScpPrompts.h"
#include "games/scp/logic/anomalies/SculptureAnomaly.h"

namespace Zuvo::Games::Scp
{

namespace
{

constexpr int WearyEyes = 45, FreshEyes = 70;
constexpr float SteadyHalfAngle = 28.0f;    // what is further aside slips out of view at the next step
constexpr float RunRange = 25.0f;    // metres: it covers them in less than three seconds

/// By the player's own eyes: the camera behind them sees more.
bool IsLookedAt(const ScpMoment& m, const AnomalyNet& a, float halfAngle)
{
    return SiteRules::InCone(m.Eyes(), m.View, a.Position(), ScpMoment::BlinkRange, halfAngle);
}

/// Whether it would be there before the eyes are open again.
bool ReachesInABlink(const ScpMoment& m, float away)
{
    constexpr float Lag = 0.2f;    // seconds
    return away < SculptureAnomaly::TakeReach + m.Spec.ThreatSpeed * (SiteRules::BlinkClosed + Lag);
}

/// Somebody else who keeps their eyes on it, so that people can pass. It takes two, who blink in turn, and a light against flickering lamps.
const ScpAgent* HolderOf(const ScpMoment& m, const AnomalyNet& a)
{
    const ScpAgent* holder = nullptr;
    int holders = 0;
    for (const ScpAgent* player : m.Session.Players())
        if (m.IsOther(player) && m.Session.IsFacing(*player, ScpMoment::ChestOf(a)))
        {
            ++holders;
            if (!holder && player->Status->Light())
                holder = player;
        }
    return holders > 1 ? holder : nullptr;
}

/// In the open. Where it isn't looked at, somebody else holds it.
std::string OfHeld(const ScpMoment& m, const AnomalyNet& a, float away)
{
    const ScpAgent* holder = HolderOf(m, a);
    if (!IsLookedAt(m, a, SiteRules::ViewHalfAngle))
    {
        // One friend alone has to blink, and then it comes: tired eyes turn to it first. Once the gate charges, that is where to go.
        const bool mustTurn = m.HasTiredEyes() && !holder && !m.State.Charging() && !m.State.GateOpen;
        return mustTurn ? m.Say.T("scp173.prompt.turn", {m.ArrowTo(a.Position())}) : "";
    }
    if (holder)
        return m.Say.T("scp173.prompt.held", {ScpWords::NameOf(holder), ScpPrompts::Onward(m)});
    if (m.Body.Blink <= WearyEyes && ReachesInABlink(m, away))
        return m.Say.T("scp173.prompt.back");
    if (m.HasTiredEyes())
        return {};
    return IsLookedAt(m, a, SteadyHalfAngle) ? m.Say.T("scp173.prompt.watch", {ScpPrompts::Onward(m)})
                                             : m.Say.T("scp173.prompt.turn", {m.ArrowTo(a.Position())});
}

/// Behind a door. It doesn't open any, but is there at once when one opens: people must know before they go on, with rested eyes.
std::string OfLurking(const ScpMoment& m, const AnomalyNet& a)
{
    const std::string way = ScpPrompts::Onward(m);
    const auto onFoot = m.WayTo(a.Position());
    if (a.State != SculptureTraits::Still || onFoot.Metres >= ScpMoment::BlinkRange || way.empty() || ScpPrompts::WaitsAtGate(m))
        return {};
    const std::string_view there = m.ArrowTo(onFoot.Next);
    return m.Body.Blink < FreshEyes && ScpPrompts::LeadsTo(way, there) ? m.Say.T("scp173.prompt.blink_first", {there})
                                                                       : m.Say.T("scp173.prompt.near", {there, way});
}

/// It moves only while nobody sees it, and looks at whoever it is after: a turn in time stops it, and a light where it is dark. That has
/// to be on before the power goes, or whoever stands beside it is taken at once.
std::string Sighting(const ScpMoment& m, const AnomalyNet& a, float away)
{
    const bool needsLight = !m.Body.Light() && (m.IsDark() || m.Lights.Flicker);
    const bool isComing = a.State == SculptureTraits::Moving && away < RunRange && m.FacesMe(a, 20);
    const bool isBeside = a.State != SculptureTraits::Contained && away < ScpMoment::BlinkRange && m.IsInTheOpen(a);
    if (!isComing && !(needsLight && isBeside))
        return needsLight ? "" : isBeside ? OfHeld(m, a, away) : OfLurking(m, a);
    const std::string_view key = !needsLight ? "scp173.prompt.coming" : m.Body.Battery != 0 ? "scp173.prompt.dark" : "scp173.prompt.no_light";
    return m.Say.T(key, {m.ArrowTo(m.WayTo(a.Position()).Next)});
}

void Face(Element& on)
{
    const ScareSheet s(on, {0.56f, 0.55f, 0.51f}, 560);
    s.Dot(150, 90, 90, {0.05f, 0.04f, 0.04f});
    s.Dot(320, 90, 90, {0.05f, 0.04f, 0.04f});
    s.Stroke(40, 210, 480, 70, 30, {0.7f, 0.12f, 0.1f});
    s.Stroke(40, 230, 480, 70, -26, {0.7f, 0.12f, 0.1f});
    s.Stroke(120, 420, 320, 40, 8, {0.24f, 0.55f, 0.23f});
    s.Stroke(380, 40, 18, 220, 14, {0.3f, 0.29f, 0.27f});
    s.Stroke(90, 60, 14, 150, -20, {0.3f, 0.29f, 0.27f});
}

const bool Known = AnomalyHud::Add(AnomalyKind::Sculpture, {.Sighting = Sighting, .ScareSound = "scp173.snap", .Face = Face});

}

}
