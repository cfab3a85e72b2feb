/*
 * Builds five props, a sculpture, a pair of eyes, a burning figure, a computer and a car, out of
 * lists of coloured boxes, balls, discs and spikes. Each Build opens a ModelMaker below the
 * parent, fills part lists and turns them into joints under the root or under another joint. It
 * returns the root alone, or a Parts of pointers through which callers move, hide or repaint
 * pieces later. The computer and the car finish by calling their own switch, which repaints
 * through Show and therefore needs those pointers set first.
 */
#include "games/scp/anomalies/Things.h"

#include <tuple>

#include "games/scp/anomalies/ModelMaker.h"

namespace Zuvo::Games::Scp
{

namespace
{

// The lamp gets a child object of its own, so it can be placed and turned apart from its parent.
// The kind of light is left as it comes: the car makes its lamp a spot afterwards, through the
// returned reference.
Light& AddLamp(Object& parent, const char* name, const Vec3& at, uint32_t tint, float range, float intensity)
{
    Object& place = parent.AddChild(name);
    place.SetLocalPosition(at);
    auto& light = place.Add<Light>();
    light.Tint = Color::Hex(tint);
    light.Range = range;
    light.Intensity = intensity;
    return light;
}

// Repaints only the first material slot, so the renderer must have at least one. The write is
// skipped when that surface is already in place, which makes repeated calls with the same look
// cheap.
void Show(MeshRenderer& renderer, Paint look)
{
    if (renderer.Materials.front() != look.Surface())
        renderer.Materials.front() = look.Surface();
}

}

// The pose lies in the joint turns given here, such as the head's tilt of {10, 6, 16}. The joints
// are not handed out, only the root is.
Object& SculptureModel::Build(Object& parent)
{
    constexpr Paint Concrete{0x9A958B, 0.04f}, Old{0x6B6761, 0.04f}, Rebar{0x7A3F22, 0.2f}, Red{0xC0271E, 0.35f},
        Green{0x3E8E3A, 0.35f}, Hole{0x0C0A09, 0.1f};
    ModelMaker make(parent, "Sculpture", true);
    // Boxes are placed by their centres. The green and red marks are centred at z 0.225 and 0.04
    // or 0.03 deep, so they reach 0.24 or more, just past the block's front at 0.23; moved back a
    // little they would sink into the concrete.
    make.Joint(make.Root, "Body", Zero,
               {{Old, {-0.15, 0.24, 0}, {0.27, 0.5, 0.32}, {0, 0, -3}, -0.15f},
                {Old, {0.16, 0.23, 0.02}, {0.27, 0.48, 0.32}, {0, 0, 4}, -0.15f},
                {Concrete, {0, 0.78, 0}, {0.62, 0.84, 0.46}, {}, 0.12f},
                {Concrete, {0.01, 1.27, 0.02}, {0.54, 0.5, 0.42}, {4, 0, -3}, 0.3f},
                {Old, {0.1, 0.9, 0.215}, {0.03, 0.5, 0.03}, {0, 0, 12}},
                {Old, {0.17, 0.7, 0.22}, {0.025, 0.2, 0.03}, {0, 0, -40}},
                {Green, {-0.04, 1.16, 0.225}, {0.34, 0.05, 0.04}, {0, 0, -14}},
                {Red, {0.12, 0.64, 0.225}, {0.05, 0.3, 0.03}, {0, 0, 20}}});
    // Stubs of arms that never came off the block, with fingers scratched into them
    PartList arm{{Concrete, {0, 0.02, 0}, {0.15, 0.72, 0.24}, {}, 0.25f}};
    // Adds to the same list that Pair reads on the next line, so the fingers have to come first.
    AddFingers(arm, Old, {0.0, -0.24, 0.04}, 3, 0.065f, {0.07, 0.2, 0.05});
    make.Pair(make.Root, "Arm", {-0.33, 0.98, 0.06}, arm, {-6, 0, 5});
    PartList head{Part::Ball(Concrete, Zero, {0.54, 0.62, 0.52}),
                  {Red, {0, -0.17, 0.2}, {0.2, 0.045, 0.06}, {-20, 0, 5}},
                  {Green, {-0.13, -0.13, 0.2}, {0.14, 0.03, 0.05}, {-10, 0, 30}}};
    // Each eye is a stack: a red ball, a smaller dark one and a pale speck, centred at z 0.205,
    // 0.22 and 0.252, so that the smaller ones show in front. Multiplying x and the roll by side
    // mirrors the whole set.
    for (const float side : {-1.0f, 1.0f})
    {
        head.push_back(Part::Ball(Red, {0.1f * side, 0.05, 0.205}, {0.19, 0.2, 0.08}));
        head.push_back(Part::Ball(Hole, {0.1f * side, 0.05, 0.22}, {0.135, 0.15, 0.08}));
        head.push_back(Part::Ball({0xF4EFE2}, {0.095f * side, 0.045, 0.252}, {0.03, 0.03, 0.02}));
        head.push_back({Red, {0.13f * side, -0.08, 0.21}, {0.025, 0.17, 0.04}, {-18, 0, 6 * side}});
    }
    make.Joint(make.Root, "Head", {0.03, 1.72, 0.08}, head, {10, 6, 16});
    // These rods hang from the root, not from the head, so turning the head joint would leave them
    // behind. The last one runs from about 1.9 to 2.2 and sticks out above the head.
    make.Joint(make.Root, "Rebar", Zero,
               {{Rebar, {-0.28, 1.5, -0.05}, {0.035, 0.5, 0.035}, {-10, 0, 35}},
                {Rebar, {0.26, 1.46, -0.1}, {0.035, 0.42, 0.035}, {-25, 0, -30}},
                {Rebar, {0.05, 1.2, -0.28}, {0.035, 0.035, 0.42}, {20, 10, 0}},
                {Rebar, {-0.04, 2.05, 0}, {0.03, 0.3, 0.03}, {0, 0, 20}}});
    return *make.Root;
}

// The origin lies midway between the eyes, not on the ground, so whoever places the model has to
// lift it to eye height.
Object& WoodsEyesModel::Build(Object& parent)
{
    constexpr Paint Iris{0xFFC928}, Pupil{0xFFF4C4}, Slit{0x1A0E02};
    ModelMaker make(parent, "Eyes");
    PartList eyes;
    for (const float side : {-1.0f, 1.0f})
    {
        eyes.push_back(Part::Ball(Iris, {0.17f * side, 0, 0}, {0.15, 0.1, 0.05}));
        // The tilt is written into the part just added, so this must directly follow its
        // push_back. The sign of side makes the two eyes slant in opposite ways.
        eyes.back().Turn.z = 12.0f * side;
        eyes.push_back(Part::Ball(Pupil, {0.17f * side, 0, 0.016}, {0.07, 0.07, 0.03}));
        eyes.push_back({Slit, {0.17f * side, 0, 0.03}, {0.014, 0.07, 0.01}});
    }
    make.Joint(make.Root, "Pair", Zero, eyes);
    AddLamp(*make.Root, "Glow", {0, 0, 0.4}, 0xFFB23A, 2.4f, 0.9f);
    return *make.Root;
}

// The fixed parts become one joint, while the six tongues get a joint each below Body, so they
// follow it and can still flicker on their own. The lamp hangs from the root and stays put when
// Body moves.
BurningModel::Parts BurningModel::Build(Object& parent)
{
    constexpr Paint Core{0xFFE27A}, Flame{0xFF8A1F}, Ember{0xE2361A}, Coal{0x3A0D06};
    ModelMaker make(parent, "Burning");
    BurningModel::Parts p{};
    p.Root = make.Root;
    // Hottest inside, red at its edges
    PartList body{{Flame, {0, 1.2, 0}, {0.5, 0.76, 0.3}, {}, -0.25f},
                  {Core, {0, 1.26, 0.06}, {0.3, 0.5, 0.24}, {}, -0.35f},
                  {Core, {0, 1.78, 0}, {0.28, 0.34, 0.28}, {}, 0.15f},
                  {Coal, {0, 1.69, 0.13}, {0.16, 0.06, 0.03}}};
    for (const float side : {-1.0f, 1.0f})
    {
        body.push_back({Flame, {0.13f * side, 0.46, 0}, {0.19, 0.92, 0.21}, {}, -0.5f});
        body.push_back({Core, {0.13f * side, 0.5, 0.05}, {0.07, 0.56, 0.14}, {}, -0.5f});
        body.push_back({Flame, {0.36f * side, 1.24, 0.05}, {0.13, 0.58, 0.14}, {-14, 0, 10 * side}, 0.25f});
        body.push_back({Core, {0.41f * side, 0.93, 0.12}, {0.1, 0.12, 0.12}});
        body.push_back({Coal, {0.068f * side, 1.82, 0.133}, {0.085, 0.06, 0.03}, {0, 0, 20 * side}});
        for (int i = 0; i < 3; ++i)
        {
            const float row = static_cast<float>(i);
            // Turned by 165 degrees, these point down like fingers, unlike the other flames. At z
            // 0.08, 0.125 and 0.17 they spread over the depth of the hand, which runs from 0.06 to
            // 0.18.
            body.push_back(Part::Spike(Flame, {0.41f * side, 0.9, 0.08f + 0.045f * row}, {0.045, 0.24, 0.045}, {165, 0, 0}));
            body.push_back(Part::Spike(i % 2 ? Flame : Ember, {(0.22f + 0.09f * row) * side, 1.46f - 0.16f * row, -0.1},
                                       {0.18, 0.5, 0.16}, {-10, 0, -20 * side}));
            body.push_back(Part::Spike(Ember, {(0.12f + 0.06f * row) * side, 0.24f + 0.2f * row, -0.06}, {0.14, 0.36, 0.14},
                                       {-16, 0, -24 * side}));
        }
    }
    p.Body = make.Joint(make.Root, "Body", Zero, body);
    for (size_t i = 0; i < p.Tongues.size(); ++i)    // a crown around the back of the head
    {
        // Headings run from 70 to 290 degrees in steps of 44. That is centred on 180, straight
        // back, and leaves the face at heading 0 free.
        const float way = 70.0f + 44.0f * static_cast<float>(i);
        p.Tongues[i] = make.Joint(p.Body, "Tongue", HeadingVector(way) * 0.1f + Up * 1.84f,
                                  {Part::Spike(i % 2 ? Flame : Ember, Zero, {0.19, 1, 0.19}, {18, way, 0})});
        // A tongue is modelled one metre high and shortened by its joint, so a motion can set its
        // height through the y scale alone.
        p.Tongues[i]->SetLocalScale({1.0f, 0.45f, 1.0f});
    }
    p.Light = &AddLamp(*make.Root, "FireGlow", {0, 1.3, 0}, 0xFF8A2A, 7.0f, 2.0f);
    return p;
}

// Eyes, mouth, cross and cursor hang from Face, which can move or hide them together. Everything
// else that keeps still is in Desk, apart from the screen, which needs a renderer of its own to be
// repainted.
TerminalModel::Parts TerminalModel::Build(Object& parent)
{
    constexpr Paint Shell{0xC9B994, 0.25f}, Keys{0x4A4236, 0.2f}, Monitor{0x2A2A2C, 0.35f}, Cable{0x121212, 0.2f},
        Glyph{0x0D0F10}, Led{0xFF5A3C};
    ModelMaker make(parent, "Terminal");
    Parts p{};
    p.Root = make.Root;
    PartList desk{{Shell, {0, 0.85, -0.02}, {0.64, 0.14, 0.38}},
                  {Glyph, {0, 0.9, 0.172}, {0.6, 0.02, 0.01}},
                  {Monitor, {0, 1.12, -0.08}, {0.48, 0.42, 0.36}, {}, 0.06f},
                  {Shell, {-0.03, 1.13, 0.092}, {0.36, 0.3, 0.03}},
                  Part::Disc(Keys, {0.19, 1.02, 0.105}, {0.04, 0.015, 0.04}, {90, 0, 0}),
                  {Led, {0.19, 1.1, 0.1}, {0.016, 0.016, 0.01}},
                  {Cable, {-0.08, 1.42, -0.12}, {0.012, 0.26, 0.012}, {0, 0, 24}},
                  {Cable, {0.08, 1.42, -0.12}, {0.012, 0.26, 0.012}, {0, 0, -24}},
                  {Cable, {-0.2, 0.39, -0.3}, {0.025, 0.78, 0.025}},
                  {Cable, {0.12, 0.39, -0.32}, {0.025, 0.78, 0.025}}};
    // Keys are 0.044 wide at a spacing of 0.055, which leaves gaps of 0.011, and their columns run
    // from x -0.22 to 0.22. Their undersides at 0.917 sink slightly into the case, whose top is at
    // 0.92, so no slit shows.
    for (int row = 0; row < 3; ++row)
        for (int key = 0; key < 9; ++key)
            desk.push_back({Keys,
                            {-0.22f + 0.055f * static_cast<float>(key), 0.928, 0.02f + 0.05f * static_cast<float>(row)},
                            {0.044, 0.022, 0.038}});
    make.Joint(make.Root, "Desk", Zero, desk);
    // The screen's front lies at z 0.11. The features on Face, centred at 0.113 and 0.004 deep,
    // begin at 0.111 and so float a millimetre before it instead of flickering in the same plane.
    p.Screen = make.Joint(make.Root, "Screen", {-0.03, 1.13, 0.104}, {{Monitor, Zero, {0.32, 0.26, 0.012}}})->Get<MeshRenderer>();
    p.Face = make.Joint(make.Root, "Face", {-0.03, 1.13, 0.113});
    const PartList feature{{Glyph, Zero, One}};
    p.EyeL = make.Joint(p.Face, "Eye", {-0.07, 0.04, 0}, feature);
    p.EyeR = make.Joint(p.Face, "Eye", {0.07, 0.04, 0}, feature);
    p.Mouth = make.Joint(p.Face, "Mouth", {0, -0.06, 0}, feature);
    for (Object* eye : {p.EyeL, p.EyeR})
        eye->SetLocalScale({0.05, 0.05, 0.004});
    p.Mouth->SetLocalScale({0.14, 0.025, 0.004});
    // Unlike the eyes and the mouth, the cross and the cursor are modelled at their real size, so
    // their joints keep a scale of one.
    p.Cross = make.Joint(p.Face, "Cross", Zero,
                         {{Glyph, Zero, {0.3, 0.03, 0.004}, {0, 0, 38}}, {Glyph, Zero, {0.3, 0.03, 0.004}, {0, 0, -38}}});
    p.Cursor = make.Joint(p.Face, "Cursor", {-0.11, -0.08, 0}, {{Glyph, Zero, {0.03, 0.04, 0.004}}});
    p.Cross->SetActive(false);
    p.Cursor->SetActive(false);
    Switch(p, false);
    return p;
}

// Changes the screen's surface and nothing else; showing or hiding the face is up to the caller.
void TerminalModel::Switch(const Parts& terminal, bool on)
{
    Show(*terminal.Screen, on ? Paint{0xD3DCDF} : Paint{0x15181A, 0.7f});
}

// Door, lamps and beam hang from Body and sway with it. The wheels hang from the root, so they
// stay on the road while Body moves.
VolgaModel::Parts VolgaModel::Build(Object& parent)
{
    constexpr Paint Enamel{0x0E0E11, 0.85f}, Chrome{0xB8BEC6, 0.9f}, Glass{0x0E141A, 0.9f}, Curtain{0xD8D2C4, 0.1f},
        Tyre{0x111111, 0.2f}, Wall{0xE6E6E0, 0.3f}, Lamp{0xFFF6D8};
    ModelMaker make(parent, "Volga");
    Parts p{};
    p.Root = make.Root;
    PartList body{{Enamel, {0, 0.6, 0}, {1.8, 0.56, 4.7}, {}, 0.03f},
                  {Enamel, {0, 0.92, 1.58}, {1.5, 0.2, 1.6}, {2, 0, 0}, 0.2f},
                  {Enamel, {0, 0.92, -1.75}, {1.5, 0.2, 1.25}, {-3, 0, 0}, 0.2f},
                  {Enamel, {0, 1.2, -0.15}, {1.64, 0.66, 2.2}, {}, 0.2f},
                  {Glass, {0, 1.24, 0.865}, {1.36, 0.44, 0.05}, {-20, 0, 0}, 0.1f},
                  {Curtain, {0, 1.24, -1.165}, {1.3, 0.4, 0.05}, {20, 0, 0}, 0.1f},
                  {Chrome, {0, 0.38, 2.4}, {1.9, 0.12, 0.14}},
                  {Chrome, {0, 0.38, -2.4}, {1.9, 0.12, 0.14}},
                  {Chrome, {0, 1.04, 2.1}, {0.03, 0.12, 0.22}, {}, 0.5f},
                  {Chrome, {0, 0.64, 2.345}, {1.14, 0.34, 0.06}}};
    // Bars stand 0.12 apart from x -0.48 to 0.48. Their fronts at z 2.395 are 0.02 ahead of the
    // chrome plate behind them.
    for (int i = 0; i < 9; ++i)    // a grille like teeth
        body.push_back({Enamel, {-0.48f + 0.12f * static_cast<float>(i), 0.64, 2.37}, {0.05, 0.28, 0.05}});
    for (const float side : {-1.0f, 1.0f})
    {
        body.push_back({Chrome, {0.905f * side, 0.72, 0}, {0.03, 0.03, 4.4}});
        body.push_back({Glass, {0.765f * side, 1.24, 0.36}, {0.05, 0.4, 0.74}, {0, 0, 12 * side}});
        body.push_back(Part::Disc(Chrome, {0.64f * side, 0.7, 2.33}, {0.34, 0.03, 0.34}, {90, 0, 0}));
    }
    // Only the right rear window belongs to the body. Its left counterpart is part of BackDoor, so
    // that it swings along when the door opens.
    body.push_back({Curtain, {0.765, 1.24, -0.58}, {0.05, 0.4, 0.86}, {0, 0, 12}});
    p.Body = make.Joint(make.Root, "Body", Zero, body);
    // Makes both lamps of a pair one joint with one renderer, so a single repaint changes the two.
    // Multiplying by (side, 1, 1) mirrors only x. Body must exist by now, as the joint hangs from
    // it.
    const auto lamps = [&](const char* name, const Vec3& right, const Vec3& size)
    {
        PartList both;
        for (const float side : {-1.0f, 1.0f})
            both.push_back(Part::Disc(Lamp, right * Vec3(side, 1, 1), size, {90, 0, 0}));
        return make.Joint(p.Body, name, Zero, both)->Get<MeshRenderer>();
    };
    p.Heads = lamps("Headlights", {0.64, 0.7, 2.36}, {0.26, 0.02, 0.26});
    p.Tails = lamps("Taillights", {0.72, 0.74, -2.35}, {0.16, 0.02, 0.24});
    // The joint sits at the door's front edge and the panel reaches back from there, from z -0.01
    // to -1.03, so turning the joint about y swings the door as on a hinge.
    p.Door = make.Joint(p.Body, "BackDoor", {-0.91, 0, -0.05},
                        {{Enamel, {0, 0.62, -0.52}, {0.05, 0.6, 1.02}},
                         {Curtain, {0.14, 1.24, -0.53}, {0.05, 0.4, 0.86}, {0, 0, -12}},
                         {Chrome, {-0.03, 0.82, -0.9}, {0.03, 0.03, 0.16}}});
    // The order has to match the one promised for Wheels. The height of 0.34 is half the tyre's
    // 0.68, which sets the wheels on the ground.
    constexpr Vec3 Axles[] = {{-0.84f, 0.34f, 1.45f}, {-0.84f, 0.34f, -1.45f}, {0.84f, 0.34f, 1.45f}, {0.84f, 0.34f, -1.45f}};
    // The discs grow thicker as they get smaller, 0.11, 0.116 and 0.122, so each stands out 3 mm
    // from the larger one on both sides. The crossed bars make the rolling visible, which round
    // discs would not.
    for (size_t i = 0; i < p.Wheels.size(); ++i)
        p.Wheels[i] = make.Joint(make.Root, "Wheel", Axles[i],
                                 {Part::Disc(Tyre, Zero, {0.68, 0.11, 0.68}, {0, 0, 90}),
                                  Part::Disc(Wall, Zero, {0.5, 0.116, 0.5}, {0, 0, 90}),
                                  Part::Disc(Chrome, Zero, {0.3, 0.122, 0.3}, {0, 0, 90}),
                                  {Tyre, Zero, {0.25, 0.05, 0.24}},
                                  {Tyre, Zero, {0.25, 0.24, 0.05}}});
    p.Beam = &AddLamp(*p.Body, "Beam", {0, 0.75, 2.45}, 0xFFF2D4, 32.0f, 2.6f);
    p.Beam->Kind = LightKind::Spot;
    p.Beam->OuterAngle = 62.0f;
    p.Beam->InnerAngle = 34.0f;
    // Tips the beam down by 9 degrees. From a height of 0.75 its middle meets a level road about
    // 4.7 metres ahead.
    p.Beam->Owner().SetLocalRotation(Euler(9, 0, 0));
    Lights(p, true);
    return p;
}

// Repaints both pairs of lamps and switches the beam with them, so the look and the light cast
// agree. Build calls it last because it follows the pointers Heads, Tails and Beam.
void VolgaModel::Lights(const Parts& car, bool on)
{
    Show(*car.Heads, on ? Paint{0xFFF6D8} : Paint{0x3A3A36, 0.6f});
    Show(*car.Tails, on ? Paint{0xC81E12} : Paint{0x3A1210, 0.5f});
    car.Beam->SetEnabled(on);
}

}
