/*
 * Builds animals out of boxes. PlanOf picks a plan for the kind, with body pieces, leg measures
 * and a size, and Make turns it into objects: a scaled root, a body below it and four hips below
 * the body. The plans are written at scale 1 with the ground at y 0, the head towards +z and the
 * left side at negative x. Whoever receives the model moves it by posing the root, body and hips,
 * so their nesting and the order of the legs matter.
 */
#include "games/survival/views/AnimalModels.h"

#include <vector>

#include "platform/scenery/Build.h"
#include "platform/scenery/Scenery.h"

// Boxes with swinging legs. Sizes are those of a wolf, a bear and a bunny; their relatives are scaled and coloured anew.
namespace Zuvo::Games::Survival
{

using namespace Platform;
using enum Platform::Shape;

namespace
{

struct Coat
{
    uint32_t Body, Pale, Dark;
    uint32_t Eyes;
    float Size = 1;
};

// In each plan the hip is as high as the leg is long, such as 0.85 and 0.85 for the bear, so the
// feet stand on y 0. Change both together.
struct LegSpec
{
    Vec3 Hip, Size;    ///< The right one; it hangs from the hip.
};

// Legs are kept apart from the body pieces because each gets an object of its own to swing.
struct Plan
{
    std::vector<Piece> Body;
    LegSpec Front, Hind;
    uint32_t LegTint, PawTint;
};

/// One on each side, the left first.
void AddPair(std::vector<Piece>& pieces, Piece right)
{
    Piece left = right;
    left.Position.x *= -1;
    // A mirror image across x keeps the tilt about x and reverses the other two: a right ear
    // turned {-12, 0, 6} gives a left one turned {-12, 0, -6}.
    left.Turn *= Vec3(1, -1, -1);
    pieces.insert(pieces.end(), {left, right});
}

Plan Bunny()
{
    constexpr uint32_t Fur = 0xB59F86, Pale = 0xEDE6DA, Ear = 0xD9A8A0;
    Plan plan{{
                  {Cube, Fur, {0, 0.22f, -0.02f}, {0.3f, 0.26f, 0.42f}},
                  {Cube, Fur, {0, 0.2f, -0.12f}, {0.34f, 0.24f, 0.26f}},
                  {Cube, Fur, {0, 0.38f, 0.2f}, {0.22f, 0.2f, 0.22f}},
                  {Cube, Pale, {0, 0.34f, 0.3f}, {0.13f, 0.09f, 0.05f}},
                  {Cube, 0x8A5A55, {0, 0.385f, 0.325f}, {0.04f, 0.03f, 0.02f}},
                  {Cube, Pale, {0, 0.28f, -0.25f}, {0.12f, 0.12f, 0.1f}},
              },
              {{0.08f, 0.14f, 0.12f}, {0.06f, 0.14f, 0.06f}},
              {{0.1f, 0.15f, -0.12f}, {0.08f, 0.15f, 0.18f}},
              Fur, Pale};
    AddPair(plan.Body, {Cube, Fur, {0.05f, 0.56f, 0.16f}, {0.05f, 0.22f, 0.08f}, {-12, 0, 6}});
    AddPair(plan.Body, {Cube, Ear, {0.052f, 0.56f, 0.195f}, {0.03f, 0.17f, 0.02f}, {-12, 0, 6}});
    AddPair(plan.Body, {Cube, 0x1A1414, {0.08f, 0.41f, 0.31f}, {0.03f, 0.035f, 0.02f}});
    return plan;
}

Plan Bear(const Coat& coat)
{
    Plan plan{{
                  {Cube, coat.Body, {0, 1.02f, 0}, {0.9f, 0.85f, 1.55f}},
                  {Cube, coat.Dark, {0, 0.66f, 0}, {0.8f, 0.2f, 1.3f}},
                  {Cube, coat.Body, {0, 1.5f, 0.35f}, {0.7f, 0.3f, 0.5f}},
                  {Cube, coat.Body, {0, 1.2f, 0.75f}, {0.62f, 0.6f, 0.4f}},
                  {Cube, coat.Body, {0, 1.3f, 0.98f}, {0.5f, 0.46f, 0.46f}},
                  {Cube, coat.Pale, {0, 1.2f, 1.25f}, {0.26f, 0.2f, 0.24f}},
                  {Cube, 0x1A1210, {0, 1.25f, 1.38f}, {0.1f, 0.07f, 0.04f}},
                  {Cube, coat.Body, {0, 1.15f, -0.82f}, {0.2f, 0.2f, 0.14f}},
              },
              {{0.27f, 0.85f, 0.55f}, {0.28f, 0.85f, 0.3f}},
              {{0.27f, 0.85f, -0.55f}, {0.28f, 0.85f, 0.3f}},
              coat.Body, coat.Dark};
    AddPair(plan.Body, {Cube, coat.Body, {0.18f, 1.58f, 0.92f}, {0.14f, 0.14f, 0.08f}});
    // Lies slightly proud of the ear: the ear's front is at 0.92 + 0.04 = 0.96, this one's at
    // 0.965 + 0.01 = 0.975. Faces at the same depth would flicker.
    AddPair(plan.Body, {Cube, coat.Pale, {0.18f, 1.57f, 0.965f}, {0.08f, 0.08f, 0.02f}});
    AddPair(plan.Body, {Cube, coat.Eyes, {0.108f, 1.38f, 1.215f}, {0.06f, 0.04f, 0.02f}, {}, Glows});
    return plan;
}

// Wolves and foxes share this shape. The mane merely recolours the chest piece, and a bushy tail
// is thicker, 0.2 instead of 0.12, in the same place.
Plan Canine(const Coat& coat, bool hasMane, bool isBushy)
{
    Plan plan{{
                  {Cube, coat.Body, {0, 0.78f, 0}, {0.42f, 0.42f, 1}},
                  {Cube, coat.Pale, {0, 0.6f, 0.05f}, {0.34f, 0.1f, 0.8f}},
                  {Cube, hasMane ? coat.Pale : coat.Body, {0, 0.9f, 0.46f}, {0.38f, 0.46f, 0.32f}},
                  {Cube, coat.Dark, {0, 1.005f, -0.02f}, {0.2f, 0.04f, 0.9f}},
                  {Cube, coat.Body, {0, 1.08f, 0.7f}, {0.32f, 0.3f, 0.34f}},
                  {Cube, coat.Pale, {0, 1, 0.92f}, {0.16f, 0.14f, 0.24f}},
                  {Cube, 0x141214, {0, 1.04f, 1.04f}, {0.07f, 0.05f, 0.03f}},
                  {Cube, coat.Body, {0, 0.84f, -0.72f}, isBushy ? Vec3(0.2f, 0.2f, 0.5f) : Vec3(0.12f, 0.12f, 0.55f), {28, 0, 0}},
                  {Cube, coat.Pale, {0, 0.69f, -0.98f}, isBushy ? Vec3(0.16f, 0.16f, 0.16f) : Vec3(0.08f, 0.08f, 0.12f), {28, 0, 0}},
              },
              {{0.14f, 0.6f, 0.36f}, {0.11f, 0.6f, 0.12f}},
              {{0.14f, 0.6f, -0.36f}, {0.11f, 0.6f, 0.12f}},
              coat.Body, coat.Dark};
    AddPair(plan.Body, {Cube, coat.Body, {0.1f, 1.27f, 0.64f}, {0.08f, 0.14f, 0.05f}});
    AddPair(plan.Body, {Cube, coat.Eyes, {0.08f, 1.12f, 0.875f}, {0.05f, 0.035f, 0.02f}, {}, Glows});
    return plan;
}

// A coat without a fifth value keeps the size 1. At 1.18 the white bear's back, at 1.02 + 0.425 =
// 1.445 in the plan, ends up about 1.71 high.
constexpr Coat BrownBear{0x4B3424, 0x8A6A4C, 0x38261A, 0xFFA040}, WhiteBear{0xE9E6DD, 0xCFC8B8, 0xC4C4C0, 0xFFA040, 1.18f};
constexpr Coat GreyWolf{0x6F6E6B, 0x8E8C88, 0x4C4B4B, 0xFFB347}, BlackWolf{0x3A3A3F, 0xA3A3AA, 0x242428, 0xFF5A3C, 1.3f};
constexpr Coat SnowFox{0xE6E8EA, 0xFFFFFF, 0xB9C2CC, 0xFFB347, 0.72f};

struct Made
{
    Plan Parts;
    float Size;
};
Made PlanOf(AnimalKind kind)
{
    // None, and a value without a case of its own, ends at the bunny below, so Make has a plan for
    // whatever kind it is given.
    switch (kind)
    {
    case AnimalKind::Wolf: return {Canine(GreyWolf, false, false), GreyWolf.Size};
    case AnimalKind::Alpha: return {Canine(BlackWolf, true, false), BlackWolf.Size};
    case AnimalKind::Fox: return {Canine(SnowFox, false, true), SnowFox.Size};
    case AnimalKind::Bear: return {Bear(BrownBear), BrownBear.Size};
    case AnimalKind::PolarBear: return {Bear(WhiteBear), WhiteBear.Size};
    case AnimalKind::Bunny:
    case AnimalKind::None: break;
    }
    return {Bunny(), 1};
}

// The hip is a bare pivot with the boxes hanging below it, so turning it swings the whole leg from
// the top. A side of -1 mirrors the hip to the left, 1 leaves it on the right.
Object& AddLeg(Object& body, const LegSpec& spec, float side, uint32_t tint, uint32_t paw)
{
    Object& hip = body.AddChild("Hip");
    hip.SetLocalPosition(spec.Hip * Vec3(side, 1, 1));
    Scenery leg;
    leg.Add(Piece{Cube, tint, {0, -spec.Size.y / 2, 0}, spec.Size});
    // The paw's underside meets the end of the leg: for a leg of 0.6 its centre is at -0.55 and it
    // spans -0.6 to -0.5. It is wider than the leg and set forward, so it shows around it.
    leg.Add(Piece{Cube, paw, {0, 0.05f - spec.Size.y, spec.Size.z * 0.2f}, {spec.Size.x * 1.12f, 0.1f, spec.Size.z * 1.3f}});
    leg.Finish(hip, false);    // The body's shadow is enough.
    return hip;
}

}

AnimalModel AnimalModels::Make(AnimalKind kind, Object& parent)
{
    const auto [plan, size] = PlanOf(kind);
    AnimalModel model;
    model.Root = parent.AddChild("Animal");
    // Scaling the root scales everything below it, including later movements of the body, so those
    // can be given in the measures of the plan.
    model.Root->SetLocalScale(Vec3(size));
    model.Body = model.Root->AddChild("Body");
    Scenery body;
    body.Add(plan.Body, Mat4(1.0f));
    body.Finish(*model.Body);
    // Even numbers are left and odd ones right, the first two in front: 0 front left, 1 front
    // right, 2 hind left, 3 hind right. The gait in AnimalViews relies on this order. As children
    // of the body, the legs bob and fall with it.
    for (size_t i = 0; i < 4; ++i)
        model.Legs[i] = AddLeg(*model.Body, i < 2 ? plan.Front : plan.Hind, i % 2 ? 1.0f : -1.0f, plan.LegTint, plan.PawTint);
    return model;
}

}
