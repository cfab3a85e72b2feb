/*
 * Carries what creature views share: a place in the scene, the last position, yaw and state heard,
 * and the drop into the void. Hear stores the news, Animate moves the view by Pose or by the void
 * fall, and Lingers says whether it is still needed. _voidFor is negative until that fall begins;
 * from then on it outranks pose, state changes and leaving.
 */
#include "games/gloamforge/mobs/MobView.h"
#include "platform/logic/Flat.h"

namespace Zuvo::Games::Gloamforge
{

using Platform::Logic::Flat::DistanceXZ;
using Platform::Logic::Flat::LengthXZ;

MobView::MobView(Surroundings& around, const MobNet& mob, const char* name)
    : Kind(mob.Kind), Around(around), Seed(Uniform(0.0f, 100.0f)), TargetYaw(mob.YawDegrees()), _place(around.Root.AddChild(name)),
      _target(mob.Position())
{
    Appear();
}

MobView::~MobView()
{
    if (_place)
        _place->Destroy();
}

void MobView::Appear()
{
    _place->SetPose(_target, Euler(0, TargetYaw, 0));
    _last = _target;
}

void MobView::Show(bool shown)
{
    if (shown == IsShown())
        return;
    // Placed before it is switched on, so that it doesn't show where it was hidden; Appear also
    // resets _last, and the jump doesn't count as speed.
    if (shown)
        Appear();
    _place->SetActive(shown);
}

void MobView::HideInFog(bool hidden)
{
    if (hidden == _fogged)
        return;
    _fogged = hidden;
    _place->ForEach<Renderer>([hidden](Renderer& renderer) { renderer.SetEnabled(!hidden); });
}

void MobView::CastShadow(bool casts)
{
    if (casts == _castsShadow)
        return;
    _castsShadow = casts;
    _place->ForEach<SkinnedRenderer>([casts](Renderer& renderer) { renderer.Casting = casts ? ShadowCasting::On : ShadowCasting::Off; });
}

void MobView::Hear(const MobNet& mob)
{
    _target = mob.Position();
    TargetYaw = mob.YawDegrees();
    // What happens to it out of sight sounds from where it is.
    if (!IsShown() && Feet() != _target)
        Appear();
    // Target and yaw are set by now, as StateChanges may read them.
    if (mob.State != _state && _voidFor < 0.0f)
        StateChanges(mob.State);
    _state = mob.State;
}

void MobView::Happens(const StageEventNet& event)
{
    if (event.Kind == CraftEventKind::MobFell)
        StartVoidFall();
}

void MobView::Animate()
{
    if (_voidFor >= 0.0f)
        FallIntoVoid();
    else
        Pose();
}

bool MobView::Lingers()
{
    // Must match Fade in FallIntoVoid, or the view goes before it is black or stays on after.
    constexpr float VoidFade = 1.4f;
    if (_voidFor >= 0.0f)
        return _voidFor < VoidFade;
    if (!IsLeaving() && Around.Gen && Around.Gen->World.VoidBelow && Feet().y < 0.0f)
    {
        StartVoidFall();
        // StartVoidFall refuses a SilentHead, which then goes at once.
        return _voidFor >= 0.0f;
    }
    return Leaves();
}

void MobView::StartVoidFall()
{
    if (_voidFor >= 0.0f || Kind == MobKind::SilentHead)
        return;
    _voidFor = 0.0f;
    Silence();
}

/// Tumbling, and black before it is out of sight.
void MobView::FallIntoVoid()
{
    constexpr float Gravity = 9.8f, Fade = 1.4f, Tumble = 50.0f;
    _voidFor += Around.Dt;
    _voidSpeed += Gravity * Around.Dt;
    const Quat rotation = _place->Rotation();
    _place->SetPose(Feet() - Up * (_voidSpeed * Around.Dt), AngleAxis(Tumble * Around.Dt, rotation * Right) * rotation);
    const float left = 1.0f - Clamp01(_voidFor / Fade);
    Vanish(left, 0.7f + 0.3f * left);
}

bool MobView::Follow(float snap, float rate, float turnRate)
{
    const Vec3 before = Feet();
    const bool jumps = glm::distance(before, _target) > snap;
    const Vec3 now = jumps ? _target : Zuvo::Approach(before, _target, rate, Around.Dt);
    const float turned = Clamp01(1.0f - std::exp(-turnRate * Around.Dt));
    _place->SetPose(now, Slerp(_place->Rotation(), Euler(0, TargetYaw, 0), turned));
    Measure(jumps);
    return jumps;
}

void MobView::Measure(bool jumped)
{
    const Vec3 now = Feet(), way = now - _last;
    _last = now;
    // A jump leaves Speed as it was; otherwise a teleport would make the legs race. The floor on
    // Dt avoids dividing by zero.
    if (!jumped)
        Near(Speed, LengthXZ(way) / std::max(Around.Dt, 0.0001f), 8.0f);
}

void MobView::Face(float share)
{
    if (!Around.Eye || DistanceXZ(*Around.Eye, Feet()) < 0.1f)
        return;
    const float yaw = HeadingOf(_place->ForwardAxis());
    // HeadingTo is relative to the present heading, so a share of 1 faces the eye and 0 leaves the
    // yaw alone.
    _place->SetRotation(Euler(0, yaw + Clamp01(share) * HeadingTo(*_place, *Around.Eye), 0));
}

}
