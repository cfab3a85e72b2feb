/*
 * Builds farm animals as figures with named parts, and makes their eyes burn. `Build` finds the
 * plan of a kind, takes its rig, which is made once and then shared, and hands out the new
 * figure's bones by their order. Skin and eye materials are shared as well: `LightEyes` swaps a
 * material in one animal only, while `Throb` changes the burning eyes of them all.
 */
#include "games/gloamforge/creatures/AnimalModels.h"

#include <array>
#include <optional>

#include "games/gloamforge/creatures/bodies/AnimalPlans.h"
#include "games/gloamforge/creatures/skins/AnimalSkin.h"
#include "platform/scenery/ZuvoMaterials.h"

namespace Zuvo::Games::Gloamforge::AnimalModels
{

using Logic::MobKind;
using Platform::ZuvoMaterials::NewLitTextured, Platform::ZuvoMaterials::NewUnlitTextured;

namespace
{

constexpr Color NightEye{0.62f, 0.13f, 0.09f};

struct Plan
{
    MobKind Kind;
    Rig (*Build)();
    int Legs;
};
constexpr Plan Plans[] = {
    {MobKind::Pig, AnimalPlans::Pig, 4},
    {MobKind::Cow, AnimalPlans::Cow, 4},
    {MobKind::Sheep, AnimalPlans::Sheep, 4},
    {MobKind::Chicken, AnimalPlans::Chicken, 2},
    {MobKind::EmberBoar, AnimalPlans::EmberBoar, 4},
};

const std::shared_ptr<Material>& Skin()
{
    static const std::shared_ptr<Material> skin = NewLitTextured(AnimalSkin::Skin(), 0.05f);
    return skin;
}

/// One for all of them, so that they throb together.
const std::shared_ptr<Material>& NightEyes()
{
    static const std::shared_ptr<Material> eyes = MakeMaterial("Animal eyes at night", Shader::Unlit, NightEye);
    return eyes;
}

// `Finish` has to run before a figure is made, as that takes the rig's mesh and reach.
const Rig& RigOf(size_t plan)
{
    static std::array<std::optional<Rig>, std::size(Plans)> rigs;
    if (!rigs[plan])
    {
        rigs[plan] = Plans[plan].Build();
        rigs[plan]->Finish();
    }
    return *rigs[plan];
}

}

Parts Build(Object& parent, MobKind kind)
{
    const auto found = std::ranges::find(Plans, kind, &Plan::Kind);
    const Plan& plan = found == std::end(Plans) ? Plans[0] : *found;
    const Rig& rig = RigOf(&plan - Plans);

    // Both coats start with the same skin. The last is the one that `LightEyes` exchanges, so the
    // eyes' boxes have to be in it.
    Parts parts{Figure(parent, rig, {Skin(), Skin()})};
    parts.Body = parts.Bones[0];
    parts.Head = parts.Bones[1];
    // Plans have to add body, head, legs and wings in this order. With 2 legs, bones 2 and 3 are
    // legs and those from 4 on are wings; with 4 legs, wings would begin at 6.
    const auto legs = parts.Bones.begin() + 2, wings = legs + plan.Legs;
    parts.Legs.assign(legs, wings);
    parts.Wings.assign(wings, parts.Bones.end());
    parts.BodyRest = parts.Body->LocalPosition();
    parts.HalfWidth = rig.Boxes.front().Size.x * rig.Scale * Rig::U / 2;
    parts.Height = rig.Height;
    return parts;
}

void Parts::LightEyes(bool lit)
{
    if (lit == EyesLit)
        return;
    EyesLit = lit;
    Skin->Materials.back() = lit ? NightEyes() : Skin->Materials.front();
}

void Throb(double time)
{
    // Swings between 0.56 and 1, once in about 4.8 seconds.
    const float strength = 0.78f + 0.22f * static_cast<float>(std::sin(1.3 * time));
    NightEyes()->BaseColor = (NightEye * strength).WithAlpha(1.0f);
}

}
