/*
 * Builds the valley by daylight and stages a thief who runs with a golden egg held overhead while
 * the guardian gives chase behind. The egg hangs on the posed hands, and the guardian is animated
 * up to the moment of the picture and kept alive by the Shot.
 */
#include "app/studios/posters/Stages.h"
#include "engine/graphics/Camera.h"
#include "games/quillnap/creatures/GuardianModels.h"
#include "games/quillnap/logic/map/ValleyLayout.h"
#include "games/quillnap/valley/EggValleyArt.h"

namespace Zuvo::Shell
{

using namespace Games::Quillnap;
using namespace Staging;

/// Somebody runs home with a golden egg, and the hen has noticed.
Shot Stages::Quillnap(Object& root)
{
    const Vec3 eye(2.6f, 1.25f, 31.4f);
    EggValleyArt& valley = EggValleyArt::Build(root);
    valley.SetDaylight(1, false);
    // Simple remainders give the plots varied contents without a table. Plot 5 gets treadmill 5 %
    // 5 + 1 = 1 and 15 % 7 + 2 = 3 incubators; plot 6 stays unowned.
    for (int plot = 0; plot < 8; ++plot)
        valley.SetPlot(plot, {.Owned = plot != 6, .Treadmill = static_cast<uint8_t>(plot % 5 + 1), .Incubators = static_cast<uint8_t>(3 * plot % 7 + 2),
                              .Belt = 1, .Portrait = 7 * plot % SpeciesCatalog::Count});
    valley.UpdateCamera(eye);
    Sun(root, Color::Hex(0xFFB27A), 0.25f, {16, 196, 0});

    AvatarConfig thief = Outfit(5);
    thief.Eyes = "round";
    const AvatarRig& rig = *Hero(root, eye, thief, {1.5f, 0, 27.4f}, 16, Run(7.6f, 0.9f, true)).Rig;
    Bend(rig.ArmL, {-170, 0, 12});
    Bend(rig.ArmR, {-170, 0, -12});
    Bend(rig.ForearmL, {-15, 0, 0});
    Bend(rig.ForearmR, {-15, 0, 0});
    // Lies 0.45 above the middle between both hands, so the arms have to be bent before this is
    // read.
    const Vec3 egg = (rig.HandL->Position() + rig.HandR->Position()) * 0.5f + Up * 0.45f;
    EggArtKit& kit = valley.Kit();
    const Species* hen = SpeciesCatalog::ById("meadow.goldhen");
    kit.Spawn(root, "GoldenEgg", kit.EggMesh(hen ? hen->Index : 0), egg, Euler(8, 30, 0), Vec3(1.8f));
    Fill(root, egg + Up * 0.3f + Normalize(eye - egg) * 0.4f, Color::Hex(0xFFD36B), 0.7f, 3);

    const std::shared_ptr<GuardianRig> guardian = GuardianModels::Build(0, root, kit);
    guardian->Root->SetLocalPose({-0.9f, 0, 25.3f}, AngleAxis(34, Up));
    // Twenty steps of 0.05 play one second of the chase, so the pose can develop before the last,
    // longer step.
    for (int i = 0; i < 20; ++i)
        guardian->Animate(0.05f, 0, GuardianState::Chase, false, 0.95f);
    guardian->Animate(0.1f, 6, GuardianState::Chase, false, 0.95f);
    Fill(root, {0.2f, 2.8f, 27}, Color::Hex(0xFFC9A0), 0.7f, 5);
    return {.Eye = eye, .Target = {0.5f, 1.9f, 25}, .Fov = 50, .Glow = 0.25f, .Vignette = 0.25f, .Before = [&valley] { Camera::Main()->Background = valley.FogColor(); }, .Keeps = guardian};
}

}
