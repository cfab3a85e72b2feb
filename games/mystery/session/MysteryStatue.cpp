#include "games/mystery/session/MysteryStatue.h"

#include "games/mystery/session/MysteryRunner.h"
#include "platform/avatar/AvatarAnimator.h"
#include "platform/avatar/AvatarFactory.h"
#include "platform/scenery/Build.h"
#include "platform/scenery/ZuvoMaterials.h"

namespace Zuvo::Games::Mystery
{

using namespace Platform;

void MysteryStatue::Spawned()
{
    WorldList<MysteryStatue>::Add(*this);
    if (!IsServer() && !Build::Headless())
        BuildVisual();
}

void MysteryStatue::Despawned()
{
    WorldList<MysteryStatue>::Remove(*this);
}

void MysteryStatue::BuildVisual()
{
    const MysteryRunner* runner = MysteryRunner::Instance();
    const SeatInfo* victim = runner ? runner->SeatInfoOf(VictimSeat) : nullptr;
    AvatarRig& figure =
        AvatarFactory::Create(Owner(), victim ? Platform::Logic::AvatarConfig::Unpack(victim->Avatar) : Platform::Logic::AvatarConfig());
    AvatarAnimator::FreezePose(figure);
    figure.SetMaterial(ZuvoMaterials::Lit({0.72f, 0.86f, 0.96f}, 0.85f));
    Build::Part(Owner(), "Snow", PrimitiveType::Sphere, ZuvoMaterials::Lit({0.9f, 0.94f, 1.0f}), {0, 0.02f, 0}, {1.2f, 0.18f, 1.2f});
    Build::Part(Owner(), "Glint", PrimitiveType::Cube, ZuvoMaterials::Glow({0.6f, 0.95f, 1.0f}), {0.25f, 1.95f, 0}, Vec3(0.08f), Euler(0, 0, 45));
}

}
