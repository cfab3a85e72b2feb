/*
 * Hangs a camera model under the ceiling for each camera on the map and turns its head and lamp to
 * match the session's state. The constructor fills _domes in map order, and Set pairs them with
 * the states by index. Each dome remembers its last yaw, so that a change of state carries on from
 * where the head was looking.
 */
#include "games/scp/views/DeviceViews.h"
#include "games/scp/views/PieceModel.h"
#include "platform/scenery/ZuvoMaterials.h"

namespace Zuvo::Games::Scp
{

using namespace Platform;

namespace
{

constexpr uint32_t Housing = 0x3A3D44;
constexpr Piece Mount[] = {{Shape::Cube, Housing, {0, -0.04f, 0}, {0.34f, 0.06f, 0.34f}, Zero, 0.45f},
                           {Shape::Cube, Housing, {0, -0.17f, 0}, {0.08f, 0.22f, 0.08f}, Zero, 0.45f}};
constexpr Piece Head[] = {{Shape::Cube, Housing, {0, 0, 0.04f}, {0.24f, 0.18f, 0.34f}, Zero, 0.45f},
                          {Shape::Cube, 0x0B0C10, {0, -0.01f, 0.23f}, {0.13f, 0.13f, 0.06f}, Zero, 0.85f}};

// Any state but watching and idle gets the dark, unlit material.
const std::shared_ptr<Material>& LedOf(CameraState state)
{
    return state == CameraState::Watching ? ZuvoMaterials::Glow(Color::Hex(0xFF2A1A))
           : state == CameraState::Idle   ? ZuvoMaterials::Glow(Color::Hex(0x4BFF6A))
                                          : ZuvoMaterials::Lit(Color::Hex(0x1A1A1A), 0.3f);
}

}

CameraViews::CameraViews(SiteShell& shell)
{
    const PieceModel mount("Mount", Mount), head("Head", Head);
    for (const SiteCamera& camera : shell.Map().Cameras)
    {
        Object& root = shell.CellRoot(camera.Cell).AddChild("Camera");
        root.SetLocalPosition({camera.Position.x, shell.Height(), camera.Position.z});
        mount.Show(root);
        // The root hangs at ceiling height, so this offset brings the head back to
        // SiteCamera::Height. The lamp is a child of the head and turns with it.
        Object& turning = head.Show(root, Up * (SiteCamera::Height - shell.Height()), Euler(18.0f, camera.Yaw, 0.0f)).Owner();
        _domes.push_back({&camera, &turning,
                          &AddCube(turning, "Led", LedOf(CameraState::Idle), {0.08f, 0.07f, 0.215f}, {0.07f, 0.05f, 0.03f}),
                          camera.Yaw});
    }
}

void CameraViews::Set(std::span<const CameraNet> cameras, float elapsed, float dt)
{
    for (size_t i = 0; i < std::min(cameras.size(), _domes.size()); ++i)
    {
        Dome& dome = _domes[i];
        const CameraNet& now = cameras[i];
        Wear(*dome.Led, LedOf(now.State));
        if (now.State == CameraState::Dead)    // it droops
        {
            // The exponential makes the droop independent of the frame rate: a dt of 0.1 covers
            // about 45% of what is left. Yaw isn't written here, so the head hangs towards where
            // it last looked.
            dome.Head->SetLocalRotation(
                Slerp(dome.Head->LocalRotation(), Euler(70.0f, dome.Yaw, 24.0f), 1.0f - std::exp(-6.0f * dt)));
            continue;
        }
        // An idle head takes its yaw straight from the elapsed time, while a watching one turns by
        // at most 210 degrees a second, or 4.2 in a frame of 0.02 s.
        if (now.State == CameraState::Idle)
            dome.Yaw = now.FacingAt(*dome.Camera, elapsed);
        else if (now.State == CameraState::Watching)
            dome.Yaw = MoveTowardsAngle(dome.Yaw, now.YawDegrees(), 210.0f * dt);
        dome.Head->SetLocalRotation(Euler(now.State == CameraState::Watching ? 26.0f : 18.0f, dome.Yaw, 0.0f));
    }
}

}
