// What one sees and hears of what was shot or thrown.

#include "games/gloamforge/blocks/CraftParticles.h"
#include "games/gloamforge/creatures/CreatureModels.h"
#include "games/gloamforge/creatures/ThrownMeshes.h"
#include "games/gloamforge/views/effects/CraftArrowsView.h"
#include "games/gloamforge/views/effects/ThrownColors.h"

namespace Zuvo::Games::Gloamforge
{

using namespace Logic;

namespace
{

const std::shared_ptr<Mesh>& ShapeOf(ProjectileKind kind, bool byPlayer)
{
    switch (kind)
    {
    case ProjectileKind::Fireball: return ThrownMeshes::FireballMesh();
    case ProjectileKind::FireBolt: return ThrownMeshes::FireBoltMesh();
    case ProjectileKind::Orb: return ThrownMeshes::OrbMesh();
    case ProjectileKind::Eye: return ThrownMeshes::EyeMesh();
    // Arrows leave the switch and share the return below, which also gives any unlisted value a
    // mesh.
    case ProjectileKind::Arrow: break;
    }
    return ThrownMeshes::ArrowMesh(byPlayer);
}

/// Degrees a second, and how much of it goes about each axis. Others fly point first.
struct Tumble
{
    ProjectileKind Kind;
    float Speed;
    Vec3 Share;
};
// Each share is a multiple of 0.05, and Show depends on that when it wraps the spin.
constexpr Tumble Tumbles[] = {{ProjectileKind::Eye, 420.0f, {1.0f, 0.35f, 0.15f}},
                              {ProjectileKind::Orb, 70.0f, {0.45f, 1.0f, 0.2f}},
                              {ProjectileKind::Fireball, 200.0f, {0.7f, 1.0f, 0.45f}}};

}

void CraftArrowsView::SoundNear(float reach, const char* id, const Vec3& at, float volume, const FloatRange& pitch) const
{
    // Out of reach no sound is started at all.
    if (View.Near(at, reach))
        CraftSounds::At(id, at, volume, pitch);
}

// Makes a slot look and sound like its current kind. Since slots are reused, everything that
// depends on the kind is set anew each time.
void CraftArrowsView::Dress(Thrown& thrown)
{
    if (!thrown.Body)
    {
        thrown.Body = &View.Root.AddChild("Arrow");
        thrown.Body->Add<MeshRenderer>().Casting = ShadowCasting::Off;
    }
    thrown.Body->SetActive(true);
    MeshRenderer& shape = *thrown.Body->Get<MeshRenderer>();
    shape.Mesh = ShapeOf(thrown.Kind, thrown.ByPlayer);
    shape.Materials = {thrown.Is(ProjectileKind::Arrow) ? CreatureModels::Material() : CreatureModels::GlowMaterial()};

    // Drops the loop of the slot's previous use, so a kind without a loop stays silent.
    thrown.Loop = nullptr;
    thrown.Pitch = Random::Shared().Range(0.95f, 1.05f) * (thrown.Returned ? 1.15f : 1.0f);
    if (thrown.Is(ProjectileKind::Fireball))
        thrown.Loop = std::make_unique<NearLoop>(*thrown.Body, "fireball.fly", NearLoop::Range{.Reach = FireNear, .Full = 2.5f});
    else if (thrown.Is(ProjectileKind::Orb))
        thrown.Loop = std::make_unique<NearLoop>(*thrown.Body, "orb.fly", NearLoop::Range{.Reach = 20.0f, .Full = 1.5f});
    // A slot that is dressed again may still hold a light. Taking another would lose the first
    // one's index, and that light would never be released. Take may also return None, and then the
    // fireball flies dark.
    if (thrown.Is(ProjectileKind::Fireball) && thrown.Light == FireLights::None)
        thrown.Light = _lights.Take();
}

void CraftArrowsView::SoundLaunch(const Thrown& thrown) const
{
    switch (thrown.Kind)
    {
    case ProjectileKind::Arrow: return SoundNear(Near, "bow.loose", thrown.At, thrown.ByPlayer ? 0.75f : 0.9f, {0.94f, 1.08f});
    case ProjectileKind::Fireball: return SoundNear(FireNear, "fireball.shoot", thrown.At, 1.0f, {0.94f, 1.06f});
    case ProjectileKind::FireBolt: return SoundNear(FireNear, "spirit.bolt", thrown.At, 0.8f, {0.92f, 1.1f});
    case ProjectileKind::Eye: return SoundNear(Near, "eye.throw", thrown.At, 0.8f, {0.94f, 1.06f});
    // An orb has no launch sound; it's heard through the loop that Dress gives it.
    case ProjectileKind::Orb: return;
    }
}

/// As it is in this frame.
void CraftArrowsView::Show(Thrown& thrown)
{
    constexpr float Ease = 9.0f;
    // Offset fades out over several frames rather than at once, so the shown position doesn't
    // jump.
    thrown.Offset = Approach(thrown.Offset, Zero, Ease, View.Dt);
    thrown.Body->SetPosition(thrown.Seen());
    // Kinds missing from Tumbles, arrows and fire bolts, point along their way. An eye that no
    // longer flies keeps its last rotation, while the other tumbling kinds go on turning.
    if (const auto tumble = std::ranges::find(Tumbles, thrown.Kind, &Tumble::Kind); tumble == std::end(Tumbles))
        thrown.Body->SetRotation(LookRotation(thrown.Way));
    else if (thrown.Flying || !thrown.Is(ProjectileKind::Eye))
    {
        // Wrapping at 7200 can't be seen because each axis has then made whole turns: a share of
        // 0.35 gives 2520 degrees, which is seven turns. A share such as 0.33 would make the body
        // jump.
        thrown.Spin = Wrap(thrown.Spin + tumble->Speed * View.Dt, 7200.0f);
        thrown.Body->SetRotation(Euler(tumble->Share * thrown.Spin));
    }
    _lights.Move(thrown.Light, thrown.At);
    if (thrown.Loop)
        thrown.Loop->Play(thrown.Seen(), View.Focus, thrown.Is(ProjectileKind::Fireball) ? 0.75f : 0.6f, thrown.Pitch);
}

void CraftArrowsView::LeaveTrail(Thrown& thrown) const
{
    constexpr float Seen = 60.0f, SmokeEach = 0.07f;
    constexpr int MostAtOnce = 4;
    struct Trail
    {
        float Each;           ///< Seconds
        float Behind;         ///< Metres
        Color Tint;
    };
    // In the order of the kinds
    constexpr Trail Trails[] = {{}, {0.025f, 0.3f, ThrownColors::Ember}, {0.04f, 0.2f, ThrownColors::Ember}, {0.07f, 0.22f, ThrownColors::OrbMote},
                                {0.09f, 0.15f, ThrownColors::EyeMote}};
    // Arrows must leave here: the empty entry in Trails has an Each of zero, which would become a
    // divisor below.
    if (thrown.Is(ProjectileKind::Arrow) || !View.Near(thrown.At, Seen))
        return;
    const Trail& trail = Trails[static_cast<size_t>(thrown.Kind)];
    const Vec3 at = thrown.Seen() - thrown.Way * trail.Behind;
    thrown.Trail += View.Dt;
    // Saved time is turned into whole embers and the remainder kept. With an Each of 0.025, a
    // frame of 0.06 seconds gives two embers and leaves 0.01. A stall of 0.21 seconds makes eight
    // due, but only four are emitted and the others are dropped.
    if (const int due = static_cast<int>(thrown.Trail / trail.Each); due > 0)
    {
        CraftParticles::Emit(CraftFx::Embers, trail.Tint, at, std::min(due, MostAtOnce));
        thrown.Trail = std::fmod(thrown.Trail, trail.Each);
    }
    thrown.Smoke += thrown.Is(ProjectileKind::Fireball) ? View.Dt : 0.0f;
    // One puff at most per frame, and the remainder is thrown away, so after a stall the smoke
    // doesn't catch up.
    if (thrown.Smoke >= SmokeEach)
    {
        CraftParticles::Emit(CraftFx::Smoke, ThrownColors::Smoke, at, 1);
        thrown.Smoke = 0.0f;
    }
}

void CraftArrowsView::ShowBurst(ProjectileKind kind, const Vec3& at) const
{
    switch (kind)
    {
    case ProjectileKind::Orb:
        CraftParticles::Emit(CraftFx::Embers, ThrownColors::OrbMote, at, 16);
        return SoundNear(Near, "orb.hit", at, 0.8f, {0.94f, 1.08f});
    case ProjectileKind::FireBolt:
        CraftParticles::Emit(CraftFx::Puff, ThrownColors::Puff, at, 3);
        CraftParticles::Emit(CraftFx::Embers, ThrownColors::Ember, at, 8);
        // The fireball's sound again, but softer and much higher, to suit the smaller burst.
        return SoundNear(Near, "fireball.burst", at, 0.35f, {1.6f, 1.85f});
    default:
        CraftParticles::Emit(CraftFx::Embers, ThrownColors::Ember, at, 36);
        CraftParticles::Emit(CraftFx::Smoke, ThrownColors::Smoke, at + Up * 0.2f, 8);
        SoundNear(FireNear, "fireball.burst", at, 0.85f, {0.92f, 1.06f});
    }
}

}
