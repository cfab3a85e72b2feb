/*
 * Packs the server's live stage objects into the small records that travel to players. Each From
 * or Of only reads its object and answers a new record. Positions of creatures go through
 * CraftWire, and portions such as health or smelting progress shrink to one byte by way of Share.
 */
#include "games/gloamforge/session/CraftNet.h"

#include "games/gloamforge/logic/stage/mobs/Mob.h"

namespace Zuvo::Games::Gloamforge
{

using namespace Logic;

namespace
{

// 5 of 20 gives 63.75, rounded to 64. A whole of 0 or less gives 0, so nothing is divided by it.
uint8_t Share(float part, float whole)
{
    return static_cast<uint8_t>(whole > 0.0f ? std::clamp(RoundToInt(part / whole * 255.0f), 0, 255) : 0);
}

}

MobNet MobNet::From(const Mob& mob)
{
    const int turn = RoundToInt(std::clamp(Wrap(mob.Yaw, 360.0f), 0.0f, 360.0f) * 256.0f / 360.0f);
    return {.X = CraftWire::Cm(mob.Position.x),
            .Z = CraftWire::Cm(mob.Position.z),
            .Id = IdOf(mob),
            .Y = CraftWire::CmUp(mob.Position.y),
            .Kind = mob.Kind,
            .State = mob.State,
            .Yaw = static_cast<uint8_t>(turn),    // a full turn wraps round to 0
            .Health = mob.MaxHealth > 0.0f ? Share(mob.Health, mob.MaxHealth) : uint8_t(255)};
}

uint16_t MobNet::IdOf(const Mob& mob)
{
    return static_cast<uint16_t>(mob.Id);
}

PackNet PackNet::From(const Inventory& items)
{
    PackNet pack;
    items.CopyTo(pack.Counts);
    return pack;
}

// A job that ran out of input keeps its recipe for 3 seconds with Left at 0, so Busy is already
// false while the reason still shows.
SmeltNet SmeltNet::From(const CraftPlayer& player, float stageTime)
{
    constexpr float NoInputShownSeconds = 3.0f;
    const auto recipe = static_cast<uint8_t>(player.SmeltRecipe);
    if (player.SmeltLeft > 0)
        return {recipe, static_cast<uint8_t>(std::min(player.SmeltLeft, 255)), Share(player.SmeltProgress, Recipes::Seconds(player.SmeltRecipe)),
                player.SmeltStatus};
    if (player.SmeltStatus == SmeltStatus::NoInput && stageTime - player.SmeltEndedAt < NoInputShownSeconds)
        return {recipe, 0, 0, SmeltStatus::NoInput};
    return {};
}

LaunchNet LaunchNet::Of(const Projectile& projectile)
{
    return {WireId(projectile.Id), projectile.Position, projectile.Velocity, projectile.ByPlayer(), projectile.Kind};
}

}
