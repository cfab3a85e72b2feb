/*
 * Poses avatars on a small lit stage and saves pictures of them, for a start flag that leads
 * through Run to the coroutine Shoot. Stage must come first, as it makes the camera and the parent
 * object that the rest depend on. Each picture then follows the same path: figures are spawned
 * under that parent, a frame passes, Snap points the camera and writes a PNG, and Clear removes
 * the figures so that the next picture starts empty. A second flag stops after the pages of
 * costumes.
 */
#include "app/studios/AvatarStudio.h"

#include <algorithm>

#include <fmt/format.h>

#include "app/StartTools.h"
#include "app/studios/Staging.h"
#include "app/studios/Studio.h"
#include "base/LogOutput.h"
#include "engine/graphics/Environment.h"
#include "engine/graphics/Light.h"
#include "engine/world/Tasks.h"
#include "engine/world/World.h"
#include "platform/avatar/AvatarFactory.h"
#include "platform/core/LaunchArgs.h"
#include "platform/scenery/Build.h"
#include "platform/scenery/ZuvoMaterials.h"

namespace Zuvo::Shell
{

namespace
{

using Platform::AvatarAnimator;
using Platform::AvatarCatalog::Costume;
using Platform::AvatarConfig;

// The size of the saved pictures. Snap draws at twice this in both directions.
constexpr int Width = 1600, Height = 900;
constexpr size_t PerPage = 4;
constexpr std::string_view SkinsOnly = "-zuvo-avatar-studio-skins";

const bool Registered = StartTools::Register("-zuvo-avatar-studio", [](const ToolStart& start)
{ start.Root.Add<AvatarStudio>().Run(start.Folder); });

void Tell(const std::string& text)
{
    LogLine(LogLevel::Info, "[zuvo] " + text);
}

// Take sets the inputs of a freshly spawned animator and brings it into the pose, so it must work
// from the animator's initial state.
struct PoseSheet
{
    const char* Name;
    std::function<void(AvatarAnimator&)> Take;
};

const std::array<PoseSheet, 10>& AllPoses()
{
    using namespace Staging;
    // Poses shows these in sheets of five and doesn't check for a short last sheet, so their
    // number has to stay a multiple of five.
    static const std::array<PoseSheet, 10> poses{{
        {"idle", Idle},
        {"jump", [](AvatarAnimator& a) { a.Grounded = false; a.VerticalSpeed = 5; Warm(a); }},
        {"fall", [](AvatarAnimator& a) { a.Grounded = false; a.VerticalSpeed = -9; Warm(a); }},
        {"land", [](AvatarAnimator& a)
         {
             // The fall has to be established before the feet touch ground, or there would be
             // nothing to land from. The two short steps after it carry the animator a tenth of a
             // second into the landing; another Warm here would go past that moment.
             a.Grounded = false;
             a.VerticalSpeed = -10;
             Warm(a);
             a.Grounded = true;
             a.Step(0.05f);
             a.Step(0.05f);
         }},
        {"sit", Sit},
        {"downed", [](AvatarAnimator& a) { a.Downed = true; Warm(a); }},
        {"wave", Gesture(Emote::Wave)},
        {"cheer", Gesture(Emote::Cheer)},
        {"dance", Gesture(Emote::Dance)},
        {"strike", Strike},
    }};
    return poses;
}

}

// The order matters: the first outfit is the one in the stride pictures and beside the zombie, and
// Skins and Poses hand out the others by index.
const std::array<AvatarConfig, 8>& AvatarStudio::Outfits()
{
    static const std::array<AvatarConfig, 8> outfits{{
        {.Skin = 1, .Hair = "short", .HairColor = 1, .Top = "hoodie", .TopColor = 4, .Bottom = "jeans", .BottomColor = 2, .Hat = {}, .Accessory = "scarf", .Eyes = "round"},
        {.Skin = 3, .Hair = "long", .HairColor = 4, .Top = "sweater", .TopColor = 7, .Bottom = "skirt", .BottomColor = 9, .Hat = "beanie", .Accessory = {}, .Eyes = "happy"},
        {.Skin = 5, .Hair = "messy", .HairColor = 0, .Top = "jacket", .TopColor = 3, .Bottom = "cargo", .BottomColor = 1, .Hat = "cap", .Accessory = "backpack", .Eyes = "brave"},
        {.Skin = 0, .Hair = "bun", .HairColor = 6, .Top = "raincoat", .TopColor = 11, .Bottom = "jeans", .BottomColor = 0, .Hat = "candle_crown", .Accessory = "glasses", .Eyes = "round"},
        {.Skin = 6, .Hair = "mohawk", .HairColor = 8, .Top = "hoodie", .TopColor = 6, .Bottom = "shorts", .BottomColor = 10, .Hat = "headlamp", .Accessory = "lantern", .Eyes = "sleepy"},
        {.Skin = 2, .Hair = "short", .HairColor = 2, .Top = "sweater", .TopColor = 10, .Bottom = "jeans", .BottomColor = 8, .Hat = "witch", .Accessory = "cape", .Eyes = "happy"},
        {.Skin = 4, .Hair = "none", .HairColor = 1, .Top = "jacket", .TopColor = 0, .Bottom = "cargo", .BottomColor = 5, .Hat = "pumpkin", .Accessory = "ghost_buddy", .Eyes = "round"},
        {.Skin = 7, .Hair = "long", .HairColor = 9, .Top = "raincoat", .TopColor = 2, .Bottom = "skirt", .BottomColor = 7, .Hat = "raven", .Accessory = "scarf", .Eyes = "brave"},
    }};
    return outfits;
}

std::vector<AvatarConfig> AvatarStudio::Skins()
{
    std::vector<AvatarConfig> looks;
    for (const std::string_view costume : Costume)
    {
        // The index is worked out before the new element exists, so the first costume gets outfit
        // 0 and a ninth would get outfit 0 again. The reference is good only until the next
        // emplace_back, which may move the elements.
        AvatarConfig& look = looks.emplace_back(Outfits()[looks.size() % Outfits().size()]);
        look.Costume = costume;
    }
    return looks;
}

void AvatarStudio::Run(const std::filesystem::path& folder)
{
    _folder = folder;
    Studio::Work(InWorld(), folder, Shoot());
}

Task<> AvatarStudio::Shoot()
{
    Stage();
    co_await NextFrame();
    TellCosts();
    co_await SkinPages();
    // The costume pages are made either way; the flag leaves out everything after them.
    if (!Platform::LaunchArgs::Has(SkinsOnly))
    {
        co_await OutfitPages();
        co_await Cycle("walk", 1.6f, false);
        co_await Cycle("run", 4.6f, false);
        co_await Cycle("sprint", 7.5f, true);
        co_await Poses();
    }
    Tell("avatar studio done");
}

void AvatarStudio::Stage()
{
    Environment::Fog.Enabled = false;
    Environment::Ambient = {{0.38f, 0.42f, 0.52f}, {0.28f, 0.27f, 0.31f}, {0.14f, 0.13f, 0.16f}};
    // The stage is lit from three directions because figures are shown from the front, back and
    // side by turning them, while lights and camera stay put.
    Staging::Sun(Owner(), {1, 0.95f, 0.88f}, 0.85f, {40, 150, 0});
    Staging::Sun(Owner(), {0.7f, 0.8f, 1}, 0.28f, {20, -140, 0});
    Staging::Sun(Owner(), {0.9f, 0.86f, 1}, 0.4f, {25, 10, 0});
    Platform::Build::Part(Owner(), "Ground", Platform::PrimitiveType::Cylinder, Platform::ZuvoMaterials::Lit(Color::Hex(0x3C4560)),
                          {0, -0.01f, 0}, {30, 0.01f, 30});
    Camera& camera = Owner().AddChild("StudioCamera").Add<Camera>();
    // It takes no part in drawing the world's frames. Snap renders through it explicitly.
    camera.SetEnabled(false);
    camera.Near = 0.05f;
    camera.Far = 100.0f;
    // Has to match the proportions that Snap draws in. Doubling both sides leaves them unchanged.
    camera.Aspect = static_cast<float>(Width) / Height;
    _camera = camera;
    _people = Owner().AddChild("People");
}

void AvatarStudio::TellCosts()
{
    const auto costs = [](const AvatarConfig& look, bool zombie = false)
    {
        const Platform::AvatarMeshStats mesh = Platform::AvatarFactory::Measure(look, zombie);
        return fmt::format("{} vertices, {} triangles", mesh.Vertices, mesh.Triangles);
    };
    for (const AvatarConfig& look : Outfits())
        Tell(fmt::format("avatar mesh {}/{}/{}/{}/{}: {}", look.Hair, look.Top, look.Bottom, look.Hat.value_or("-"), look.Accessory.value_or("-"),
                         costs(look)));
    Tell("zombie mesh: " + costs({}, true));
    // The costume can be read without a check, since Skins sets it on every look that it returns.
    for (const AvatarConfig& look : Skins())
        Tell("skin mesh " + *look.Costume + ": " + costs(look));
}

AvatarAnimator& AvatarStudio::Spawn(const AvatarConfig& look, const Vec3& position, float yaw, bool zombie)
{
    return Staging::Figure(*_people, look, position, yaw, {}, zombie);
}

void AvatarStudio::Row(Looks looks, size_t first, size_t count, float spacing, float yaw)
{
    // Places are centred for `count` figures, not for those that are left. Four at a spacing of
    // 0.95 stand at -1.425, -0.475, 0.475 and 1.425; a last page with two looks fills just the
    // first two places, so figures stand alike on every page.
    for (size_t i = 0; i < count && first + i < looks.size(); ++i)
        Staging::Warm(Spawn(looks[first + i], {(static_cast<float>(i) - static_cast<float>(count - 1) / 2) * spacing, 0, 0}, yaw));
}

void AvatarStudio::Clear()
{
    // Takes every spawned figure with it, so references from Spawn must not be used after this.
    // The new parent is needed at once by the next Spawn.
    _people->DestroyNow();
    _people = Owner().AddChild("People");
}

// What it photographs

/// From the front, from behind and from the side.
Task<> AvatarStudio::Pages(const char* name, Looks looks)
{
    struct View
    {
        const char* Suffix;
        float Yaw;
    };
    // Each view spawns its figures anew, since Clear follows every picture. The page number comes
    // from the index: `first` = 4 gives 4 / 4 + 1 = 2, as in "skins-2-back".
    for (size_t first = 0; first < looks.size(); first += PerPage)
        for (const View& view : {View{"", 0}, View{"-back", 180}, View{"-side", 90}})
        {
            Row(looks, first, PerPage, 0.95f, view.Yaw);
            co_await NextFrame();
            Snap(fmt::format("{}-{}{}", name, first / PerPage + 1, view.Suffix), {0, 1.2f, 4.5f}, {0, 1.05f, 0}, 34);
            Clear();
        }
}

// The name is taken by value, so the coroutine owns it across its wait. The looks are only a view:
// whoever calls must keep them alive until this has finished.
Task<> AvatarStudio::Faces(std::string name, Looks looks, size_t first)
{
    Row(looks, first, PerPage, 0.72f);
    co_await NextFrame();
    Snap(name, {0, 1.66f, 3.2f}, {0, 1.6f, 0});
    Clear();
}

Task<> AvatarStudio::SkinPages()
{
    // Held in a local because Pages and Faces get spans into it and run over many frames.
    const std::vector<AvatarConfig> skins = Skins();
    co_await Pages("skins", skins);
    for (size_t first = 0; first < skins.size(); first += PerPage)
        co_await Faces(fmt::format("skins-{}-faces", first / PerPage + 1), skins, first);
}

Task<> AvatarStudio::OutfitPages()
{
    co_await Pages("outfits", Outfits());
    const std::array<AvatarConfig, 4> faces{{{.Skin = 1, .Hair = "short", .HairColor = 1, .Accessory = {}, .Eyes = "round"},
                                             {.Skin = 3, .Hair = "bun", .HairColor = 4, .Accessory = {}, .Eyes = "sleepy"},
                                             {.Skin = 5, .Hair = "messy", .HairColor = 0, .Accessory = {}, .Eyes = "happy"},
                                             {.Skin = 6, .Hair = "long", .HairColor = 9, .Accessory = "glasses", .Eyes = "brave"}}};
    co_await Faces("faces", faces, 0);

    AvatarAnimator& zombie = Spawn({}, {-0.5f, 0, 0}, 0, true);
    // The speed is an input of the animator, so it is set before Warm works with it.
    zombie.Speed = 1.1f;
    Staging::Warm(zombie);
    Spawn(Outfits()[0], {0.5f, 0, 0});
    co_await NextFrame();
    Snap("zombie", {0, 1.35f, 4.2f}, {0, 1.0f, 0});
    Clear();
}

/// Eight moments of one stride, from the side.
Task<> AvatarStudio::Cycle(const char* name, float speed, bool sprint)
{
    constexpr int Moments = 8;
    // The moments divide a full turn evenly: i = 2 is at 2 / 8 × 2π = π/2. The last is at 7/8, as
    // a whole turn would repeat the first. The 3.5 is half of Moments - 1 and centres the row
    // along z, from -3.325 to 3.325, across the view of a camera that looks along x.
    for (int i = 0; i < Moments; ++i)
        Staging::Run(speed, static_cast<float>(i) / Moments * 2 * Pi, sprint)(Spawn(Outfits()[0], {0, 0, (static_cast<float>(i) - 3.5f) * 0.95f}));
    co_await NextFrame();
    Snap(name, {9.4f, 1, 0}, {0, 0.85f, 0}, 28);
    Clear();
}

Task<> AvatarStudio::Poses()
{
    constexpr size_t PerSheet = 5;
    const auto& poses = AllPoses();
    for (size_t first = 0; first < poses.size(); first += PerSheet)
    {
        // The shift by 2 gives the first sheet outfits 2 to 6 and the second 7, 0, 1, 2 and 3, so
        // nobody appears twice on a sheet. The 2 in the position is the middle of five places.
        for (size_t i = 0; i < PerSheet; ++i)
            poses[first + i].Take(Spawn(Outfits()[(first + i + 2) % Outfits().size()], {(static_cast<float>(i) - 2) * 1.05f, 0, 0}, 18));
        co_await NextFrame();
        Snap(fmt::format("poses-{}", first / PerSheet + 1), {1.4f, 1.3f, 5.9f}, {0.1f, 1.0f, 0}, 34);
        Clear();
    }
}

void AvatarStudio::Snap(const std::string& name, const Vec3& eye, const Vec3& target, float fieldOfView) const
{
    // Eye and target must differ, or there is no direction to look in.
    _camera->Owner().SetPose(eye, LookRotation(target - eye));
    _camera->FieldOfView = fieldOfView;
    // Drawn at 3200 × 1800 and then reduced, which smooths the edges.
    Studio::SavePng(_folder / (name + ".png"), Studio::Downsample(Studio::Render(*_camera, Color::Hex(0x2A3148), 2 * Width, 2 * Height)));
    Tell("studio " + name + ".png");
}

}
