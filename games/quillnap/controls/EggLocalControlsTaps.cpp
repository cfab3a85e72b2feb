#include "games/quillnap/controls/EggLocalControls.h"

#include "games/quillnap/valley/EggWorld.h"
#include "platform/core/App.h"
#include "platform/core/TapScreen.h"
#include "platform/logic/Flat.h"
#include "platform/logic/MapScale.h"

// What a tap on the screen means in the valley.
namespace Zuvo::Games::Quillnap
{

using namespace Platform;

namespace
{

using Platform::Logic::Flat::DirectionXZ;

constexpr float TapFarthest = Platform::Logic::MapScale::M(25);
constexpr int ToShoot = 100, ToLeave = 101;    // kinds beyond those of `EggTargetKind`
enum Rank { Thing, Person, Prey };

/// The side of a thing that the camera sees: its own walls don't hide it.
Vec3 Front(const Camera& camera, const Vec3& middle, float radius)
{
    return middle + DirectionXZ(middle, camera.Owner().Position()) * radius;
}

float WallRadius(EggTargetKind kind)
{
    constexpr float Outside = 0.1f;
    switch (kind)
    {
    case EggTargetKind::Frog: return 1.6f;
    case EggTargetKind::Vault: return 1.075f;
    case EggTargetKind::EnchantShrine: return BaseRadius(PropKind::EnchantShrine) + Outside;
    case EggTargetKind::RaceGate:
    {
        const Stall& gate = ValleyLayout::StallOf(StallKind::RaceGate);
        return std::hypot(gate.Width, gate.Depth) / 2.0f + Outside;
    }
    default: return 0.0f;
    }
}

/// Half the width of what is shot at, in metres.
float PreySize(int target, RiftBoss boss)
{
    if (!SlingTargets::IsPart(target))
        return SlingTargets::IsDrone(target) ? 0.7f : SlingTargets::IsHead(target) ? 0.6f : 0.45f;
    constexpr float Overlord[] = {0.8f, 1.1f, 2.2f}, Mech[] = {0.75f, 1.0f, 1.4f};    // by phase
    return (boss == RiftBoss::Mech ? Mech : Overlord)[RiftRules::PhaseOf(target) - 1];
}

}

const std::vector<EggTarget>& EggLocalControls::TapTargets()
{
    const EggRunner* room = Room();
    if (!room)
        _tappable.clear();
    else if (std::exchange(_tappableFrame, Clock::Frame()) != Clock::Frame())
        EggTargets::Find(*room, *_me, BoardingAsked(), TapFarthest, _tappable);
    return _tappable;
}

void EggLocalControls::TapAt(const EggRunner& room, const Vec2& at)
{
    const Camera* camera = TapScreen::CameraOf(_app->CurrentCamera());
    if (!camera)
        return;
    TapScreen::Tap tap(*camera, at);
    const std::vector<EggTarget>& targets = TapTargets();
    for (size_t i = 0; i < targets.size(); ++i)
    {
        const EggTarget& t = targets[i];
        const Rank rank = t.Kind == EggTargetKind::Carrier ? Person : Thing;
        tap.Offer({static_cast<int>(t.Kind), static_cast<int>(i), rank, t.Feet, t.Height, t.HalfWidth},
                  Front(*camera, t.Middle(), WallRadius(t.Kind)));
    }
    const std::vector<EggTarget> left = EggTargets::LeftAlone(room, *_me, TapFarthest);
    for (size_t i = 0; i < left.size(); ++i)
        tap.Offer({ToLeave, static_cast<int>(i), Thing, left[i].Feet, left[i].Height, left[i].HalfWidth});
    if (_sling.Works() && !_me->Carrying() && !_me->OnTrain())
        for (const SlingTarget& prey : _sling.Targets())
        {
            const float size = PreySize(prey.Index, room.Rift->BossKind()), wall = EggWorld::BossRadius(room.Rift->BossKind()) + 0.15f;
            const Vec3 boss = room.Rift->Position();
            const bool inside = SlingTargets::IsPart(prey.Index) && Platform::Logic::Flat::DistanceXZ(prey.Point, boss) <= wall;
            const Vec3 sight = inside ? Front(*camera, {boss.x, prey.Point.y, boss.z}, wall) : prey.Point;
            tap.Offer({ToShoot, prey.Index, Prey, prey.Point - Up * size, 2.0f * size, size}, sight);
        }

    if (!tap.Best.Found())
        return;
    if (tap.Best.Kind() == ToShoot)
        TryFire(tap.Best.Id());
    else if (tap.Best.Kind() == ToLeave)
        Refuse(left[static_cast<size_t>(tap.Best.Id())]);
    else if (const EggTarget target = targets[static_cast<size_t>(tap.Best.Id())]; target.InReach)
        Act(target);
    else
        Closer();
}

}
