#include "games/mystery/hud/SabotageAlert.h"

#include "engine/graphics/Camera.h"
#include "engine/world/World.h"
#include "games/mystery/MysteryAgent.h"
#include "games/mystery/logic/StationMap.h"
#include "platform/core/Loc.h"
#include "platform/core/TapScreen.h"
#include "platform/logic/TextKey.h"
#include "platform/ui/UiRoot.h"

namespace Zuvo::Games::Mystery
{

using Platform::Logic::TextKey;
using Platform::Logic::Flat::DistanceXZ;

namespace
{

constexpr std::string_view Arrows[] = {"↑", "↗", "→", "↘", "↓", "↙", "←", "↖"};
constexpr float Nothing = 0.0001f;    // metres²

}

void SabotageAlert::Refresh(const MysteryViewNet& v, const MysteryAgent* me)
{
    if (v.Sabotage == SabotageKind::None || v.Phase != MysteryPhase::Roam)
        return Hide();
    Shown line{v.Sabotage, false, -1, -1, 0};
    if (me)
        if (const std::optional<Way> way = WayTo(v.Sabotage, me->Owner().Position()))
        {
            line.HasWay = true;
            if (way->Left >= WayHere)
            {
                line.Sector = ArrowSector(way->Next - me->Owner().Position());
                line.Metres = RoundToInt(way->Left);
            }
        }
    if (v.Sabotage == SabotageKind::Heater)
        line.Seconds = static_cast<int>(std::ceil(std::max(0.0f, v.SabotageTimeLeft)));
    if (_shown == line)
        return;
    _shown = line;
    UiRoot::Instance()->Column().Pin(std::string(Pin), Text(line), true);
}

std::string SabotageAlert::Text(const Shown& line) const
{
    const Loc& loc = _app.Loc;
    const std::string timeLeft = loc.Duration(static_cast<float>(line.Seconds));
    if (!line.HasWay)
        return loc.T(TextKey("mystery.alert.", line.Kind), {timeLeft});
    std::string text = loc.T(TextKey("mystery.alert_short.", line.Kind));
    if (line.Metres >= 0)
        text += " " + loc.T("mystery.way", {Arrows[line.Sector], loc.Number(line.Metres)});
    if (line.Kind == SabotageKind::Heater)
        text.append(loc.Sep()) += timeLeft;
    return text;
}

void SabotageAlert::Hide()
{
    if (!_shown)
        return;
    _shown.reset();
    _way.clear();
    if (UiRoot* ui = UiRoot::Instance())
        ui->Column().Unpin(std::string(Pin));
}

// The way

std::optional<SabotageAlert::Way> SabotageAlert::WayTo(SabotageKind kind, const Vec3& at)
{
    const StationPlan& plan = StationMap::Current();
    const Spot* fix = plan.FixFor(kind);
    if (!fix)
        return std::nullopt;
    const double now = Clock::Real();
    if (kind != _wayKind || _way.empty() || DistanceXZ(at, _wayFrom) >= WayReplan || now - _wayPlannedAt >= WayReplanSeconds)
    {
        _wayKind = kind;
        _wayFrom = at;
        _wayPlannedAt = now;
        _way = plan.Route(at, fix->Position);
        if (_way.empty())
            _way.push_back(fix->Position);
    }
    while (_way.size() > 1 && DistanceXZ(at, _way[0]) < WayTurnReached)
        _way.erase(_way.begin());
    float left = DistanceXZ(at, _way[0]);
    for (size_t i = 1; i < _way.size(); ++i)
        left += DistanceXZ(_way[i - 1], _way[i]);
    return Way{_way[0], left};
}

int SabotageAlert::ArrowSector(const Vec3& direction) const
{
    const auto isShort = [](const Vec3& way) { return way.x * way.x + way.z * way.z < Nothing; };
    const Camera* camera = TapScreen::CameraOf(_app.CurrentCamera());
    Vec3 ahead = camera ? camera->Owner().ForwardAxis() : Forward;
    if (camera && isShort(ahead))
        ahead = camera->Owner().Rotation() * Up;    // looking straight down
    if (isShort(ahead) || isShort(direction))
        return 0;
    return RoundToInt(Wrap(HeadingOf(direction) - HeadingOf(ahead), 360.0f) / 45.0f) % 8;
}

}
