#include "games/survival/hud/HudMoment.h"

#include "games/survival/controls/ForestMap.h"
#include "platform/core/App.h"
#include "platform/core/ThirdPersonCamera.h"
#include "platform/logic/Flat.h"

namespace Zuvo::Games::Survival
{

HudMoment HudMoment::Read(const SurvivalWords& say, const SurvivalRunner& session, const Platform::App& app)
{
    const Platform::ThirdPersonCamera* view = app.CurrentCamera();
    return {say, session, SurvivorAgent::Local(), view ? HeadingVector(view->Yaw()) : Forward, Zuvo::Clock::Real()};
}

bool HudMoment::IsClear(float metres) const
{
    const int level = Session.FireLevel;
    return SurvivalLayout::WallDown(level) || SurvivalLayout::FogWall(level) >= metres;
}

float HudMoment::SecondsToDawn() const
{
    const float missed = Clock.Phase == DayPhase::Dawn ? Session.Config().CycleSeconds() : 0;
    const double dawn = MissionClock::PhaseStart(Session.Config(), Clock.Cycle, DayPhase::Dawn) + missed;
    return static_cast<float>(std::max(0.0, dawn - Mission.Elapsed));
}

std::optional<Vec3> HudMoment::NearestNode(NodeKind kind) const
{
    const auto& places = ForestMap::Of(Session.Seed).Nodes;
    return Nearest(Session.Nodes, [&](const NodeNetState& node) -> std::optional<Vec3>
    {
        const auto place = node.Kind == kind && node.Remaining > 0 ? places.find(node.NodeId) : places.end();
        const bool isOpen = place != places.end() && IsClear(Platform::Logic::Flat::LengthXZ(place->second));
        return isOpen ? std::optional(place->second) : std::nullopt;
    });
}

std::optional<Vec3> HudMoment::NearestLying(bool (*is)(ItemId)) const
{
    return Nearest(Session.Ground,
                   [is](const GroundNetState& item) { return is(item.Item) ? std::optional(Vec3(item.X, 0, item.Z)) : std::nullopt; });
}

std::optional<Vec3> HudMoment::NearestLog() const
{
    return NearestLying([](ItemId item) { return item == ItemId::Wood; });
}

std::optional<Vec3> HudMoment::NearestWood() const
{
    const std::optional<Vec3> log = NearestLog();
    return log ? log : NearestNode(NodeKind::Tree);
}

std::optional<Vec3> HudMoment::FireIfAway() const
{
    return IsNear(SurvivalLayout::Fire, Session.Config().FireHealNearRadius) ? std::nullopt : std::optional(SurvivalLayout::Fire);
}

std::optional<Vec3> HudMoment::NearestGap() const
{
    return Nearest(Session.Barricades, [sockets = SurvivalLayout::BarricadeSockets()](const BarricadeNetState& barricade)
    { return barricade.Built ? std::nullopt : std::optional(sockets.at(barricade.SocketId - 1u)); });
}
}
