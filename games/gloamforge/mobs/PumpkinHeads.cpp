/*
 * Keeps a pumpkin on the head of each player whose Pumpkin flag is set and whose figure has a
 * head. Update first drops those whose player, flag or head no longer fits, then makes the missing
 * ones, so a figure that was built anew gets a fresh box in the same call.
 */
#include "games/gloamforge/mobs/PumpkinHeads.h"

#include "games/gloamforge/creatures/EffectModels.h"
#include "games/gloamforge/session/CraftAgent.h"
#include "games/gloamforge/session/CraftRunner.h"
#include "platform/scenery/Build.h"

namespace Zuvo::Games::Gloamforge
{

using namespace Platform;

void PumpkinHeads::Update(const CraftRunner& runner)
{
    constexpr float Side = 0.585f, MiddleUp = 0.2475f;    // metres, above the head's joint
    const auto headOf = [](const CraftAgent& agent)
    {
        const AvatarRig* rig = agent.Pumpkin ? agent.Player()->Rig() : nullptr;
        return rig ? rig->Head.Get() : nullptr;
    };
    std::erase_if(_worn, [&](const Worn& worn)
    {
        if (worn.Agent && worn.Box && worn.Head && headOf(*worn.Agent) == worn.Head.Get())
            return false;
        // The box is a child of the head, so it may already have gone with the old figure.
        if (worn.Box)
            worn.Box->Destroy();
        return true;
    });
    for (CraftAgent* agent : runner.Agents())
    {
        Object* const head = headOf(*agent);
        if (!head || std::ranges::find(_worn, Ref<CraftAgent>(agent), &Worn::Agent) != _worn.end())
            continue;
        const auto rind = EffectModels::AtlasMaterial(runner.Spec() ? runner.Spec()->Biome : Logic::Biome::Meadow);
        Object& box = Build::Part(*head, "PumpkinHead", EffectModels::PumpkinMesh(), rind, {0, MiddleUp, 0}, Vec3(Side));
        box.SetLayer(head->Layer());
        _worn.push_back({agent, head, box});
    }
}

}
