/*
 * Collects bones, legs and coloured shapes, then makes one skinned mesh of them. Pivots are kept
 * in the model's space beside the bones, under the same numbers; AddBone needs them to find local
 * positions and Skin to find bind poses. A bone's number is its place in the list, so parents have
 * to be added before their children.
 */
#include "games/quillnap/creatures/RigBuilder.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform;

RigBuilder::RigBuilder(Object& model, EggArtKit& kit) : PaletteMesh(kit, true), Model(model), Bones{model}, _pivots{Zero} {}

int RigBuilder::AddBone(std::string name, int parent, const Vec3& pivot)
{
    Object& bone = Bones.at(parent)->AddChild(std::move(name));
    // No bone is turned or scaled at rest, so a difference is enough: a head at (0, 1.6, 1.05) on
    // a body at (0, 1.25, 0) gets (0, 0.35, 1.05).
    bone.SetLocalPosition(pivot - _pivots[parent]);
    Bones.emplace_back(bone);
    _pivots.push_back(pivot);
    return static_cast<int>(Bones.size()) - 1;
}

RigBuilder::LegBones RigBuilder::AddLeg(const LegPlan& plan)
{
    const std::string name = Bones.at(plan.Upper)->Name;
    // Both hang on the model, as Leg::Bend sets their poses in its space. The upper bone has to
    // hang there too.
    const int lower = AddBone(name + "Lower", 0, plan.Knee), foot = AddBone(name + "Foot", 0, plan.Ankle);
    Leg leg;
    leg.Upper = Bones[plan.Upper];
    leg.Lower = Bones[lower];
    leg.Foot = Bones[foot];
    leg.Hip = _pivots[plan.Upper];
    leg.Knee = plan.Knee;
    leg.Ankle = plan.Ankle;
    leg.KneeGoes = plan.KneeGoes;
    leg.Phase = plan.Phase;
    leg.Reach = plan.Reach;
    leg.Lift = plan.Lift;
    Legs.push_back(leg);
    return {plan.Upper, lower, foot};
}

int RigBuilder::AddEye(int head, const Vec3& centre)
{
    Eyelids.push_back(AddBone("Eye", head, centre));
    return Eyelids.back();
}

void RigBuilder::Limb(const Vec3& from, const Vec3& to, float fromRadius, float toRadius, Paint colour, int slot)
{
    Prism(from, fromRadius, toRadius, glm::distance(from, to), 8, FromToRotation(Up, Normalize(to - from)), colour, slot);
}

void RigBuilder::Muscle(const Vec3& from, const Vec3& to, float thickness, Paint colour, int slot)
{
    const Vec3 way = to - from;
    // Longer than the way by 0.6 of the thickness, so that the rounded ends reach past both points
    // and overlap their neighbours.
    Ball((from + to) * 0.5f, {thickness, glm::length(way) + 0.6f * thickness, thickness}, FromToRotation(Up, Normalize(way)), colour, slot);
}

void RigBuilder::HalfBall(const Vec3& centre, const Vec3& size, float side, Paint colour)
{
    const Vec2 uv = Kit().Swatch(colour);
    // Points beyond the middle are pressed flat onto it, so the two halves meet without a gap.
    const auto left = [](const Vec3& p) { return Vec3(std::min(p.x, 0.0f), p.y, p.z); };
    const auto right = [](const Vec3& p) { return Vec3(std::max(p.x, 0.0f), p.y, p.z); };
    BallSkin(centre, size, {uv.x, uv.y, 0, 0}, Lit, side < 0 ? Reshape(left) : Reshape(right));
}

void RigBuilder::Pupil(const Vec3& centre, const Vec3& size)
{
    Box(centre, size, 0xFFFFFF, Eyes);
    Box(centre + size * Vec3(0.22f, 0.24f, 0.5f), {0.32f * size.x, 0.3f * size.y, 0.02f}, 0xFFFFFF);
}

SkinnedRenderer& RigBuilder::Skin(const Bounds& reach, const MaterialPtr& eyes, const MaterialPtr& tips)
{
    Object& skin = Model.AddChild("Skin");
    std::vector<int> slots;
    const MeshPtr mesh = Zuvo::MakeMesh("Creature");
    Fill(*mesh, &slots);
    // Takes a point from the model's space to its bone's, one matrix for each bone and in the same
    // order.
    for (const Vec3& pivot : _pivots)
        mesh->Edit().BindPoses.push_back(Compose(-pivot, NoRotation, One));
    mesh->Release();

    SkinnedRenderer& renderer = skin.Add<SkinnedRenderer>();
    renderer.Mesh = mesh;
    renderer.Bones = Bones;
    renderer.Root = Model;
    renderer.Reach = reach;
    for (const int slot : slots)
        renderer.Materials.push_back(slot == Eyes && eyes ? eyes : slot == Tips && tips ? tips : MaterialOf(Kit(), slot));
    return renderer;
}

}
