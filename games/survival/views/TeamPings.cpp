#include "games/survival/views/TeamPings.h"

#include "platform/scenery/Build.h"
#include "platform/scenery/ZuvoMaterials.h"

namespace Zuvo::Games::Survival
{

using namespace Platform;

namespace
{

constexpr float PingSeconds = 8;

Color ColorOf(PingKind kind)
{
    return kind == PingKind::Danger ? Color::Hex(0xE2574C) : kind == PingKind::Help ? Color::Hex(0xFFC857) : Color::Hex(0x94D2BD);
}

}

TeamPings::TeamPings(SurvivalRunner& runner, Object& root)
    : _root(root), _pinged(runner.PingRpc.Heard.Subscribe([this](const Vec3& place, PingKind kind, int) { Add(place, kind); }))
{
}

void TeamPings::Add(const Vec3& place, PingKind kind)
{
    Object& ping = _root.AddChild("Ping");
    ping.SetLocalPosition(place);
    const Color color = ColorOf(kind);
    Build::Part(ping, "Beam", PrimitiveType::Cylinder, ZuvoMaterials::NewFade(nullptr, color.WithAlpha(0.55f)), Up * 3.0f, {0.12f, 3, 0.12f});
    Build::Part(ping, "Orb", PrimitiveType::Sphere, ZuvoMaterials::Glow(color), Up * 6.2f, Vec3(0.5f));
    _pings.push_back({ping, PingSeconds});
}

void TeamPings::Show(const Moment& now)
{
    std::erase_if(_pings, [&](Ping& ping)
    {
        ping.Left -= now.Delta;
        if (ping.Left > 0)
            return false;
        ping.Shown->Destroy();
        return true;
    });
}

}
