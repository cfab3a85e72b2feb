/*
 * Keeps a view for each creature that the runner reports and brings it up to date once a frame.
 * Update first gathers what the views share, such as time, eye, gaze and players, then works out
 * how far one can see, matches the views with the server's list, and animates them. Lights, marks
 * and other extras come after, as they build on that. Most of the work is in doing less: far,
 * fogged or unwatched animals are not made, not moved or not drawn, with some slack at the limits
 * against flicker.
 */
#include "games/gloamforge/mobs/CraftMobViews.h"

#include "engine/world/World.h"
#include "games/gloamforge/blocks/DrawnPart.h"
#include "games/gloamforge/creatures/AnimalModels.h"
#include "games/gloamforge/logic/stage/mobs/MobKinds.h"
#include "games/gloamforge/logic/stage/mobs/MobSight.h"
#include "games/gloamforge/logic/stage/sky/CraftFog.h"
#include "games/gloamforge/session/CraftAgent.h"
#include "games/gloamforge/session/CraftRunner.h"
#include "platform/core/App.h"
#include "platform/core/DeviceSettings.h"
#include "platform/logic/Flat.h"
#include "platform/scenery/Build.h"

namespace Zuvo::Games::Gloamforge
{

using namespace Logic;
using namespace Platform;
using Platform::Logic::Flat::LengthXZ;

namespace
{

// Metres
constexpr float AlwaysSeen = 40.0f;      // Nearer animals live even where the camera doesn't look.
// Beyond this no new shadow starts; one that is there lasts a little farther.
constexpr float ShadowReach = 24.0f;     // Farther ones throw no shadow: with many of them it would cost as much as they do.

}

void CraftMobViews::Created()
{
    // Without surroundings Update and LateUpdate return at once, so a headless build makes no
    // views.
    if (!Build::Headless())
        _around = std::make_unique<Surroundings>(Owner());
}

void CraftMobViews::Destroyed()
{
    // It is static and would outlive this component, leaving others with a Silent Head that is
    // gone.
    SilentAt.reset();
    _views.clear();
}

const MobView* CraftMobViews::Find(uint16_t mob) const
{
    const auto found = _views.find(mob);
    return found == _views.end() ? nullptr : found->second.get();
}

size_t CraftMobViews::CountShown() const
{
    return std::ranges::count_if(_views, [](const auto& entry) { return entry.second->IsShown() && !entry.second->IsFogged(); });
}

void CraftMobViews::Bind(CraftRunner& runner)
{
    _runner = runner;
    // Dropped before the new ones are made, so that events of the former runner no longer arrive
    // here.
    _listening.clear();
    _listening.push_back(runner.EventReceived.Subscribe([this](const StageEventNet& event) { OnEvent(event); }));
    _listening.push_back(runner.ArrowReceived.Subscribe([this](const LaunchNet& launch) { OnLaunch(launch); }));
}

void CraftMobViews::Update()
{
    CraftRunner* const runner = CraftRunner::In(InWorld());
    if (!_around || !runner || !runner->IsSpawned() || runner->IsServer())
        return;
    if (_runner != runner)
        Bind(*runner);
    // Before anything reads the camera: eye and gaze would otherwise take in the dip.
    _around->Dip.Undo();
    LookAround(*runner);
    _sounds.Prepare(*_around);

    const Sight sight = FindSight();
    Follow(*runner, sight);
    // Rebuilt after Follow, which may have erased views that last frame's pointers still name.
    _alive.clear();
    for (const auto& [id, view] : _views)
    {
        Animate(*view, sight);
        _alive.push_back(view.get());
    }
    // Called once for all animals together, however many stare, and not at all when none does.
    if (std::ranges::any_of(_alive, [](const MobView* view) { return MobKinds::IsAnimal(view->Kind) && view->State() == MobState::Stare; }))
        AnimalModels::Throb(_around->Now);
    _around->Rings.Update(*_around);
    _lights.Update(*_around, _alive);
    _marks.Update(*_around, *runner);
    _pumpkins.Update(*runner);
}

void CraftMobViews::LateUpdate()
{
    if (!_around || !_runner)
        return;
    _marks.Pose(*_around);
    // Last, so that the marks are posed while the camera still stands where it belongs.
    _around->Dip.Apply(_around->Dt);
}

void CraftMobViews::LookAround(const CraftRunner& runner)
{
    Surroundings& around = *_around;
    around.Now = InWorld().Time();
    around.Dt = static_cast<float>(InWorld().FrameSeconds());
    around.Calm = App::Instance() && App::Instance()->Settings.ReduceFlashing;
    around.HeartPhase = HeartPhase;
    around.Spec = runner.Spec();
    around.IsOver = runner.State->Outcome != StageOutcome::Playing;
    const DayPart part = runner.Clock().Part;
    around.IsDay = part != DayPart::Dusk && part != DayPart::Night;
    around.Fog = around.IsDay ? 0.0f : runner.Look().Fog;
    // Once Gen is set this is skipped, so the edits are subscribed to a single time, when the
    // island is built.
    if (IslandBlocks* const island = runner.Island(); island && island->Built() && !around.Gen)
    {
        around.Gen = &island->Gen();
        _edits = island->World().Changed.Subscribe([this](const Cell& cell, Block before, Block after)
        {
            if (after == Block::Air && (before == Block::Grass || before == Block::Dirt))
                _around->Taken(cell, before);
        });
    }

    const Camera* const camera = Camera::Main();
    const CraftAgent* const me = runner.LocalAgent();
    around.Eye = camera ? std::optional(camera->Owner().Position()) : std::nullopt;
    around.Gaze.reset();
    if (camera && me)
    {
        const Vec3 ahead = camera->Owner().ForwardAxis();
        // Rounding can push the axis a hair past 1, where asin has no answer. Looking up gives a
        // negative pitch.
        const float pitch = -std::asin(std::clamp(ahead.y, -1.0f, 1.0f)) * RadToDeg;
        // The gaze starts at the player's own eyes, not at the camera, and takes only its
        // direction from the camera.
        around.Gaze = Gaze::Look{me->Owner().Position() + Up * Gaze::EyeHeight, HeadingOf(ahead), pitch};
    }
    around.MayAnger = me && !me->Down && !me->Pumpkin;
    around.Players.clear();
    for (const CraftAgent* agent : runner.Agents())
        around.Players.push_back({agent->Owner().Position(), agent->Down, agent == me});
}

CraftMobViews::Sight CraftMobViews::FindSight() const
{
    const Camera* const camera = Camera::Main();
    // With no camera, limits are so far off that nothing is cut away.
    if (!camera)
        return {1e9f, 1e9f, 0.0f, Forward};
    const float depth = FogReach(*camera).Depth, cornerCos = FogCull::CornerCos(camera->FieldOfView, camera->CurrentAspect());
    const float radius = _around->Spec ? MobSight::DrawRadiusFor(_around->Spec->SizeX, _around->Spec->SizeZ) : MobSight::DrawRadius;
    return {MobSight::ReachFor(depth, cornerCos, radius), depth, cornerCos, camera->Owner().ForwardAxis()};
}

/// A view for each creature that the server has. Far animals come a few at a time: making them is what costs.
void CraftMobViews::Follow(const CraftRunner& runner, const Sight& sight)
{
    constexpr int MostAtOnce = 12;
    int made = 0;
    // Found anew each frame, so it empties by itself when the Silent Head leaves the list.
    SilentAt.reset();
    _seen.clear();
    for (const MobNet& mob : runner.Mobs)
    {
        _seen.push_back(mob.Id);
        if (mob.Kind == MobKind::SilentHead)
            SilentAt = mob.Position();
        if (const auto known = _views.find(mob.Id); known != _views.end())
        {
            known->second->Hear(mob);
            continue;
        }
        if (MobKinds::IsAnimal(mob.Kind) && _around->Eye)
        {
            const float distance = glm::distance(mob.Position(), *_around->Eye);
            // Thirty new animals beyond 40 metres take three frames: 12, 12 and 6. Nearer ones are
            // made at once even past the limit, but they count towards it. One that is skipped
            // gets its next chance in the next frame.
            if (!MobSight::Shows(distance * distance, sight.Reach, false) || (made >= MostAtOnce && distance > AlwaysSeen))
                continue;
            ++made;
        }
        _views.emplace(mob.Id, MobView::Make(*_around, mob));
    }
    // The binary search below needs them in order.
    std::ranges::sort(_seen);
    // A view whose creature is gone stays while it lingers, to finish its fall or fading.
    std::erase_if(_views, [this](const auto& entry) { return !std::ranges::binary_search(_seen, entry.first) && !entry.second->Lingers(); });
}

void CraftMobViews::Animate(MobView& view, const Sight& sight)
{
    // Without an eye the way is zero, so everything counts as near and is shown with its shadow.
    const Vec3 way = view.Target() - _around->Eye.value_or(view.Target());
    view.Show(view.IsLeaving() || view.IsAlwaysDrawn() || MobSight::Shows(glm::dot(way, way), sight.Reach, view.IsShown()));
    if (!view.IsShown())
        return;
    if (!IsUnseen(view, sight))
        view.Animate();
    else if (view.Feet() != view.Target())
        view.Appear();
    // After the animation, because it goes by the feet, which may just have moved.
    HideInFog(view, sight);
    // A shadow starts within 24 metres but goes only beyond 24 plus the slack, so it doesn't
    // flicker at the edge.
    view.CastShadow(view.IsAlwaysDrawn() || glm::length(way) < ShadowReach + (view.CastsShadow() ? MobSight::Slack : 0.0f));
}

/// Animals that nobody can see stand still.
bool CraftMobViews::IsUnseen(const MobView& view, const Sight& sight) const
{
    // One that leaves has to go on, or it would stop halfway through its fall.
    if (!_around->Eye || !MobKinds::IsAnimal(view.Kind) || view.IsLeaving())
        return false;
    const Vec3 way = view.Target() - *_around->Eye;
    const float distance = glm::length(way), depth = glm::dot(way, sight.Ahead);
    // Whether it is fogged was settled in the last frame, as HideInFog runs after this. That still
    // runs for animals standing still, so they can come out of the fog again.
    return distance > AlwaysSeen && (view.IsFogged() || !MobSight::InView(depth, distance, sight.CornerCos, 3.0f));
}

void CraftMobViews::HideInFog(MobView& view, const Sight& sight) const
{
    constexpr float Radius = 3.0f, Lens = 1.2f, Tall = 2.5f;
    if (!_around->Eye || view.IsAlwaysDrawn())
        return;
    const Vec3 way = view.Feet() - *_around->Eye;
    // A creature this close around the lens would cover the picture: feet less than 1.2 metres
    // aside, and between 2.5 below and 1.2 above the eye.
    const bool fillsView = LengthXZ(way) < Lens && way.y < Lens && way.y > -Tall;
    // Its nearest side decides, not its middle: at a depth of 52 it is tested as 49. Whether it
    // was visible before goes in too, so that the answer can differ between coming and going.
    view.HideInFog(fillsView || !MobSight::Seen(glm::dot(way, sight.Ahead) - Radius, sight.FogDepth, !view.IsFogged()));
}

}
