#include "engine/physics/Physics.h"
#include "engine/world/World.h"
#include "games/survival/controls/SurvivorLocalControls.h"
#include "games/survival/controls/TapScan.h"
#include "games/survival/views/SurvivalClient.h"
#include "platform/core/App.h"
#include "platform/core/Loc.h"
#include "platform/core/ThirdPersonCamera.h"
#include "platform/core/ZuvoInput.h"
#include "platform/core/ZuvoLayers.h"
#include "platform/logic/Flat.h"
#include "platform/ui/UiRoot.h"

// What a finger on the world means: on a thing to use it, on a foe to fight it.
namespace Zuvo::Games::Survival
{

using namespace Platform;
using Platform::Logic::Flat::LengthXZ;

namespace
{

constexpr float StickPush = 0.25f;
constexpr float Shoulder = 1.35f, Chest = 1;                // metres

}

void SurvivorLocalControls::TapAt(const Vec2& at)
{
    const Camera* camera = TapScreen::CameraOf(_app->CurrentCamera());
    if (!camera)
        return;
    TapScan scan(*camera, at, *_session, *_me, Views());
    scan.OfferThings(Surroundings(*_session, *_me, _pickUps).All());
    scan.OfferWater(Bag(*_me));
    scan.OfferFoes();
    if (scan.Foe())
        TapFoe(*scan.Foe());
    else if (scan.Thing())
        TapThing(*scan.Thing());
}

void SurvivorLocalControls::TapThing(const Interaction& thing)
{
    if (DistanceXZ(_me->Position(), thing.Place) > thing.Reach)
        return SayCloser();
    if (thing.HasPanel())
        return;
    if (!thing.IsDoneAtOnce())
        return HoldByTap(thing);
    StopTapHold();
    Begin(thing);
}

void SurvivorLocalControls::SayCloser()
{
    if (UiRoot* ui = UiRoot::Instance(); ui && _closerToast.Take(Now()))
        ui->Toast(_app->Loc.T("touch.closer"));
}

// Work that goes on after the finger has left

bool SurvivorLocalControls::IsStickPushed() const { return glm::length(_app->Input.MoveValue()) > StickPush; }

void SurvivorLocalControls::HoldByTap(const Interaction& thing)
{
    const InteractTarget held = _me->Holding;
    const int kind = static_cast<int>(thing.Target.Kind);
    switch (_tapHold.Again(kind, thing.Target.Id, static_cast<int>(held.Kind), held.Id, _isHolding, Now()))
    {
    case TapAgain::Same: return;
    case TapAgain::Cancel:
        ForgetTap();
        return _me->EndHoldRpc();
    case TapAgain::New:
        GoOnByItself(thing);
        WarnIfFull(thing);
        return _me->BeginHoldRpc(thing.Target);
    }
}

/// The server has been asked for it.
void SurvivorLocalControls::GoOnByItself(const Interaction& thing)
{
    _tapHold.Start(static_cast<int>(thing.Target.Kind), thing.Target.Id, Now(), IsStickPushed());
    _tapped = thing;
}

void SurvivorLocalControls::FollowTapHold()
{
    if (!_tapHold.Active())
        return;
    const InteractTarget held = _me->Holding;
    const TapHoldStep step = _tapHold.Tick(static_cast<int>(held.Kind), held.Id, IsStickPushed(), Now());
    if (step == TapHoldStep::End)
        _me->EndHoldRpc();
    if (!_tapHold.Active())
        ForgetTap();
}

void SurvivorLocalControls::StopTapHold()
{
    if (_tapHold.Active())
        _me->EndHoldRpc();
    ForgetTap();
}

void SurvivorLocalControls::ForgetTap()
{
    _tapHold.Clear();
    _tapped = {};
}

// Foes

void SurvivorLocalControls::TapFoe(const TappedFoe& foe)
{
    const Vec3 way = foe.Place - _me->Position();
    if (foe.IsWalker)
    {
        StopTapHold();
        _aim.Face(way);
        return LightLantern();
    }
    const ItemId weapon = _me->BeltWeapon();
    const FoeTap means = SurvivalTaps::ForFoe(LengthXZ(way), foe.StrikeReach, weapon, _me->BeltArrows(), CanSee(foe.Place));
    if (means == FoeTap::Closer)
        return SayCloser();
    if (!(means == FoeTap::Strike ? _aim.MayStrike() : _aim.MayShoot()))
        return;
    if (means == FoeTap::NoArrows)
        return _aim.ShootWithoutArrows(weapon);
    StopTapHold();
    means == FoeTap::Strike ? _aim.Strike(way) : _aim.Shoot(weapon, way);
}

bool SurvivorLocalControls::CanSee(const Vec3& foe) const
{
    const LayerMask walls = ZuvoLayers::SolidMask() & ~Layers::Only(ZuvoLayers::Barricade());
    return !Physics::In(InWorld()).IsBlocked(_me->Position() + Up * Shoulder, foe + Up * Chest, walls);
}

/// The nightwalker runs from light.
void SurvivorLocalControls::LightLantern()
{
    if (!_me->Vitals->LanternLit && Bag(*_me).Carries(ItemId::Lantern) && _lantern.Take(Now()))
        _me->UseItemRpc(ItemId::Lantern);
}

}
