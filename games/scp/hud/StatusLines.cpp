#include "games/scp/hud/StatusLines.h"

#include "games/scp/hud/AnomalyHud.h"
#include "games/scp/session/ScpPlay.h"

namespace Zuvo::Games::Scp
{

namespace
{

constexpr float FoggyBreath = 7.0f;    // metres

std::string Power(const ScpMoment& m)
{
    if (m.State.Charging() && m.Spec.ChargeDark)
        return {};
    if (m.Lights.Blackout)
        return m.Say.T(AnomalyHud::Of(m.Kind).PowerOff, {m.Say.N(static_cast<int>(std::ceil(m.Lights.BlackoutLeft)))});
    return m.Lights.Flicker ? m.Say.T("scp.power.flicker") : "";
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
    std::string line = Power(m);
    m.Say.Join(line, AnomalyHud::Of(m.Kind).Status(m));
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
        return m.Say.T(m.Say.Brief("scp106.no_map"));
    if (m.Offers(ScpTools::Phone) && m.Body.PhoneOff())
        return m.Say.T("scp1471.no_map");
    const bool isBreathedOn = std::ranges::any_of(m.Session.Anomalies, [&](const AnomalyNet& a)
    { return a.Kind == AnomalyKind::Voices && m.DistanceTo(a.Position()) < FoggyBreath; });
    return isBreathedOn ? m.Say.T(m.Say.Brief("scp939.fog")) : "";
}

std::string StatusLines::Count(const ScpMoment& m, AnomalyKind kind, std::string_view key)
{
    const int count = m.Count(kind);
    return count > 0 ? m.Say.T(key, {m.Say.N(count)}) : "";
}

std::string StatusLines::Left(const ScpMoment& m, double moment, std::string_view key)
{
    return m.Now < moment ? m.Say.T(key, {m.Say.N(m.SecondsTo(moment))}) : "";
}

}
