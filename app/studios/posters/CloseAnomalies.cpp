#include "app/studios/posters/Hall.h"
#include "base/Random.h"
#include "engine/graphics/Renderer.h"
#include "games/scp/anomalies/Beasts.h"
#include "games/scp/anomalies/Figures.h"
#include "games/scp/anomalies/Things.h"
#include "platform/scenery/Build.h"
#include "platform/scenery/Halo.h"
#include "platform/scenery/ZuvoMaterials.h"

namespace Zuvo::Shell
{

using namespace Games::Scp;
using namespace Staging;
using Games::Scp::Logic::ItemKind;
using Games::Scp::Logic::SiteDoor;
using Platform::PrimitiveType;
using Platform::Build::Part;
using Platform::ZuvoMaterials::Glow;
using Platform::ZuvoMaterials::Lit;
using R = AvatarRig;

namespace
{

constexpr Color Alarm = Color::Hex(0xFF2A1A);

AvatarConfig RoundEyed(int outfit)
{
    AvatarConfig look = DClass(outfit);
    look.Eyes = "round";
    return look;
}

/// A door with room to stand on both sides, and the side from which it is seen.
struct DoorSight
{
    const SiteDoor* Door = nullptr;
    Vec3 Front = Forward;
};

DoorSight FindDoor(const Games::Scp::Logic::SiteMap& map)
{
    for (const SiteDoor& door : map.Doors)
        for (const float side : {1.0f, -1.0f})
        {
            const Vec3 front = (door.AcrossX ? Forward : Right) * side;
            if (!door.Gate && !door.Chamber && map.OnFloor(door.Center + front * 4.4f) && map.OnFloor(door.Center + front * 2.0f) &&
                map.OnFloor(door.Center - front * 1.8f))
                return {&door, front};
        }
    throw std::runtime_error("No door of the site has room on both sides");
}

/// A standing person's shadow on the floor, longer than any lamp would throw it.
void AddShadow(Object& root, const Vec3& feet, const Vec3& way, float length)
{
    struct Piece
    {
        float From, To, Width;    ///< Legs, body, head: shares of the length, and metres.
    };
    for (const Piece& piece : {Piece{0.04f, 0.48f, 0.32f}, Piece{0.46f, 0.84f, 0.5f}, Piece{0.86f, 1.0f, 0.28f}})
        Part(root, "PosterShadow", PrimitiveType::Cube, Glow(Color::Hex(0x040406)),
             Vec3(feet.x, 0.013f, feet.z) + way * (length * (piece.From + piece.To) * 0.5f), {piece.Width, 0.002f, length * (piece.To - piece.From)},
             LookRotation(way))
            .Get<MeshRenderer>()
            ->Casting = ShadowCasting::Off;
}

}

/// Something holds the door from the other side.
Shot Stages::Scp303(Object& root)
{
    const Hall hall(root, {"scp303", 4, false, 9});
    const DoorSight sight = FindDoor(hall.Map());
    hall.View().SetDoor(sight.Door->Id, Games::Scp::Logic::DoorState::Open);
    hall.View().SnapDoors();
    const Vec3 front = sight.Front, side(front.z, 0, -front.x), door(sight.Door->Center.x, 0, sight.Door->Center.z);
    const float frame = sight.Door->Width * 0.5f;
    const Vec3 it = door - front * 0.4f - side * (frame - 0.42f);
    const Vec3 eye = it + front * 3.9f + side * 0.2f + Up * 1.4f, subject = it + front * 1.15f + side * 0.85f;
    const auto parts = Place<DoormanModel>(root, it, HeadingOf(front));
    const Vec3 hand = door - side * (frame - 0.02f) + front * 0.1f + Up * 1.42f;
    parts.Hand->SetPose(hand, LookRotation(front));
    parts.Hand->SetLocalScale(Vec3(1.8f));
    Figure(root, RoundEyed(0), subject, HeadingOf(front) - 75, Startled);
    Fill(root, door + front * 0.5f + Up * 3.0f, Alarm, 1.8f, 4.5f);
    Spot(root, eye + Up * 1.3f, hand, Color::Hex(0xDCE0EE), 4, 28);
    Fill(root, subject + front * 1.2f - side * 1.2f + Up * 1.6f, Color::Hex(0x8A93B0), 0.9f, 3.5f);
    Platform::Halo::AddOne(root, it - front * 1.6f + Up * 1.7f, 4.5f, Color::Hex(0xFFD8A0, 0.95f));    // he is dark
    return hall.Photograph(eye, it + side * 0.2f + Up * 1.58f, 46, {.Glow = 0.55f, .Vignette = 0.45f, .Ambient = Color::Hex(0x1E2028)});
}

/// The mask has found a mannequin to wear it.
Shot Stages::Scp035(Object& root)
{
    const Hall hall(root, {"scp035", 5, false, 10});
    const Vec3 it = hall.End(2, 6.5f), eye = it + hall.Way(-3.3f, 0.25f, 1.62f), subject = it + hall.Way(0.5f, 1);
    const auto host = Place<MannequinModel>(root, it, Yaw(it, eye) - 6);
    host.Worn.Mask->SetActive(true);
    for (Object* patch : host.Rot)
        patch->SetLocalScale(Vec3(0.75f));
    Bend(host.Body, {10, 0, 5});
    Bend(host.Head, {4, 0, 16});
    Bend(host.LegL, {18, 0, 0});
    Bend(host.LegR, {-16, 0, 0});
    Bend(host.ArmL, {-34, 0, -6});
    Bend(host.ForeL, {-30, 0, 0});
    Bend(host.ArmR, {-8, 0, 8});
    for (int i = 1; i <= 4; ++i)
    {
        const Vec3 pool = it + hall.Way(1.2f * static_cast<float>(i), 0.2f * std::sin(1.7f * static_cast<float>(i)), 0.015f);
        Part(root, "Pool", PrimitiveType::Cylinder, Lit(Color::Hex(0x1B140C), 0.95f), pool, {0.7f, 0.008f, 0.56f});
        Part(root, "Rim", PrimitiveType::Cylinder, Glow(Color::Hex(0x4E5A1E)), pool - Up * 0.005f, {0.78f, 0.006f, 0.64f});
    }
    for (const auto& [along, right, turn] : {std::tuple(3.4f, -1.1f, 70.0f), {9.0f, 1.05f, -100.0f}})
    {
        const auto other = Place<MannequinModel>(root, hall.At(along, right), hall.Heading() + turn);
        Bend(other.ArmL, {0, 0, -32});
        Bend(other.ForeL, {-10, 0, 78});
        Bend(other.Head, {-3, -14, 0});
    }
    const R& rig = *Figure(root, DClass(2), subject, Yaw(subject, it), With(Startled, {{&R::ArmR, {-58, 0, 12}}, {&R::ArmL, {-58, 0, -12}}})).Rig;
    hall.View().MakeItem(ItemKind::Case, (rig.HandR->Position() + rig.HandL->Position()) * 0.5f - Up * 0.32f);
    Spot(root, it + hall.Way(-1.8f, -0.3f, 3.1f), it + Up * 1.6f, Color::Hex(0xEDE9DE), 2.6f, 24);
    Fill(root, it + hall.Way(2.4f, 0, 0.6f), Color::Hex(0x6E7F2A), 1.6f, 5);
    Fill(root, subject + hall.Way(-0.6f, 0, 1.6f), Color::Hex(0x9FC3CF), 0.9f, 3);
    return hall.Photograph(eye, it + hall.Way(0, 0.2f, 1.8f), 40, {.Glow = 0.6f, .Vignette = 0.45f, .Ambient = Color::Hex(0x484450)});
}

/// Eggs, and whatever laid them.
Shot Stages::Scp3199(Object& root)
{
    const Hall hall(root, {"scp3199", 6, true, 10});
    const Vec3 it = hall.End(1.5f, 6.2f), eye = it + hall.Way(-3.8f, 0, 1.2f), subject = it + hall.Way(-0.5f, -0.95f);
    const auto parts = Place<BreederModel>(root, it, Yaw(it, eye) + 25);
    parts.Root->SetLocalScale(Vec3(0.92f));
    for (const auto& [joint, turn] : {std::pair(parts.Body, Vec3(8, 0, 0)), {parts.Neck, {20, 0, 0}}, {parts.Head, {2, 0, 6}}, {parts.Jaw, {28, 0, 0}},
                                      {parts.ThighL, {-45, 0, 0}}, {parts.ShinL, {70, 0, 0}}, {parts.ThighR, {-10, 0, 0}}, {parts.ShinR, {45, 0, 0}},
                                      {parts.WingL, {0, 0, -38}}, {parts.WingR, {0, 0, 38}}})
        Bend(joint, turn);
    bool isFrozen = true;
    for (const Vec3& at : {it + hall.Way(-1.1f, 0.85f), it + hall.Way(-0.2f, 1.2f), it + hall.Way(2.5f, -1.1f)})
        Place<EggModel>(root, at, 0).Frost->SetActive(std::exchange(isFrozen, false));

    const R& rig = *Figure(root, DClass(1), subject, Yaw(subject, it), With(Startled, {{&R::ArmR, {-58, 0, 8}}, {&R::ArmL, {-75, 0, -14}}})).Rig;
    Part(*rig.HandR, "Cryo", PrimitiveType::Cylinder, Lit(Color::Hex(0xE4ECF0), 0.6f), {0, -0.2f, 0.1f}, {0.18f, 0.25f, 0.18f});
    const Vec3 nozzle = rig.HandR->Position() + Up * 0.08f, spray = Normalize(it + Up * 1.2f - nozzle);
    Random random(3199);
    for (int i = 0; i < 18; ++i)
    {
        const float away = 0.25f + 0.07f * static_cast<float>(i);
        const Vec3 at = nozzle + spray * away + random.InsideUnitBall() * (0.04f + 0.18f * away);
        Part(root, "Frost", PrimitiveType::Cube, Glow(Color::Hex(0xD6F2FF)), at, Vec3(0.02f + 0.03f * static_cast<float>(i) / 17), random.Rotation());
    }
    Spot(root, eye + Up * 1.2f, it + Up * 1.6f, Color::Hex(0xFFF0E0), 2.8f, 30);
    Fill(root, eye + Up * 0.4f, Color::Hex(0x9FAAC8), 0.7f, 7);
    Fill(root, it + hall.Way(1.8f, 0, 2.6f), Color::Hex(0x3FA8B8), 2.2f, 6);
    Fill(root, nozzle + spray * 0.2f, Color::Hex(0x7FD4FF), 0.45f, 1.2f);
    return hall.Photograph(eye, it + hall.Way(0, -0.45f, 1.9f), 48, {.Glow = 0.45f, .Vignette = 0.4f});
}

/// A museum piece is loose.
Shot Stages::Scp250(Object& root)
{
    const Hall hall(root, {"scp250", 4, false, 10});
    const Vec3 it = hall.End(2, 7), eye = it + hall.Way(-5.2f, 0.6f, 1.3f), runner = it + hall.Way(-2.4f, -1.2f);
    const auto parts = Place<AllosaurModel>(root, it, Yaw(it, eye) + 10);
    parts.Hips->SetLocalPosition({0, 1.45f, 0});
    for (const auto& [joint, turn] : {std::pair(parts.Body, Vec3(12, 0, 0)), {parts.Neck, {56, 0, 0}}, {parts.Head, {-50, 8, 0}}, {parts.Jaw, {34, 0, 0}},
                                      {parts.ThighL, {-48, 0, 0}}, {parts.ShinL, {70, 0, 0}}, {parts.ThighR, {18, 0, 0}}, {parts.ShinR, {40, 0, 0}},
                                      {parts.ArmL, {-50, 0, 0}}, {parts.ArmR, {-50, 0, 0}}, {parts.Tail[0], {10, 0, 0}}, {parts.Tail[1], {-2, 6, 0}},
                                      {parts.Tail[2], {-2, 12, 0}}})
        Bend(joint, turn);
    Figure(root, RoundEyed(1), runner, Yaw(runner, eye) + 12, With(Run(6, 0.35f, true), {{&R::Head, {-4, -42, 0}}}));
    Spot(root, it + hall.Way(-2, 0, 3.1f), it + Up * 1.8f, Color::Hex(0xF2EBDD), 4.5f, 32);
    Fill(root, it + hall.Way(2, 0, 2.6f), Color::Hex(0x8C7350), 1.2f, 6);
    Fill(root, it + hall.Way(-2.2f, 0.7f, 1.8f), Color::Hex(0xFFF2D8), 1.4f, 3);
    return hall.Photograph(eye, it + hall.Way(-1.2f, 0, 1.7f), 48, {.Glow = 0.5f, .Vignette = 0.4f});
}

/// His own shadow ends in something.
Shot Stages::Scp017(Object& root)
{
    const Hall hall(root, {"scp017", 2, false, 9});
    const Vec3 subject = hall.At(3.4f, -0.55f), eye = subject + hall.Way(-3.4f, 0.65f, 2.3f), lamp = subject + hall.Way(-1.2f, -0.8f);
    const Vec3 way = Normalize(subject - lamp), it = subject + way * 2.1f;
    hall.View().LightFocus = subject;
    Figure(root, RoundEyed(2), subject, Yaw(subject, eye) - 8, With(Run(1.4f, 0.2f, false), {{&R::Head, {6, 0, 0}}}));
    AddShadow(root, subject, way, 2.2f);
    const auto parts = Place<ShroudModel>(root, it, Yaw(it, subject));
    parts.Root->SetLocalScale(Vec3(1.35f));
    Bend(parts.Body, {24, 0, 2});
    Bend(parts.ArmL, {-70, 0, 8});
    Bend(parts.ArmR, {-82, 0, -8});
    Bend(parts.Head, {14, -6, 0});
    for (size_t i = 0; i < parts.Puffs.size(); ++i)
        parts.Puffs[i]->SetLocalPosition(parts.PuffHome[i] * 1.25f + Up * (0.03f * static_cast<float>(i % 3)));
    Spot(root, lamp + Up * 3.2f, subject + way * 1.4f, Color::Hex(0xF4EEDC), 1.2f, 60);
    Fill(root, Lerp(subject, eye, 0.5f) + Up * 0.4f, Color::Hex(0xF4EEDC), 0.5f, 3);
    Fill(root, it + hall.Way(1.8f, 0, 1.6f), Color::Hex(0xE8E4D0), 2.2f, 7);
    return hall.Photograph(eye, subject + way * 1.0f + Up * 0.75f, 46, {.Glow = 0.45f, .Vignette = 0.4f});
}

namespace
{

/// A phone that shows the eye a picture of a skull on narrow shoulders.
void AddPhone(Object& root, const Vec3& at, const Vec3& eye)
{
    struct Patch
    {
        uint32_t Tint;
        Vec2 At, Size;
    };
    constexpr Patch Patches[] = {
        {0xA9CCFF, {0, 0}, {0.22f, 0.38f}},            {0x14121A, {0, -0.12f}, {0.17f, 0.14f}},
        {0xF4EEDC, {0, 0.03f}, {0.12f, 0.14f}},        {0xF4EEDC, {0, -0.05f}, {0.07f, 0.1f}},
        {0x050505, {-0.03f, 0.04f}, {0.035f, 0.045f}}, {0x050505, {0.03f, 0.04f}, {0.035f, 0.045f}},
    };
    Object& phone = root.AddChild("Phone");
    phone.SetPose(at, LookRotation(eye - at));
    Part(phone, "Case", PrimitiveType::Cube, Lit(Color::Hex(0x16181C), 0.6f), Zero, {0.25f, 0.42f, 0.02f});
    float layer = 0.011f;
    for (const Patch& patch : Patches)
        Part(phone, "Screen", PrimitiveType::Cube, Glow(Color::Hex(patch.Tint)), Vec3(patch.At, layer += 0.001f), Vec3(patch.Size, 0.001f));
}

}

/// The picture on the phone was taken just now.
Shot Stages::Scp1471(Object& root)
{
    const Hall hall(root, {"scp1471", 2, true, 9});
    const Vec3 eye = hall.At(0.3f, 0.45f, 1.45f), subject = hall.At(3.2f, 0.3f), it = subject + hall.Way(1.0f, 0.5f);
    hall.View().LightFocus = subject;
    const R& rig = *Figure(root, RoundEyed(1), subject, Yaw(subject, eye) - 8,
                           With(Idle, {{&R::ArmR, {-84, 0, -4}}, {&R::ArmL, {-4, 0, -4}}, {&R::Head, {-2, -14, 0}}})).Rig;
    const Vec3 hand = rig.HandR->Position() + hall.Way(-0.1f, 0, 0.1f);
    AddPhone(root, hand, eye);
    Fill(root, hand + Normalize(eye - hand) * 0.15f, Color::Hex(0x9FC4FF), 1.2f, 1.2f);
    Bend(Place<MaloModel>(root, it, Yaw(it, eye)).Head, {10, -6, 17});
    Platform::Halo::AddOne(root, it + hall.Way(1.2f, 0, 1.8f), 4.0f, Color::Hex(0x8FA8E8, 0.8f));    // it is dark
    Fill(root, eye + Up * 0.15f, Color::Hex(0xC8D4F4), 1.2f, 5);
    Fill(root, it + hall.Way(-0.9f, -0.2f, 2.1f), Color::Hex(0xB8C8FF), 1.3f, 2.0f);
    return hall.Photograph(eye, subject + Up * 1.6f, 44, {.Glow = 0.4f, .Vignette = 0.4f, .Ambient = Color::Hex(0x34406A)});
}

/// Yarn that wants to play, and the cupcake that it was given.
Shot Stages::Scp066(Object& root)
{
    const Hall hall(root, {"scp066", 2, true, 9});
    const Vec3 eye = hall.At(0.05f, 0.2f, 0.78f), it = hall.At(2.3f), subject = it + hall.Way(4.6f, -0.55f), cake = it + hall.Way(-0.45f, 0.42f);
    hall.View().LightFocus = it;
    const auto yarn = Place<YarnModel>(root, it, Yaw(it, eye) - 6);
    Bend(yarn.Ball, {20, 35, 10});
    for (size_t i = 0; i < yarn.Strands.size(); ++i)
        Bend(yarn.Strands[i], {4 * static_cast<float>(i) - 8, 0, i % 2 == 0 ? 6.0f : -5.0f});
    hall.View().MakeItem(ItemKind::Cupcake, cake);
    const Vec3 flight = it + hall.Way(-0.15f, 0.55f, 0.78f);
    const auto bee = Place<BeeModel>(root, flight, Yaw(flight, eye) + 40);
    Bend(bee.WingL, {0, 0, 35});
    Bend(bee.WingR, {0, 0, 35});
    Figure(root, DClass(2), subject, Yaw(subject, eye) + 10, With(Startled, {{&R::ArmL, {-75, 0, -14}}, {&R::ArmR, {-82, 0, 14}}}));
    Spot(root, it + hall.Way(-0.6f, 0, 3), it + Up * 0.3f, Color::Hex(0xE6E9F2), 1.5f, 34);
    Fill(root, cake + Up * 0.45f, Color::Hex(0xFFB45A), 0.55f, 1.5f);
    Fill(root, eye + Up * 0.3f, Color::Hex(0x8A93A8), 0.45f, 5);
    Fill(root, subject + hall.Way(-0.8f, 0, 2.2f), Color::Hex(0x5A6170), 0.8f, 5);
    return hall.Photograph(eye, it + Up * 0.42f, 46, {.Glow = 0.45f, .Vignette = 0.4f});
}

/// He has no idea what stands behind him.
Shot Stages::Scp650(Object& root)
{
    const Hall hall(root, {"scp650", 2, true, 9});
    const Vec3 eye = hall.At(0.15f, 0.05f, 1.45f), subject = hall.At(3.2f, -0.55f), it = subject + hall.Way(0.8f, 0.95f);
    hall.View().LightFocus = subject;
    const R& rig = *Figure(root, RoundEyed(1), subject, Yaw(subject, eye) + 8, With(Idle, {{&R::ArmR, {-35, 0, 10}}, {&R::Head, {-4, -10, 0}}})).Rig;
    StatueModel::Pose(Place<StatueModel>(root, it, Yaw(it, subject) + 4), StatueModel::Stance::Looming, 1);
    const Vec3 hand = rig.HandR->Position();
    Spot(root, hand, hand + Normalize(eye - subject) * 2.0f - Up * 1.2f, Color::Hex(0xFFF1D6), 2.4f, 40);
    Spot(root, subject + hall.Way(-0.8f, 0, 3.1f), subject + Up * 1.2f, Color::Hex(0xC9D2E6), 1.4f, 42);
    Fill(root, it + hall.Way(1.3f, 0.1f, 1.7f), Color::Hex(0x9FB3E8), 2, 4);
    Platform::Halo::AddOne(root, it + hall.Way(1.2f, 0.1f, 1.5f), 4.5f, Color::Hex(0xC8D6FF, 0.75f));    // it is black
    Fill(root, eye + Up * 0.2f, Color::Hex(0x6A7080), 0.35f, 6);
    return hall.Photograph(eye, Lerp(subject + Up * 1.6f, it + Up * 1.5f, 0.45f), 48, {.Glow = 0.35f, .Vignette = 0.45f});
}

/// Cold pours out of the jar, and something in it seeks warmth.
Shot Stages::Scp244(Object& root)
{
    const Hall hall(root, {"scp244", 3, false, 10});
    hall.View().ShowFog(1);
    const Vec3 eye = hall.At(0.1f, -0.35f, 1.2f), subject = hall.At(3.4f, 0.45f), cold = hall.At(7.2f, -0.15f), jar = hall.At(2.9f, -0.9f);
    hall.View().LightFocus = subject;
    Figure(root, RoundEyed(2), subject, Yaw(subject, eye) + 35, With(Startled, {{&R::Head, {-4, -55, 0}}}));
    const Vec3 flare = subject + hall.Way(-0.5f, -0.35f);
    hall.View().MakeFlare(flare);
    Fill(root, flare + Up * 0.5f, Color::Hex(0xFF4A2E), 0.8f, 2.4f);
    Place<ChillModel>(root, cold, Yaw(cold, eye)).Root->SetLocalScale(Vec3(1.45f));
    const auto parts = Place<JarModel>(root, jar, Yaw(jar, eye) + 20);
    for (size_t i = 0; i < parts.Vapor.size(); ++i)
    {
        const float share = (static_cast<float>(i) + 0.5f) / static_cast<float>(parts.Vapor.size()), out = 0.05f + 0.32f * share;
        const float turn = 2.4f * static_cast<float>(i);
        parts.Vapor[i]->SetActive(true);
        parts.Vapor[i]->SetLocalPosition(
            {std::cos(turn) * out, std::max(0.05f, 0.52f + 0.08f * std::sin(Pi * share) - 0.45f * share * share), std::sin(turn) * out});
        parts.Vapor[i]->SetLocalScale(JarModel::Puff(0.1f + 0.3f * share));
    }
    Fill(root, cold + hall.Way(-1.5f, 0, 2.4f), Color::Hex(0xC8D4E2), 1.4f, 5);
    Fill(root, jar + hall.Way(0, 0.45f, 0.8f), Color::Hex(0xD8E2EE), 0.5f, 1.4f);
    return hall.Photograph(
        eye, Lerp(subject + Up * 1.6f, cold + Up * 1.1f, 0.4f), 50,
        {.Glow = 0.35f, .Vignette = 0.35f, .Ambient = Color::Hex(0x4C5664), .FogTint = Color::Hex(0x8C97A4), .FogDensity = 0.085f});
}

}
