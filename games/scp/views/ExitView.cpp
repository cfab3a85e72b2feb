/*
 * Shows how many fuses have been delivered and whether the way out is open. The constructor builds
 * a truck on rural maps, a panel with a light and perhaps a gate sign on others, and nothing in a
 * cabinet maze. All variants fill the same members, so Set works on slots, sign and light without
 * knowing which was built, and skips what is absent. Update only hides the panel from a viewer
 * standing in it.
 */
#include "games/scp/views/ExitView.h"

#include "games/scp/views/PieceModel.h"
#include "platform/logic/Flat.h"
#include "platform/scenery/ZuvoMaterials.h"

namespace Zuvo::Games::Scp
{

using namespace Logic;
using namespace Platform;
namespace Flat = Platform::Logic::Flat;

namespace
{

constexpr int SlotCount = 8;

const std::shared_ptr<Material>& Filled() { return ZuvoMaterials::Glow(Color::Hex(0x5BFF7A)); }
const std::shared_ptr<Material>& Empty() { return ZuvoMaterials::Lit(Color::Hex(0x1E2622), 0.3f); }
const std::shared_ptr<Material>& SignOf(bool open) { return ZuvoMaterials::Glow(Color::Hex(open ? 0x3DFF6E : 0xFF3B30)); }

}

ExitView::ExitView(SiteShell& shell)
{
    if (shell.Map().Rural())
        Truck(shell);
    else if (!shell.Map().Cabinet())
        Panel(shell);
}

// Slots fill in two rows of four, the second one step.y above the first. On the panel, slot 5 has
// column 1 and row 1, which puts it at x -0.075 and y 1.66. Set counts along this order.
void ExitView::Slots(Object& parent, const Vec3& first, const Vec2& step, const Vec3& size)
{
    for (int i = 0; i < SlotCount; ++i)
        _slots.push_back(&AddCube(parent, "Slot", Empty(),
                                  first + Vec3(step.x * static_cast<float>(i % 4), step.y * static_cast<float>(i / 4), 0.0f),
                                  size));
}

void ExitView::Panel(SiteShell& shell)
{
    const SiteMap& map = shell.Map();
    Object& panel = shell.CellRoot(map.ExitCell).AddChild("FusePanel");
    _panel = &panel;
    // The slots go right through it: it stands so that they are seen from where there is floor
    const auto floor = [&](const Vec3& way) { return map.OnFloor(map.Panel + way) || map.OnFloor(map.Panel - way); };
    // The slots run along the panel's own z axis, so a yaw of 0 shows them towards Forward and its
    // opposite, and 90 turns them to the other pair of sides.
    panel.SetLocalPose({map.Panel.x, 0.0f, map.Panel.z}, AngleAxis(floor(Forward) ? 0.0f : 90.0f, Up));
    shell.Box(panel, "Foot", {0.6f, 0.3f, 0.6f}, SiteSurface::Iron, Up * 0.15f);
    shell.Box(panel, "Box", {0.7f, 1.1f, 0.7f}, SiteSurface::Panel, Up * 0.85f);
    shell.Box(panel, "Head", {0.7f, 0.42f, 0.7f}, SiteSurface::Iron, Up * 1.6f);
    static constexpr Piece Fuses[] = {{Shape::Cube, 0xFFB21F, {0, 0.92f, 0}, {0.4f, 0.2f, 0.72f}, Zero, Glows},
                                      {Shape::Cube, 0xFFF4C2, {0, 0.92f, 0}, {0.52f, 0.1f, 0.73f}, Zero, Glows}};
    PieceModel("What it takes", Fuses).Show(panel);
    // At 0.74 deep the slots stick out 0.02 on both sides of the 0.7 head, so one row of cubes can
    // be read from front and back.
    Slots(panel, {-0.225f, 1.5f, 0.0f}, {0.15f, 0.16f}, {0.1f, 0.1f, 0.74f});

    // A negative GateDoor means there is no gate to hang a sign on; _sign then stays null.
    if (map.GateDoor >= 0)
    {
        const SiteDoor& gate = map.Doors[static_cast<size_t>(map.GateDoor)];
        _sign = &AddCube(shell.CellRoot(gate.CellA), "GateSign", SignOf(false), {gate.Center.x, 3.05f, gate.Center.z},
                         gate.AcrossX ? Vec3(1.6f, 0.25f, 0.62f) : Vec3(0.62f, 0.25f, 1.6f));
    }
    _light =
        &AddLight(shell.Site(), "LiftLight", Color::Hex(0xFF4A3A), 6.0f, map.EscapeCenter() + Up * (map.Ceiling - 0.4f), 0.8f);
}

void ExitView::Truck(SiteShell& shell)
{
    const SiteCell& start = shell.Map().Cells[static_cast<size_t>(shell.Map().Village->Start)];
    Object& truck = shell.CellRoot(start.Index).AddChild("Truck");
    // All the truck's numbers below count from this point, which lies at (18, 0, 27) for a start
    // cell with X 2 and Z 3.
    truck.SetLocalPosition({9 * start.X, 0, 9 * start.Z});
    // Takes two opposite corners, low before high on each axis, or the size turns negative. SideS
    // becomes 5 by 2.15 by 1 around (3.5, 1.425, 2.5). Together the boxes leave a hold between z 3
    // and 5 that is open at x 6.
    const auto box = [&](const char* name, const Vec3& low, const Vec3& high, SiteSurface surface)
    {
        shell.Box(truck, name, high - low, surface, (low + high) * 0.5f);
    };
    box("SideS", {1, 0.35f, 2}, {6, 2.5f, 3}, SiteSurface::Olive);
    box("SideN", {1, 0.35f, 5}, {6, 2.5f, 6}, SiteSurface::Olive);
    box("Roof", {1, 2.5f, 2}, {6, 2.66f, 6}, SiteSurface::Olive);
    box("Cab", {1, 0.35f, 3}, {2, 2.5f, 5}, SiteSurface::Olive);
    box("Bed", {2, 0, 3}, {5.9f, 0.04f, 5}, SiteSurface::LiftFloor);
    box("Bumper", {0.8f, 0.28f, 2.1f}, {1, 0.55f, 5.9f}, SiteSurface::DarkWall);

    constexpr Vec3 Wheel{0.9f, 0.12f, 0.9f}, Upright{90.0f, 0.0f, 0.0f};
    static constexpr Piece Fittings[] = {
        {Shape::Cube, 0x10161C, {0.98f, 1.85f, 4.0f}, {0.04f, 0.6f, 2.6f}, Zero, 0.85f},
        {Shape::Cylinder, 0x141414, {1.7f, 0.45f, 1.92f}, Wheel, Upright, 0.2f},
        {Shape::Cylinder, 0x141414, {5.1f, 0.45f, 1.92f}, Wheel, Upright, 0.2f},
        {Shape::Cylinder, 0x141414, {1.7f, 0.45f, 6.08f}, Wheel, Upright, 0.2f},
        {Shape::Cylinder, 0x141414, {5.1f, 0.45f, 6.08f}, Wheel, Upright, 0.2f},
        {Shape::Cube, 0xCDD6C0, {0.96f, 0.85f, 2.6f}, {0.05f, 0.2f, 0.3f}, Zero, Glows},
        {Shape::Cube, 0xCDD6C0, {0.96f, 0.85f, 5.4f}, {0.05f, 0.2f, 0.3f}, Zero, Glows},
        {Shape::Cylinder, 0x3A3D33, {3.5f, 1.05f, 1.97f}, {0.22f, 0.03f, 0.22f}, Upright, 0.5f},
    };
    PieceModel("Fittings", Fittings).Show(truck);
    Slots(truck, {2.95f, 1.55f, 1.97f}, {0.36f, 0.2f}, {0.24f, 0.12f, 0.04f});
    static constexpr Piece Tails[] = {{Shape::Cube, 0xFF3B30, {6.02f, 0.9f, 2.5f}, {0.04f, 0.14f, 0.7f}, Zero, Glows},
                                      {Shape::Cube, 0xFF3B30, {6.02f, 0.9f, 5.5f}, {0.04f, 0.14f, 0.7f}, Zero, Glows}};
    // Both tail lights are one renderer, so Set recolours them together as the sign. They start in
    // the same red that SignOf gives for a closed exit.
    _sign = &PieceModel("TailLights", Tails).Show(truck);
    _light = &AddLight(truck, "TruckLight", Color::Hex(0xFF4A3A), 4.0f, {3.5f, 2.2f, 4.0f}, 0.7f);
}

void ExitView::Update(const Vec3& eye)
{
    constexpr float Within = 0.8f;    // metres from its middle, which is 0.35 deep
    // The slots are children of the panel and vanish with it; the light and gate sign hang
    // elsewhere and stay. Eye and local position are compared directly, so they must be in the
    // same space.
    if (_panel)
        _panel->SetActive(Flat::DistanceXZ(eye, _panel->LocalPosition()) > Within);
}

void ExitView::Set(int delivered, int needed, bool open)
{
    // The exchange returns the old values and stores the new ones, so equal values end the call
    // early. _shown starts empty and equals no array, which makes the first call dress everything.
    if (std::exchange(_shown, std::array{delivered, needed, int(open)}) == _shown)
        return;
    for (int i = 0; i < std::ssize(_slots); ++i)
    {
        // With 5 needed and 2 delivered, slots 0 and 1 glow, 2 to 4 are dark and 5 to 7 are
        // hidden. More than eight needed can't be shown.
        _slots[static_cast<size_t>(i)]->SetEnabled(i < needed);
        Wear(*_slots[static_cast<size_t>(i)], i < delivered ? Filled() : Empty());
    }
    if (_sign)
        Wear(*_sign, SignOf(open));
    if (_light)
        _light->Tint = Color::Hex(open ? 0x4BFF7D : 0xFF4A3A);
}

}
