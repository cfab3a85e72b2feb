// How what was shot or thrown ends, as the server tells it. Its word may come before the copy here gets there, or after.

#include "games/gloamforge/blocks/CraftParticles.h"
#include "games/gloamforge/session/CraftAgent.h"
#include "games/gloamforge/views/effects/CraftArrowsView.h"
#include "games/gloamforge/views/effects/ThrownColors.h"

namespace Zuvo::Games::Gloamforge
{

using namespace Logic;

void CraftArrowsView::Happens(const StageEventNet& event)
{
    switch (event.Kind)
    {
    case CraftEventKind::ArrowStruck: return Struck(event);
    case CraftEventKind::FireballReturned: return Returned(event);
    case CraftEventKind::FireballBurst: return Burst(event);
    case CraftEventKind::OrbBroken: return Shattered(event);
    case CraftEventKind::Floated: return Lifted(event);
    case CraftEventKind::EyeLanded: return EyeDown(event);
    default: return;
    }
}

// Only an arrow that hit a block, and for which a surface is found, stays visible. In all other
// cases it is hidden at the end, and a negative height also means no sound.
void CraftArrowsView::Struck(const StageEventNet& event)
{
    constexpr float Sinks = 0.12f;
    Thrown* const arrow = Find(event.Mob, [](const Thrown& t) { return t.Is(ProjectileKind::Arrow); });
    if (event.At.y >= 0.0f && event.Detail().Struck() == ArrowEnd::Block)
    {
        // Without a copy of the arrow here the direction is unknown, so the surface is looked for
        // straight down, just to place the sound.
        const Vec3 way = arrow ? arrow->Way : -Up;
        const std::optional<Vec3> surface = SurfaceAt(event.At, way);
        SoundNear(Near, "arrow.miss", surface.value_or(event.At), 0.75f, {0.92f, 1.08f});
        if (arrow && surface)
        {
            // Pushes the arrow 0.12 past the surface so that it looks stuck in. The early return
            // keeps it from being hidden below.
            Stop(*arrow, *surface + way * Sinks);
            arrow->Settled = true;
            return;
        }
    }
    else if (event.At.y >= 0.0f && event.Detail().Struck() != ArrowEnd::Nothing)
        SoundNear(Near, "arrow.hit", event.At, event.Detail().Struck() == ArrowEnd::Player ? 0.85f : 0.7f, {0.92f, 1.08f});
    if (arrow)
        Hide(*arrow);
}

/// Where an arrow sticks: the server's point may lie just before the block.
std::optional<Vec3> CraftArrowsView::SurfaceAt(const Vec3& at, const Vec3& way) const
{
    if (View.World.IsSolid(Cell::Of(at)))
        return at;
    // The ray starts 0.6 before the point and is 1.2 long, so it finds a surface up to 0.6 on
    // either side. This relies on the direction having length one.
    const std::optional<VoxelHit> hit = View.World.Raycast(at - way * 0.6f, way, 1.2f, true);
    return hit ? std::optional(hit->Point) : std::nullopt;
}

/// It sets out again at once, and that is announced as any launch.
void CraftArrowsView::Returned(const StageEventNet& event)
{
    const Thrown* const fireball = FindBursting(event.Mob);
    SoundNear(FireNear, "fireball.return", fireball ? fireball->At : event.At, 1.0f, {0.95f, 1.05f});
}

void CraftArrowsView::Burst(const StageEventNet& event)
{
    Thrown* const fire = FindBursting(event.Mob);
    // End has already shown this burst, so the server's late word must not show it again.
    if (!fire && EndedHere(event.Mob))
        return;
    const auto told = event.Detail().Missile();
    // Only these two kinds are taken from the event; anything else is shown as a fireball. The
    // kind of the copy here comes first if there is one.
    const bool isKnown = told == ProjectileKind::FireBolt || told == ProjectileKind::Orb;
    ShowBurst(fire ? fire->Kind : isKnown ? told : ProjectileKind::Fireball, event.At);
    if (!fire)
        return;
    // Hide moves the light to At before it flashes, so the server's point has to be set first.
    fire->At = event.At;
    Hide(*fire, fire->Is(ProjectileKind::Fireball));
}

void CraftArrowsView::Shattered(const StageEventNet& event)
{
    Thrown* const orb = FindBursting(event.Mob);
    const Vec3 at = orb && orb->Is(ProjectileKind::Orb) ? orb->Seen() : event.At;
    CraftParticles::Emit(CraftFx::Sparks, ThrownColors::OrbShard, at, 12);
    CraftParticles::Emit(CraftFx::Embers, ThrownColors::OrbMote, at, 8);
    SoundNear(Near, "orb.break", at, 0.9f, {0.94f, 1.06f});
    // A burst event that follows for the same id finds it among the ended ones and isn't shown on
    // top of the shards.
    Remember(event.Mob);
    if (orb)
        Hide(*orb);
}

/// The orb that did it is the nearest.
void CraftArrowsView::Lifted(const StageEventNet& event)
{
    const CraftAgent* const who = View.AgentOf(event.Who);
    const Vec3 middle = (who ? who->Owner().Position() : event.At) + Up;
    Thrown* nearest = nullptr;
    // Shrinks to the distance of each better match, so the last one kept is the nearest. An orb
    // 1.6 or more from the player's middle isn't taken, and then nothing ends here.
    float within = 1.6f;
    for (Thrown& orb : _thrown)
        if (const float distance = glm::distance(orb.Seen(), middle); orb.Live && !orb.Settled && orb.Is(ProjectileKind::Orb) && distance < within)
        {
            within = distance;
            nearest = &orb;
        }
    if (nearest)
        End(*nearest);
}

void CraftArrowsView::EyeDown(const StageEventNet& event)
{
    const bool landed = event.Detail().EyeArrived();
    CraftParticles::Emit(CraftFx::Embers, ThrownColors::EyeMote, event.At + Up * 0.1f, landed ? 12 : 5);
    if (landed)
        SoundNear(Near, "eye.land", event.At, 0.85f, {0.95f, 1.05f});
    else
        SoundNear(Near, "eye.land", event.At, 0.45f, 0.8f);
    if (Thrown* const eye = Find(event.Mob, [](const Thrown& t) { return t.Is(ProjectileKind::Eye); }))
        Hide(*eye);
}

/// It bursts here before the server has said so.
void CraftArrowsView::End(Thrown& thrown)
{
    // Leaves the id for Burst, which skips the server's event if it comes within three seconds.
    Remember(thrown.Id);
    ShowBurst(thrown.Kind, thrown.Seen());
    Hide(thrown, thrown.Is(ProjectileKind::Fireball));
}

void CraftArrowsView::Hide(Thrown& thrown, bool flashes)
{
    // The light must be moved while its index is still held. The exchange then clears the index,
    // so hiding twice can't release a light that another fireball has taken since.
    _lights.Move(thrown.Light, thrown.At);
    _lights.Release(std::exchange(thrown.Light, FireLights::None), flashes);
    if (thrown.Loop)
        thrown.Loop->Stop();
    thrown.Live = thrown.Flying = false;
    // The body is only switched off; Dress uses it again for the next projectile in this slot.
    thrown.Body->SetActive(false);
}

void CraftArrowsView::Remember(uint16_t id)
{
    // A ring: the newest entry overwrites the oldest, so a burst of many ends can push out an id
    // before its time.
    _ended[_nextEnded] = {id, View.Now};
    _nextEnded = (_nextEnded + 1) % _ended.size();
}

bool CraftArrowsView::EndedHere(uint16_t id) const
{
    constexpr double Seconds = 3.0;
    // The time limit lets an id that is used again later count as a new projectile.
    return std::ranges::any_of(_ended, [&](const Ended& end) { return end.Id == id && View.Now - end.When < Seconds; });
}

}
