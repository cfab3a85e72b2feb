#include "games/survival/hud/TutorialGuide.h"

#include "engine/world/World.h"
#include "games/survival/forest/ForestColors.h"
#include "platform/logic/Flat.h"
#include "platform/scenery/Build.h"
#include "platform/scenery/ZuvoMaterials.h"

namespace Zuvo::Games::Survival
{

using Platform::Logic::Flat::DistanceXZ;
using Platform::Logic::Flat::LengthXZ;

namespace
{

/// `place` gives where an entry lies, or nothing for one that doesn't count.
template <typename List, typename Place>
std::optional<Vec3> Nearest(const HudMoment& m, const List& list, const Place& place)
{
    std::optional<Vec3> nearest;
    for (const auto& entry : list)
        if (const std::optional<Vec3> at = place(entry); at && (!nearest || DistanceXZ(m.Feet, *at) < DistanceXZ(m.Feet, *nearest)))
            nearest = at;
    return nearest;
}

std::optional<Vec3> NearestNode(const HudMoment& m, NodeKind kind)
{
    const auto& places = ForestMap::Of(m.Session.Seed).Nodes;
    const int level = m.Session.FireLevel;
    const float clear = SurvivalLayout::WallDown(level) ? std::numeric_limits<float>::max() : SurvivalLayout::FogWall(level);
    return Nearest(m, m.Session.Nodes, [&](const NodeNetState& node) -> std::optional<Vec3>
    {
        const auto place = node.Kind == kind && node.Remaining > 0 ? places.find(node.NodeId) : places.end();
        const bool isOpen = place != places.end() && LengthXZ(place->second) < clear;
        return isOpen ? std::optional(place->second) : std::nullopt;
    });
}

std::optional<Vec3> NearestLog(const HudMoment& m)
{
    return Nearest(m, m.Session.Ground, [](const GroundNetState& item)
    { return item.Item == ItemId::Wood ? std::optional(Vec3(item.X, 0, item.Z)) : std::nullopt; });
}

std::optional<Vec3> NearestGap(const HudMoment& m)
{
    return Nearest(m, m.Session.Barricades, [sockets = SurvivalLayout::BarricadeSockets()](const BarricadeNetState& barricade)
    { return barricade.Built ? std::nullopt : std::optional(sockets.at(barricade.SocketId - 1u)); });
}

}

std::optional<Vec3> TutorialGuide::Target(const HudMoment& m)
{
    const auto carries = [&](const auto& what) { return m.Me && Bag(*m.Me).Carries(what); };
    switch (static_cast<TutorialStep>(m.Session.TutorialStep.Value()))
    {
    case TutorialStep::ChopWood: return NearestNode(m, NodeKind::Tree);
    case TutorialStep::PickUpWood: return NearestLog(m);
    case TutorialStep::FeedFire: return carries(ItemId::Wood) ? SurvivalLayout::Fire : NearestLog(m).value_or(SurvivalLayout::Fire);
    case TutorialStep::OpenChest: return NearestNode(m, NodeKind::Chest);
    case TutorialStep::StoreIt:
        if (carries([](ItemId item) { return ItemRules::IsCampMaterial(item) || item == ItemId::CookedMeat; }))
            return SurvivalLayout::Stash;
        return NearestLog(m) ? NearestLog(m) : NearestNode(m, NodeKind::Tree);
    case TutorialStep::Barricade: return NearestGap(m);
    case TutorialStep::Night:
    case TutorialStep::Done: break;
    }
    return {};
}

void TutorialGuide::Refresh(const HudMoment& m, HudColumn& column)
{
    const auto step = static_cast<TutorialStep>(m.Session.TutorialStep.Value());
    if (step >= TutorialStep::Done || m.IsWaiting())
    {
        column.HideBanner();
        return Hide();
    }
    const SurvivalWords& say = m.Say;
    const std::optional<Vec3> target = Target(m);
    std::string progress = say.T("survival.tutorial.progress", {say.N(static_cast<int>(step) + 1), say.N(SurvivalTutorial::StepCount)});
    if (target && m.Me && !m.IsNear(*target, m.Session.Config().InteractRange))    // from there on the prompt says what to do
        progress = say.Join(std::move(progress), say.T("survival.tutorial.distance", {m.MetresTo(*target), m.ArrowTo(*target)}));
    const std::string key = TextKey("survival.tutorial.step.", step), brief = say.Brief(key);
    const std::string what = say.Touch && brief == key ? say.L.TOr(key + ".touch", key) : say.T(brief);
    column.Banner(what, progress, 0);
    ShowBeacon(target);
}

void TutorialGuide::Hide() { ShowBeacon({}); }

void TutorialGuide::ShowBeacon(const std::optional<Vec3>& at)
{
    if (at && !_beacon && !Build::Headless())
    {
        Object& beacon = World::Current().Create("TutorialBeacon");
        const auto& light = ZuvoMaterials::Glow(ForestColors::Lantern);
        Build::Part(beacon, "Beam", PrimitiveType::Cylinder, light, {0, 4, 0}, {0.18f, 4, 0.18f});
        Build::Part(beacon, "Orb", PrimitiveType::Sphere, light, {0, 8.4f, 0}, Vec3(0.6f));
        _beacon = beacon;
    }
    if (!_beacon)
        return;
    _beacon->SetActive(at.has_value());
    if (at)
        _beacon->SetPose(*at, NoRotation);
}

}
