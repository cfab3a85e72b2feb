/*
 * Builds jointed creature models out of simple painted shapes. A build fills a list of parts with
 * fixed numbers and loops, hands it to a joint, and hangs further joints below that one, so
 * turning a joint carries whatever sits under it. Positions are relative to the joint they are
 * given to, with +z forward, and turns are in degrees. The joints that motions need come back as
 * plain pointers in `Parts`. Parents must be made before their children, since a child's joint
 * takes the parent's pointer.
 */
#include "games/scp/anomalies/Beasts.h"

#include <tuple>

#include "games/scp/anomalies/ModelMaker.h"

namespace Zuvo::Games::Scp
{

namespace
{

/// A row of teeth or claws along x.
void AddRow(PartList& to, Paint look, int count, const Vec3& from, float apart, const Vec3& size, const Vec3& turn)
{
    // `from` is the first spike, not the middle, so a caller centres a row by starting at minus
    // half its span: 5 spikes 0.03 apart start at x = -0.06 and end at 0.06. A count of zero adds
    // nothing.
    for (int i = 0; i < count; ++i)
        to.push_back(Part::Spike(look, from + Right * (apart * static_cast<float>(i)), size, turn));
}

}

// Everything but the body hangs from the body joint, so moving `Body` takes the head and the
// sixteen legs with it.
JumperModel::Parts JumperModel::Build(Object& parent)
{
    constexpr Paint Shell{0x6A6156, 0.45f}, Dark{0x3A352E, 0.3f}, Seam{0x120A08}, Eyes{0xFFCF6B};
    ModelMaker make(parent, "Jumper", true);
    Parts p{};
    p.Root = make.Root;
    PartList body;
    // Segments sit 0.22 apart but are 0.25 long, so neighbours overlap and no gap shows. Their
    // centres run from z = 0.72 to -0.82.
    for (int i = 0; i < 8; ++i)
    {
        // Widest around the third and fourth segments: 0.225 at the front, 0.261 for i = 2 and 3,
        // then down to 0.189 at the last.
        const float along = static_cast<float>(i), width = 0.27f - 0.018f * std::abs(along - 2.5f);
        body.push_back({i % 2 ? Dark : Shell,
                        {0, 0.015f * static_cast<float>(i % 2), 0.72f - 0.22f * along},
                        {width, 0.18, 0.25},
                        {6, 0, 0},
                        0.25f});
        body.push_back(Part::Spike(Dark, {0, 0.07, 0.7f - 0.22f * along}, {0.06, 0.13, 0.07}, {-35, 0, 0}));
    }
    for (const float side : {-1.0f, 1.0f})
        body.push_back(Part::Spike(Dark, {0.05f * side, 0, -0.92}, {0.04, 0.42, 0.04}, {-75, 14 * side, 0}));
    p.Body = make.Joint(make.Root, "Body", {0, 0.55, 0}, body);

    // The dark seam lies between the upper and lower shell and is narrower than both, so it reads
    // as the line of a closed mouth. This head has no separate jaw joint.
    PartList head{{Shell, {0, 0.03, 0.11}, {0.2, 0.11, 0.28}, {8, 0, 0}, 0.3f},
                  {Shell, {0, -0.05, 0.1}, {0.18, 0.06, 0.26}, {-6, 0, 0}},
                  {Seam, {0, -0.015, 0.13}, {0.17, 0.04, 0.24}}};
    AddRow(head, {0xD8CFBC, 0.5f}, 5, {-0.06, 0.0, 0.235}, 0.03f, {0.016, 0.045, 0.016}, {180, 0, 0});
    for (const float side : {-1.0f, 1.0f})
    {
        // Each eye further back is also higher and nearer the middle, to follow the curve of the
        // head: x goes 0.075, 0.063, 0.051 while y goes 0.065, 0.077, 0.089.
        for (int i = 0; i < 3; ++i)
            head.push_back(Part::Ball(Eyes,
                                      {(0.075f - 0.012f * static_cast<float>(i)) * side, 0.065f + 0.012f * static_cast<float>(i),
                                       0.2f - 0.055f * static_cast<float>(i)},
                                      {0.026, 0.026, 0.026}));
        // The yaw is opposite in sign to the side, so the two forward spikes turn their tips
        // toward each other.
        head.push_back(Part::Spike(Dark, {0.08f * side, -0.03, 0.2}, {0.04, 0.2, 0.04}, {80, -24 * side, 0}));
    }
    p.Head = make.Joint(p.Body, "Head", {0, 0.02, 0.85}, head);

    for (size_t i = 0; i < p.Legs.size(); ++i)
    {
        // Even indices are left and odd ones right, which is the order `Legs` promises.
        const float side = i % 2 ? 1.0f : -1.0f;
        // The integer division `i / 2` gives both legs of a pair the same z. The joint's roll adds
        // to that of the lower leg: 143 + 55 = 198 on the right and 217 - 55 = 162 on the left, 18
        // degrees either side of straight down. Change one of the two angles and the foot moves
        // with it.
        p.Legs[i] = make.Joint(p.Body, "Leg", {0.12f * side, 0, 0.72f - 0.2f * static_cast<float>(i / 2)},
                               {{Dark, {0.22f * side, 0, 0}, {0.46, 0.045, 0.05}},
                                Part::Ball(Shell, {0.45f * side, 0, 0}, {0.065, 0.065, 0.065}),
                                Part::Spike(Dark, {0.45f * side, 0.0, 0}, {0.07, 1.0, 0.07}, {0, 0, 180 - 37 * side})},
                               {0, 0, 55 * side});
    }
    return p;
}

// Head, tail and scars hang from the body, but the legs hang from the root. Moving `Body`
// therefore leaves the feet where they are, and a motion that wants the legs to follow has to move
// them itself or move `Root`.
ReptileModel::Parts ReptileModel::Build(Object& parent)
{
    constexpr Paint Hide{0x4A492E, 0.25f}, Belly{0x6E6A45, 0.15f}, Plate{0x2F2D1B, 0.35f}, Scar{0x9A4F48, 0.5f},
        Tooth{0xD8D2BC, 0.4f}, Eye{0xFFB52A}, Maw{0x2A0605};
    ModelMaker make(parent, "Reptile", true);
    Parts p{};
    p.Root = make.Root;
    PartList body{{Hide, {0, 0.05, 0.45}, {1.05, 0.8, 1.05}, {-4, 0, 0}, 0.3f},
                  {Belly, {0, -0.3, 0.1}, {0.86, 0.24, 1.6}},
                  {Hide, {0, 0, -0.45}, {0.9, 0.7, 1.05}, {5, 0, 0}, 0.3f}};
    // Seven plates run down the spine from z = 0.8 to -0.94. The tallest, 0.4, is the third, and
    // the last has shrunk to 0.28.
    for (int i = 0; i < 7; ++i)
    {
        const float along = static_cast<float>(i), z = 0.8f - 0.29f * along;
        body.push_back(
            Part::Spike(Plate, {0, 0.36f - 0.015f * along, z}, {0.22, 0.4f - 0.03f * std::abs(along - 2.0f), 0.26}, {-24, 0, 0}));
        // A smaller plate goes on either flank, 0.08 behind the central one and rolled outward by
        // its side's sign.
        for (const float side : {-1.0f, 1.0f})
            body.push_back(
                Part::Spike(Plate, {0.31f * side, 0.28f - 0.015f * along, z - 0.08f}, {0.16, 0.22, 0.2}, {-24, 0, -30 * side}));
    }
    p.Body = make.Joint(make.Root, "Body", {0, 0.95, 0}, body);
    p.Scars = {
        make.Joint(p.Body, "Scar", {0.45, 0.1, 0.3},
                   {{Scar, Zero, {0.12, 0.4, 0.1}, {35, 0, 14}}, {Scar, {0, 0, 0.2}, {0.12, 0.36, 0.08}, {30, 0, 14}}}),
        make.Joint(p.Body, "Scar", {-0.4, -0.05, -0.3},
                   {{Scar, Zero, {0.1, 0.3, 0.1}, {-40, 0, -10}}, {Scar, {0, 0.05, -0.2}, {0.1, 0.4, 0.07}, {-35, 0, -10}}}),
        make.Joint(p.Body, "Scar", {0.2, 0.33, -0.6},
                   {{Scar, Zero, {0.36, 0.06, 0.1}, {0, 30, -12}}, {Scar, {0, 0, 0.16}, {0.3, 0.06, 0.08}, {0, 24, -12}}})};
    // Must come after `Scars` is filled: until then its pointers are null from `Parts p{}`, and
    // the call goes through each of them.
    ShowDoses(p, 0);

    PartList head{{Hide, {0, -0.02, 0.12}, {0.7, 0.6, 0.5}, {}, 0.2f},
                  {Hide, {0, 0.1, 0.55}, {0.62, 0.42, 0.62}, {4, 0, 0}, 0.3f},
                  {Hide, {0, 0.04, 1.0}, {0.44, 0.27, 0.5}, {8, 0, 0}, 0.3f},
                  {Maw, {0, -0.12, 0.75}, {0.42, 0.05, 0.7}}};
    for (const float side : {-1.0f, 1.0f})
    {
        head.push_back({Plate, {0.2f * side, 0.3, 0.7}, {0.2, 0.09, 0.34}, {14, 0, 16 * side}});
        head.push_back({Eye, {0.23f * side, 0.215, 0.8}, {0.09, 0.06, 0.1}, {0, 18 * side, 0}});
        // The pupil has the eye's yaw and sits at z = 0.853, just where the eye's front face ends
        // (0.8 + 0.05), so it shows on the surface instead of being buried in the eye.
        head.push_back({Maw, {0.24f * side, 0.215, 0.853}, {0.016, 0.062, 0.02}, {0, 18 * side, 0}});
        head.push_back(Part::Spike(Plate, {0.24f * side, 0.28, 0.4}, {0.14, 0.34, 0.14}, {-62, 18 * side, 0}));
        head.push_back({Plate, {0.08f * side, 0.16, 1.2}, {0.07, 0.05, 0.07}});
        // The side teeth close in as the snout narrows, from x = 0.24 at z = 0.6 to 0.168 at z =
        // 1.12. A turn of 180 makes a spike point down.
        for (int i = 0; i < 5; ++i)
            head.push_back(
                Part::Spike(Tooth, {(0.24f - 0.018f * static_cast<float>(i)) * side, -0.06, 0.6f + 0.13f * static_cast<float>(i)},
                            {0.055, 0.12, 0.06}, {180, 0, 0}));
    }
    AddRow(head, Tooth, 4, {-0.12, -0.06, 1.2}, 0.08f, {0.05, 0.14, 0.05}, {180, 0, 0});
    p.Head = make.Joint(p.Body, "Head", {0, 0.15, 0.95}, head);
    PartList jaw{{Belly, {0, -0.08, 0.4}, {0.48, 0.15, 0.84}, {}, -0.15f}, {Maw, {0, 0.0, 0.42}, {0.38, 0.03, 0.72}}};
    AddRow(jaw, Tooth, 5, {-0.15, 0, 0.76}, 0.075f, {0.045, 0.11, 0.045}, Zero);
    // The jaw joint is 0.4 ahead of the head's origin, so these teeth stand at z = 0.66, 0.79,
    // 0.92 and 1.05 in head space. That is about midway between the upper ones at 0.60, 0.73,
    // 0.86, 0.99 and 1.12, and they mesh when the mouth shuts. Shift one set and the other must
    // follow.
    for (const float side : {-1.0f, 1.0f})
        for (int i = 0; i < 4; ++i)
            jaw.push_back(Part::Spike(Tooth, {0.2f * side, 0, 0.26f + 0.13f * static_cast<float>(i)}, {0.045, 0.1, 0.05}));
    // The jaw's parts reach forward from its joint, so pitching the joint swings the mouth open
    // from its back end.
    p.Jaw = make.Joint(p.Head, "Jaw", {0, -0.15, 0.4}, jaw);

    // In root space, and in the order front left, front right, hind left, hind right that `Legs`
    // keeps.
    constexpr Vec3 Hips[] = {{-0.5f, 0.85f, 0.6f}, {0.5f, 0.85f, 0.6f}, {-0.48f, 0.85f, -0.6f}, {0.48f, 0.85f, -0.6f}};
    for (size_t i = 0; i < p.Legs.size(); ++i)
    {
        // The hip's x serves as both side and scale for the leg below it. For 0.5 the foot lies
        // 0.2 further out and the thigh rolls 10 degrees; a negative x mirrors both.
        const float x = Hips[i].x;
        PartList leg{{Hide, {0.22f * x, -0.2, 0}, {0.32, 0.58, 0.4}, {-8, 0, 20 * x}, -0.25f},
                     {Hide, {0.4f * x, -0.6, 0.08}, {0.22, 0.46, 0.25}, {6, 0, 0}},
                     {Plate, {0.4f * x, -0.81, 0.18}, {0.32, 0.09, 0.4}}};
        AddRow(leg, Tooth, 3, {0.4f * x - 0.1f, -0.81, 0.34}, 0.1f, {0.07, 0.17, 0.07}, {98, 0, 0});
        p.Legs[i] = make.Joint(make.Root, i % 2 ? "LegR" : "LegL", Hips[i], leg);
    }
    // `on` is the joint the next tail piece hangs from. It starts at the body and moves to each
    // new piece, so bending one bends everything behind it.
    Object* on = p.Body;
    for (size_t k = 0; k < p.Tail.size(); ++k)
    {
        // Widths are 0.54, 0.39 and 0.24. The step suits three pieces; a fifth would come out
        // negative.
        const float width = 0.54f - 0.15f * static_cast<float>(k);
        PartList tail{{Hide, {0, 0, -0.35}, {width, 0.8f * width, 0.8}, {0, 0, 0}, 0.25f}};
        for (int i = 0; i < 3; ++i)
            tail.push_back(Part::Spike(Plate, {0, 0.34f * width, -0.12f - 0.24f * static_cast<float>(i)},
                                       {0.13, 0.3f * width + 0.08f, 0.18}, {-34, 0, 0}));
        // Only the last piece gets the pointed tip. The 2 is tied to the length of `Tail` and has
        // to change along with it.
        if (k == 2)
            tail.push_back(Part::Spike(Hide, {0, 0, -0.7}, {0.2, 0.5, 0.2}, {-90, 0, 0}));
        // The first piece starts at the rump and the others 0.7 behind the one before. Each box
        // reaches from 0.05 ahead of its joint to 0.75 behind, so neighbours overlap by 0.1 at
        // rest.
        on = p.Tail[k] = make.Joint(on, "Tail", k == 0 ? Vec3(0, -0.05f, -0.95f) : Vec3(0, 0, -0.7f), tail);
    }
    return p;
}

// Sets the whole state afresh, so it can be called in any order and with a lower count than
// before. The first `doses` scars show and the rest hide: 2 shows two of three, zero or less shows
// none, and 3 or more shows them all.
void ReptileModel::ShowDoses(const Parts& reptile, int doses)
{
    for (int i = 0; Object * scar : reptile.Scars)
        scar->SetActive(i++ < doses);
}

ProwlerModel::Parts ProwlerModel::Build(Object& parent)
{
    constexpr Paint Hide{0x54402E, 0.08f}, Mane{0x77593E, 0.06f}, Dark{0x241B15, 0.2f}, Claw{0xC9C0A8, 0.4f}, Eye{0xF7EBA4},
        Maw{0x2B0B07};
    // An angle in radians, as `std::sin` takes it, about 137.5 degrees. Its multiples scatter the
    // tufts without an evident repeat, and without random numbers, so each build looks the same.
    constexpr float Golden = 2.39996f;
    ModelMaker make(parent, "Prowler", true);
    Parts p{};
    p.Root = make.Root;
    // Hair lies a little askew
    const auto shag = [](Paint look, const Vec3& at, const Vec3& size, float tilt) {
        // One tilt drives all three turns: 10 gives a pitch of 10, a yaw of 6 and a roll of -4.
        return Part{look, at, size, {tilt, 0.6f * tilt, -0.4f * tilt}, -0.35f};
    };

    PartList body{{Hide, {0, -0.05, -0.48}, {0.82, 0.74, 0.95}, {6, 0, 0}, 0.2f},
                  {Hide, {0, 0.12, 0.38}, {1.04, 0.92, 0.95}, {-6, 0, 0}, 0.2f},
                  {Mane, {0, 0.55, 0.3}, {0.78, 0.4, 0.7}, {-10, 0, 0}, 0.35f},
                  {Dark, {0, -0.38, -0.05}, {0.7, 0.14, 1.3}}};
    // Tufts alternate between the flanks from z = -0.85 to 0.75. The divisor 21 is the count less
    // one, which puts the last tuft exactly at the end, so change the two together.
    for (int i = 0; i < 22; ++i)
    {
        const float at = static_cast<float>(i), side = i % 2 ? -1.0f : 1.0f, turn = Golden * at;
        // The sines keep the tufts within bounds: x 0.41 to 0.51 from the middle, y -0.02 to 0.48,
        // length 0.34 to 0.46 and tilt 6 to 30 degrees. Every third tuft, from the first, takes
        // the hide's colour.
        body.push_back(shag(
            i % 3 ? Mane : Hide,
            {side * (0.46f + 0.05f * std::sin(3 * turn)), -0.02f + 0.5f * std::abs(std::sin(turn)), -0.85f + 1.6f * at / 21.0f},
            {0.13, 0.34f + 0.12f * std::abs(std::cos(turn)), 0.2}, 18.0f + 12.0f * std::sin(turn)));
    }
    // The ridge of hair falls from y = 0.66 at the shoulders to 0.31 at the rump, stepping left
    // and right of the middle so that it looks ragged.
    for (int i = 0; i < 8; ++i)
        body.push_back(
            Part::Spike(Mane, {i % 2 ? -0.06 : 0.06, 0.66f - 0.05f * static_cast<float>(i), 0.62f - 0.2f * static_cast<float>(i)},
                        {0.3, 0.34, 0.32}, {-48, i % 2 ? 8 : -8, 0}));
    p.Body = make.Joint(make.Root, "Body", {0, 1, 0}, body);

    PartList head{
        {Hide, {0, -0.02, 0.02}, {0.62, 0.58, 0.38}},      {Hide, {0, 0.07, 0.27}, {0.5, 0.42, 0.5}, {}, 0.25f},
        shag(Mane, {0, 0.24, 0.0}, {0.74, 0.34, 0.3}, 10), {Hide, {0, -0.03, 0.56}, {0.33, 0.23, 0.36}, {6, 0, 0}, 0.25f},
        {Dark, {0, 0.06, 0.73}, {0.15, 0.09, 0.07}},       {Maw, {0, -0.14, 0.5}, {0.28, 0.05, 0.36}},
        shag(Mane, {0, -0.3, 0.14}, {0.5, 0.3, 0.3}, 9)};
    for (const float side : {-1.0f, 1.0f})
    {
        head.push_back({Mane, {0.13f * side, 0.235, 0.46}, {0.24, 0.07, 0.16}, {10, 0, 14 * side}});
        head.push_back(Part::Spike(Mane, {0.2f * side, 0.26, 0.14}, {0.17, 0.24, 0.1}, {-16, 0, -24 * side}));
        head.push_back({Mane, {0.3f * side, -0.05, 0.24}, {0.16, 0.42, 0.32}, {14, 10 * side, 14 * side}, -0.5f});
        // Socket, eye and pupil are stacked by depth. Their fronts lie at z = 0.53, 0.545 and
        // 0.55, so each stays visible on top of the one before; moving one alone can bury another.
        head.push_back({Dark, {0.14f * side, 0.145, 0.5}, {0.13, 0.09, 0.06}});
        head.push_back(Part::Ball(Eye, {0.14f * side, 0.145, 0.53}, {0.085, 0.055, 0.03}));
        head.push_back({Maw, {0.135f * side, 0.145, 0.545}, {0.014, 0.044, 0.01}});
        head.push_back(Part::Spike(Claw, {0.11f * side, -0.1, 0.68}, {0.05, 0.17, 0.05}, {180, 0, 0}));
    }
    AddRow(head, Claw, 4, {-0.06, -0.11, 0.71}, 0.04f, {0.03, 0.07, 0.03}, {180, 0, 0});
    p.Head = make.Joint(p.Body, "Head", {0, 0.28, 0.9}, head);
    PartList jaw{{Hide, {0, -0.05, 0.17}, {0.29, 0.1, 0.36}, {}, -0.2f},
                 {Maw, {0, 0.0, 0.17}, {0.22, 0.02, 0.3}},
                 Part::Spike(Mane, {0, -0.06, 0.2}, {0.2, 0.24, 0.2}, {200, 0, 0})};
    AddRow(jaw, Claw, 4, {-0.105, 0, 0.31}, 0.07f, {0.04, 0.1, 0.04}, Zero);
    p.Jaw = make.Joint(p.Head, "Jaw", {0, -0.16, 0.36}, jaw);

    // Root space again, in the order of the reptile's legs. The front hips are 0.1 higher than the
    // hind ones.
    constexpr Vec3 Hips[] = {{-0.42f, 1.05f, 0.55f}, {0.42f, 1.05f, 0.55f}, {-0.36f, 0.95f, -0.62f}, {0.36f, 0.95f, -0.62f}};
    for (size_t i = 0; i < p.Legs.size(); ++i)
    {
        const bool front = i < 2;
        // `sole` makes up for the unequal hips. A front foot's centre ends at 1.05 - 0.98 = 0.07
        // and a hind one's at 0.95 - 0.89 = 0.06, which with a foot 0.13 thick puts both
        // undersides within 0.005 of the root's level.
        const float side = i % 2 ? 1.0f : -1.0f, thick = front ? 1.0f : 0.86f, sole = front ? -0.98f : -0.89f;
        PartList leg{{Hide, {0, -0.27, 0}, {0.32f * thick, 0.62, 0.38f * thick}, {}, -0.2f},
                     shag(Mane, {0.13f * side, -0.34, -0.05}, {0.1, 0.5, 0.26}, 8),
                     shag(Mane, {0.02f * side, -0.56, -0.12}, {0.2, 0.34, 0.12}, 10),
                     {Hide, {0, -0.72, 0.04}, {0.24f * thick, front ? 0.5 : 0.42, 0.26f * thick}},
                     {Dark, {0, sole, 0.1}, {0.34f * thick, 0.13, 0.4}, {}, 0.15f}};
        // Start and spacing both scale with `thick`, so the four claws stay centred on thinner
        // hind feet too.
        AddRow(leg, Claw, 4, {-0.12f * thick, sole - 0.02f, 0.26}, 0.08f * thick, {0.05, 0.17, 0.05}, {100, 0, 0});
        p.Legs[i] = make.Joint(make.Root, i % 2 ? "LegR" : "LegL", Hips[i], leg);
    }
    return p;
}

// Unlike the reptile's and the prowler's, these legs hang from the body, so raising or tilting
// `Body` lifts the feet as well.
VoicesModel::Parts VoicesModel::Build(Object& parent)
{
    constexpr Paint Hide{0xA8352B, 0.45f}, Dark{0x6A1F18, 0.4f}, Spine{0x3A120E, 0.3f}, Maw{0x1A0606, 0.2f},
        Tooth{0xEDE0CC, 0.5f};
    ModelMaker make(parent, "Voices", true);
    Parts p{};
    p.Root = make.Root;
    PartList body{{Hide, {0, 0.02, 0.32}, {0.52, 0.46, 0.74}, {-6, 0, 0}, 0.2f},
                  {Hide, {0, -0.02, -0.32}, {0.42, 0.36, 0.74}, {6, 0, 0}, 0.2f},
                  {Dark, {0, -0.2, 0.05}, {0.36, 0.1, 1.1}},
                  {Hide, {0, 0.1, 0.68}, {0.34, 0.34, 0.3}}};
    // Nine spines from z = -0.62 to 0.66, with the odd ones half as tall again, which gives the
    // back a jagged outline.
    for (int i = 0; i < 9; ++i)
        body.push_back(Part::Spike(Spine, {0, 0.18f + 0.01f * static_cast<float>(i), -0.62f + 0.16f * static_cast<float>(i)},
                                   {0.07, i % 2 ? 0.36 : 0.24, 0.1}, {-28, 0, 0}));
    p.Body = make.Joint(make.Root, "Body", {0, 0.95, 0}, body);
    for (size_t i = 0; i < p.Legs.size(); ++i)
    {
        const float side = i % 2 ? 1.0f : -1.0f;
        const bool front = i < 2;
        // Hind legs bend as a dog's do
        PartList leg{{Hide, {0, -0.2, front ? 0.0 : 0.04}, {0.16, 0.46, 0.22}, {front ? 4 : -14, 0, 0}, -0.3f},
                     {Hide, {0, -0.56, front ? 0.0 : -0.02}, {0.1, 0.46, 0.12}, {front ? -4 : 14, 0, 0}},
                     {Dark, {0, -0.78, 0.05}, {0.16, 0.09, 0.24}}};
        AddRow(leg, Tooth, 3, {-0.05, -0.79, 0.14}, 0.05f, {0.034, 0.14, 0.034}, {100, 0, 0});
        // At rest the sole comes to 0.95 - 0.12 - 0.78 - 0.045 = 0.005 above the root, so body
        // height, hip offset and foot position depend on one another.
        p.Legs[i] = make.Joint(p.Body, "Leg", {0.22f * side, -0.12, front ? 0.5 : -0.5}, leg);
    }
    // No eyes: it hears
    PartList head{{Hide, {0, 0.07, 0.16}, {0.34, 0.26, 0.38}, {}, 0.15f},
                  {Hide, {0, 0.06, 0.48}, {0.28, 0.17, 0.42}, {5, 0, 0}, 0.2f},
                  {Maw, {0, -0.03, 0.34}, {0.25, 0.08, 0.6}},
                  {Dark, {0, 0.17, 0.26}, {0.1, 0.05, 0.5}, {4, 0, 0}}};
    for (const float side : {-1.0f, 1.0f})
        for (int i = 0; i < 7; ++i)
            head.push_back(Part::Spike(Tooth, {0.12f * side, 0.0, 0.14f + 0.085f * static_cast<float>(i)},
                                       {0.032, i % 2 ? 0.13 : 0.09, 0.036}, {180, 0, 0}));
    AddRow(head, Tooth, 4, {-0.075, 0.01, 0.675}, 0.05f, {0.034, 0.14, 0.034}, {180, 0, 0});
    p.Head = make.Joint(p.Body, "Head", {0, 0.08, 0.72}, head);
    PartList jaw{{Dark, {0, -0.05, 0.28}, {0.25, 0.08, 0.58}, {}, -0.2f}};
    // In head space the lower teeth begin at z = 0.06 + 0.12 = 0.18 and the upper ones at 0.14,
    // with both 0.085 apart. They fall between each other, and slightly further in.
    for (const float side : {-1.0f, 1.0f})
        for (int i = 0; i < 6; ++i)
            jaw.push_back(Part::Spike(Tooth, {0.1f * side, -0.03, 0.12f + 0.085f * static_cast<float>(i)}, {0.03, 0.1, 0.034}));
    p.Jaw = make.Joint(p.Head, "Jaw", {0, -0.08, 0.06}, jaw);
    p.Tail =
        make.Joint(p.Body, "Tail", {0, 0.05, -0.66},
                   {{Hide, {0, 0, -0.2}, {0.14, 0.14, 0.44}}, Part::Spike(Dark, {0, 0, -0.36}, {0.12, 0.6, 0.12}, {-92, 0, 0})});
    return p;
}

PotlingModel::Parts PotlingModel::Build(Object& parent)
{
    constexpr Paint Skin{0xB5633F, 0.2f}, Dark{0x140D0A, 0.4f}, Eyes{0xFFB547}, Tooth{0xF0E4CC, 0.4f};
    ModelMaker make(parent, "Scp019-2");
    PartList body{{Skin, {0, 0.19, -0.01}, {0.2, 0.11, 0.15}},
                  {Skin, {0, 0.3, 0.02}, {0.25, 0.2, 0.18}, {18, 0, 0}, -0.2f},
                  {Dark, {0, 0.34, -0.07}, {0.18, 0.022, 0.03}, {18, 0, 0}},
                  {Dark, {0, 0.28, -0.082}, {0.16, 0.022, 0.03}, {18, 0, 0}},
                  {Dark, {0, 0.3, -0.078}, {0.026, 0.15, 0.032}, {18, 0, 0}}};
    for (const float side : {-1.0f, 1.0f})
    {
        body.push_back({Skin, {0.065f * side, 0.085, 0}, {0.075, 0.17, 0.085}, {-15, 0, 0}});
        body.push_back({Skin, {0.065f * side, 0.017, 0.045}, {0.085, 0.034, 0.14}});
    }
    // The body joint lies at the root's origin, level with the undersides of the feet (0.017 less
    // half of 0.034), so tilting it pivots the imp about the ground and not about its waist.
    Object* const imp = make.Joint(make.Root, "Body", Zero, body);
    PartList head{{Skin, {0, 0.085, 0.02}, {0.23, 0.18, 0.19}, {}, 0.12f},
                  {Skin, {0, 0.04, 0.12}, {0.14, 0.08, 0.08}},
                  {Dark, {0, 0.018, 0.15}, {0.12, 0.03, 0.03}}};
    for (const float side : {-1.0f, 1.0f})
    {
        head.push_back(Part::Spike(Skin, {0.09f * side, 0.13, 0}, {0.09, 0.24, 0.05}, {0, 0, -34 * side}));
        // The inner ear is a smaller spike with the same roll, set 0.018 forward so that it shows
        // in front of the outer one.
        head.push_back(Part::Spike(Dark, {0.1f * side, 0.15, 0.018}, {0.045, 0.15, 0.02}, {0, 0, -34 * side}));
        head.push_back(Part::Ball(Eyes, {0.055f * side, 0.105, 0.112}, {0.07, 0.056, 0.026}));
        head.push_back({Dark, {0.052f * side, 0.105, 0.125}, {0.01, 0.038, 0.006}});
    }
    AddRow(head, Tooth, 4, {-0.04, 0.034, 0.165}, 0.0266f, {0.017, 0.03, 0.012}, {180, 0, 0});
    Object* const face = make.Joint(imp, "Head", {0, 0.38, 0.06}, head);
    PartList arm{{Skin, {0, -0.12, 0}, {0.05, 0.25, 0.05}, {}, -0.15f}, {Skin, {0, -0.255, 0.02}, {0.065, 0.05, 0.065}}};
    AddRow(arm, Dark, 3, {-0.02, -0.27, 0.035}, 0.02f, {0.018, 0.07, 0.018}, {160, 0, 0});
    // Takes the left shoulder's position and one list of parts for both arms. The arm hangs down
    // from its joint, so it swings from the shoulder.
    const auto [left, right] = make.Pair(imp, "Arm", {-0.135, 0.34, 0.05}, arm);
    // Filled by position, so this must match the order of the fields in `Parts`. They are all
    // `Object*`, and the compiler would accept two of them swapped.
    return {make.Root, imp, face, left, right};
}

BeeModel::Parts BeeModel::Build(Object& parent)
{
    constexpr Paint Yellow{0xE8B52A}, Dark{0x15120E, 0.4f}, Wing{0xC9D4DC, 0.8f}, Eye{0xFF4A3A};
    ModelMaker make(parent, "Bee");
    // The stripes are thin boxes about as wide as the round abdomen, so they break through its
    // surface as dark bands.
    PartList body{Part::Ball(Yellow, {0, 0, 0.025}, {0.052, 0.05, 0.05}),
                  Part::Ball(Yellow, {0, 0, -0.045}, {0.058, 0.054, 0.1}),
                  {Dark, {0, 0, -0.06}, {0.056, 0.052, 0.016}},
                  {Dark, {0, 0, -0.026}, {0.058, 0.054, 0.014}},
                  {Dark, {0, 0.005, 0.065}, {0.042, 0.04, 0.034}},
                  Part::Spike(Dark, {0, -0.004, -0.09}, {0.012, 0.045, 0.012}, {-90, 0, 0})};
    for (const float side : {-1.0f, 1.0f})
    {
        body.push_back(Part::Ball(Eye, {0.017f * side, 0.012, 0.077}, {0.018, 0.02, 0.016}));
        body.push_back(Part::Spike(Dark, {0.01f * side, 0.02, 0.078}, {0.005, 0.035, 0.005}, {50, 20 * side, 0}));
    }
    // The root is at the bee's middle here, not under its feet as with the walkers.
    Object* const bee = make.Joint(make.Root, "Body", Zero, body);
    // The wing is drawn for the left side, reaching from x = 0.003 to -0.087, so its joint lies at
    // the inner edge and a turn there flaps it.
    const auto [left, right] =
        make.Pair(bee, "Wing", {-0.012, 0.03, 0.01}, {Part::Ball(Wing, {-0.042, 0.004, -0.005}, {0.09, 0.005, 0.045})});
    return {make.Root, bee, left, right};
}

}
