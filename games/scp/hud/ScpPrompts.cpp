#include "games/scp/hud/ScpPrompts.h"

#include "games/scp/logic/anomalies/AnomalyTraits.h"
#include "games/scp/logic/anomalies/OldManAnomaly.h"
#include "games/scp/logic/anomalies/SculptureAnomaly.h"

namespace Zuvo::Games::Scp
{

namespace
{

constexpr int TiredEyes = 24, WearyEyes = 45, FreshEyes = 70;
constexpr float BlinkRange = 14.0f;
constexpr float SteadyHalfAngle = 28.0f;    // what is further aside slips out of view at the next step
constexpr float StatueRange = 25.0f;    // metres: it covers them in less than three seconds

/// There is no time to look in the wrong rooms first. There are only a few cures: once they are used up, the time left is for the way on.
std::string OfInfection(const ScpMoment& m)
{
    const std::string left = m.Say.N(m.Body.Infection);
    const std::optional<Vec3> cure = m.Any(ItemKind::Cure);
    return cure ? m.Say.T("scp008.prompt.cure", {left, m.Towards(cure)}) : m.Say.T("scp008.prompt.no_cure", {left, ScpPrompts::Onward(m)});
}

/// While the player can do nothing else, or must do this one thing.
std::string OfState(const ScpMoment& m)
{
    const ScpWords& say = m.Say;
    const ScpPlayerNet& me = m.Body;
    if (me.Out())
        return say.T("scp.out_wait");
    if (me.Down())
        return m.Map.Cabinet() && m.State.Entrance == SiteStateNet::EntranceShut ? say.T("scp432.taken_shut")
                                                                                : say.T(say.Own("scp.taken_wait"), {say.N(me.Respawn)});
    if (me.Escaped())
        return say.T("scp.escaped_wait");
    if (me.InPocket())
        return say.T("scp106.pocket_wait", {say.N(me.PocketLeft)});
    if (m.Offers(ScpTools::Scream) && m.Now < m.Memory.StartledUntil)
        return say.T(say.ByHand("scp2006.prompt.scream"));
    if (me.Paralyzed())
        return say.T("scp303.prompt.held");
    if (me.Infected())
        return OfInfection(m);
    if (me.Tired() && m.Kind == AnomalyKind::SleepKiller)
        return say.T("scp966.prompt.tired", {ScpPrompts::Onward(m)});
    return me.Inserting != 0 ? say.T(say.Own("scp.prompt.inserting"), {say.N(me.Inserting)}) : "";
}

bool IsDark(const ScpMoment& m) { return m.Lights.Blackout || m.InDarkCell(); }

std::string OfDarkness(const ScpMoment& m)
{
    const bool lightBetrays = m.Kind == AnomalyKind::Volga && m.OnRoad();
    if (!IsDark(m) || m.Body.Light() || lightBetrays)
        return {};
    if (m.Body.Battery != 0)
        return m.Say.T(m.Say.Own("scp.prompt.light"));
    const std::string way = ScpPrompts::Onward(m);
    return way.empty() ? "" : m.Say.T("scp.prompt.no_battery", {way});
}

/// With metres and an arrow along the way through the doors.
std::string Lead(const ScpMoment& m, std::string_view key, const Vec3& to)
{
    const auto way = m.WayTo(to);
    return m.Say.T(m.Say.Own(key), {m.Say.N(RoundToInt(way.Metres)), m.ArrowTo(way.Next)});
}

struct Goal
{
    std::string_view Key;
    std::optional<Vec3> Place;
};

/// Worth the way for players who are told that theirs runs low.
std::optional<Vec3> BatteryAtHand(const ScpMoment& m)
{
    constexpr int low = 15;
    constexpr float detour = 40.0f;    // metres
    const std::optional<Vec3> battery = m.Body.Battery <= low ? m.Known(ItemKind::Battery) : std::nullopt;
    return battery && m.WayTo(*battery).Metres < detour ? battery : std::nullopt;
}

/// Near enough to wait for what happens there.
bool IsAtPanel(const ScpMoment& m) { return m.WayTo(m.Map.Panel).Metres < 6.0f; }

/// For players who carry no fuse.
Goal NextFuse(const ScpMoment& m)
{
    if (m.FriendsHaveTheRest())
        return {IsAtPanel(m) ? "scp.objective.wait" : "scp.objective.together", m.Map.Panel};
    if (const std::optional<Vec3> lost = m.LostFuse())
        return {"scp.objective.dropped", lost};
    if (const std::optional<Vec3> known = m.Known(ItemKind::Fuse))
        return {"scp.objective.fetch", known};
    if (const std::optional<Vec3> battery = BatteryAtHand(m))
        return {"scp.objective.battery", battery};
    return {m.Now < m.Memory.EmptyUntil ? "scp.objective.search_on" : "scp.objective.search", m.Memory.Unsearched};
}

std::string ToSearch(const ScpMoment& m)
{
    const Goal next = NextFuse(m);
    return next.Place ? Lead(m, next.Key, *next.Place) : "";
}

/// One arrow only: given one for the way on foot and one for where it lies behind the walls, people follow the wrong one.
std::string ToPanel(const ScpMoment& m)
{
    return m.Say.T(m.Say.Own("scp.objective.panel")) + '\n' + Lead(m, "scp.objective.turn", m.Map.Panel);
}

/// Whoever is far from the gate should be there when it opens.
std::string ToChargingGate(const ScpMoment& m)
{
    const std::string left = m.Say.T(m.Say.Own("scp.objective.charging"), {m.Say.N(m.ChargeLeft())});
    return IsAtPanel(m) ? left : Lead(m, "scp.objective.turn", m.Map.Panel) + '\n' + left;
}

std::string GoalInCabinet(const ScpMoment& m)
{
    const ScpWords& say = m.Say;
    if (m.State.Entrance == SiteStateNet::EntranceShut)
        return say.T("scp432.objective.shut");
    if (m.State.GateOpen)
        return say.T("scp432.objective.out");
    if (m.State.Charging())
        return say.T("scp432.objective.charging", {say.N(m.ChargeLeft())});
    if (m.Body.Fuses > 0)
        return say.T("scp432.objective.door");
    return ToSearch(m);
}

/// Where the player has to go now, if that can be told.
std::optional<Vec3> NextPlace(const ScpMoment& m)
{
    const bool isWayOut = m.State.GateOpen || m.State.Charging() || m.Body.Fuses > 0 || m.FriendsHaveTheRest();
    if (m.Map.Cabinet() && isWayOut)
        return {};    // there the radio leads
    if (m.State.GateOpen)
        return m.Map.EscapeCenter();
    if (m.State.Charging())
        return m.Map.Panel;
    return m.Body.Fuses > 0 ? m.Map.Panel : NextFuse(m).Place;
}

/// Whether the way on, as it is told, begins in that direction.
bool LeadsTo(std::string_view way, std::string_view arrow) { return way.find(arrow) != std::string_view::npos; }

Vec3 ChestOf(const AnomalyNet& a) { return a.Position() + Up * SculptureTraits::SeenHeight; }

bool IsInTheOpen(const ScpMoment& m, const AnomalyNet& a)
{
    return m.Map.ClearLine(m.Eyes(), ChestOf(a), [&](int door) { return m.IsDoorOpen(door); });
}

/// A glimpse is enough for it: players who may turn that way have to know before. Where the way on leads into its face, or only towards
/// it, waiting helps: it gets up and goes after a while.
std::string OfShyGuy(const ScpMoment& m, const AnomalyNet& a, float away)
{
    if (m.Memory.IsHunted && a.State == ShyGuyTraits::Charging)
        return m.Say.T("scp096.prompt.hunted");
    const bool isCalm = a.State == ShyGuyTraits::Sitting || a.State == ShyGuyTraits::Wandering;
    if (away >= 28 || !isCalm || !m.FacesMe(a, 65))
        return {};
    const bool isBeside = away < 14 && IsInTheOpen(m, a);
    if (!isBeside && !ScpMoment::OnScreen(a.Position() + Up * 2.15f))
        return {};
    const std::string way = ScpPrompts::Onward(m);
    const std::string_view there = m.ArrowTo(a.Position());
    const auto onFoot = m.WayTo(a.Position());
    const bool isAhead = LeadsTo(way, there) || (onFoot.Metres < 12 && LeadsTo(way, m.ArrowTo(onFoot.Next)));
    return isAhead ? m.Say.T("scp096.prompt.ahead", {there}) : m.Say.T("scp096.prompt.face", {there, way});
}

/// By the player's own eyes: the camera behind them sees more.
bool IsLookedAt(const ScpMoment& m, const AnomalyNet& a, float halfAngle)
{
    return SiteRules::InCone(m.Eyes(), m.View, a.Position(), BlinkRange, halfAngle);
}

bool HasTiredEyes(const ScpMoment& m) { return m.Offers(ScpTools::Blink) && m.Body.Blink <= TiredEyes; }

/// Whether it would be there before the eyes are open again.
bool ReachesInABlink(const ScpMoment& m, float away)
{
    constexpr float lag = 0.2f;    // seconds
    return away < SculptureAnomaly::TakeReach + m.Spec.ThreatSpeed * (SiteRules::BlinkClosed + lag);
}

/// Somebody else who keeps their eyes on it, so that people can pass. It takes two, who blink in turn, and a light against flickering lamps.
const ScpAgent* HolderOf(const ScpMoment& m, const AnomalyNet& a)
{
    const ScpAgent* holder = nullptr;
    int holders = 0;
    for (const ScpAgent* player : m.Session.Players())
        if (m.IsOther(player) && m.Session.IsFacing(*player, ChestOf(a)))
        {
            ++holders;
            if (!holder && player->Status->Light())
                holder = player;
        }
    return holders > 1 ? holder : nullptr;
}

/// In the open. Where it isn't looked at, somebody else holds it.
std::string OfHeldSculpture(const ScpMoment& m, const AnomalyNet& a, float away)
{
    if (!IsLookedAt(m, a, SiteRules::ViewHalfAngle))
        return {};
    if (const ScpAgent* holder = HolderOf(m, a))
        return m.Say.T("scp173.prompt.held", {ScpWords::NameOf(holder), ScpPrompts::Onward(m)});
    if (m.Body.Blink <= WearyEyes && ReachesInABlink(m, away))
        return m.Say.T("scp173.prompt.back");
    if (HasTiredEyes(m))
        return {};
    return IsLookedAt(m, a, SteadyHalfAngle) ? m.Say.T("scp173.prompt.watch", {ScpPrompts::Onward(m)})
                                             : m.Say.T("scp173.prompt.turn", {m.ArrowTo(a.Position())});
}

/// Behind a door. It doesn't open any, but is there at once when one opens: people must know before they go on, with rested eyes.
std::string OfLurkingSculpture(const ScpMoment& m, const AnomalyNet& a)
{
    const std::string way = ScpPrompts::Onward(m);
    const auto onFoot = m.WayTo(a.Position());
    if (a.State != SculptureTraits::Still || onFoot.Metres >= BlinkRange || way.empty() || ScpPrompts::WaitsAtGate(m))
        return {};
    const std::string_view there = m.ArrowTo(onFoot.Next);
    return m.Body.Blink < FreshEyes && LeadsTo(way, there) ? m.Say.T("scp173.prompt.blink_first", {there})
                                                           : m.Say.T("scp173.prompt.near", {there, way});
}

/// It moves only while nobody sees it, and looks at whoever it is after: a turn in time stops it, and a light where it is dark. That has
/// to be on before the power goes, or whoever stands beside it is taken at once.
std::string OfSculpture(const ScpMoment& m, const AnomalyNet& a, float away)
{
    const bool needsLight = !m.Body.Light() && (IsDark(m) || m.Lights.Flicker);
    const bool isComing = a.State == SculptureTraits::Moving && away < StatueRange && m.FacesMe(a, 20);
    const bool isBeside = a.State != SculptureTraits::Contained && away < BlinkRange && IsInTheOpen(m, a);
    if (!isComing && !(needsLight && isBeside))
        return needsLight ? "" : isBeside ? OfHeldSculpture(m, a, away) : OfLurkingSculpture(m, a);
    const std::string_view key = !needsLight ? "scp173.prompt.coming" : m.Body.Battery != 0 ? "scp173.prompt.dark" : "scp173.prompt.no_light";
    return m.Say.T(key, {m.ArrowTo(m.WayTo(a.Position()).Next)});
}

/// One that roams, and is near on foot.
struct Roamer
{
    std::string_view There;    ///< Empty when there is none.
    bool IsInTheWay = false;
};

/// Of several, one that is in the way matters more. One that runs to a noise is there in a moment.
template <typename IsRunningHere>
Roamer NearRoamer(const ScpMoment& m, AnomalyKind kind, float close, const IsRunningHere& isRunningHere)
{
    constexpr float closeForRunning = 16.0f;    // metres
    Roamer near;
    for (const AnomalyNet& a : m.Session.Anomalies)
    {
        const bool isComing = a.Kind == kind && isRunningHere(a);
        const float within = isComing ? closeForRunning : close;
        if (a.Kind != kind || m.GroundTo(a.Position()) >= within)
            continue;
        const auto way = m.WayTo(a.Position());
        if (way.Metres >= within)
            continue;
        near.There = m.ArrowTo(way.Next);
        near.IsInTheWay = isComing || ScpPrompts::IsOnTheWay(m, a.Position());
        if (near.IsInTheWay)
            break;
    }
    return near;
}

Roamer NearRoamer(const ScpMoment& m, AnomalyKind kind, float close)
{
    return NearRoamer(m, kind, close, [](const AnomalyNet&) { return false; });
}

Roamer NearVoice(const ScpMoment& m)
{
    return NearRoamer(m, AnomalyKind::Voices, 9, [&](const AnomalyNet& a) { return a.State == VoicesTraits::Hunting && m.FacesMe(a, 30); });
}

constexpr float TwoSecondsAway = 12.0f;    // metres, at a run

/// He hasn't seen the player yet: they hear of him before they run into his arms.
Roamer NearDoctor(const ScpMoment& m) { return NearRoamer(m, AnomalyKind::Doctor, TwoSecondsAway); }

/// Where the way on leads to one of them, waiting helps.
std::string OfRoamer(const ScpMoment& m, const Roamer& near, std::string_view ahead, std::string_view aside)
{
    if (near.There.empty())
        return {};
    return near.IsInTheWay ? m.Say.T(ahead, {near.There}) : m.Say.T(aside, {near.There, ScpPrompts::Onward(m)});
}

std::string OfVoices(const ScpMoment& m) { return OfRoamer(m, NearVoice(m), "scp939.prompt.ahead", "scp939.prompt.near"); }

/// His patients are slow, but there is no getting away from one that nobody noticed.
std::string OfPatients(const ScpMoment& m)
{
    return OfRoamer(m, NearRoamer(m, AnomalyKind::Patient, TwoSecondsAway), "scp049.prompt.patient_ahead", "scp049.prompt.patient");
}

std::string OfDoctor(const ScpMoment& m, const AnomalyNet& a, float away)
{
    if (a.State == DoctorTraits::Pursuing && away < 15)
        return m.Say.T("scp049.prompt.run", {m.ArrowTo(a.Position())});
    std::string text = OfPatients(m);
    return text.empty() ? OfRoamer(m, NearDoctor(m), "scp049.prompt.ahead", "scp049.prompt.near") : text;
}

/// Walls don't stop him, only a flashlight that is switched on at him: one that shines already has to go off first. In a wall no light
/// reaches him, and whoever waits beside it is taken as he steps out: they have to get away, unless he is after somebody else.
std::string OfOldMan(const ScpMoment& m, const AnomalyNet& a, float away)
{
    if (a.State != OldManTraits::Hunting || away >= 11)
        return {};
    const bool isOut = IsInTheOpen(m, a), isAfterMe = m.FacesMe(a, 30);
    if (isOut && (isAfterMe || away < OldManAnomaly::FlashReach))
        return m.Say.T(m.Body.Light() ? "scp106.prompt.flash_again" : "scp106.prompt.flash", {m.ArrowTo(a.Position())});
    return isAfterMe ? m.Say.T("scp106.prompt.wall", {m.ArrowTo(a.Position())}) : "";
}

/// Nothing to spray while a wall is between: then the way on helps more.
std::string OfBurning(const ScpMoment& m, const AnomalyNet& a, float away)
{
    if (a.State != BurningTraits::Burning || away >= 8)
        return {};
    if (m.Body.Charge == 0)
        return m.Say.T("scp457.prompt.no_extinguisher", {m.Towards(m.Known(ItemKind::Extinguisher))});
    return IsInTheOpen(m, a) ? m.Say.T(m.Say.ByHand("scp457.prompt.spray"), {m.ArrowTo(a.Position())}) : "";
}

std::string OfOnlooker(const ScpMoment& m, const AnomalyNet& a, float away)
{
    if (a.State == OnlookerTraits::Hostile && away < 14)
        return m.Say.T("scp178.prompt.hostile");
    if (!m.Body.Nvg())
        return away < 8 ? m.Say.T("scp178.prompt.specs") : "";
    return away < 7 && ScpMoment::MiddleOfView(a.Position() + Up * 1.9f) ? m.Say.T("scp178.prompt.stare") : "";
}

std::string OfAnomaly(const ScpMoment& m, const AnomalyNet& a)
{
    const float away = m.DistanceTo(a.Position());
    const auto when = [&](bool applies, std::string_view key) { return applies ? m.Say.T(key) : ""; };
    switch (a.Kind)
    {
    case AnomalyKind::Sculpture: return OfSculpture(m, a, away);
    case AnomalyKind::ShyGuy: return OfShyGuy(m, a, away);
    case AnomalyKind::OldMan: return OfOldMan(m, a, away);
    case AnomalyKind::Doctor: return OfDoctor(m, a, away);
    case AnomalyKind::Voices: return away < 18 && m.IsSprinting() ? m.Say.T("scp939.prompt.walk") : OfVoices(m);
    case AnomalyKind::SleepKiller: return when(away < 10 && !m.Body.Nvg(), "scp966.prompt.nvg");
    case AnomalyKind::Burning: return OfBurning(m, a, away);
    case AnomalyKind::Haunt: return when(away < 12 && m.Body.Haunted(), "scp513.prompt.behind");
    case AnomalyKind::Reptile:
        if ((a.State != ReptileTraits::Hunting && a.State != ReptileTraits::Bashing) || away >= 16)
            return {};
        return m.Say.T("scp682.prompt.run", {m.Towards(m.NearestAcid())});
    case AnomalyKind::Onlooker: return OfOnlooker(m, a, away);
    case AnomalyKind::Jumper: return when(away < 7 && !ScpMoment::MiddleOfView(a.Position() + Up * 0.9f), "scp372.prompt.behind");
    default: return {};
    }
}

}

std::string ScpPrompts::Now(const ScpMoment& m)
{
    if (!m.IsRunning() || !m.Me)
        return {};
    for (const auto& rule : {&OfState, &Sighting, &OfGame})
        if (std::string text = rule(m); !text.empty())
            return text;
    if (m.State.GateOpen || m.State.Charging())
        return Hint(m);
    if (std::string text = OfDarkness(m); !text.empty())
        return text;
    if (HasTiredEyes(m) && m.NearAnomaly(BlinkRange))
        return m.Say.T("scp.prompt.blink");
    return Hint(m);
}

std::string ScpPrompts::Hint(const ScpMoment& m)
{
    if (m.Map.Cabinet())
        return GoalInCabinet(m);
    if (m.State.GateOpen)
        return Lead(m, "scp.objective.lift", m.Map.EscapeCenter());
    if (m.State.Charging())
        return ToChargingGate(m);
    if (m.Body.Fuses > 0)
        return ToPanel(m);
    return ToSearch(m);
}

bool ScpPrompts::IsWayBarred(const ScpMoment& m) { return NearVoice(m).IsInTheWay || NearDoctor(m).IsInTheWay; }

std::string ScpPrompts::Onward(const ScpMoment& m) { return m.Towards(NextPlace(m)); }

bool ScpPrompts::WaitsAtGate(const ScpMoment& m) { return m.State.Charging() && IsAtPanel(m); }

bool ScpPrompts::IsOnTheWay(const ScpMoment& m, const Vec3& place)
{
    constexpr float sameWay = 60.0f;    // degrees
    const std::optional<Vec3> goal = WaitsAtGate(m) ? std::nullopt : NextPlace(m);
    const auto headingTo = [&](const Vec3& to) { return HeadingOf(m.WayTo(to).Next - m.Feet); };
    return !goal || std::abs(DeltaAngle(headingTo(place), headingTo(*goal))) < sameWay;
}

std::string ScpPrompts::Sighting(const ScpMoment& m)
{
    for (const AnomalyNet& anomaly : m.Session.Anomalies)
        if (std::string text = OfAnomaly(m, anomaly); !text.empty())
            return text;
    return {};
}

}
