#include "games/quillnap/creatures/GuardianModels.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform;

void Face(RigBuilder& b, int head, const Vec3& right, float eye, uint32_t brow)
{
    for (const float s : Sides)
    {
        const Vec3 at(s * right.x, right.y, right.z);
        b.On(b.AddEye(head, at)).Ball(at, {1.2f * eye, 1.36f * eye, 0.5f * eye}, 0xF7F4EE);
        b.Pupil(at + Vec3(-0.08f * eye * s, -0.06f * eye, 0.25f * eye), {0.56f * eye, 0.74f * eye, 0.16f * eye});
        b.On(head).Box(at + Vec3(-0.05f * eye * s, 0.74f * eye, 0.14f * eye), {1.3f * eye, 0.3f * eye, 0.35f * eye},
                       Euler(0, 0, 18 * s), brow);
    }
}

namespace GuardianModels
{

namespace
{

constexpr const GuardianSpecies* ByBiome[Count] = {&Hen,   &Boar,   &Swan,   &Scorpion,  &Yeti,      &Salamander,   &Kitsune,
                                                   &Golem, &Seraph, &Treant, &BoneHound, &BogLurker, &PhantomButler};

}

const GuardianSpecies& SpeciesOf(int biome) { return biome >= 0 && biome < Count ? *ByBiome[biome] : Salamander; }

std::unique_ptr<GuardianRig> Build(int biome, Object& parent, EggArtKit& kit)
{
    const GuardianSpecies& species = SpeciesOf(biome);
    const BiomeSpec* spec = Spaces::Spec(biome);
    const std::string name = spec ? std::string(spec->GuardianId) : std::to_string(biome);
    auto rig = std::make_unique<GuardianRig>(biome, parent, "Guardian " + name, species);
    rig->Eyes = NewLight("GuardianEyes");
    rig->EyeColour = Color::Hex(species.Eyes);
    if (&species == &Kitsune)
        rig->Tips = NewLight("GuardianTailTips");

    RigBuilder b(*rig->Model, kit);
    rig->Height = species.Scale * species.Build(b);
    rig->Wear(b, species.Reach, rig->Eyes, rig->Tips);
    rig->Root->SetLocalScale(Vec3(species.Scale));
    if (&species == &Seraph)
    {
        rig->Looks.push_back(rig->Skin);
        for (const SeraphLook look : {SeraphLook::Dark, SeraphLook::Split})
        {
            b.Clear();
            DressSeraph(b, look);
            rig->Looks.emplace_back(b.Skin(species.Reach, rig->Eyes));
        }
        rig->SetLook(SeraphLook::Light);
    }
    rig->Animate(0, 0, GuardianState::Patrol, false, 0);
    return rig;
}

}

}
