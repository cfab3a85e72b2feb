/*
 * Builds the posed corridor scenes for the anomaly posters, one function to an anomaly. A scene
 * starts with a Hall, which generates a site under root and turns distances along, to the right
 * and up into world positions. At these it puts the anomaly, one or more human figures and the
 * lamps, and Photograph then adds the camera and returns the Shot. Order matters where a lamp or
 * prop starts from a hand: the figure has to be posed before the hand's position is read. The Shot
 * shares ownership of the generated site, so the local Hall may go out of scope.
 */
#include "app/studios/posters/Hall.h"
#include "base/Random.h"
#include "games/scp/anomalies/Beasts.h"
#include "games/scp/anomalies/BlockMesh.h"
#include "games/scp/anomalies/Figures.h"
#include "games/scp/anomalies/Things.h"
#include "platform/scenery/Build.h"
#include "platform/scenery/ZuvoMaterials.h"

namespace Zuvo::Shell
{

using namespace Games::Scp;
using namespace Staging;
using Platform::PrimitiveType;
using Platform::Build::Part;
using Platform::ZuvoMaterials::Glow;
using Platform::ZuvoMaterials::Lit;
using R = AvatarRig;

namespace
{

// Dusk is the weak fill just ahead of the camera, Alarm the red light around the anomaly, and Beam
// the colour of spots that start at a figure's hand. A change here shows in several posters at
// once.
constexpr Color Alarm = Color::Hex(0xFF2A1A), Dusk = Color::Hex(0x3A3F55), Beam = Color::Hex(0xFFF0D2);

// Starts from the DClass look of that outfit and replaces only the eyes, so the rest stays as in
// the other scenes.
AvatarConfig RoundEyed(int outfit)
{
    AvatarConfig look = DClass(outfit);
    look.Eyes = "round";
    return look;
}

}

/// Stone, as long as two flashlights are on it.
Shot Stages::Scp173(Object& root)
{
    // No length is asked for here, so the first stage from 4 on that lies in the game's first zone
    // is taken, however short its corridor is.
    const Hall hall(root, {"scp173", 4, true});
    // End takes the smaller of Length - 0.5 and 4.6: a corridor of 4 tiles puts the statue at 3.5
    // m, one of 6 tiles at 4.6 m. At has no such limit, so its distances have to fit the corridor
    // by themselves.
    const Vec3 eye = hall.At(0.4f, 0.55f, 1.45f), statue = hall.End(0.5f, 4.6f, 0.15f);
    Place<SculptureModel>(root, statue, Yaw(statue, eye) + 8);
    const Vec3 first = hall.At(2.2f, -0.75f), second = hall.At(3.0f, 1.3f);
    // The raised arm is part of the pose handed to Figure, so the rig's hand is already in place
    // when the beam reads its position.
    const R& hand = *Figure(root, DClass(0), first, Yaw(first, statue), With(Idle, {{&R::ArmR, {-82, 0, 6}}, {&R::ForearmR, {-8, 0, 0}}})).Rig;
    // The spot hangs on root and not on the hand. It starts 0.2 m further along the corridor than
    // the hand and would not follow a later change of the pose.
    Spot(root, hand.HandR->Position() + hall.Way(0.2f), statue + Up * 1.75f, Beam, 4, 44);
    Figure(root, DClass(2), second, Yaw(second, statue), Startled);
    Fill(root, statue + hall.Way(-1.2f, 0.8f, 2.6f), Alarm, 1.4f, 6);
    Fill(root, eye + hall.Way(1.5f, 0, 0.4f), Dusk, 0.5f, 5);
    return hall.Photograph(eye, statue + Up * 1.3f, 42, {.Glow = 0.7f, .Vignette = 0.4f});
}

/// It has seen a face, and screams.
Shot Stages::Scp096(Object& root)
{
    const Hall hall(root, {"scp096", 6, true});
    const Vec3 eye = hall.At(0.3f, -0.5f, 1.35f), it = hall.End(0.5f, 4.6f, -0.2f), runner = hall.At(2.6f, 0.85f);
    const auto parts = Place<ShyGuyModel>(root, it, Yaw(it, eye));
    // Bend sets a joint's local rotation and does not add to it. A second Bend on the same joint
    // replaces the first, and joints left out keep the pose that Build gave them.
    Bend(parts.Body, {14, 0, 3});
    Bend(parts.ArmL, {-104, 0, -14});
    Bend(parts.ArmR, {-82, 0, 14});
    Bend(parts.Head, {-22, 0, 0});
    Bend(parts.Jaw, {34, 0, 0});
    // The body turns 15 degrees off the line to the anomaly, and the head is turned a further 40
    // by its own entry.
    Figure(root, DClass(1), runner, Yaw(runner, it) + 15, With(Run(5.5f, 0.3f, true), {{&R::Head, {-6, 40, 0}}}));
    Fill(root, it + hall.Way(0.8f, 0, 2.6f), Alarm, 2.2f, 7);
    Fill(root, it + hall.Way(-2, 0, 2.2f), Color::Hex(0xDDE3EE), 1.8f, 6);
    Fill(root, eye + hall.Way(1.5f), Dusk, 0.5f, 5);
    return hall.Photograph(eye, it + Up * 1.9f, 44, {.Glow = 0.7f, .Vignette = 0.4f});
}

/// He rises out of the floor, and his stains lead to whoever looks.
Shot Stages::Scp106(Object& root)
{
    const Hall hall(root, {"scp106", 7});
    const Vec3 eye = hall.At(0.4f, 0.6f, 1.15f), it = hall.End(1, 3.4f, 0.3f), victim = hall.At(4.2f, -0.95f);
    const auto parts = Place<OldManModel>(root, it, Yaw(it, eye));
    // Only Body sinks by 0.45, while the object it was built on stays at floor level. That is what
    // makes him look half out of the ground.
    parts.Body->SetLocalPosition({0, -0.45f, 0});
    Bend(parts.ArmL, {-70, 0, 14});
    Bend(parts.ArmR, {-60, 0, -10});
    Bend(parts.Head, {-24, 8, 0});
    parts.Pool->SetLocalScale({2.6f, 0.006f, 2.6f});
    // The stains lie 1.6, 3.2 and 4.8 m back from him towards the start, at -0.3, 0.4 and -0.3 to
    // the side, so the trail weaves. At 0.012 they sit just above the floor, because discs in the
    // same plane would flicker against it.
    for (int i = 1; i <= 3; ++i)
        Part(root, "Stain", PrimitiveType::Cylinder, Lit(Color::Hex(0x070707), 0.8f),
             it + hall.Way(-1.6f * static_cast<float>(i), i == 2 ? 0.4f : -0.3f, 0.012f), {0.8f, 0.004f, 0.7f});
    Figure(root, DClass(2), victim, Yaw(victim, it) - 10, Startled);
    Fill(root, it + hall.Way(-1.2f, 0, 1.6f), Color::Hex(0xC8DC90), 4.5f, 5);
    Fill(root, eye + hall.Way(1.2f, 0, 0.4f), Color::Hex(0xC9CEDD), 0.6f, 5);
    return hall.Photograph(eye, it + Up * 1.1f, 46, {.Glow = 0.5f, .Vignette = 0.4f, .Ambient = Color::Hex(0x6A7454)});
}

/// The doctor reaches out, and a patient is behind him.
Shot Stages::Scp049(Object& root)
{
    const Hall hall(root, {"scp049", 5});
    // The patient's place is measured from the doctor, 2.6 m further in and 0.6 m to the right, so
    // their spacing holds when a short corridor pulls the doctor nearer.
    const Vec3 eye = hall.At(0.3f, -0.7f, 1.5f), it = hall.End(2, 4.8f), subject = hall.At(2.3f, 0.75f), patient = it + hall.Way(2.6f, 0.6f);
    const auto parts = Place<DoctorModel>(root, it, Yaw(it, eye) - 10);
    Bend(parts.ArmL, {-48, 0, 10});
    Bend(parts.Head, {6, 12, 0});
    Zombie(root, patient, Yaw(patient, eye), 1.3f);
    Figure(root, DClass(4), subject, Yaw(subject, it), Startled);
    Spot(root, it + hall.Way(-3, 0, 3.1f), it + Up * 1.6f, Color::Hex(0xF3E6C8), 3.5f, 40);
    Fill(root, eye + hall.Way(1.5f), Dusk, 0.5f, 5);
    return hall.Photograph(eye, it + Up * 1.75f, 42, {.Glow = 0.55f, .Vignette = 0.4f});
}

/// Two of them listen. Somebody holds their breath.
Shot Stages::Scp939(Object& root)
{
    const Hall hall(root, {"scp939", 8, true});
    const Vec3 eye = hall.At(0.3f, 0.4f, 1.1f), it = hall.End(2, 3.9f, 0.3f), subject = hall.At(3.1f, -1.1f);
    // The first stands at the anchor with its jaw open by 34 degrees and its head at -10. The
    // second is 1.8 m further in with its jaw at 0 and its head at 14, so one model gives two
    // different poses.
    for (const bool first : {true, false})
    {
        const Vec3 at = it + (first ? hall.Way(0, -0.3f) : hall.Way(1.8f, 0.8f));
        const auto parts = Place<VoicesModel>(root, at, Yaw(at, eye) + (first ? -8.0f : 25.0f));
        Bend(parts.Jaw, {first ? 34.0f : 0.0f, 0, 0});
        Bend(parts.Head, {first ? -10.0f : 14.0f, 0, 0});
        // Legs 0 and 3 turn by 18 degrees and legs 1 and 2 by -14, which gives a stride instead of
        // four parallel legs.
        for (size_t leg = 0; leg < 4; ++leg)
            Bend(parts.Legs[leg], {leg == 0 || leg == 3 ? 18.0f : -14.0f, 0, 0});
    }
    Figure(root, DClass(2), subject, Yaw(subject, it) - 70,
           With(Idle, {{&R::ArmL, {-120, 0, -35}}, {&R::ForearmL, {-90, 0, 0}}, {&R::Spine, {-4, 0, 0}}}));
    Fill(root, it + hall.Way(0.5f, 0, 2.7f), Alarm, 2, 6);
    Fill(root, it + hall.Way(-1.4f, 0, 0.8f), Color::Hex(0xFFB0A0), 2.6f, 5);
    return hall.Photograph(eye, it + Up * 0.95f, 46, {.Glow = 0.6f, .Vignette = 0.4f});
}

/// Only night vision shows who follows.
Shot Stages::Scp966(Object& root)
{
    const Hall hall(root, {"scp966", 6, true});
    // The 3 m kept free at the end are for the followers, the further of whom stands 1.5 m behind
    // the subject.
    const Vec3 eye = hall.At(0.3f, 0.5f, 1.4f), subject = hall.End(3, 5);
    // The corridor's heading plus 180 degrees makes the subject run back towards the camera, with
    // the followers behind.
    Figure(root, DClass(2), subject, hall.Heading() + 180, Run(1.2f, 0.4f, false));
    for (const float side : {1.0f, -1.0f})
    {
        const Vec3 at = subject + (side > 0 ? hall.Way(0.7f, 0.85f) : hall.Way(1.5f, -0.95f));
        const auto parts = Place<SleepKillerModel>(root, at, Yaw(at, eye) + (side > 0 ? 20.0f : -15.0f));
        Bend(parts.ArmL, {-60, 0, 20});
        Bend(parts.ArmR, {-35, 0, -14});
        Bend(parts.Head, {-28, 0, 0});
    }
    Fill(root, subject + hall.Way(-1, 0, 2), Color::Hex(0xA8F0A0), 1.2f, 7);
    // With its own ambient and fog tint the scene stays green, as Photograph takes the zone's
    // colours only where none are given. The fog tint becomes the background too.
    return hall.Photograph(eye, subject + Up * 1.4f, 46,
                           {.Glow = 0.8f, .Vignette = 0.5f, .Ambient = Color::Hex(0x3E7A3A), .FogTint = Color::Hex(0x0C1A0B), .FogDensity = 0.035f});
}

/// A man of fire, and a small extinguisher.
Shot Stages::Scp457(Object& root)
{
    const Hall hall(root, {"scp457", 5, true});
    const Vec3 eye = hall.At(0.3f, -0.6f, 1.3f), it = hall.End(1.5f, 5.6f), subject = hall.At(2.3f, 0.75f);
    // The scale goes on the built model's Root, so the whole figure grows by a quarter without any
    // joint being touched.
    Place<BurningModel>(root, it, Yaw(it, eye)).Root->SetLocalScale(Vec3(1.25f));
    for (const Vec3& patch : {it + hall.Way(-1.6f, 1), it + hall.Way(-3.4f, -1), it + hall.Way(0.8f, -0.9f)})
    {
        // The three tongues stand 0.2 apart along world x and are 0.55, 0.67 and 0.79 high. The
        // middle one is yellow and its centre is 0.1 higher than its neighbours', so the patch
        // doesn't look like a row of equal blocks.
        for (int i = 0; i < 3; ++i)
            Part(root, "Tongue", PrimitiveType::Cube, Glow(Color::Hex(i == 1 ? 0xFFD24A : 0xFF7A1A)),
                 patch + Vec3(0.2f * static_cast<float>(i - 1), i == 1 ? 0.4f : 0.3f, 0), {0.18f, 0.55f + 0.12f * static_cast<float>(i), 0.18f});
        Fill(root, patch + Up * 0.8f, Color::Hex(0xFF8A2A), 1.5f, 4);
    }
    const R& rig = *Figure(root, DClass(1), subject, Yaw(subject, it), With(Idle, {{&R::ArmR, {-80, 0, 8}}, {&R::ArmL, {-70, 0, -14}}})).Rig;
    // As a child of the hand, the extinguisher has its offset in the hand's own space and follows
    // the pose. No world position has to be read for it.
    Part(*rig.HandR, "Extinguisher", PrimitiveType::Cylinder, Lit(Color::Hex(0xC8261C), 0.45f), {0, -0.2f, 0.1f}, {0.18f, 0.25f, 0.18f});
    return hall.Photograph(eye, it + Up * 1.5f, 44, {.Glow = 0.9f, .Vignette = 0.35f});
}

/// The cure lies between the sick and the last healthy person.
Shot Stages::Scp008(Object& root)
{
    // The 11 asks for a corridor of at least that many tiles. Later stages are tried until one has
    // it, and if none does, the longest one found is used.
    const Hall hall(root, {"scp008", 6, false, 11});
    const Vec3 eye = hall.At(0.3f, -0.7f, 1.3f), them = hall.End(2.5f, 5.4f), subject = hall.At(2.7f, 0.95f);
    // The first entry spells out std::tuple because the list's element type is deduced from it;
    // the braces after it then convert to that type. The last number is the phase passed to Zombie
    // and differs for the three.
    for (const auto& [along, right, phase] : {std::tuple(0.0f, 0.1f, 0.4f), {1.0f, 0.95f, 1.9f}, {1.3f, -0.95f, 2.8f}})
    {
        const Vec3 at = them + hall.Way(along, right);
        Zombie(root, at, Yaw(at, eye), phase);
    }
    // The site's own view makes the item. At 3.8 m it lies between the subject at 2.7 m and the
    // group, which stands at 5.4 m when the corridor has the 11 tiles asked for.
    hall.View().MakeItem(Games::Scp::Logic::ItemKind::Cure, hall.At(3.8f, 0.1f));
    Figure(root, DClass(4), subject, Yaw(subject, them) + 35, Startled);
    Spot(root, them + hall.Way(-2, 0, 3.1f), them + Up * 1.2f, Color::Hex(0xCFE3B0), 3.5f, 42);
    Fill(root, them + Up * 2.6f, Color::Hex(0xB9D29A), 1.1f, 7);
    Fill(root, eye + hall.Way(1.5f), Dusk, 0.5f, 5);
    return hall.Photograph(eye, them + Up * 1.45f, 44, {.Glow = 0.55f, .Vignette = 0.4f});
}

/// The light stops short of it.
Shot Stages::Scp280(Object& root)
{
    const Hall hall(root, {"scp280", 7, true, 11});
    const Vec3 eye = hall.At(0.2f, -0.75f, 1.3f), it = hall.End(2.5f, 3.1f, -0.55f), subject = hall.At(2.9f, 0.75f);
    const auto parts = Place<ShadowModel>(root, it, Yaw(it, eye));
    Bend(parts.Body, {5, 0, 0});
    Bend(parts.Head, {12, -8, 0});
    const R& rig = *Figure(root, DClass(0), subject, Yaw(subject, it), With(Startled, {{&R::ArmR, {-72, 0, 6}}})).Rig;
    // The beam is aimed at the floor 1.7 m nearer the start than the anomaly, so its centre never
    // points at the figure itself.
    Spot(root, rig.HandR->Position() + hall.Way(0.2f), it + hall.Way(-1.7f), Beam, 6, 24);
    Fill(root, it + hall.Way(1.8f, 0, 2.1f), Alarm, 2.2f, 5);
    Fill(root, eye + hall.Way(1.2f), Color::Hex(0x5A78B8), 1.6f, 6);
    return hall.Photograph(eye, it + Up * 1.75f, 42, {.Glow = 0.85f, .Vignette = 0.35f, .Ambient = Color::Hex(0x3A4C78)});
}

/// Whoever has heard the bell is never alone again.
Shot Stages::Scp513(Object& root)
{
    const Hall hall(root, {"scp513", 3, true, 9});
    // The haunt is placed from the subject, 0.8 m further in and 0.4 m to the left. Moving the
    // subject moves both, and the haunt stays behind the one who faces the camera.
    const Vec3 eye = hall.At(0.2f, 0.25f, 1.5f), subject = hall.At(3.1f, 0.6f), it = subject + hall.Way(0.8f, -0.4f);
    const R& rig = *Figure(root, RoundEyed(1), subject, Yaw(subject, eye) + 8, With(Idle, {{&R::ArmR, {-150, 0, 34}}, {&R::Head, {-4, -14, 0}}})).Rig;
    Object& bell = root.AddChild("Bell");
    // The bell is a child of root with the hand's world position copied into it, so the figure
    // must be posed first. The parts below are children of the bell and take over its tilt and its
    // scale of 1.15.
    bell.SetLocalPose(rig.HandR->Position() + hall.Way(-0.14f, 0.0f, -0.2f), Euler(0, Yaw(subject, eye), 0) * Euler(-10, 0, 14));
    bell.SetLocalScale(Vec3(1.15f));
    const auto& copper = Lit(Color::Hex(0xB87A2C), 0.7f);
    Part(bell, "Strap", PrimitiveType::Cube, Lit(Color::Hex(0x3E2010)), {0, 0.12f, 0}, {0.1f, 0.14f, 0.04f});
    BlockMesh body;
    // The second piece is the rim: its height of -0.28 is the body's -0.1 less half of 0.36. If
    // the body's height changes, the rim has to move with it.
    body.Carve({0, -0.1f, 0}, {0.34f, 0.36f, 0.24f}, 0.32f).Carve({0, -0.28f, 0}, {0.38f, 0.05f, 0.28f});
    BlockMesh::Piece(bell, "Body", body.ToMesh("Cowbell"), copper);
    Part(bell, "Clapper", PrimitiveType::Sphere, Lit(Color::Hex(0xE8D8B0), 0.5f), {0.05f, -0.36f, 0}, Vec3(0.15f));
    // This small lamp sits 0.9 m from the bell towards the camera and lights the side that is
    // seen. It reads the bell's position, so it has to come after the pose is set.
    Fill(root, bell.Position() + Normalize(eye - subject) * 0.9f + hall.Way(0, 0.3f, 0.4f), Color::Hex(0xE8EEFF), 1.5f, 3);
    const auto parts = Place<HauntModel>(root, it, Yaw(it, subject));
    Bend(parts.Body, {26, 0, 0});
    Bend(parts.Head, {4, 0, 14});
    Bend(parts.ArmL, {-64, 0, 30});
    Bend(parts.ArmR, {-64, 0, -30});
    Spot(root, it + hall.Way(-1.4f, -1.8f, 2.6f), it + Up * 2.1f, Color::Hex(0xAEB8D8), 6, 30);
    Fill(root, it + hall.Way(1.3f, 0, 2.4f), Color::Hex(0x7C8CB8), 1.2f, 4);
    Fill(root, eye + hall.Way(1.2f), Dusk, 0.5f, 5);
    return hall.Photograph(eye, subject + hall.Way(0, 0, 1.75f), 48, {.Glow = 0.6f, .Vignette = 0.4f, .Ambient = Color::Hex(0x4C4450)});
}

/// It takes the shape that frightens most, and comes apart in doing so.
Shot Stages::Scp2006(Object& root)
{
    const Hall hall(root, {"scp2006", 5, false, 9});
    const Vec3 eye = hall.At(0.3f, -0.55f, 1.35f), it = hall.End(2, 4.6f, 0.2f), subject = hall.At(2.3f, 0.75f);
    const auto parts = Place<ShyGuyModel>(root, it, Yaw(it, eye));
    Bend(parts.Body, {14, 0, 0});
    Bend(parts.ArmL, {-150, 0, 48});
    Bend(parts.ArmR, {-150, 0, -48});
    Bend(parts.Head, {-6, 0, 0});
    Bend(parts.Jaw, {44, 0, 0});
    // The fixed seed gives the same cloud of cubes on each run. One more or one fewer draw in the
    // loop would shift all the cubes that follow.
    Random random(2006);
    for (int i = 0; i < 26; ++i)
    {
        // Separate declarators are evaluated from left to right, so the order of the draws is
        // fixed. As arguments of a single call, their order would be left to the compiler.
        const float angle = random.Range(0.0f, 360.0f), away = random.Range(0.45f, 1.1f), height = random.Range(0.2f, 2.5f),
                    size = random.Range(0.05f, 0.16f);
        // HeadingVector gives the direction and away the distance from the middle, so the cubes
        // form a ring between 0.45 and 1.1 m around the figure. Those with i = 0, 3, 6 up to 24,
        // nine of the 26, get the deeper violet.
        Part(root, "Morph", PrimitiveType::Cube, Glow(Color::Hex(i % 3 == 0 ? 0x6A3CFF : 0xB07CFF)), it + HeadingVector(angle) * away + Up * height,
             Vec3(size), random.Rotation());
    }
    Figure(root, DClass(4), subject, Yaw(subject, it) + 40, With(Startled, {{&R::ArmR, {-110, 0, 28}}, {&R::Head, {-10, -60, 0}}}));
    Fill(root, it + hall.Way(-0.8f, 0, 1.7f), Color::Hex(0x9A5CFF), 1.5f, 6);
    Fill(root, eye + hall.Way(1.5f), Dusk, 0.5f, 5);
    return hall.Photograph(eye, it + Up * 1.95f, 46, {.Glow = 0.8f, .Vignette = 0.4f});
}

/// It hates you, and the door is down.
Shot Stages::Scp682(Object& root)
{
    const Hall hall(root, {"scp682", 6, true, 11});
    const Vec3 eye = hall.At(0.3f, 0.45f, 0.95f), it = hall.End(2.5f, 5.2f, -0.1f), runner = hall.At(2.7f, -1.15f);
    const auto parts = Place<ReptileModel>(root, it, Yaw(it, eye));
    ReptileModel::ShowDoses(parts, 2);
    Bend(parts.Head, {-12, 6, 0});
    Bend(parts.Jaw, {38, 0, 0});
    for (size_t leg = 0; leg < 4; ++leg)
        Bend(parts.Legs[leg], {leg == 0 || leg == 3 ? 24.0f : -20.0f, 0, 0});
    // The sideways turn grows by 10 degrees from one piece to the next: 14, 24, 34 and so on. The
    // tail therefore bends more sharply towards its last piece, whatever number of pieces the
    // model has.
    for (size_t i = 0; i < parts.Tail.size(); ++i)
        Bend(parts.Tail[i], {0, 14 + 10 * static_cast<float>(i), 0});
    const auto& steel = Lit(Color::Hex(0x5A6068), 0.4f);
    // One half of the door lies nearly flat, 0.08 thick and just above the floor; the other leans
    // at 28 degrees. Both are placed from the anomaly, so the wreck stays around it.
    Part(root, "Door", PrimitiveType::Cube, steel, it + hall.Way(1.6f, 0.9f, 0.06f), {1.4f, 0.08f, 1.1f}, Euler(0, 24, 6));
    Part(root, "Door", PrimitiveType::Cube, steel, it + hall.Way(0.4f, -1.1f, 0.5f), {0.08f, 1.1f, 1.2f}, Euler(0, 0, 28));
    // The runner is turned by the camera's position, not the anomaly's, and so comes towards the
    // viewer; only the head looks aside.
    Figure(root, DClass(2), runner, Yaw(runner, eye) - 12, With(Run(6, 0.4f, true), {{&R::Head, {-4, 50, 0}}}));
    Spot(root, it + hall.Way(-2.4f, 0, 3), it + Up * 0.9f, Color::Hex(0xFF5A3A), 4, 40);
    Fill(root, it + hall.Way(-1.4f, 0, 2.8f), Alarm, 1.8f, 7);
    Fill(root, it + hall.Way(-0.8f, 1.3f, 1.2f), Color::Hex(0x7CFF4A), 2.2f, 5);
    Fill(root, it + hall.Way(-2.6f, 0.2f, 1.3f), Color::Hex(0xFFD8A8), 1.6f, 4);
    Fill(root, eye + hall.Way(1.4f), Dusk, 0.5f, 5);
    return hall.Photograph(eye, it + Up, 46, {.Glow = 0.65f, .Vignette = 0.4f});
}

/// Whoever wears the glasses sees who else is here.
Shot Stages::Scp178(Object& root)
{
    const Hall hall(root, {"scp178", 4, false, 9});
    const Vec3 eye = hall.At(0.2f, 0.1f, 1.6f), subject = hall.At(2.8f, 0.1f);
    const R& rig = *Figure(root, DClass(2), subject, Yaw(subject, eye) + 22, With(Idle, {{&R::Head, {2, -20, 0}}, {&R::ArmL, {-14, 0, -8}}})).Rig;
    Part(*rig.Head, "Frame", PrimitiveType::Cube, Lit(White, 0.4f), {0, 0.235f, 0.232f}, {0.42f, 0.07f, 0.02f});
    // The lenses reach further forward than the frame: 0.244 + 0.006 = 0.250 against 0.232 + 0.010
    // = 0.242. With equal fronts the two surfaces would flicker.
    Part(*rig.Head, "LensRed", PrimitiveType::Cube, Glow(Color::Hex(0xFF2C3C)), {-0.1f, 0.235f, 0.244f}, {0.14f, 0.05f, 0.012f});
    Part(*rig.Head, "LensBlue", PrimitiveType::Cube, Glow(Color::Hex(0x26E8FF)), {0.1f, 0.235f, 0.244f}, {0.14f, 0.05f, 0.012f});
    // Both onlookers stand behind the subject as seen from the camera, at 1.6 and 2.0 m, one on
    // each side and with heads tilted in opposite directions.
    for (const auto& [along, right, lean, tilt] : {std::tuple(1.6f, -0.85f, 0.0f, 10.0f), {2.0f, 0.9f, 0.0f, -10.0f}})
    {
        const Vec3 at = subject + hall.Way(along, right);
        const auto parts = Place<OnlookerModel>(root, at, Yaw(at, lean > 0 ? subject : eye));
        Bend(parts.Body, {lean, 0, 0});
        Bend(parts.Head, {lean > 0 ? 10.0f : 0.0f, 0, tilt});
        Bend(parts.ArmL, {lean > 0 ? -30.0f : 0.0f, 0, 6});
    }
    Fill(root, subject + hall.Way(-1, 0.3f, 1.9f), Color::Hex(0xFFE2F0), 0.8f, 4);
    Fill(root, subject + hall.Way(2, -0.8f, 2.2f), Color::Hex(0xFF2C6C), 1.4f, 6);
    Fill(root, subject + hall.Way(3, 0.9f, 2.2f), Color::Hex(0x26E8FF), 1.2f, 6);
    return hall.Photograph(
        eye, subject + Up * 1.75f, 52,
        {.Glow = 0.75f, .Vignette = 0.45f, .Ambient = Color::Hex(0x3A2440), .FogTint = Color::Hex(0x120814), .FogDensity = 0.045f});
}

/// Seen from the corner of an eye: it leaps from the wall.
Shot Stages::Scp372(Object& root)
{
    const Hall hall(root, {"scp372", 4, true, 9});
    // It hangs 1.15 m above the floor, as At takes a height, which End does not.
    const Vec3 eye = hall.At(-0.4f, 0.1f, 1.5f), subject = hall.At(2.5f, -0.4f), it = hall.At(3.4f, 0.7f, 1.15f);
    const auto parts = Place<JumperModel>(root, it, Yaw(it, eye) + 16);
    parts.Root->SetLocalScale(Vec3(1.5f));
    Bend(parts.Root, {12, 0, 14});
    Figure(root, RoundEyed(0), subject, Yaw(subject, eye) + 14, With(Startled, {{&R::Head, {-4, -30, 0}}, {&R::ArmR, {-76, 0, 10}}}));
    Spot(root, eye + Up * 0.8f, it + Up * 0.8f, Color::Hex(0xF4F6DC), 9, 30);
    Fill(root, it + hall.Way(1, 0, 1), Color::Hex(0x9AB84A), 2.6f, 6);
    Fill(root, eye + hall.Way(1.2f), Color::Hex(0x8A90A0), 1.2f, 6);
    // The camera aims between the subject at 2.5 m and the creature at 3.4 m, so that both stay in
    // the frame.
    return hall.Photograph(eye, hall.At(2.8f, 0.1f, 1.68f), 48, {.Glow = 0.6f, .Vignette = 0.45f});
}

}
