/*
 * Builds creatures as figures that can be posed. A kind is turned into a shape, the shape picks a
 * plan, and the plan's rig is made at its first use and shared from then on. Each new figure gets
 * bones of its own, which `Assign` sorts into the fields of `Parts` by name. The materials are
 * shared too, so the colours of a single creature are set on its renderer.
 */
#include "games/gloamforge/creatures/CreatureModels.h"

#include <array>

#include "games/gloamforge/creatures/bodies/BodyPlans.h"
#include "platform/scenery/ZuvoMaterials.h"

namespace Zuvo::Games::Gloamforge::CreatureModels
{

using Logic::MobKind;

namespace
{

// Its place in the table below is the number of its `Shape`, so a new shape has to go to the same
// place in both.
struct Plan
{
    Rig (*Build)();
    std::optional<MobKind> Kind;
};
/// By shape.
constexpr Plan Plans[] = {
    {BodyPlans::Hisser, MobKind::Hisser},
    {BodyPlans::BoneArcher, MobKind::BoneArcher},
    {BodyPlans::Weaver, MobKind::Weaver},
    {BodyPlans::Watcher, MobKind::Watcher},
    {BodyPlans::NightFlyer, MobKind::NightFlyer},
    {BodyPlans::Bat, {}},
    {BodyPlans::Listener, MobKind::Listener},
    {BodyPlans::Wailer, MobKind::Wailer},
    {BodyPlans::FlameSpirit, MobKind::FlameSpirit},
    {BodyPlans::BlackBone, MobKind::BlackBone},
    {BodyPlans::Shell, MobKind::Shell},
};

// Ties a bone's name in a plan to the field that points to it. A bone renamed only in the plan
// leaves its field null, and nothing reports it.
struct Slot
{
    std::string_view Name;
    Object* Parts::*Bone;
};
constexpr Slot Slots[] = {
    {"Body", &Parts::Body}, {"Chest", &Parts::Chest}, {"Head", &Parts::Head}, {"Jaw", &Parts::Jaw}, {"Eyes", &Parts::Eyes},
    {"Mouth", &Parts::Mouth}, {"MouthFire", &Parts::MouthFire}, {"ArmL", &Parts::ArmL}, {"ForeL", &Parts::ForeL}, {"ArmR", &Parts::ArmR},
    {"ForeR", &Parts::ForeR}, {"LegL", &Parts::LegL}, {"ShinL", &Parts::ShinL}, {"LegR", &Parts::LegR}, {"ShinR", &Parts::ShinR},
    {"WingL", &Parts::WingL}, {"WingL2", &Parts::WingL2}, {"WingR", &Parts::WingR}, {"WingR2", &Parts::WingR2}, {"Tail", &Parts::Tail},
    {"Abdomen", &Parts::Abdomen}, {"FeelerL", &Parts::FeelerL}, {"FeelerL2", &Parts::FeelerL2}, {"FeelerR", &Parts::FeelerR},
    {"FeelerR2", &Parts::FeelerR2}, {"Bow", &Parts::Bow}, {"StringTop", &Parts::StringTop}, {"StringBottom", &Parts::StringBottom},
    {"Nock", &Parts::Nock}, {"Blade", &Parts::Blade}, {"RingA", &Parts::RingA}, {"RingB", &Parts::RingB}, {"Lid", &Parts::Lid},
    {"Glint", &Parts::Glint},
};

/// Bones that come in numbers, such as Leg0 to Leg3.
struct Row
{
    std::string_view Name;
    std::vector<Object*> Parts::*Bones;
};
constexpr Row Rows[] = {{"Leg", &Parts::Legs}, {"Upper", &Parts::Upper}, {"Lower", &Parts::Lower}, {"Tendril", &Parts::Tendrils},
                        {"TendrilTip", &Parts::TendrilTips}};

// A numbered bone is matched without its last character, which has to be a digit: "Leg0" goes to
// `Legs`, but "LegL" doesn't, as 'L' comes after '9'. One digit is all that is cut off, so "Leg10"
// would match no row. Numbers aren't sorted by: bones stand in a row as the plan added them.
void Assign(Parts& parts, Object& bone)
{
    const std::string_view name = bone.Name;
    for (const auto& [slot, member] : Slots)
        if (slot == name)
            parts.*member = &bone;
    for (const auto& [row, member] : Rows)
        if (row == name.substr(0, name.size() - 1) && name.back() <= '9')
            (parts.*member).push_back(&bone);
}

// The rig stays where it is in the static array, so the reference holds for good.
const Rig& RigFor(Shape shape)
{
    static std::array<std::optional<Rig>, std::size(Plans)> rigs;
    std::optional<Rig>& rig = rigs[static_cast<size_t>(shape)];
    if (!rig)
    {
        rig = Plans[static_cast<size_t>(shape)].Build();
        rig->Finish();
    }
    return *rig;
}

}

bool IsCreature(MobKind kind)
{
    // A plan without a kind, such as the bat's, equals none and is passed over.
    return std::ranges::any_of(Plans, [kind](const Plan& plan) { return plan.Kind == kind; });
}

Shape ShapeOf(MobKind kind)
{
    const auto plan = std::ranges::find_if(Plans, [kind](const Plan& p) { return p.Kind == kind; });
    // The place in the table is the shape itself, by the order that both share.
    return plan == std::end(Plans) ? Shape::NightFlyer : static_cast<Shape>(plan - Plans);
}

const std::shared_ptr<Zuvo::Material>& Material()
{
    static const std::shared_ptr<Zuvo::Material> lit = Platform::ZuvoMaterials::NewLitTextured(CreatureSkin::Skin(), 0.08f);
    return lit;
}

const std::shared_ptr<Zuvo::Material>& GlowMaterial()
{
    static const std::shared_ptr<Zuvo::Material> glow = Platform::ZuvoMaterials::NewUnlitTextured(CreatureSkin::Skin());
    return glow;
}

Parts Build(Object& parent, Shape shape)
{
    const Rig& rig = RigFor(shape);
    // One material for each coat, by its number: the first is lit, all further ones glow. `Finish`
    // has counted the coats, so a plan needs at least one box.
    std::vector<std::shared_ptr<Zuvo::Material>> coats(rig.CoatCount, GlowMaterial());
    coats.front() = Material();

    Parts parts{Figure(parent, rig, std::move(coats))};
    parts.Shape = shape;
    parts.Unit = rig.Scale * Rig::U;
    parts.Height = rig.Height;
    for (Object* bone : parts.Bones)
        Assign(parts, *bone);
    // Where the bones are before anything moves them, so this has to be read from the new figure.
    parts.BodyRest = parts.Body ? parts.Body->LocalPosition() : Zero;
    parts.HeadRest = parts.Head ? parts.Head->LocalPosition() : Zero;
    if (shape == Shape::Bat)
        parts.Skin->Casting = ShadowCasting::Off;
    return parts;
}

// Set on this figure's renderer by coat; changing the materials instead would tint all creatures.
void Parts::Tint(const Color& lit, const Color& glow) const
{
    Skin->SetColor(static_cast<int>(Coat::Lit), lit);
    Skin->SetColor(static_cast<int>(Coat::Glow), glow);
}

void Parts::Faint(const Color& faint) const
{
    Skin->SetColor(static_cast<int>(Coat::Faint), faint);
}

}
