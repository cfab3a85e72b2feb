/*
 * Animates a creature built from jointed parts: Live asks the kind's Move for a pose and a glow
 * and tints the model with it, while Crumble and Vanish dim and shrink it at its end. Stride,
 * Walk, Point and Reach are there for Move to call. Walk stores how far the body must drop and
 * SetBody subtracts it, so Walk has to run first.
 */
#include "games/gloamforge/mobs/CreatureView.h"

namespace Zuvo::Games::Gloamforge
{

CreatureView::CreatureView(Surroundings& around, const MobNet& mob, const Blow& blow, const Color& dust)
    : NightMob(around, mob, "Creature"), Parts(CreatureModels::Build(Place(), mob.Kind)), NextSound(around.Now + Uniform(1.5f, 6.0f)), _blow(blow),
      _dust(dust)
{
}

void CreatureView::Happens(const StageEventNet& event)
{
    if (event.Kind == CraftEventKind::ZombieHit)
    {
        Hurt = 0.3f;
        Around.Sound("hit", Feet(), 0.6f, {0.85f, 1.05f});
    }
    else if (event.Kind == CraftEventKind::ZombieAttacks)
        Lunge();
    else
        NightMob::Happens(event);
}

void CreatureView::SeesHurt(const Vec3& at)
{
    constexpr float BlowReach = 4.5f;
    // By default MayStrike refuses while Attack still runs, so a hurt player doesn't restart a
    // strike under way; a ZombieAttacks event goes to Lunge without that check.
    if (_blow.Reaches && MayStrike() && !IsCrumbling() && glm::distance(Feet(), at) < BlowReach)
        Lunge();
}

void CreatureView::Lunge()
{
    Attack = _blow.Seconds;
    Around.Sound(_blow.Sound, Feet() + Up * (0.6f * Parts.Height), _blow.Volume, _blow.Pitch);
}

void CreatureView::Live()
{
    StateFor += Around.Dt;
    const float glow = Move() * (1.0f - 0.85f * BurnShare());
    Parts.Tint(LitColor(), (White * glow).WithAlpha(1.0f));
}

void CreatureView::Crumble(float share)
{
    // Weight is added to the speed before the move. Where it is 0 the body stays in place while it
    // shrinks, down to 0.04 of its size at share 1.
    _fall += Weight * Around.Dt;
    Place().SetPosition(Feet() - Up * (_fall * Around.Dt));
    Parts.Root->SetLocalScale(Vec3(1.0f - 0.96f * share));
    const float glow = (1.0f - 0.85f * BurnShare()) * (1.0f - share);
    Parts.Tint(LitColor(), (White * glow).WithAlpha(1.0f));
    Parts.Faint((White * (0.42f * glow)).WithAlpha(1.0f));
}

void CreatureView::Vanish(float colours, float size)
{
    const Color left = (White * colours).WithAlpha(1.0f);
    Parts.Tint(left, left);
    Parts.Faint((White * (0.42f * colours)).WithAlpha(1.0f));
    Parts.Root->SetLocalScale(Vec3(size));
}

void CreatureView::Silence()
{
    Voice.Stop();
    Hum.Stop();
}

bool CreatureView::Stride(float length)
{
    const float before = Gait;
    // One turn of 2 Pi covers `length` metres, so `length` must not be 0. A foot lands at each
    // half turn: on passing Pi, or on wrapping, when Gait comes out smaller than before.
    Gait = Wrap(Gait + Speed / length * 2 * Pi * Around.Dt, 2 * Pi);
    return Gait < before || (before < Pi && Gait >= Pi);
}

float CreatureView::Walk(float share, float swing, float bend)
{
    const float step = share * swing * std::sin(Gait);
    const auto knee = [&](float phase) { return share * bend * std::max(std::sin(Gait + 1.2f + phase), 0.0f); };
    _parted = Parted(Parts.BodyRest.y + Parts.LegL->LocalPosition().y, step);
    Turn(Parts.LegL, step);
    Turn(Parts.LegR, -step);
    Turn(Parts.ShinL, knee(0.0f));
    Turn(Parts.ShinR, knee(Pi));
    return step;
}

void CreatureView::Point(Object& bone, const Vec3& rest, const Vec3& way, float share) const
{
    const Quat frame = Parts.Root->Rotation();
    bone.SetRotation(Slerp(bone.Rotation(), FromToRotation(frame * rest, way) * frame, share));
}

void CreatureView::Reach(const Arm& arm, const Vec3& target, const Vec3& pole, float share) const
{
    constexpr float Slack = 0.001f;
    const Vec3 from = arm.Upper->Position(), way = target - from, ahead = Normalize(way);
    if (ahead == Zero)
        return;
    // The joint lies where both lengths meet, on the pole's side. Without a side it bends back.
    const float a = arm.UpperLength, b = arm.LowerLength;
    // Kept just inside what the arm can span, so the triangle closes and a target too far away
    // gets an almost straight arm: 0.5 and 0.4 allow 0.101 to 0.899.
    const float distance = std::clamp(glm::length(way), std::abs(a - b) + Slack, a + b - Slack);
    // The law of cosines: lengths 0.5 and 0.5 with distance 0.6 put the joint 0.3 along the way
    // and 0.4 out to the side.
    const float along = (a * a - b * b + distance * distance) / (2 * distance), out = std::sqrt(std::max(a * a - along * along, 0.0f));
    Vec3 side = (pole - from) - ahead * glm::dot(pole - from, ahead);
    if (glm::dot(side, side) < 1e-8f)
        side = Parts.Root->Rotation() * -Forward;
    const Vec3 joint = from + ahead * along + Normalize(side) * out;
    Point(*arm.Upper, -Up, joint - from, share);
    Point(*arm.Lower, -Up, from + ahead * distance - joint, share);
}

}
