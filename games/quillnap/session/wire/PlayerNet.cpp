/*
 * Packs a player's ride, wisp and mushroom game into small records, then answers from those
 * records what needs the map or the rules. Each `Of` returns early when there is nothing to show,
 * leaving the other fields at their defaults. Times stay absolute, so readers pass in the server
 * time to get what is left.
 */
#include "games/quillnap/session/wire/PlayerNet.h"

#include "games/quillnap/logic/map/ValleyLayout.h"
#include "platform/logic/Flat.h"

namespace Zuvo::Games::Quillnap
{

using namespace Logic;

MountNet MountNet::Of(const SimPlayer& player)
{
    MountNet net{.Since = player.RideChangedAt, .ReadyAt = player.MountReadyAt};
    // `Since` and `ReadyAt` are set before this check, so the lockout still counts down for a
    // player on foot. A species must stay below `NoSpecies`, which means none.
    if (!player.Riding() || player.RidingSpecies < 0 || player.RidingSpecies >= Wire::NoSpecies)
        return net;
    net.PetId = player.RidingId;
    net.Species = static_cast<uint16_t>(player.RidingSpecies);
    net.Rarity = static_cast<uint8_t>(player.RidingRarity);
    net.Riding = 1;
    // Stands when the farm has no record of the ridden pet; the default 0 would scale the mount to
    // nothing.
    net.Size = 100;
    if (const PetRecord* mount = player.Farm.Mount(player.RidingId))
    {
        net.Mutation = Wire::Fit<uint8_t>(mount->M);
        net.Size = Wire::Percent(mount->Z);
        net.Star = Wire::Fit<uint8_t>(mount->St);
    }
    return net;
}

WispNet WispNet::Of(const SimPlayer& player)
{
    if (!player.WispShown)
        return {};
    return {1, static_cast<uint8_t>(std::clamp(player.WispStage, 0, WispTrail::LastSpot)), player.WispSince};
}

Vec3 WispNet::Spot() const { return Platform::Logic::Flat::OnGround(WispTrail::SpotOf(ValleyLayout::Current(), Stage)); }

MushroomNet MushroomNet::Of(const MushroomGame& game, const SimPlayer& player)
{
    MushroomNet net{.RetryAt = player.MushroomRetryAt};
    // Someone else's game leaves only this player's own retry time.
    if (!game.Active() || game.UserId != player.UserId)
        return net;
    net.Phase = static_cast<uint8_t>(game.Phase);
    net.Round = Wire::Fit<uint8_t>(game.Round);
    net.Step = Wire::Fit<uint8_t>(game.Step);
    net.Beside = static_cast<int8_t>(std::clamp(game.Beside, -1, 127));
    for (size_t k = 0; k < net.Sequence.size(); ++k)
        net.Sequence[k] = static_cast<uint8_t>(std::clamp(game.Sequence[k], 0, MushroomRing::Count - 1));
    net.ShowAt = game.ShowAt;
    net.InputFrom = game.InputFrom;
    net.LastStepAt = game.LastStepAt;
    return net;
}

Vec3 MushroomNet::MushroomAt(int i) { return MushroomRing::MushroomAt(ValleyLayout::Current().MushroomRingSpot, i); }

int MushroomNet::LitAt(double serverTime) const
{
    MushroomRing::Melody melody;
    std::ranges::copy(Sequence, melody.begin());
    // `Sequence` holds zeros outside a game, which would read as mushroom 0, so the phase is asked
    // first.
    return Active() ? MushroomRing::LitAt(melody, Round, ShowAt, serverTime) : -1;
}

double MushroomNet::StepSecondsLeft(double serverTime) const
{
    return Repeating() ? Wire::SecondsUntil(LastStepAt + MushroomRing::StepTimeout, serverTime) : 0.0;
}

}
