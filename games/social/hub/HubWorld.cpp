#include "games/social/hub/HubWorld.h"

#include <algorithm>

#include "engine/graphics/Environment.h"
#include "games/social/hub/HubNooks.h"
#include "games/social/hub/HubScenery.h"
#include "platform/logic/PlazaLayout.h"
#include "platform/scenery/Build.h"
#include "platform/scenery/Solids.h"
#include "platform/ui/GameFacts.h"

namespace Zuvo::Games::Social
{

using namespace Platform;

namespace PlazaLayout = Logic::PlazaLayout;

namespace
{

constexpr float FireRadius = 0.9f;    // nobody stands in the flames

Vec3 At(const PlazaLayout::Point& point, float height = 0.0f)
{
    return {point.first, height, point.second};
}

}

const std::vector<Portal>& HubWorld::PortalSpots()
{
    static const std::vector<Portal> spots = []
    {
        std::vector<const GameFacts*> games = GameFacts::All();
        std::erase_if(games, [](const GameFacts* game) { return !game->Gate; });
        std::ranges::sort(games, {}, [](const GameFacts* game) { return game->Gate->Place; });
        std::vector<Portal> made;
        for (const GameFacts* game : games)
            made.push_back({game->GameId, At(PlazaLayout::Gate(game->Gate->Place)), Color::Hex(game->Gate->Tint)});
        return made;
    }();
    return spots;
}

const std::vector<SeatSpot>& HubWorld::SeatSpots()
{
    static const std::vector<SeatSpot> spots = []
    {
        constexpr float HalfBench = 0.55f;
        std::vector<SeatSpot> made;
        for (int bench = 0; bench < PlazaLayout::Benches; ++bench)
        {
            const Vec3 middle = At(PlazaLayout::OnRing(bench * 60, PlazaLayout::SeatRadius), 0.05f);
            const Vec3 along = At(PlazaLayout::OnRing(bench * 60 + 90, HalfBench));
            for (const float side : {1.0f, -1.0f})
                made.push_back({middle + along * side, HeadingOf(-middle)});
        }
        return made;
    }();
    return spots;
}

Vec3 HubWorld::Spawn(int index)
{
    return At(PlazaLayout::Spawn(index), 0.1f);
}

void HubWorld::Build()
{
    if (std::exchange(_built, true))
        return;
    constexpr float Edge = 2.4f;    // of the boundary's radius: the ground goes on behind the fence
    const float ground = Edge * PlazaLayout::BoundaryRadius;
    Solids::Box(Owner(), "Ground", {0, -0.1f, 0}, {ground, 0.2f, ground});
    for (int segment = 0; segment < PlazaLayout::FenceSegments; ++segment)
    {
        const float angle = PlazaLayout::FenceAngle(segment);
        Solids::Box(Owner(), "Fence", At(PlazaLayout::OnRing(angle, PlazaLayout::BoundaryRadius), 1.5f),
                    {PlazaLayout::FenceWidth, 3, 0.5f}, AngleAxis(90 - angle, Up));
    }
    Solids::Post(Owner(), "Fire", Zero, FireRadius, 2 * FireRadius);
    for (const Portal& portal : PortalSpots())
        BuildGate(portal);
    for (int lamp = 0; lamp < PlazaLayout::Lamps; ++lamp)
        Solids::Post(Owner(), "Lamp", At(PlazaLayout::Lamp(lamp)), 0.15f, 3.2f);
    for (const PlazaLayout::Tree& tree : PlazaLayout::TreeSpots())
        Solids::Post(Owner(), "Pine", {tree.X, 0, tree.Z}, PlazaLayout::TreeRadius, 4);
    Props::AddSolids(Owner(), HubNooks());
    if (!Build::Headless())
        Owner().Add<HubScenery>();
}

void HubWorld::BuildGate(const Portal& portal)
{
    Object& gate = Owner().AddChild("Gate:" + portal.GameId);
    gate.SetLocalPose(portal.Position, LookRotation(-portal.Position));
    for (const float side : {-1.6f, 1.6f})
        Solids::Box(gate, "Pillar", {side, 1.6f, 0}, {0.45f, 3.2f, 0.45f});
}

void HubWorld::Destroyed()
{
    Environment::Fog.Enabled = false;
}

}
