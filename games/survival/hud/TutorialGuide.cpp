#include "games/survival/hud/TutorialGuide.h"

#include "engine/world/World.h"
#include "games/survival/forest/ForestColors.h"
#include "games/survival/forest/SurvivalLayout.h"
#include "platform/logic/Flat.h"
#include "platform/scenery/Build.h"
#include "platform/scenery/ZuvoMaterials.h"

namespace Zuvo::Games::Survival
{

using namespace Platform;

namespace
{

std::optional<Vec3> NearestGap(const HudMoment& m)
{
    return m.Nearest(m.Session.Barricades, [sockets = SurvivalLayout::BarricadeSockets()](const BarricadeNetState& barricade)
    { return barricade.Built ? std::nullopt : std::optional(sockets.at(barricade.SocketId - 1u)); });
}

}

std::optional<Vec3> TutorialGuide::Target(const HudMoment& m)
{
    const auto carries = [&](const auto& what) { return m.Me && Bag(*m.Me).Carries(what); };
    switch (static_cast<TutorialStep>(m.Session.TutorialStep.Value()))
    {
    case TutorialStep::ChopWood: return m.NearestNode(NodeKind::Tree);
    case TutorialStep::PickUpWood: return m.NearestLog();
    case TutorialStep::FeedFire: return carries(ItemId::Wood) ? SurvivalLayout::Fire : m.NearestLog().value_or(SurvivalLayout::Fire);
    case TutorialStep::OpenChest: return m.NearestNode(NodeKind::Chest);
    case TutorialStep::StoreIt:
        if (carries([](ItemId item) { return ItemRules::IsCampMaterial(item) || item == ItemId::CookedMeat; }))
            return SurvivalLayout::Stash;
        return m.NearestLog() ? m.NearestLog() : m.NearestNode(NodeKind::Tree);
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
    if (step == TutorialStep::FeedFire && m.Me && !Bag(*m.Me).Carries(ItemId::Wood))
        progress = say.Join(say.T("survival.tutorial.need_logs"), progress);
    if (target && m.Me && !m.IsNear(*target, m.Session.Config().InteractRange))    // from there on the prompt says what to do
        progress = say.Join(std::move(progress), m.WayTo(*target));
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
