#include "games/scp/hud/StatusLines.h"

#include "games/scp/logic/anomalies/AnomalyTraits.h"
#include "games/scp/session/ScpPlay.h"

namespace Zuvo::Games::Scp
{

namespace
{

constexpr float FoggyBreath = 7.0f;    // metres

std::string_view DarkKey(AnomalyKind kind)
{
    switch (kind)
    {
    case AnomalyKind::Staff: return "scp3008.status.night";
    case AnomalyKind::Skeleton: return "scp250.status.night";
    case AnomalyKind::Prowler: return "scp432.status.dark";
    case AnomalyKind::Volga: return "scp265.status.dark";
    case AnomalyKind::Woods: return "scp860.status.mist";
    default: return "scp.power.off";
    }
}

std::string Power(const ScpMoment& m)
{
    if (m.State.Charging() && m.Spec.ChargeDark)
        return {};
    if (m.Lights.Blackout)
        return m.Say.T(DarkKey(m.Kind), {m.Say.N(static_cast<int>(std::ceil(m.Lights.BlackoutLeft)))});
    return m.Lights.Flicker ? m.Say.T("scp.power.flicker") : "";
}

/// What there are several of.
std::string Crowd(const ScpMoment& m)
{
    const auto count = [&](std::string_view key, int number) { return number > 0 ? m.Say.T(key, {m.Say.N(number)}) : ""; };
    switch (m.Kind)
    {
    case AnomalyKind::Breeder: return count("scp3199.status.eggs", m.Count(AnomalyKind::Egg));
    case AnomalyKind::Yarn: return m.YarnNotes() > 0 ? m.Say.T("scp066.status.notes", {m.Say.N(m.YarnNotes()), m.Say.N(YarnTraits::Notes)}) : "";
    case AnomalyKind::Jar: return count("scp244.status.clouds", m.Count(AnomalyKind::Chill));
    case AnomalyKind::Reflection: return count("scp125.status.dots", m.Count(AnomalyKind::Reflection));
    case AnomalyKind::Vase: return count("scp019.status.brood", m.Count(AnomalyKind::Potling));
    default: return {};
    }
}

}

std::string StatusLines::Title(const ScpMoment& m)
{
    const ScpWords& say = m.Say;
    std::string title = say.T("scp.title", {ScpPlay::NumberOf(say.L, say.Game), say.N(m.Spec.Stage), say.N(m.Spec.MaxStage())});
    if (!say.Touch)
    {
        say.Join(title, say.PlaceName(m.Spec));
        say.Join(title, say.FlavorName(m.Spec));
    }
    return say.KeepParts(title);
}

std::string StatusLines::Status(const ScpMoment& m)
{
    const ScpWords& say = m.Say;
    if (!m.State.Started)
        return say.T("scp.waiting");
    if (!m.IsRunning())
        return {};
    return say.KeepParts(say.T(say.Own("scp.topline"), {say.N(m.State.Delivered), say.N(m.State.Needed), say.L.Duration(m.Lights.Remaining),
                                                        m.State.Lives > 0 ? say.T("scp.lives", {say.N(m.State.Lives)}) : say.T("scp.last_try")}));
}

std::string StatusLines::Extras(const ScpMoment& m)
{
    if (!m.IsRunning())
        return {};
    const ScpWords& say = m.Say;
    std::string line = Power(m);
    const auto until = [&](double moment, std::string_view key)
    {
        if (m.Now < moment)
            say.Join(line, say.T(key, {say.N(m.SecondsTo(moment))}));
    };
    if (m.Map.Stairwell() && m.Me)
        say.Join(line, say.T("scp087.status.depth", {say.N(static_cast<int>(std::floor(m.Depth() + 0.05f)))}));
    if (m.Map.Cabinet() && m.State.Entrance == SiteStateNet::EntranceShut)
        say.Join(line, say.T("scp432.status.shut"));
    if (m.AloneOnRoad())
        say.Join(line, say.T("scp265.status.exposed"));
    until(m.Memory.ReptileBackAt, "scp682.status.down");
    until(m.Memory.ComputerBackAt, "scp079.status.rebooting");
    until(m.Memory.MaskFreeAt, "scp035.status.sealed");
    say.Join(line, Crowd(m));
    return line;
}

std::string StatusLines::Carried(const ScpMoment& m)
{
    std::string line = m.Body.Fuses > 0 ? m.Say.T(m.Say.Own("scp.carry"), {m.Say.N(m.Body.Fuses)}) : "";
    if (m.Body.CarriesCase())
        m.Say.Join(line, m.Say.T("scp035.carry_case"));
    return line;
}

std::string StatusLines::MapFog(const ScpMoment& m)
{
    if (m.Body.InPocket())
        return m.Say.T(m.Say.Short("scp106.no_map"));
    if (m.Offers(ScpTools::Phone) && m.Body.PhoneOff())
        return m.Say.T("scp1471.no_map");
    const bool isBreathedOn = std::ranges::any_of(m.Session.Anomalies, [&](const AnomalyNet& a)
    { return a.Kind == AnomalyKind::Voices && m.DistanceTo(a.Position()) < FoggyBreath; });
    return isBreathedOn ? m.Say.T(m.Say.Short("scp939.fog")) : "";
}

}
