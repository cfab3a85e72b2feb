/*
 * Builds stills of anomalies in places of their own and returns for each the camera, colours and
 * glow to photograph it with. Scp125 assembles its mirror room from plain boxes; the other scenes
 * generate a site map, wrap it in a StagedSite and set anomaly, victim and lights at offsets from
 * an anchor point. Changes to a map come before it moves into the StagedSite, and points on a rig
 * are read after the rig is posed. The Shot shares ownership of the site through Keeps, so the
 * site outlives the function that built it.
 */
#include "app/studios/posters/Hall.h"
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
using Games::Scp::Logic::DoorState;
using Games::Scp::Logic::Links;
using Games::Scp::Logic::MazePlan;
using Games::Scp::Logic::SiteCell;
using Games::Scp::Logic::SiteDoor;
using Games::Scp::Logic::SiteMap;
using Games::Scp::Logic::StairPlan;
using Games::Scp::Logic::Tile;
using Platform::PrimitiveType;
using Platform::Build::Part;
using Platform::ZuvoMaterials::Glow;
using Platform::ZuvoMaterials::Lit;
using R = AvatarRig;

namespace
{

// Gives the victims of these scenes one look with round eyes. The result is the caller's own copy,
// so Scp125 can take the accessory off it without touching the source.
AvatarConfig Subject(int outfit)
{
    AvatarConfig look = DClass(outfit);
    look.Eyes = "round";
    return look;
}

// Builds the map for one stage of a game. The result of Find is dereferenced at once, so game has
// to be an id that ScpGames knows.
SiteMap Generate(std::string_view game, int stage)
{
    return Games::Scp::Logic::SiteGen::Build(Games::Scp::Logic::SiteSpec::For(*Games::Scp::Logic::ScpGames::Find(game), stage));
}

// Drops the height and scales back to unit length, so that a factor on the result is a true
// distance along the floor. The input must not point straight up or down, as nothing would be left
// to normalize.
Vec3 Level(const Vec3& way)
{
    return Normalize(Vec3(way.x, 0, way.z));
}

}

/// The staff of an endless store says that it is closed.
Shot Stages::Scp3008(Object& root)
{
    const auto site = std::make_shared<StagedSite>(root, Generate("scp3008", 4), 0.12f, true);
    // d runs along the aisle and s across it. From o the eye is 0.2 along, the victim 3.3 and the
    // staff member 6.0, so the pursuer stays visible behind the one who runs.
    const Vec3 o(2.5f, 0, 8.5f), d = Right, s = -Forward, it = o + d * 6.0f - s * 0.1f, subject = o + d * 3.3f - s * 0.7f;
    const Vec3 eye = o + d * 0.2f + s * 0.6f + Up * 1.5f;
    site->View->LightFocus = eye;
    const auto parts = Place<StaffModel>(root, it, Yaw(it, eye));
    for (const auto& [joint, turn] : {std::pair(parts.ArmL, Vec3(-70, 0, 10)), {parts.ArmR, {-48, 0, -12}}, {parts.Body, {12, 0, 4}}, {parts.Head, {-6, 0, 16}},
                                      {parts.LegL, {22, 0, 0}}, {parts.LegR, {-14, 0, 0}}})
        Bend(joint, turn);
    Hero(root, eye, Subject(2), subject, -8, With(Run(6, 0.4f, true), {{&R::Head, {-4, 38, 0}}}));
    Spot(root, it + Up * 3.2f - d * 1.6f, it + Up * 1.6f, Color::Hex(0xC9D6F2), 7, 34);
    // The lights stand 5 apart with a reach of 8, so their pools overlap and leave no black gap
    // along the aisle.
    for (const float along : {2.0f, 7.0f, 12.0f})
        Fill(root, o + d * along + Up * 3.0f, Color::Hex(0x4A5E9A), 1.1f, 8);
    Fill(root, subject + Up * 1.7f - d * 1.2f, Color::Hex(0x8A93B0), 0.8f, 3);
    Fill(root, o + d * 15.0f + Up * 2.6f, Color::Hex(0x2EE27A), 1.4f, 5);
    return {.Eye = eye, .Target = it + Up * 1.5f - s * 0.3f, .Fov = 46, .Background = Color::Hex(0x05070D), .Glow = 0.65f, .Vignette = 0.4f,
            .Ambient = Color::Hex(0x46587C), .FogTint = Color::Hex(0x05070D), .FogDensity = 0.04f, .Keeps = site};
}

/// An old computer smiles.
Shot Stages::Scp079(Object& root)
{
    const auto site = std::make_shared<StagedSite>(root, Generate("scp079", 1), 0.42f, false);
    // Chamber doors get their state first and are snapped after the loop, since a still picture
    // has no time in which they could swing open.
    for (const SiteDoor& door : site->Map->Doors)
        if (door.Chamber)
            site->View->SetDoor(door.Id, DoorState::Open);
    site->View->SnapDoors();
    const Vec3 t(site->Map->Terminal.x, 0, site->Map->Terminal.z), eye = t + Vec3(0.4f, 1.25f, -1.8f);
    site->View->LightFocus = eye;
    const auto terminal = Place<TerminalModel>(root, t, 180);
    TerminalModel::Switch(terminal, true);
    terminal.EyeL->SetLocalScale({0.05f, 0.02f, 0.004f});
    terminal.EyeR->SetLocalScale({0.05f, 0.02f, 0.004f});
    terminal.Mouth->SetLocalScale({0.17f, 0.03f, 0.004f});
    // Two uprights turn the flat mouth into a smile. The mouth is 0.17 wide and ends 0.085 from
    // its middle; an upright 0.03 wide at 0.095 covers 0.08 to 0.11, so it overlaps the end and
    // leaves no seam. Raised by 0.02, it reaches above the bar.
    for (const float side : {-1.0f, 1.0f})
        Part(*terminal.Face, "Smile", PrimitiveType::Cube, Glow(Color::Hex(0x060A08)),
             terminal.Mouth->LocalPosition() + Vec3(0.095f * side, 0.02f, 0), {0.03f, 0.05f, 0.004f});

    const auto& steel = Lit(Color::Hex(0x3A3D44), 0.45f);
    const Vec3 camera = t + Vec3(1.15f, 2.15f, 0.7f);
    // The pipe is centred 0.7 above the camera and 1.3 long, so it starts 0.05 above the camera's
    // middle, inside the 0.2 high body, and runs up from there.
    Part(root, "Pipe", PrimitiveType::Cube, steel, camera + Up * 0.7f, {0.06f, 1.3f, 0.06f});
    Object& dome = root.AddChild("Dome");
    // Turns the camera's own forward axis to the eye, so parts with a larger local z are nearer
    // the viewer. The body ends at 0.04 + 0.18 = 0.22, and the lens, reaching 0.27, sticks out of
    // it.
    dome.SetPose(camera, LookRotation(eye - camera));
    Part(dome, "Body", PrimitiveType::Cube, steel, {0, 0, 0.04f}, {0.26f, 0.2f, 0.36f});
    Part(dome, "Lens", PrimitiveType::Cube, Lit(Color::Hex(0x0B0C10), 0.85f), {0, -0.01f, 0.24f}, {0.14f, 0.14f, 0.06f});
    Part(dome, "Led", PrimitiveType::Cube, Glow(Color::Hex(0xFF2A1A)), {0.08f, 0.075f, 0.225f}, {0.05f, 0.05f, 0.02f});

    Fill(root, t + Vec3(-0.4f, 1.2f, -0.9f), Color::Hex(0xCFE6E8), 0.8f, 3);
    Fill(root, t + Vec3(1.6f, 2.6f, -1), Color::Hex(0x3E8E5A), 2.5f, 7);
    Spot(root, t + Vec3(-0.45f, 2.6f, -2), t + Up * 1.1f, Color::Hex(0xFF2A1A), 1.2f, 30);
    return {.Eye = eye, .Target = t + Vec3(0, 1.1f, 0), .Fov = 34, .Background = Color::Hex(0x05080A), .Glow = 0.7f, .Vignette = 0.45f,
            .Ambient = Color::Hex(0x2E4040), .FogTint = Color::Hex(0x05080A), .FogDensity = 0.04f, .Keeps = site};
}

namespace
{

/// Where the forest's trail leads within six steps.
Vec3 AheadOnTrail(const SiteMap& map, int start)
{
    // Searches breadth first: after step n the ring holds the trail tiles n steps from the start.
    // Tiles in seen are not entered again, so the search can't turn back on itself.
    std::vector<int> ring{start};
    std::vector<char> seen(map.Tiles.size());
    seen[static_cast<size_t>(start)] = true;
    int far = start;
    for (int step = 0; step < 6 && !ring.empty(); ++step)
    {
        std::vector<int> next;
        for (const int tile : ring)
            for (const Int2& way : {Int2(1, 0), Int2(-1, 0), Int2(0, 1), Int2(0, -1)})
            {
                // Splits the index into column and row before stepping. With W = 20, tile 40 is
                // column 0 of row 2, and a step left gives x = -1, which the bounds test rejects,
                // where plain index arithmetic would land in the row above.
                const int x = tile % map.W + way.x, z = tile / map.W + way.y;
                if (!map.InBounds(x, z) || map.At(x, z) != Tile::Floor)
                    continue;
                // The trail is tested before the exchange, so only trail tiles are marked, and a
                // tile reached from two sides enters the next ring once.
                if (const auto at = static_cast<size_t>(map.Index(x, z)); map.Trail[at] && !std::exchange(seen[at], true))
                    next.push_back(map.Index(x, z));
            }
        ring = std::move(next);
        // When the trail ends early the ring is empty and the last tile reached stands. A start
        // without trail beside it returns its own centre, a case the caller has to handle.
        far = ring.empty() ? far : ring.front();
    }
    return map.CenterOf(far);
}

}

/// Eyes between blue trees.
Shot Stages::Scp860(Object& root)
{
    const auto site = std::make_shared<StagedSite>(root, Generate("scp860", 4), 0.62f, false);
    const SiteMap& map = *site->Map;
    const int start = map.TileIndexAt(map.AnomalyStart);
    const Vec3 a = map.CenterOf(start), ahead = AheadOnTrail(map, start) - a;
    // The trail may lead nowhere, and a zero vector can't be normalized, so Forward steps in below
    // a length of 0.1. right is way turned a quarter, so a way of (0, 0, 1) gives (1, 0, 0).
    const Vec3 way = glm::length(ahead) < 0.1f ? Forward : Normalize(ahead), right(way.z, 0, -way.x);
    const Vec3 subject = a + way * 2.6f - right * 0.7f, eye = a - way * 1.2f + Up * 1.45f;
    site->View->LightFocus = eye;

    const auto findSpot = [&]
    {
        // Candidates are tried in order of preference, the first being 3.4 ahead of the victim and
        // 1.4 to the right; the negative value is the one try on the left. A spot counts if it is
        // on floor and the eye sees the point 1.7 above it, the height at which the eyes are then
        // hung.
        for (const float along : {3.4f, 2.6f, 4.4f, 5.4f})
            for (const float beside : {1.4f, 2.0f, 2.6f, 0.9f, -2.2f})
                if (const Vec3 at = subject + way * along + right * beside;
                    map.OnFloor(at) && map.ClearLine(eye, at + Up * 1.7f, [](int) { return true; }))
                    return at;
        // If no candidate passes, the eyes still get a place, though one that has not been tested
        // for floor or sight.
        return subject + way * 3.4f + right;
    };
    const Vec3 it = findSpot() + Up * 1.7f;
    Object& eyes = WoodsEyesModel::Build(root);
    eyes.SetPose(it, LookRotation(eye - it));
    eyes.SetLocalScale(Vec3(2.2f));
    eyes.ForEach<Light>([](Light& light)
    {
        light.Intensity = 2;
        light.Range = 3.5f;
    });
    Hero(root, eye, Subject(2), subject, 0, With(Run(1.6f, 0.2f, false), {{&R::Head, {-6, 48, 0}}}));
    Spot(root, subject + Up * 6.0f - way, subject, Color::Hex(0x9FB8E0), 2.2f, 40);
    Fill(root, subject + Up * 1.6f - way * 1.2f, Color::Hex(0xC9B89A), 0.6f, 3);
    return {.Eye = eye, .Target = subject + way * 1.6f + right * 0.4f + Up * 1.55f, .Fov = 46, .Background = Color::Hex(0x2F4D74), .Glow = 0.6f, .Vignette = 0.4f,
            .Keeps = site};
}

/// One more flight down there is a face.
Shot Stages::Scp087(Object& root)
{
    const auto site = std::make_shared<StagedSite>(root, Generate("scp087", 2), 0.0f, false);
    // Camera and face share one lane but belong to neighbouring landings, so their heights come
    // from y4 and y5 and the view tilts along the flight between them.
    const float x = static_cast<float>(StairPlan::LaneX(4) + 1), y4 = StairPlan::LandingY(4), y5 = StairPlan::LandingY(5);
    const Vec3 eye(x + 0.25f, y4 + 1.62f, 11.45f), it(x - 0.15f, y5 + 1.5f, 15.9f);
    site->View->LightFocus = eye;
    const auto face = Place<FaceModel>(root, it, 0);
    // Replaces the yaw of 0 given to Place, because the face has to tilt toward an eye on another
    // landing as well as turn, which a yaw alone can't do.
    face.Root->SetRotation(LookRotation(eye - it));
    face.Root->SetLocalScale(Vec3(2.6f));
    // Starts a hand's breadth or two from the eye, as a carried lamp would, and aims at the height
    // halfway between the landings.
    Spot(root, {x + 0.43f, y4 + 1.27f, 11.65f}, {x, (y4 + y5) / 2, 13.5f}, Color::Hex(0xFFE9C8), 3, 44);
    Fill(root, {x, y5 + 1.2f, 14.4f}, Color::Hex(0x8C98B8), 2.2f, 6);
    return {.Eye = eye, .Target = {x - 0.15f, y5 + 1.15f, 15.9f}, .Fov = 50, .Background = Color::Hex(0x020203), .Glow = 0.35f, .Vignette = 0.5f,
            .Ambient = Color::Hex(0x343C50), .FogTint = Color::Hex(0x020203), .FogDensity = 0.045f, .Keeps = site};
}

/// Small ones climb out of the vase, and more come.
Shot Stages::Scp019(Object& root)
{
    const auto site = std::make_shared<StagedSite>(root, Generate("scp019", 1), 0.0f, true);
    const SiteCell& cell = site->Map->Cells[static_cast<size_t>(site->Map->ChamberCell)];
    // Cells are 9 wide, so the eye stands 1.6 inside the chamber's low corner on both axes: a cell
    // with X = 2 puts it at x = 19.6.
    const Vec3 vase(site->Map->Pot.x, 0, site->Map->Pot.z), eye(static_cast<float>(cell.X * 9) + 1.6f, 1.25f, static_cast<float>(cell.Z * 9) + 1.6f);
    const Vec3 toEye = Level(eye - vase);
    site->View->LightFocus = eye;
    // Angles around the vase are measured from the direction to the camera. 0 is the side facing
    // it, so the arrangement stays in view wherever the map puts the vase.
    const auto turned = [&](float degrees) { return AngleAxis(degrees, Up) * toEye; };

    const auto parts = Place<VaseModel>(root, vase, 0);
    Bend(parts.Body, {1.2f, 0, -0.8f});
    for (Object* peeker : parts.Peek)
    {
        // Changes the height alone; x and z stay as the model set them, so the peekers keep their
        // places around the opening.
        peeker->SetLocalPosition({peeker->LocalPosition().x, VaseModel::PeekUp, peeker->LocalPosition().z});
        peeker->SetActive(true);
    }
    struct ImpPose
    {
        Vec3 Body, ArmL, ArmR, Head;
    };
    const auto addImp = [&](const Vec3& at, const Quat& turn, const ImpPose& pose)
    {
        // The holder takes position and turn while the model's own root takes the scale, so
        // callers can give places and angles without regard to the 1.4.
        Object& place = root.AddChild("Imp");
        place.SetLocalPose(at, turn);
        const auto imp = PotlingModel::Build(place);
        imp.Root->SetLocalScale(Vec3(1.4f));
        Bend(imp.Body, pose.Body);
        Bend(imp.ArmL, pose.ArmL);
        Bend(imp.ArmR, pose.ArmR);
        Bend(imp.Head, pose.Head);
    };
    const Vec3 down = turned(8), up = turned(-20), over = turned(-35);
    // Looking mostly upward with the outward direction as its up, this one clings to the wall with
    // its back to the room. The next uses -Up and so climbs down head first, and the third leans
    // over by 38 degrees at 2.4.
    addImp(vase + up * 1.18f + Up * 0.95f, LookRotation(up * 0.25f + Up, up), {Zero, {-110, 0, 14}, {-70, 0, -14}, {-30, 0, 0}});
    addImp(vase + down * 1.15f + Up * 1.6f, LookRotation(down * 0.25f - Up, down), {Zero, {-95, 0, 14}, {-60, 0, -14}, {-35, 0, 0}});
    addImp(vase + over * 0.95f + Up * 2.4f, LookRotation(over) * Euler(38, 0, 0), {Zero, {-120, 0, 10}, {-105, 0, -10}, {-30, 0, 0}});
    for (const auto& [angle, away] : {std::pair(40.0f, 1.7f), {-50.0f, 1.6f}})
    {
        const Vec3 at = vase + turned(angle) * away;
        // Faces the camera and then turns by 0.4 of its own angle, so the pair doesn't stare in
        // parallel: 40 gives 16 degrees and -50 gives -20.
        addImp(at, LookRotation(Level(eye - at)) * Euler(0, 0.4f * angle, 0), {{28, 0, 3}, {-85, 0, 12}, {-70, 0, -12}, {-18, 0, 0}});
    }

    const Vec3 subject = vase + turned(75) * 2.6f;
    Figure(root, Subject(1), subject, Yaw(subject, vase), With(Startled, {{&R::ArmR, {-80, 0, 8}}}));
    const Quat facing = AngleAxis(Yaw(subject, vase), Up);
    // The offset is given in the victim's frame and turned with it, so the imp stays at the left
    // shoulder whatever the yaw. It looks along the victim's right, toward the neck.
    addImp(subject + facing * Vec3(-0.28f, 1.38f, 0), LookRotation(facing * Right), {{-10, 0, 0}, {-120, 0, 24}, {-80, 0, -24}, {10, -50, 0}});
    Spot(root, eye + Up * 1.2f, vase + Up * 1.5f, Color::Hex(0xFFE9C8), 5, 30);
    Fill(root, eye + Up * 0.3f + Level(vase - eye) * 0.8f, Color::Hex(0xC0A890), 1.5f, 7);
    Fill(root, vase + toEye * 0.6f + Up * 2.9f, Color::Hex(0xFF6A3A), 1.2f, 4);
    return {.Eye = eye, .Target = vase + Up * 1.35f - glm::cross(toEye, Up) * 0.3f, .Fov = 52, .Background = Color::Hex(0x050304), .Glow = 0.5f, .Vignette = 0.4f,
            .Ambient = Color::Hex(0x4A382C), .FogTint = Color::Hex(0x050304), .FogDensity = 0.035f, .Keeps = site};
}

namespace
{

/// Five nodes of the maze in a straight line, and no way out where they begin.
struct MazeWay
{
    // Negative as long as no way is found; Scp432 uses this both to go on searching and to give
    // up.
    int Node = -1;
    bool East = false;
};

// Tries the nodes in index order, east before north, and returns the first straight run of four
// links that doesn't begin at an entrance. The result keeps Node at -1 if there is none.
MazeWay FindWay(const MazePlan& maze)
{
    for (int node = 0; node < maze.Count(); ++node)
        for (const Links side : {Links::East, Links::North})
        {
            // Follows links in one direction until one is missing or four are passed, which makes
            // five nodes with the first. The test for at comes before the lookup, so a negative
            // neighbour is not used as an index.
            int at = node, steps = 0;
            while (at >= 0 && steps < 4 && Has(maze.Links[static_cast<size_t>(at)], side))
            {
                at = maze.Neighbor(at, side);
                ++steps;
            }
            if (steps == 4 && !maze.EntranceAt(node))
                return {node, side == Links::East};
        }
    return {};
}

}

/// A maze inside a cabinet, and what lives there.
Shot Stages::Scp432(Object& root)
{
    constexpr int LastStage = 30;
    std::optional<SiteMap> map;
    MazeWay found;
    // Each round replaces the map, and the loop stops at the first hit, so found belongs to the
    // map that is left. The first round runs in any case, so map holds a value afterwards.
    for (int stage = 2; stage <= LastStage && found.Node < 0; ++stage)
    {
        map.emplace(Generate("scp432", stage));
        found = FindWay(*map->Maze);
    }
    if (found.Node < 0)
        throw std::runtime_error("No stage has a long way in its maze");
    // Clears these flags while the map is still at hand; the next statement moves it away, and
    // from there on it is reached through site->Map.
    for (SiteCell& cell : map->Cells)
        cell.Dark = cell.Flicker = cell.Glass = false;
    const auto site = std::make_shared<StagedSite>(root, std::move(*map), 1.0f, false);
    const Vec3 way = found.East ? Right : Forward, side(way.z, 0, -way.x), from = site->Map->Maze->Center(found.Node);
    // The scene needs the long straight that FindWay looks for: the eye is 0.6 behind the first
    // node, the victim 3.4 ahead, the beast 6.4, and a light behind it 8.1.
    const Vec3 subject = from + way * 3.4f - side * 0.55f, it = from + way * 6.4f + side * 0.3f, eye = from - way * 0.6f + side * 0.45f + Up * 1.3f;
    site->View->LightFocus = (subject + it) * 0.5f;
    for (const float along : {1.7f, 4.9f})
        site->View->AddChalk(site->Map->TileIndexAt(from + way * along - side * 0.35f), found.East ? 3 : 2);
    site->View->MakeItem(Games::Scp::Logic::ItemKind::Fuse, from + way * 1.1f + side * 0.62f);

    const R& rig = *Hero(root, eye, Subject(1), subject, 6, With(Run(6, 0.3f, true), {{&R::Head, {-4, 58, 0}}, {&R::ArmR, {-70, 0, -48}}})).Rig;
    const auto parts = Place<ProwlerModel>(root, it, Yaw(it, eye));
    // Lifts the body and tips it back by 26 degrees; head, jaw and legs are then bent on top of
    // this rearing pose.
    parts.Body->SetLocalPose({0, 1.25f, 0}, Euler(-26, 0, 0));
    for (const auto& [joint, turn] : {std::pair(parts.Head, Vec3(16, -6, 0)), {parts.Jaw, {36, 0, 0}}, {parts.Legs[0], {-62, 0, 6}}, {parts.Legs[1], {-48, 0, -6}},
                                      {parts.Legs[2], {16, 0, 0}}, {parts.Legs[3], {20, 0, 0}}})
        Bend(joint, turn);
    // The beam starts at the right hand of the posed victim, whose arm was bent backward above, so
    // changing that pose moves the light too.
    Spot(root, rig.HandR->Position(), it + Up * 1.7f, Color::Hex(0xFFF1D6), 3.2f, 34);
    Fill(root, it - way * 1.3f + Up * 1.9f, Color::Hex(0xFFC98E), 3.0f, 5);
    Fill(root, it + way * 1.7f + Up * 1.7f, Color::Hex(0x6F86B8), 1.8f, 3.5f);
    Fill(root, eye + way * 0.6f + Up * 0.2f, Color::Hex(0x8A7A66), 0.7f, 6);
    return {.Eye = eye, .Target = Lerp(subject + Up * 1.55f, it + Up * 1.7f, 0.55f), .Fov = 48, .Background = Color::Hex(0x050403), .Glow = 0.45f, .Vignette = 0.4f,
            .Ambient = Color::Hex(0x2A221B), .FogTint = Color::Hex(0x070504), .FogDensity = 0.045f, .Keeps = site};
}

namespace
{

/// A headlight's shine, and the haze before it that it lights.
void AddBeam(Object& root, const Vec3& lamp, const Vec3& way)
{
    // Offset and lengthwise scale both use Length, so way has to be a unit vector for the cone to
    // keep its place at the lamp.
    constexpr float Length = 3.4f;
    Platform::Halo::AddOne(root, lamp, 1.9f, Color::Hex(0xFFF2D4, 0.9f));
    const auto haze = Platform::ZuvoMaterials::NewFade(nullptr, Color::Hex(0xFFF2D4, 0.13f));
    // Two cones of different width share one faint material. Where the narrow one lies within the
    // wide one the haze adds up, so the beam is denser toward its middle.
    for (const float width : {0.7f, 1.2f})
    {
        Object& cone = root.AddChild("Beam");
        // The quarter turn about x lays the upright axis of the cone along the beam, with its
        // upper end pointing back at the lamp.
        cone.SetPose(lamp + way * Length, LookRotation(-way) * Euler(90, 0, 0));
        cone.SetLocalScale({width, Length, width});
        // The haze stands for lit air, so it must not throw a shadow onto the road.
        cone.Add<MeshRenderer>(Platform::PrimitiveMeshes::Cone(), haze).Casting = ShadowCasting::Off;
    }
}

}

/// Headlights on an empty road.
Shot Stages::Scp265(Object& root)
{
    SiteMap map = Generate("scp265", 9);
    // Roads and house plots lose their darkness, while other cells keep what the generator gave
    // them. This has to happen before the map is moved into the site.
    for (SiteCell& cell : map.Cells)
        if (map.Village->IsRoad(cell.Index) || map.Village->Plots[static_cast<size_t>(cell.Index)] == Games::Scp::Logic::PlotKind::House)
            cell.Dark = false;
    const auto site = std::make_shared<StagedSite>(root, std::move(map), 1.0f, false);
    const Vec3 start = site->Map->Village->Center(site->Map->Village->Start), way = Right, side = -Forward, moon(0.875f, 0.26f, 0.41f);
    const Vec3 eye = start + way * 10.5f - side * 0.5f + Up * 1.3f;
    // Both points are measured from the eye, so its height of 1.3 is taken off again to put car
    // and victim on the ground.
    const Vec3 car = eye + way * 6.4f - side * 0.6f - Up * 1.3f, subject = eye + way * 3.5f + side * 0.78f - Up * 1.3f;
    site->View->LightFocus = Lerp(eye, car, 0.4f);
    Hero(root, eye, Subject(1), subject, 6, With(Run(1.5f, 0.35f, false), {{&R::Head, {-6, 38, 0}}, {&R::Spine, {0, 12, 0}}}));
    const auto parts = Place<VolgaModel>(root, car, 268);
    VolgaModel::Lights(parts, true);
    parts.Beam->Intensity = 5;
    parts.Beam->Range = 40;
    Platform::Halo::AddOne(root, car + way * 3.5f + Up * 1.8f, 10, Color::Hex(0x5A7CC0, 0.8f));    // it is black
    // The beams slant past the camera and not into it. The lamps are 6.4 - 2.45 = 3.95 ahead of
    // the eye, and over that distance a beam drifts 3.95 * 1.5 / 3 = 1.98 sideways, so the two
    // pass about 1.9 and 3.2 beside the eye.
    for (const float beside : {-0.64f, 0.64f})
        AddBeam(root, car - way * 2.45f + side * beside + Up * 0.7f, Normalize(-way * 3.0f - side * 1.5f - Up * 0.35f));
    // Takes the same direction as the moon drawn in the sky below, so that light and disc agree;
    // change them together.
    Moonlight(root, moon, Color::Hex(0x9FB2D8), 1.5f, false);
    Fill(root, car + Up * 2.4f - way * 1.6f + side * 1.6f, Color::Hex(0x9EAAD0), 1.8f, 5);
    Fill(root, subject + Up * 1.9f + way * 1.4f, Color::Hex(0xFFF2D4), 0.9f, 3.2f);
    Fill(root, eye + Up * 0.2f, Color::Hex(0x6C7AA0), 1.0f, 9);
    const PosterSky sky{.Zenith = Color::Hex(0x03050C), .Horizon = Color::Hex(0x0C1424), .MoonDirection = moon, .MoonRadius = 0.07f, .Moon = Color::Hex(0xE8E6DA),
                        .MoonShade = Color::Hex(0xB4B2A6), .Halo = Color::Hex(0x26304A), .Stars = 180, .Clouds = 2, .Cloud = Color::Hex(0x0E1322), .Seed = 265};
    return {.Eye = eye, .Target = eye + way * 6.0f - Up * 0.35f, .Fov = 46, .Sky = sky, .Glow = 0.75f, .Vignette = 0.4f, .Keeps = site};
}

/// A dot on the mirror, on its way to an eye. The mirror is a hole in the wall, with everything behind it once more.
Shot Stages::Scp125(Object& root)
{
    const auto box = [&](const char* name, const Vec3& at, const Vec3& size, const std::shared_ptr<Material>& material, const Quat& turn = NoRotation)
    { Part(root, name, PrimitiveType::Cube, material, at, size, turn); };
    const auto paint = [](uint32_t color, float smoothness = 0.1f) { return Lit(Color::Hex(color), smoothness); };
    // Builds the room twice, with z multiplied by g, so the two halves mirror each other in the
    // plane z = 0, where the glass is. The basin, for example, stands at -0.32 and again at 0.32.
    // The copy behind the glass gets darker walls and floor.
    for (const float g : {-1.0f, 1.0f})
    {
        const bool isNear = g < 0;
        const auto wall = isNear ? paint(0x7A8087) : paint(0x5E646B), band = isNear ? paint(0x3E464C) : paint(0x30373C);
        box("Floor", {0, -0.05f, 2.1f * g}, {6, 0.1f, 4}, isNear ? paint(0x4A4F55, 0.3f) : paint(0x383C41, 0.3f));
        box("Ceiling", {0, 3.05f, 2.1f * g}, {6, 0.1f, 4}, wall);
        box("Far", {0, 1.5f, 4.1f * g}, {6, 3, 0.1f}, wall);
        box("Door", {1.5f, 1.05f, 4.03f * g}, {1, 2.1f, 0.05f}, band);
        for (const float side : {-1.0f, 1.0f})
        {
            box("Side", {3 * side, 1.5f, 2.1f * g}, {0.1f, 3, 4}, wall);
            box("Band", {2.94f * side, 0.4f, 2.1f * g}, {0.02f, 0.8f, 4}, band);
        }
        box("Basin", {0, 0.82f, 0.32f * g}, {1.3f, 0.12f, 0.55f}, paint(0xC9CDD2, 0.6f));
        box("Pedestal", {0, 0.4f, 0.2f * g}, {0.3f, 0.8f, 0.3f}, paint(0xC9CDD2, 0.6f));
        box("Lamp", {0, 2.37f, 0.1f * g}, {0.9f, 0.08f, 0.12f}, Glow(Color::Hex(0xAEB8C6)));
        box("WallLamp", {0.45f, 2.25f, 4.03f * g}, {0.16f, 0.22f, 0.05f}, Glow(Color::Hex(0x6E7A88)));
        Fill(root, {0, 2.25f, 0.6f * g}, Color::Hex(0xDCE6F4), 1.1f, 5.5f);
        Fill(root, {-0.15f, 1.95f, 2.43f * g}, Color::Hex(0xB8C6D8), 0.9f, 4.5f);
    }
    Fill(root, {0.22f, 2.1f, -2}, Color::Hex(0x8C9AAE), 0.5f, 2.6f);

    // The wall around the glass, its frame, and the glints that make it glass
    const auto wall = paint(0x7A8087), frame = paint(0x2A2220, 0.4f), glint = Glow(Color::Hex(0x7C8A99));
    // Leaves the opening for the glass. The side pieces reach from 0.8 to 3.0, so the hole is 1.6
    // wide; the pieces below and above end at 0.95 and 2.15, so it is 1.2 high.
    for (const float side : {-1.0f, 1.0f})
    {
        box("Wall", {1.9f * side, 1.5f, 0.05f}, {2.2f, 3, 0.1f}, wall);
        box("Frame", {0.84f * side, 1.55f, -0.02f}, {0.08f, 1.36f, 0.04f}, frame);
    }
    box("WallBelow", {0, 0.475f, 0.05f}, {1.6f, 0.95f, 0.1f}, wall);
    box("WallAbove", {0, 2.575f, 0.05f}, {1.6f, 0.85f, 0.1f}, wall);
    box("FrameTop", {0, 2.19f, -0.02f}, {1.76f, 0.08f, 0.04f}, frame);
    box("FrameBottom", {0, 0.91f, -0.02f}, {1.76f, 0.08f, 0.04f}, frame);
    // The glints lie 0.004 before the plane of the glass, on the camera's side, so they don't
    // coincide with things placed at z = 0.
    box("Streak", {0.38f, 1.78f, -0.004f}, {0.9f, 0.025f, 0.002f}, glint, Euler(0, 0, 38));
    box("Streak", {0.52f, 1.62f, -0.004f}, {0.5f, 0.012f, 0.002f}, glint, Euler(0, 0, 38));

    constexpr float Turn = 11.8f;    // degrees toward the dot
    AvatarConfig subject = Subject(0);
    subject.Accessory.reset();
    // Neck and head share the turn, 0.4 and 0.6 of it, so 4.72 and 7.08 degrees add up to the full
    // 11.8.
    const Pose stare = With(Idle, {{&R::Spine, {5, 0, 0}}, {&R::Neck, {3, 0.4f * Turn, 0}}, {&R::Head, {-9, 0.6f * Turn, 0}}});
    Figure(root, subject, {-0.5f, 0, -0.72f}, 0, stare);
    const R& reflection = *Figure(root, subject, {-0.5f, 0, 0.72f}, 0, stare).Rig;
    // Flipping z makes the double face the first figure while left and right stay on their sides,
    // as in a mirror; a half turn would swap them. It has to happen before the eye positions are
    // read below.
    reflection.Owner().Parent()->SetLocalScale({1, 1, -1});

    // Where the glass shows the reflected eye to whoever takes the picture
    const Vec3 eye(0.82f, 1.7f, -2.3f), left = reflection.EyeL->Position(), right = reflection.EyeR->Position(),
                                        seen = left.x > right.x ? left : right;
    // Cuts the line from the camera to the reflected eye with the plane z = 0. For a seen.z of 0.7
    // the factor is 2.3 / 3.0, so the point lies about 77 percent of the way along.
    const Vec3 onGlass = eye + (seen - eye) * (-eye.z / (seen.z - eye.z));
    Object& dot = root.AddChild("Dot");
    // Set a little beside and below that point, so the dot is near the reflected eye without
    // covering it.
    dot.SetLocalPose({onGlass.x + 0.11f, onGlass.y - 0.05f, 0}, AngleAxis(180, Up));
    DotModel::Build(dot);
    return {.Eye = eye, .Target = {onGlass.x + 0.1f, onGlass.y - 0.02f, 0}, .Fov = 44, .Background = Color::Hex(0x0E1116), .Glow = 0.25f, .Vignette = 0.4f,
            .Ambient = Color::Hex(0x3A424C)};
}

}
