/*
 * Answers questions about the rift, its boss and its strikes from the packed record. Beam queries
 * first rebuild a `Telegraph` and leave the geometry to `MechRules`; circle strikes are tested
 * here. Part counts and health go through `IsOf`, which drops parts that the boss lacks or that
 * belong to another phase.
 */
#include "games/quillnap/session/wire/RiftNet.h"

#include "games/quillnap/logic/events/MechRules.h"
#include "games/quillnap/logic/map/ValleyLayout.h"
#include "platform/logic/Flat.h"

namespace Zuvo::Games::Quillnap
{

using namespace Logic;
namespace Flat = Platform::Logic::Flat;

bool TelegraphNet::Covers(const Vec3& p) const { return Active() && Flat::DistanceXZ(p, Middle()) <= Radius(); }

Telegraph BeamNet::AsTelegraph() const
{
    // The beam's length travels in `Radius`.
    return {.Kind = TelegraphKind::Beam, .Middle = Middle(), .Radius = Length(), .HitAt = HitAt, .Yaw = Yaw(),
            .Turn = static_cast<float>(Turn), .Until = Until, .Width = Width()};
}

float BeamNet::YawAt(double serverTime) const { return Active() ? MechRules::BeamYawAt(AsTelegraph(), serverTime) : Yaw(); }

bool BeamNet::Threatens(const Vec3& p, double serverTime, float margin) const
{
    return Active() && MechRules::BeamThreatens(AsTelegraph(), p, serverTime, margin);
}

double RiftNet::SecondsLeft(double serverTime) const
{
    if (Warning())
        return Wire::SecondsUntil(RisesAt, serverTime);
    return Fighting() || Is(RiftStage::Rising) ? Wire::SecondsUntil(EndsBy, serverTime) : 0.0;
}

RiftArena RiftNet::ArenaSpec() const
{
    return Arena < ValleyLayout::BiomeCount ? ValleyLayout::Current().ArenaOf(Arena) : RiftArena{};
}

bool RiftNet::HasPart(int part) const { return part >= 0 && part < PartCount && (!Mech() || MechRules::Has(part)); }

int RiftNet::PartsLeft() const
{
    int left = 0;
    for (int part = 0; part < PartCount; ++part)
        left += IsOf(part, Phase) && Hp[part] > 0;
    return left;
}

int RiftNet::PartsOf(int phase) const
{
    int parts = 0;
    for (int part = 0; part < PartCount; ++part)
        parts += IsOf(part, phase);
    return parts;
}

float RiftNet::PhaseShare() const
{
    int hp = 0;
    for (int part = 0; part < PartCount; ++part)
        hp += IsOf(part, Phase) ? Hp[part] : 0;
    // Downed parts stay in the divisor: three parts at 255, 255 and 0 give 510 / 765, about 0.67.
    // Returning early at 0 also avoids dividing by zero for a phase without parts.
    return hp == 0 ? 0.0f : static_cast<float>(hp) / (255.0f * static_cast<float>(PartsOf(Phase)));
}

Vec3 RiftNet::PartPoint(int part, double serverTime) const
{
    return BossRules::PartPoint(BossKind(), part, Position(), Yaw(), serverTime - RisesAt);
}

// Taken at `RisesAt`, so the elapsed time is 0 and the height doesn't change with the server time.
float RiftNet::PartHeightOf(int part) const { return part >= 0 && part < PartCount ? PartPoint(part, RisesAt).y : 0.0f; }

}
