/*
 * Plays rings from a fixed pool of slots. Shimmer fills a slot and leaves its object hidden;
 * Update then counts down the delay, shows the ring, ages it and frees the slot with an age below
 * 0. A slot's object is built on first use and kept for later rings.
 */
#include "games/gloamforge/mobs/ShimmerRings.h"

#include "games/gloamforge/creatures/EffectModels.h"
#include "games/gloamforge/mobs/MobColors.h"
#include "games/gloamforge/mobs/Surroundings.h"
#include "platform/scenery/Build.h"

namespace Zuvo::Games::Gloamforge
{

ShimmerRings::Slot& ShimmerRings::NextSlot()
{
    // Searches once around the pool, starting behind the slot that was handed out last. If all are
    // busy, the one at that start is taken over.
    size_t chosen = _next;
    for (size_t i = 0; i < _slots.size() && _slots[chosen].Age >= 0.0f; ++i)
        chosen = (_next + i) % _slots.size();
    if (_slots[chosen].Age >= 0.0f)
        chosen = _next;
    _next = (chosen + 1) % _slots.size();
    return _slots[chosen];
}

void ShimmerRings::Shimmer(const Ring& ring)
{
    Slot& slot = NextSlot();
    if (!slot.Place)
    {
        slot.Place = &Platform::Build::Part(_root, "Shimmer", EffectModels::RingMesh(), EffectModels::RingMaterial(), Zero);
        slot.Renderer = slot.Place->Get<MeshRenderer>();
        slot.Renderer->Casting = ShadowCasting::Off;
    }
    slot.Now = ring;
    slot.Age = 0.0f;
    // Being inactive also tells Update that this ring has yet to appear. A slot taken over in
    // mid-air would otherwise show its new ring without the burst.
    slot.Place->SetActive(false);
    slot.Place->SetPose(ring.At, LookRotation(ring.Facing));
}

void ShimmerRings::Draw(Slot& slot) const
{
    const Ring& ring = slot.Now;
    const float share = slot.Age / ring.Life, left = 1.0f - share;
    slot.Place->SetPosition(ring.At + ring.Drift * slot.Age);
    // Widens fast, then slows: at half its life the radius has gone 1 − 0.5² = 0.75 of the way,
    // from 0.3 toward 1.1 that is 0.9. The colour fades in over the first tenth.
    slot.Place->SetLocalScale(Vec3(std::max(0.01f, Lerp(ring.From, ring.To, 1.0f - left * left))));
    slot.Renderer->SetColor(ring.Tint.WithAlpha(left * std::min(1.0f, 10.0f * share) * ring.Alpha));
}

void ShimmerRings::Update(const Surroundings& around)
{
    for (Slot& slot : _slots)
    {
        if (slot.Age < 0.0f)
            continue;
        if (slot.Now.Delay > 0.0f)
        {
            slot.Now.Delay -= around.Dt;
            if (slot.Now.Delay > 0.0f)
                continue;
        }
        if (!slot.Place->IsActiveSelf())
        {
            slot.Place->SetActive(true);
            if (slot.Now.Burst)
            {
                CraftParticles::Emit(CraftFx::Puff, around.GroundColor(slot.Now.At), slot.Now.At, 6);
                CraftParticles::Emit(CraftFx::Motes, MobColors::CoreMotes, slot.Now.At, 12);
            }
        }
        slot.Age += around.Dt;
        if (slot.Age < slot.Now.Life)
        {
            Draw(slot);
            continue;
        }
        slot.Age = -1.0f;
        slot.Place->SetActive(false);
    }
}

}
